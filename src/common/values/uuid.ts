/**
 * An id for a record that the service does not know yet. Made by hand, as `crypto.randomUUID` is missing where the
 * app is opened by a plain address in the shop's own network.
 */
export function UUID(): string {
  const random = crypto.getRandomValues(new Uint8Array(36))
  return '10000000-1000-4000-8000-100000000000'.replace(/[018]/g, (digit, at: number) =>
    (Number(digit) ^ (random[at]! & (15 >> (Number(digit) / 4)))).toString(16),
  )
}
