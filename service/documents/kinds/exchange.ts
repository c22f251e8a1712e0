import { customer, type DocumentKind } from '../kind.ts'

/** A customer changes goods for others, and the difference is paid: by him, or to him. */
export const exchange: DocumentKind = {
  type: 250,
  name: 'Excha',
  id: 'exchaId',
  code: 'exchaCode',
  date: 'exchaDate',
  right: '10007',
  partner: customer,
  warehouses: ['outWarehouseId', 'inWarehouseId'],
  amounts: {},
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
  keeps: ({ body }) => ({
    dueAmt: (body.amount('receiveAmt') ?? 0) - (body.amount('payAmt') ?? 0),
    paidAmt: (body.amount('realReceiveAmt') ?? 0) - (body.amount('realPayAmt') ?? 0),
  }),
  columns: `max(Doc.dueAmt, 0) / 1e4 AS receiveAmt, max(-Doc.dueAmt, 0) / 1e4 AS payAmt,
    max(Doc.paidAmt, 0) / 1e4 AS realReceiveAmt, max(-Doc.paidAmt, 0) / 1e4 AS realPayAmt`,
  owes: doc => ({ arrearsAmt: doc.dueAmt, paidAmt: doc.paidAmt }),
  earns: doc => doc.paidAmt,
}
