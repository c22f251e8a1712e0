import { customer, type DocumentKind } from '../kind.ts'

/** A customer orders ahead. Nothing moves but his deposit, which he is owed until a sale uses it up. */
export const salePreOrder: DocumentKind = {
  type: 200,
  name: 'SaleOffer',
  id: 'offerId',
  code: 'offerCode',
  date: 'offerDate',
  right: '10001',
  partner: customer,
  warehouses: [],
  amounts: {
    goodsAmt: 'saleAmt',
    otherFee: 'otherFee',
    discountRate: 'discountRate',
    discountAmt: 'discountAmt',
    dueAmt: 'handleAmt',
    depositAmt: 'depositAmt',
  },
  lines: {
    list: 'sysSaleOfferDetailList',
    count: 'offerCount',
    price: 'offerPrice',
    amt: 'offerAmt',
    taxed: true,
  },
  owes: doc => ({ arrearsAmt: 0, paidAmt: doc.depositAmt }),
  earns: doc => doc.depositAmt,
  keeps: () => ({ auditStatus: 0 }),
  columns: 'Doc.auditStatus',
}
