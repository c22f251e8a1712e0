import type { Body } from '../body.ts'
import { refuseIf } from '../refusal.ts'

/** Nobody has ten million of one thing, or pays that for it. Eight digits are a barcode that was scanned into the field. */
const tooMany = 10_000_000

/** A count of goods, or how many of them one unit holds; null when nothing was given. `what` names it in a refusal. */
export function piecesFrom(sent: Body, field: string, what: string): number | null {
  refuseIf(Number(sent.text(field)) >= tooMany, `${what}过大，请核对`)
  return sent.amount(field)
}

/** What one piece costs; nothing where no price was given. */
export const priceFrom = (sent: Body, field: string, what: string): number =>
  piecesFrom(sent, field, what) ?? 0
