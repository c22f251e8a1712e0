import { supplier, type DocumentKind } from '../kind.ts'

/** Goods are ordered from a supplier. Nothing moves but the deposit, which he owes until a purchase uses it up. */
export const purchasePreOrder: DocumentKind = {
  type: 300,
  name: 'BuyOffer',
  id: 'offerId',
  code: 'offerCode',
  date: 'offerDate',
  right: '30001',
  partner: supplier,
  warehouses: [],
  amounts: {
    goodsAmt: 'buyAmt',
    otherFee: 'otherFee',
    dueAmt: 'handleAmt',
    depositAmt: 'depositAmt',
  },
  lines: {
    list: 'sysBuyOfferDetailList',
    count: 'offerCount',
    price: 'offerPrice',
    amt: 'offerAmt',
    taxed: true,
  },
  owes: doc => ({ arrearsAmt: 0, paidAmt: doc.depositAmt }),
  earns: doc => -doc.depositAmt,
  keeps: () => ({ auditStatus: 0 }),
  columns: 'Doc.auditStatus',
}
