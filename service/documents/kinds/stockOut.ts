import { types } from '../../recordTypes.ts'
import type { DocumentKind } from '../kind.ts'

/** Goods leave without a sale: samples, own use, breakage. They cost what they cost on average. */
export const stockOut: DocumentKind = {
  type: types.stockOut,
  name: 'Outstorage',
  id: 'outstorageId',
  code: 'outstorageCode',
  date: 'outstorageDate',
  right: 'stockOut',
  warehouses: ['warehouseId'],
  amounts: {},
  subType: 'typeId',
  storageType: 2,
  lines: { list: 'sysOutstorageDetailList', count: 'outCount', moves: () => [{ way: 'out' }] },
}
