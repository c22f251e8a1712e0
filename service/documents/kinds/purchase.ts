import { allowed } from '../../action.ts'
import { types } from '../../recordTypes.ts'
import { supplier, type DocumentKind } from '../kind.ts'
import { asked } from '../list.ts'
import { withSeenAmounts } from '../prices.ts'
import { visibleDocuments } from '../../scope.ts'
import { sql } from '../../sql.ts'

/** Goods come from a supplier, at once or when they arrive, at what they cost before tax. */
export const purchase: DocumentKind = {
  type: types.purchase,
  name: 'Buy',
  id: 'buyId',
  code: 'buyCode',
  date: 'buyDate',
  right: 'buy',
  partner: supplier,
  isBought: true,
  writtenAnew: '复制此单',
  comesBefore: true,
  warehouses: ['warehouseId'],
  amounts: {
    goodsAmt: 'buyAmt',
    otherFee: 'otherFee',
    discountRate: 'discountRate',
    discountAmt: 'discountAmt',
    dueAmt: 'handleAmt',
    paidAmt: 'payAmt',
    depositAmt: 'depositAmt',
  },
  preOrder: types.purchasePreOrder,
  stocked: { field: 'inStatus', action: 'BatchInStorage', done: '单据已入库' },
  lines: {
    list: 'sysBuyDetailList',
    count: 'buyCount',
    price: 'buyPrice',
    amt: 'buyAmt',
    taxed: true,
    moves: () => [{ way: 'in', priced: true }],
  },
  owes: doc => ({ arrearsAmt: doc.dueAmt + doc.depositAmt, paidAmt: doc.paidAmt }),
  earns: doc => -doc.paidAmt,
  paper: { title: '进货单', paid: '实付', due: '应付', open: '本单欠款' },
  actions: {
    /** What the goods of a list's purchases are worth, their tax, and both together; they are counted as reports do. */
    'Buy/DetailPageTotal': allowed(['buy.see', 'buy.add'], call => {
      const where = asked(call, purchase, visibleDocuments(call.user))
      const sums = call.db.one(
        sql`SELECT total(lineAmt) / 1e4 AS buyAmt, total(lineCount) / 1e4 AS buyCount,
          total(lineTaxAmt) / 1e4 AS taxAmt, total(lineAmt + lineTaxAmt) / 1e4 AS realAmt FROM Doc WHERE ${where}`,
      )
      return withSeenAmounts(call, purchase, sums)
    }),
  },
}
