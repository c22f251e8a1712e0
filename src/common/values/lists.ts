/** The records in groups that share a value, each group where its first record stood: a list's rows by day. */
export function groupBy<T>(list: T[], valueOf: (record: T) => string): Record<string, T[]> {
  const groups: Record<string, T[]> = {}
  for (const record of list) (groups[valueOf(record)] ??= []).push(record)
  return groups
}
