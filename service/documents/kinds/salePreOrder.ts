import { types } from '../../recordTypes.ts'
import { customer } from '../kind.ts'
import { preOrder } from './preOrder.ts'

/** A customer orders ahead. His deposit is owed to him until sales use it up. */
export const salePreOrder = preOrder({
  type: types.salePreOrder,
  name: 'SaleOffer',
  right: 'saleOffer',
  partner: customer,
  amounts: {
    goodsAmt: 'saleAmt',
    otherFee: 'otherFee',
    discountRate: 'discountRate',
    discountAmt: 'discountAmt',
    dueAmt: 'handleAmt',
    depositAmt: 'depositAmt',
  },
  // The sales that it is turned into are at wholesale or retail as it is. Nobody knows that of the oldest ones.
  subType: 'saleType',
  columns: 'CAST(Doc.subType AS INTEGER) AS saleType',
  lines: { list: 'sysSaleOfferDetailList', turned: 'turnSaleCount' },
  hasCombos: true,
  paper: { title: '预售单', paid: '定金', due: '应收' },
  owes: doc => ({ arrearsAmt: 0, paidAmt: doc.depositAmt }),
  earns: doc => doc.depositAmt,
  approval: { flag: 0, reconsiders: false },
  bill: '销售',
})
