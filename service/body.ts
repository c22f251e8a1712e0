import { seen } from '../rules/text.ts'
import { Refusal } from './refusal.ts'

type Json = null | boolean | number | string | Json[] | { [name: string]: Json }

const longText = 500
const plain = (value: unknown) => seen(String(value)).trim()

/** Amounts and counts are kept as whole numbers of 1/10000, so that sums are exact. */
export const scale = 10_000
/** An amount to the cent, half a cent up; below 0 as much as above. */
export const toCents = (amount: number) => Math.sign(amount) * Math.round(Math.abs(amount) / 100) * 100
const largest = 100_000_000_000
/** A whole warehouse can be counted, and asked for, at once. */
export const mostRows = 5000

/**
 * What a client sent, read field by field. Absent, null and "" mean the same: nothing given.
 * Numbers arrive as numbers or as text; anything of another shape is refused.
 */
export class Body {
  readonly #fields: Record<string, Json>

  constructor(fields: unknown = {}) {
    if (fields === null) fields = {}
    if (typeof fields !== 'object' || Array.isArray(fields)) throw new Refusal('请求格式不正确')
    this.#fields = fields as Record<string, Json>
  }

  /** Whether the field was sent at all: updates change only what they name. */
  has(name: string): boolean {
    return Object.hasOwn(this.#fields, name)
  }

  /**
   * What a form says of a record, by columns. A new record takes every field, a saved one keeps what is not sent: that may
   * have been changed on another phone since this form was opened.
   */
  said<Fields extends Record<string, () => unknown>>(isNew: boolean, read: Fields) {
    const sent = Object.entries(read).filter(([name]) => isNew || this.has(name))
    return Object.fromEntries(sent.map(([name, value]) => [name, value()])) as {
      [Name in keyof Fields]?: ReturnType<Fields[Name]>
    }
  }

  /** All that was sent but some fields, as one text. */
  without(...names: string[]): string {
    return JSON.stringify({ ...this.#fields, ...Object.fromEntries(names.map(name => [name, undefined])) })
  }

  /**
   * A change to a saved record as the whole record: what was not sent stays. So does a figure that came back as nothing,
   * since its sender could not see it.
   */
  over(saved: object): Body {
    const sent = Object.entries(this.#fields).filter(
      ([name, value]) => value !== null || typeof (saved as Record<string, Json>)[name] !== 'number',
    )
    return new Body({ ...saved, ...Object.fromEntries(sent) })
  }

  text(name: string, longest = longText): string {
    const value = this.#fields[name] ?? ''
    if (typeof value === 'object') throw wrong(name)
    const text = plain(value)
    if (text.length > longest) throw new Refusal(`内容过长，最多${longest}个字`, '', name)
    return text
  }

  /** A text that an update may leave out: undefined keeps the stored one. */
  textIfSent(name: string, longest = longText): string | undefined {
    return this.has(name) ? this.text(name, longest) : undefined
  }

  /** A password or code, exactly as typed. */
  secret(name: string): string {
    const value = this.#fields[name] ?? ''
    if (typeof value !== 'string' || value.length > 100) throw wrong(name)
    return value
  }

  required(name: string, message: string, longest = longText): string {
    const text = this.text(name, longest)
    if (!text) throw new Refusal(message, '', name)
    return text
  }

  /** A plain number, or null when nothing was given. */
  number(name: string): number | null {
    const text = this.text(name, 40)
    if (!text) return null
    if (!/^-?\d+(\.\d+)?$/.test(text)) throw wrong(name)
    if (Math.abs(Number(text)) > largest) throw new Refusal('数字太大，请检查是否输错', '', name)
    return Number(text)
  }

  whole(name: string, otherwise = 0): number {
    const value = this.number(name) ?? otherwise
    if (!Number.isSafeInteger(value)) throw wrong(name)
    return value
  }

  flag(name: string): 0 | 1 {
    const value = this.#fields[name]
    return value === true || value === 1 || value === '1' || value === 'true' ? 1 : 0
  }

  flagIfSent(name: string): 0 | 1 | undefined {
    return this.has(name) ? this.flag(name) : undefined
  }

  /** An amount or a count in 1/10000, half up beyond the fourth decimal; null when nothing was given. */
  amount(name: string): number | null {
    const value = this.number(name)
    if (value === null) return null
    const [whole = '', decimals = ''] = this.text(name).replace('-', '').split('.')
    const digits = decimals.padEnd(5, '0')
    const size = Number(whole) * scale + Number(digits.slice(0, 4)) + (digits[4]! >= '5' ? 1 : 0)
    return value < 0 ? -size : size
  }

  /** An amount of money, to the cent: a debt of less than that could never be paid. */
  money(name: string): number | null {
    const amount = this.amount(name)
    return amount && toCents(amount)
  }

  /** A list of records; a single list field may hold at most `most` of them. */
  rows(name: string, most = mostRows): Body[] {
    return this.#few(this.#list(name), most).map(row => new Body(row))
  }

  /** A list of texts, sent as a list or joined by "," or ";". */
  texts(name: string, most = mostRows): string[] {
    const value = this.#fields[name]
    const parts = this.#few(typeof value === 'string' ? value.split(/[,;]/) : this.#list(name), most)
    if (parts.some(part => part !== null && typeof part === 'object')) throw wrong(name)
    return parts.map(part => plain(part ?? '')).filter(Boolean)
  }

  /** The lists and flags of a form as they were when it was opened. */
  get before(): Body {
    return this.part('before')
  }

  /** A record within this one. */
  part(name: string): Body {
    return new Body(this.#fields[name])
  }

  /** A list that is ticked on a form, as it is now that others may have changed it, too. */
  ticked(name: string, stored: string[], read = (form: Body) => form.texts(name)): string[] {
    return listAfter(read(this), stored, this.before.has(name) ? read(this.before) : undefined)
  }

  /** The same for flags, such as "0110": each has its place. An older app sends fewer, and the others stay. */
  flags(name: string, stored: string, separator = ''): string {
    if (!this.before.has(name)) return this.text(name)
    const places = (text: string) => text.split(separator)
    const [before, kept, now] = [places(this.before.text(name)), places(stored), places(this.text(name))]
    return now
      .map((flag, place) => (flag === before[place] ? (kept[place] ?? flag) : flag))
      .concat(kept.slice(now.length))
      .join(separator)
  }

  #list(name: string): Json[] {
    const value = this.#fields[name] ?? []
    if (!Array.isArray(value)) throw wrong(name)
    return value
  }

  #few(list: Json[], most: number): Json[] {
    if (list.length > most) throw new Refusal(`一次最多提交${most}条`)
    return list
  }
}

/**
 * A list that was changed on a form. Only what was added or taken away there since it was opened counts, and for all else
 * what is stored by now; without the list as it was before, the new one replaces what is stored.
 */
export function listAfter(now: string[], stored: string[], before?: string[]): string[] {
  const isMeant = (value: string) =>
    (before?.includes(value) === now.includes(value) ? stored : now).includes(value)
  return [...new Set([...now, ...stored])].filter(isMeant)
}

const wrong = (name: string) => new Refusal(`参数${name}的格式不正确`, '', name)
