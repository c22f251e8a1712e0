/*
 * Describes incoming goods that have no partner, so it sets neither debt nor cash effects, only a
 * priced stock move.
 */
import { types } from '../../recordTypes.ts'
import type { DocumentKind } from '../kind.ts'

/** Goods come in without a purchase: samples, gifts, finds. */
export const stockIn: DocumentKind = {
  type: types.stockIn,
  name: 'Instorage',
  id: 'instorageId',
  code: 'instorageCode',
  date: 'instorageDate',
  right: 'stockIn',
  isBought: true,
  writtenAnew: '重新开单',
  warehouses: ['warehouseId'],
  amounts: { goodsAmt: 'inAmt' },
  subType: 'typeId',
  storageType: 1,
  lines: {
    list: 'sysInstorageDetailList',
    count: 'inCount',
    price: 'inPrice',
    amt: 'inAmt',
    // Marked as priced, like a purchase, so each line carries its inPrice.
    moves: () => [{ way: 'in', priced: true }],
  },
}
