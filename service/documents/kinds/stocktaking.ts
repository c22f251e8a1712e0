import { allowed } from '../../action.ts'
import type { DocumentKind } from '../kind.ts'
import { replaceDocument, saveDocument } from '../save.ts'

/**
 * Goods are counted. What the books gain or lose is the difference to what they said when the goods were counted, so
 * that what is sold meanwhile is neither lost nor counted twice. A draft moves nothing and is written anew in its place.
 */
export const stocktaking: DocumentKind = {
  type: 400,
  name: 'Invtak',
  id: 'invtakId',
  code: 'invtakCode',
  date: 'invtakDate',
  right: '30007',
  warehouses: ['warehouseId'],
  counts: true,
  amounts: {},
  lines: {
    list: 'sysInvtakDetailList',
    count: 'realCount',
    batches: sent => [...sent.rows('lostExpiry'), ...sent.rows('surplusExpiry')][0],
    serials: { ids: 'lostSerialid', numbers: 'surplusSerialno' },
    keeps: sent => ({
      bookCount: sent.amount('currentCount') ?? 0,
      found: JSON.stringify({
        lostSerialid: sent.texts('lostSerialid'),
        surplusSerialno: sent.texts('surplusSerialno'),
      }),
    }),
    moves({ count, bookCount }) {
      if (count < bookCount) return [{ way: 'out', type: 402, count: bookCount - count }]
      return count > bookCount ? [{ way: 'in', type: 401, count: count - bookCount }] : []
    },
  },
  keeps: ({ body }) => ({ isDraft: body.flag('editStatus') ? 0 : 1 }),
  replaced: ({ isDraft }) => !isDraft && '盘点单已完成，不可修改',
  columns: '1 - Doc.isDraft AS editStatus',
  actions: {
    'Invtak/Save': allowed('30007A', call =>
      (call.body.text('invtakId') ? replaceDocument : saveDocument)(call, stocktaking),
    ),
  },
}
