/** The same reply without what some fields say, wherever in it they stand. */
export function hiding(fields: Set<string>, reply: unknown): unknown {
  if (Array.isArray(reply)) return reply.map(part => hiding(fields, part))
  if (typeof reply !== 'object' || !reply) return reply
  return Object.fromEntries(
    Object.entries(reply).map(([name, value]) => [name, fields.has(name) ? null : hiding(fields, value)]),
  )
}
