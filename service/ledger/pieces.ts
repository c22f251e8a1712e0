import { scale } from '../body.ts'

/** A count in main units. Of 31 bottles a box of 12 is told as 2.5833, which are still 31. */
export function pieces(count: number, ratio: number): number {
  const exact = (count * ratio) / scale
  const whole = Math.round(exact / scale) * scale
  return Math.abs(exact - whole) <= ratio / scale / 2 ? whole : Math.round(exact)
}
