/** The company's time zone, wherever the machine stands. An unknown name stops the service at its start. */
const timeZone = process.env.TIME_ZONE || 'Asia/Shanghai'

/** Swedish writes times as we keep them: "2026-05-01 09:30:00". Made once, since that is the slow part. */
const clock = new Intl.DateTimeFormat('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'medium' })

/** The shop's wall clock: "yyyy-MM-ddTHH:mm:ss". */
export const now = (at = new Date()) => clock.format(at).replace(' ', 'T')

/** Today as the shop's clock has it: "yyyy-MM-dd". */
export const today = (at?: Date) => now(at).slice(0, 10)

export const weekAgo = () => now(new Date(Date.now() - 7 * 24 * 3_600_000))

/** A date that somebody chose. Where the phone doesn't tell whether he did, its clock may be some minutes slow. */
export const isPast = (date: string) => date < now(new Date(Date.now() - 5 * 60_000))
