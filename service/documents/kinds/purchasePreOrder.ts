import { types } from '../../recordTypes.ts'
import { supplier } from '../kind.ts'
import { preOrder } from './preOrder.ts'

/** Goods are ordered from a supplier. He owes the deposit until purchases use it up. */
export const purchasePreOrder = preOrder({
  type: types.purchasePreOrder,
  name: 'BuyOffer',
  right: 'buyOffer',
  partner: supplier,
  isBought: true,
  amounts: { goodsAmt: 'buyAmt', otherFee: 'otherFee', dueAmt: 'handleAmt', depositAmt: 'depositAmt' },
  lines: { list: 'sysBuyOfferDetailList', turned: 'turnBuyCount' },
  paper: { title: '预购单', paid: '定金', due: '应付' },
  owes: doc => ({ arrearsAmt: 0, paidAmt: doc.depositAmt }),
  earns: doc => -doc.depositAmt,
  approval: { flag: 1, reconsiders: true },
  bill: '进货',
})
