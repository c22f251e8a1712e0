import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { isPaidOnline } from './ready.ts'

/**
 * What an online payment has paid of the goods that leave now: at the prices of the order, whatever the bill asks for them,
 * and never more than is left of it. Null where nobody has paid yet.
 */
export function paidOnline({ db }: Pick<Call, 'db'>, order: Row, lines: Row[]): number | null {
  if (!isPaidOnline({ db }, order.docId)) return null
  const worth = lines.reduce((sum, { sourceLineId, count }) => {
    const ordered = db.one('SELECT realAmt, count FROM DocLine WHERE lineId = ?', sourceLineId)
    return sum + (ordered ? Math.round((ordered.realAmt * (count / ordered.count)) / 100) * 100 : 0)
  }, 0)
  const used = db.value<number>(
    'SELECT coalesce(sum(paidAmt), 0) FROM Doc WHERE sourceId = ? AND isWriteBack = 0',
    order.docId,
  )
  return Math.max(Math.min(worth, order.goodsAmt - used), 0)
}
