import type { DocumentKind } from '@/documents/kind'
import { depositFits, takenBefore } from '../preOrder/turning'
import { purchase } from '../purchase'
import { atSuppliers } from './side'

/** A purchase of goods that were ordered before, as they arrive. */
export const turnedPurchase: DocumentKind = {
  ...purchase,
  key: 'turnedPurchase',
  title: '预购转进货单',
  titles: { ...purchase.titles, cart: '转进货商品' },
  names: { ...purchase.names, deposit: 'depositAmt' },
  isAgreed: true,
  warehouses: purchase.warehouses.map(warehouse => ({ ...warehouse, staysOpen: true })),
  settlement: {
    ...purchase.settlement!,
    discount: undefined,
    invoice: undefined,
    paidAs: undefined,
    owed: undefined,
    explained: [
      '应付 = 商品总额 + 其他费用 - 扣除定金',
      '实付：本单实际支付的金额',
      '原单定金：关联的预购单支付的定金',
      '剩余定金：关联的预购单剩余可抵扣的定金',
    ],
  },
  cart: {
    ...purchase.cart,
    fields: { ...purchase.cart.fields, count: { label: '入库数量' } },
    copies: undefined,
  },
  checks: [depositFits],
  sends: takenBefore,
  routes: { ...purchase.routes, cart: atSuppliers.pages.turn, form: '/pages/stockModule/preOrder/TurnAdd' },
  flags: [...purchase.flags, 'isPreOrderAdd'],
}
