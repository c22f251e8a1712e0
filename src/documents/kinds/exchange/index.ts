import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { fixed, toNumber } from '@/common/values/numbers'
import { refuse } from '@/common/page/refuse'
import { amountIsMeant, hasAccount } from '@/documents/checks'
import { dueOf, type OpenDocument } from '@/documents/document'
import type { Check, DocumentKind } from '@/documents/kind'
import { toast } from '@/shell/feedback'
import { sale } from '../sale'
import { saleReturn } from '../saleReturn'

/**
 * What was paid, as its field has it. Where both sides are worth the same, nobody need say that it was nothing. A text:
 * a field hands figures back as typed.
 */
export function amountPaid(issued: OpenDocument, returned: OpenDocument) {
  const due = dueOf(issued, returned)
  return (issued.paid ?? fixed(Math.abs(due))) || (due ? '' : '0')
}

/** Of the two pairs of amounts, what he pays and what he gets, one is always 0. */
function amounts(issued: OpenDocument, returned: OpenDocument) {
  const due = dueOf(issued, returned)
  const paid = toNumber(amountPaid(issued, returned))
  return due < 0
    ? { payAmt: -due, realPayAmt: paid, receiveAmt: 0, realReceiveAmt: 0 }
    : { payAmt: 0, realPayAmt: 0, receiveAmt: due, realReceiveAmt: paid }
}

const hasGoods = (side: OpenDocument, goods: string) => {
  const has = side.lines.length > 0
  if (!has) toast(`请选择${goods}`)
  return has
}

const bothSidesAreThere: Check = (issued, returned) =>
  hasGoods(returned!, '退回商品') && hasGoods(issued, '出售商品')

const paidIsMeant: Check = (issued, returned) => {
  const due = dueOf(issued, returned!)
  const isPaidBack = due < 0
  const names = isPaidBack ? ['实退', '应退'] : ['实收', '应收']
  const paid = amountPaid(issued, returned!)
  if (paid === '') return refuse('paid', `请输入${names[0]}金额`)
  if (toNumber(paid) < 0) return refuse('paid', `${names[0]}金额不能为负数`)
  return amountIsMeant(issued, { paid, due: Math.abs(due), names, isPaidBack })
}

const names = {
  id: 'exchaId',
  code: 'exchaCode',
  date: 'exchaDate',
  lines: 'sysExchaDetailList',
  price: 'price',
  count: 'exchaCount',
}

/** The goods that the customer gets. All that both sides have in common is written on this one. */
export const issued: DocumentKind = {
  ...sale,
  busiType: $businessType.saleExcha,
  title: '换售单',
  names: { ...names, batches: 'sysExpiryDetailOutList', batchCount: 'saleCount' },
  warehouses: [{ caption: '出售仓库', field: 'outWarehouseId', staysOpen: true }],
  saleType: undefined,
  asSoldLast: true,
  settlement: { due: '应收', follows: 'SalePaid', explained: [] },
  delivers: false,
  shownFields: undefined,
  saves: [
    { text: '保存', run: ({ save }) => save({ status: 0 }) },
    { text: '保存并出库', run: ({ save }) => save({ status: 1 }) },
  ],
  sends: (issued, returned) => amounts(issued, returned!),
  lineSends: ({ giftFlag }) => ({ exchaType: 1, giftFlag }),
  asksFirst: [bothSidesAreThere],
  checks: [hasAccount, paidIsMeant],
  save: $appUrl.URL_Excha_Save,
  routes: {
    ...sale.routes,
    list: '/pages/saleModule/saleExcha/List',
    result: '/pages/saleModule/saleExcha/After',
  },
  flags: ['isDorefreshExchaList', 'isDorefreshReceivable'],
}

/** The goods that he brings back. */
export const returned: DocumentKind = {
  ...saleReturn,
  names: { ...names, batches: 'sysExpiryDetailInList', batchCount: 'returnCount' },
  warehouses: [{ caption: '退回仓库', field: 'inWarehouseId', staysOpen: true }],
  settlement: undefined,
  lineSends: () => ({ exchaType: 0 }),
}
