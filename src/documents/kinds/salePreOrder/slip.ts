/*
 * Describes the printed slip of a customer's pre-order. The keys of fields are the names by which
 * money looks up its switches in shows, so a renamed key has to change in both places.
 */
import type { Fact } from '@/components/facts/facts'
import { $businessType } from '@/common/trade/businessType'
import { toNumber } from '@/common/values/numbers'
import type { SlipKind } from '@/print/slip/kind'
import { usual } from '@/print/slip/sheets'
import type { SavedPreOrder } from '../preOrder/side'
import { salePreOrder } from '.'
import type { SavedSalePreOrder } from './detail'

export const salePreOrderSlip: SlipKind<SavedPreOrder> = {
  busiType: $businessType.SaleOffer,
  name: '预售单',
  title: '预售单',
  names: salePreOrder.names,
  // The slip is typed for the common pre-order, hence the cast to reach the customer's name.
  partner: doc => ['客户', (doc as SavedSalePreOrder).customName],
  tax: 'chosen',
  // Each inner array is a row. A switch that is off leaves false in its place, while goods total
  // and amount due have no switch.
  money(doc, shows, size) {
    const paid: (false | Fact)[][] = [
      [shows.account && ['结算账户', doc.accountName]],
      [shows.depositAmt && ['定金', doc.depositAmt, 'amount']],
    ]
    // The account row comes before the deposit row, but on 58mm paper they swap. Reversing changes
    // the array in place, which works because paid is built anew in each call.
    return [
      [
        ['商品总额', (doc as SavedSalePreOrder).saleAmt, 'amount'],
        shows.otherAmt && ['其他费用', doc.otherFee, 'amount'],
      ],
      [
        shows.discountRate && ['整单折扣', `${toNumber(doc.discountRate)}%`],
        shows.discountAmt && ['整单优惠', doc.discountAmt, 'amount'],
      ],
      [['应收', doc.handleAmt, 'amount']],
      ...(size === '58mm' ? paid.reverse() : paid),
    ]
  },
  sheets: usual,
  fields: {
    account: '结算账户',
    otherAmt: '其他费用',
    discountRate: '整单折扣',
    discountAmt: '整单优惠',
    depositAmt: '定金',
    remark: '整单备注',
  },
  footer: '谢谢惠顾！',
}
