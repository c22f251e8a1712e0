const day = 86_400_000

/** The full days that a batch can still be sold; below 1 it has expired. The last day before its date does not count. */
export function daysRemain(overdueDate: string | null, today: string): number {
  const left = (Date.parse(overdueDate?.slice(0, 10) ?? '') - Date.parse(today)) / day
  return left > 0 ? left - 1 : -1
}
