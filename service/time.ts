const two = (value: number) => String(value).padStart(2, '0')

/** Today as the shop's clock has it: "yyyy-MM-dd". */
export function today(at = new Date()): string {
  return `${at.getFullYear()}-${two(at.getMonth() + 1)}-${two(at.getDate())}`
}

/** The shop's wall clock: "yyyy-MM-ddTHH:mm:ss". */
export function now(at = new Date()): string {
  return `${today(at)}T${two(at.getHours())}:${two(at.getMinutes())}:${two(at.getSeconds())}`
}
