/** The company's time zone, wherever the machine stands. An unknown name stops the service at its start. */
const timeZone = process.env.TIME_ZONE || 'Asia/Shanghai'

/** Swedish writes times as we keep them: "2026-05-01 09:30:00". Made once, since that is the slow part. */
const clock = new Intl.DateTimeFormat('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'medium' })

/** The shop's wall clock: "yyyy-MM-ddTHH:mm:ss". */
export const now = (at = new Date()) => clock.format(at).replace(' ', 'T')

/** Today as the shop's clock has it: "yyyy-MM-dd". */
export const today = (at?: Date) => now(at).slice(0, 10)

let last = 0

/** The same to the last fraction, so that of two moments one is always the earlier: "2026-05-01T09:30:00.000001". */
export function moment(): string {
  last = Math.max(last + 1, Date.now() * 1000)
  return `${now(new Date(last / 1000))}.${String(last % 1_000_000).padStart(6, '0')}`
}

/** A date that somebody chose. Where the phone doesn't tell whether he did, its clock may be some minutes slow. */
export const isPast = (date: string) => date < now(new Date(Date.now() - 5 * 60_000))
