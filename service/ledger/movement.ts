/*
 * A count knows of what had moved before it. An example, in a shop where 30 bottles lie:
 *
 * 09:00  10 are sold. They leave now (`movedAt`; no two times are the same: `moment.ts`), and the books say 20.
 * 10:00  Somebody counts 26 (`countedAt`). So 6 are found.
 * 11:00  The sale is made void. Only the shop knows what became of its goods, and is asked (`whenMoved.ts`):
 *
 *        stands  It was a slip of the pen. The books should have said 30 at 10:00, so that 4 were lost instead
 *                (`counted.ts`), and 26 lie there. The right sale may take its place (`places.ts`): then its goods left at
 *                09:00, too.
 *        moves   The customer brings them back now (`backAt`). The 6 stay found, and 36 lie there.
 *
 * `stock.ts` writes it down.
 */

import type { AfterCount } from '../action.ts'
import { types } from '../recordTypes.ts'

/** In main units, 1/10000: in is positive, out negative. */
export interface Movement {
  skuId: string
  warehouseId: string
  count: number
  /** What the goods cost that come in; left out, they come in at the average of the moment. */
  inAmt?: number | null
  expiryId?: string | null
  lineId?: number | null
  /** For kinds whose two sides carry numbers of their own. */
  type?: number
  /** When the goods were counted whose difference it is. */
  countedAt?: string | null
}

export type Place = Pick<Movement, 'skuId' | 'warehouseId' | 'expiryId'>

/** Stock is found to have been another one since a moment: so much more, or less below 0. */
export interface Change extends Place {
  count: number
  movedAt: string
  /** Of a count that is itself the change: another one may have been saved after it with the same look at the books. */
  countedLineId?: number | null
}

/** The document behind a movement; opening stock has none, and no date, so that it comes before everything else. */
export interface Source {
  companyId: string
  docId: string | null
  type: number
  busiDate: string
  /** Somebody picked a past day: its goods moved then. */
  isOfPastDay?: boolean
  /** The goods are announced or held back, and move when the document is stocked. */
  isWaiting: boolean
  /** Less may be found than is promised to customers: what lies there is what lies there. */
  isCounted?: true
  /** What comes in is what just left another warehouse. */
  isTransfer?: true
  /** What comes in is often on the shelf, and counted, before it is typed. */
  comesBefore?: true
  /** The void document whose place it may take: its goods moved when those did. */
  former?: Earlier
  /** What the user says where its goods were counted since. */
  answer?: AfterCount
}

export const openingStock = (companyId: string): Source => ({
  companyId,
  docId: null,
  type: types.product,
  busiDate: '',
  isWaiting: false,
})

export type Decided = Exclude<AfterCount, 'ask'>

/** Goods may have moved before anybody writes that down. */
export interface Earlier {
  /** Since when those of a place may be gone, or there; '' for those that move only now. */
  since: (place: Place) => string
  /** The answer that is offered first. */
  usual: Decided
  /** They had moved, as far as nobody has counted them since. */
  isTold?: boolean
  /** The void bill whose place a new one may take, by its number. */
  instead?: string
  /** The copy that may take the place of a bill that is made void, and what it moved; '' is the time of what waits. */
  copy?: { docId: string; code: string; moves: Change[] }
}
