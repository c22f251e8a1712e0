/*
 * Describes returns to a supplier as plain data, with small functions for stock, debt and cash.
 * Debt and cash carry the opposite signs of a purchase.
 */
import { types } from '../../recordTypes.ts'
import { supplier, type DocumentKind } from '../kind.ts'

/** Goods go back to the supplier, who owes their price or pays it. */
export const purchaseReturn: DocumentKind = {
  type: types.purchaseReturn,
  name: 'BuyReturn',
  id: 'returnId',
  code: 'returnCode',
  date: 'returnDate',
  right: 'buyReturn',
  partner: supplier,
  isBought: true,
  warehouses: ['warehouseId'],
  amounts: { goodsAmt: 'returnAmt', otherFee: 'otherFee', dueAmt: 'retireAmt', paidAmt: 'realReturnAmt' },
  stocked: { field: 'outStatus', action: 'BatchOutStorage', done: '单据已出库' },
  lines: {
    list: 'sysBuyReturnDetailList',
    count: 'returnCount',
    price: 'returnPrice',
    amt: 'returnAmt',
    taxed: true,
    // No price is marked here, unlike the incoming move of a purchase.
    moves: () => [{ way: 'out' }],
  },
  returns: types.purchase,
  paper: { title: '进货退货单', paid: '实退', due: '应退', open: '本单应退欠款' },
  // With 100 due and 60 paid back this gives -100 and -60, while earns gives +60.
  owes: doc => ({ arrearsAmt: -doc.dueAmt, paidAmt: -doc.paidAmt }),
  earns: doc => doc.paidAmt,
}
