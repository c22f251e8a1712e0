import { types } from '../../recordTypes.ts'
import type { DocumentKind } from '../kind.ts'

/** Goods are made out of others, or taken apart: the sources leave at what they cost, the results come in at a price. */
export const assembly: DocumentKind = {
  type: types.assembly,
  name: 'Assembly',
  id: 'assemblyId',
  code: 'assemblyCode',
  date: 'assemblyDate',
  right: 'assembly',
  isBought: true,
  warehouses: ['oriWarehouseId', 'newWarehouseId'],
  amounts: {},
  lines: {
    list: 'sysAssemblyDetailList',
    count: 'productCount',
    price: 'price',
    side: 'detailType',
    unpriced: ({ side }) => !side,
    moves: ({ side }) =>
      side
        ? [{ way: 'in', type: types.assemblyIn, there: true, priced: true }]
        : [{ way: 'out', type: types.assemblyOut }],
  },
}
