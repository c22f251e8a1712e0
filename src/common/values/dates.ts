import dayjs from 'dayjs'

/** A time as the service sends it ("2026-05-01T09:30:00"), a day, milliseconds or a date. */
export type Time = string | number | Date | null | undefined

/** The local time by a pattern such as "yyyy-MM-dd HH:mm:ss"; nothing gives an empty text. */
export function dateText(time: Time, pattern = 'yyyy-MM-dd HH:mm:ss'): string {
  if (time === null || time === undefined || time === '') return ''
  const day = dayjs(time)
  return day.isValid() ? day.format(pattern.replace('yyyy', 'YYYY').replace('dd', 'DD')) : ''
}

export const now = () => dateText(Date.now())
export const today = () => dateText(Date.now(), 'yyyy-MM-dd')

/** The day so many days later, or earlier when negative. */
export const addDays = (time: Time, days: number) =>
  dayjs(time ?? undefined)
    .add(days, 'day')
    .format('YYYY-MM-DD')

/** The day so many months later; "first" and "last" give that month's first or last day. */
export function addMonths(time: Time, months: number, day?: 'first' | 'last'): string {
  const moved = dayjs(time ?? undefined).add(months, 'month')
  return (day === 'first' ? moved.startOf('month') : day === 'last' ? moved.endOf('month') : moved).format(
    'YYYY-MM-DD',
  )
}
