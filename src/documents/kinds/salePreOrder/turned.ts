/*
 * Derives the sale that fulfils a pre-order from the ordinary sale. Keys set to undefined after a
 * spread switch off what a sale would bring along; deleting such a key would bring the sale's
 * value back. Warehouses are copied before they are marked, so those of sale stay unchanged.
 * Deposit check and sent data come from the shared turning code, and the sale's flags are joined
 * by that of the pre-order list.
 */
import { pricedFields } from '@/documents/cart/traits'
import type { DocumentKind } from '@/documents/kind'
import { depositFits, takenBefore } from '../preOrder/turning'
import { sale } from '../sale'
import { ofCustomers } from './side'

/** A sale of what a customer has ordered ahead, at the prices of his order. */
export const turnedSale: DocumentKind = {
  ...sale,
  key: 'turnedSale',
  title: '预售转销售单',
  titles: { ...sale.titles, cart: '转销售商品' },
  names: { ...sale.names, deposit: 'depositAmt' },
  presetsPartner: false,
  isAgreed: true,
  credit: undefined,
  warehouses: sale.warehouses.map(warehouse => ({ ...warehouse, staysOpen: true })),
  settlement: {
    ...sale.settlement!,
    invoice: undefined,
    owed: undefined,
    explained: [
      '商品总额 = 商品总计金额 - 优惠',
      '应收 = 商品总额 + 其他费用 - 扣除定金',
      '实收：本单实际收取的金额',
      '原单定金：关联的预售单收取的定金金额',
      '剩余定金：关联的预售单剩余定金金额，可用于本次抵扣。',
    ],
  },
  shownFields: undefined,
  tracking: { ...sale.tracking!, mayWait: true },
  // Replaces the sale's own choice of line fields, so just the gift flag passes through here.
  lineSends: ({ giftFlag }) => ({ giftFlag }),
  cart: {
    ...sale.cart,
    fields: pricedFields('出售单价', '出库数量'),
    copies: undefined,
    prices: undefined,
    lineDiscount: false,
    total: '合计：',
  },
  checks: [depositFits],
  sends: takenBefore,
  routes: { ...sale.routes, cart: ofCustomers.pages.turn, form: '/pages/saleModule/salePre/TurnAdd' },
  flags: [...sale.flags, 'isDorefreshSalePer'],
}
