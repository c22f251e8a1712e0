import { allowed, type Actions } from '../../action.ts'
import { movePoints } from '../../partners/earnedPoints.ts'
import { types } from '../../recordTypes.ts'
import { customer, type DocumentKind } from '../kind.ts'
import { documentPage, documentTotals } from '../list.ts'

const actions: Actions = {
  /** Whoever looks after customers' debts sees what they brought back. */
  'SaleReturn/PageQuery': allowed(['saleReturn.see', 'saleReturn.add', 'receivable.see'], call =>
    documentPage(call, saleReturn),
  ),

  /** What all of them are worth is told with their fees. */
  'SaleReturn/PageQueryTotal': allowed(['saleReturn.see', 'saleReturn.add', 'receivable.see'], call => {
    const sums = documentTotals(call, saleReturn)!
    return { ...sums, returnAmt: sums.retireAmt }
  }),
}

/** A customer brings goods back; they are worth the average again. */
export const saleReturn: DocumentKind = {
  type: types.saleReturn,
  name: 'SaleReturn',
  id: 'returnId',
  code: 'returnCode',
  date: 'returnDate',
  right: 'saleReturn',
  partner: customer,
  writtenAnew: '重新开单',
  warehouses: ['warehouseId'],
  amounts: { goodsAmt: 'returnAmt', otherFee: 'otherFee', dueAmt: 'retireAmt', paidAmt: 'realReturnAmt' },
  stocked: { field: 'inStatus', action: 'BatchInStorage', done: '单据已入库' },
  lines: {
    list: 'sysSaleReturnDetailList',
    count: 'returnCount',
    price: 'returnPrice',
    amt: 'returnAmt',
    taxed: true,
    moves: () => [{ way: 'in' }],
  },
  returns: types.sale,
  paper: { title: '销售退货单', paid: '实退', due: '应退', open: '本单应退欠款' },
  owes: doc => ({ arrearsAmt: -doc.dueAmt, paidAmt: -doc.paidAmt }),
  earns: doc => -doc.paidAmt,
  posted: (call, doc) => movePoints(call, doc, 'returned'),
  actions,
}
