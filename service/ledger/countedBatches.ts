/** So many of each batch, and of what lies in none. */
export type Batches = Map<string | null, number>

interface Part {
  expiryId?: string | null
  count: number
}

export const byBatch = (parts: Part[]): Batches =>
  parts.reduce(
    (batches, { expiryId = null, count }) => batches.set(expiryId, (batches.get(expiryId) ?? 0) + count),
    new Map<string | null, number>(),
  )

export const sumOf = (parts: Pick<Part, 'count'>[]) => parts.reduce((sum, { count }) => sum + count, 0)

/**
 * What a count has found of each batch, or lost below 0, once its books turn out to have said so much more of some. What
 * it had seemed to find the other way is made up for first, of the batch that changed before others; the rest is of the
 * batch that the count names, or else of the one that changed. No batch loses more than `heldIn` it.
 */
export function foundAnew(
  found: Batches,
  changed: Batches,
  named: string | null,
  heldIn: (expiryId: string) => number,
): Batches {
  const anew = new Map(found)
  const foundOf = (expiryId: string | null) => anew.get(expiryId) ?? 0
  for (const [batch, count] of changed) {
    let open = -count
    const find = (expiryId: string | null, most = Infinity) => {
      const left =
        expiryId && open < 0 ? heldIn(expiryId) + foundOf(expiryId) - (found.get(expiryId) ?? 0) : Infinity
      const part = Math.sign(open) * Math.min(Math.abs(open), most, Math.max(0, left))
      anew.set(expiryId, foundOf(expiryId) + part)
      open -= part
    }
    for (const expiryId of new Set([batch, ...anew.keys()]))
      if (foundOf(expiryId) * open < 0) find(expiryId, Math.abs(foundOf(expiryId)))
    if (named) find(named)
    anew.set(batch, foundOf(batch) + open)
  }
  return anew
}
