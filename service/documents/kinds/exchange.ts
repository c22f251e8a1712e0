import { allowed } from '../../action.ts'
import type { Right } from '../../people/menus.ts'
import { types } from '../../recordTypes.ts'
import { refuseIf } from '../../refusal.ts'
import { visibleDocuments } from '../../scope.ts'
import { sql } from '../../sql.ts'
import { customer, type DocumentKind } from '../kind.ts'
import { asked, documentPage } from '../list.ts'
import { isRefund, openAmt } from '../open.ts'

/** Whoever looks after customers' debts sees what they changed. */
const readers: Right[] = ['exchange.see', 'exchange.add', 'receivable.see']

const fields = ['receiveAmt', 'payAmt', 'realReceiveAmt', 'realPayAmt']

/** A customer changes goods for others, and the difference is paid: by him, or to him. */
export const exchange: DocumentKind = {
  type: types.exchange,
  name: 'Excha',
  id: 'exchaId',
  code: 'exchaCode',
  date: 'exchaDate',
  right: 'exchange',
  partner: customer,
  warehouses: ['outWarehouseId', 'inWarehouseId'],
  amounts: { otherFee: 'otherFee' },
  stocked: { field: 'status', action: 'BatchOutStorage', done: '单据已出库' },
  lines: {
    list: 'sysExchaDetailList',
    count: 'exchaCount',
    price: 'price',
    taxed: true,
    side: 'exchaType',
    counted: ({ side }) => (side ? 1 : -1),
    batches: ['sysExpiryDetailInList', 'sysExpiryDetailOutList'],
    moves: ({ side }) => (side ? [{ way: 'out' }] : [{ way: 'in', there: true }]),
  },
  // What he pays is above 0, what he is paid below; of each pair of amounts one is always 0.
  keeps({ body }) {
    const sides = body.rows('sysExchaDetailList').map(line => line.flag('exchaType'))
    refuseIf(!sides.includes(0), '请选择退回商品')
    refuseIf(!sides.includes(1), '请选择出售商品')
    const [receiveAmt, payAmt, realReceiveAmt, realPayAmt] = fields.map(field => {
      const amount = body.money(field) ?? 0
      refuseIf(amount < 0, '金额不能为负数')
      return amount
    }) as [number, number, number, number]
    return { dueAmt: receiveAmt - payAmt, paidAmt: realReceiveAmt - realPayAmt }
  },
  columns: `max(Doc.dueAmt, 0) / 1e4 AS receiveAmt, max(-Doc.dueAmt, 0) / 1e4 AS payAmt,
    max(Doc.paidAmt, 0) / 1e4 AS realReceiveAmt, max(-Doc.paidAmt, 0) / 1e4 AS realPayAmt`,
  returns: types.sale,
  owes: doc => ({ arrearsAmt: doc.dueAmt, paidAmt: doc.paidAmt }),
  earns: doc => doc.paidAmt,
  actions: {
    'Excha/PageQuery': allowed(readers, call => documentPage(call, exchange)),

    /** What customers owe by all of them together, less what they still get. */
    'Excha/PageQueryTotal': allowed(readers, call => {
      const where = asked(call, exchange, visibleDocuments(call.user))
      return call.db.one(
        sql`SELECT total(dueAmt) / 1e4 AS receiveAmt,
          total(iif(${isRefund}, -${openAmt}, ${openAmt})) / 1e4 AS openAmt
          FROM Doc WHERE ${where}`,
      )
    }),
  },
}
