/** The records in groups that share a value, each group where its first record stood: a list's rows by day. */
export function groupBy<T>(list: T[], valueOf: (record: T) => string): Record<string, T[]> {
  const groups: Record<string, T[]> = {}
  for (const record of list) (groups[valueOf(record)] ??= []).push(record)
  return groups
}

/** What was changed on a form, and nothing else: a colleague may have changed the rest of the record meanwhile. */
export const changesOf = <Fields extends object>(before: Partial<Fields>, now: Fields): Partial<Fields> =>
  Object.fromEntries(
    Object.entries(now).filter(([field, value]) => !isSame(value, before[field as keyof Fields])),
  ) as Partial<Fields>

/** What was sent without an answer may be kept or not: it counts as changed, also where the user goes back to what it was. */
export function unsure<Fields extends object>(before: Partial<Fields>, sent: Fields): Partial<Fields> {
  const changed = changesOf(before, sent)
  return Object.fromEntries(Object.entries(before).filter(([name]) => !(name in changed))) as Partial<Fields>
}

const isSame = (now: unknown, before: unknown) =>
  now === before || (Array.isArray(now) && Array.isArray(before) && now.join() === before.join())
