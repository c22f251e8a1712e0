import type { DocumentKind } from '@/documents/kind'
import { getCurrentPages } from '@/shell/pages'
import { explained, sale } from '.'

/** A sale across the counter: retail prices, a short form, and the goods leave with the customer. */
export const retail: DocumentKind = {
  ...sale,
  title: '零售开单',
  credit: 'noLock',
  saleType: 1,
  settlement: {
    due: '应收',
    paid: '实收',
    paidHint: '填写实际收的金额',
    discount: 'either',
    follows: 'SalePaid',
    asksForRest: true,
    explained,
  },
  delivers: false,
  shownFields: undefined,
  without: ['saleType', 'discounted', 'saleDate', 'annexList'],
  picked: { edit: '编辑已选', amount: '总计', count: '总数' },
  pickMore: ['继续扫码', '继续选择'],
  saves: [{ text: '保存', run: ({ save }) => save({ outStatus: 1 }) }],
  routes: {
    ...sale.routes,
    list: `${sale.routes.list}?isAtCounter=1`,
    result: '/pages/saleModule/sale/RetailAfter',
  },
}

/** Somebody sells across the counter: a form, a saved bill or the list of such sales is open. */
export const isAtCounter = () =>
  getCurrentPages().some(({ route, query }) => query.isAtCounter || route.includes('/Retail'))
