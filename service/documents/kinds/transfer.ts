import { types } from '../../recordTypes.ts'
import type { DocumentKind } from '../kind.ts'

/** Goods move from one warehouse to another and stay what they are worth; the way may cost a fee. */
export const transfer: DocumentKind = {
  type: types.transfer,
  name: 'Trans',
  id: 'transId',
  code: 'transCode',
  date: 'transDate',
  right: 'transfer',
  warehouses: ['outWarehouseId', 'inWarehouseId'],
  isTransfer: true,
  crossesStores: true,
  amounts: { otherFee: 'otherFee' },
  stocked: { field: 'outStatus', action: 'BatchOutStorage', done: '单据已出库' },
  lines: {
    list: 'sysTransDetailList',
    count: 'transCount',
    moves: () => [
      { way: 'out', type: types.transferOut },
      { way: 'in', type: types.transferIn, there: true },
    ],
  },
  earns: doc => -doc.otherFee,
}
