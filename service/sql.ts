import type { SQLInputValue } from 'node:sqlite'

export type Value = SQLInputValue

/** A query or a part of one, with the values that stand in it. */
export class Sql {
  text: string
  readonly values: Value[]

  constructor(text: string, values: Value[]) {
    this.text = text
    this.values = values
  }

  /** A plain text has no place for values. */
  toString(): string {
    if (this.values.length) throw new Error(`Its values would be lost: ${this.text}`)
    return this.text
  }
}

/**
 * What is known beforehand is SQL that nobody marked, unless it is a flag: the name of a column would be looked for as a
 * text, and `7 / ${2}` is 3.5.
 */
type Constant<Part> = Part extends 0 | 1
  ? never
  : Part extends string | number
    ? Record<never, never> extends Record<Part, unknown>
      ? never
      : Part
    : never

/** Whatever stands in `${}` is a value, unless it is SQL itself: sql`SELECT * FROM Doc WHERE docId = ${id} AND ${seen}`. */
export function sql<Parts extends (Sql | Value)[]>(
  texts: TemplateStringsArray,
  ...parts: Parts & { [Nr in keyof Parts]: Constant<Parts[Nr]> extends never ? unknown : never }
): Sql {
  const values: Value[] = []
  let text = texts[0]!
  for (let i = 0; i < parts.length; i++) {
    const part = parts[i]!
    if (part instanceof Sql) {
      text += part.text
      for (const value of part.values) values.push(value)
    } else {
      text += '?'
      values.push(part)
    }
    text += texts[i + 1]
  }
  return new Sql(text, values)
}

/** SQL as it is written, for what is known beforehand: raw`iif(type = ${types.sale}, amt, 0)`, raw(table), raw(columns). */
export const raw = (
  text: TemplateStringsArray | string | number | readonly (string | number)[],
  ...parts: unknown[]
) => new Sql(typeof text === 'object' && 'raw' in text ? String.raw(text, ...parts) : `${text}`, [])

/** The values of a list: `skuId IN ${among(skuIds)}`, in the same words however many they are. */
export const among = (list: Value[]): Sql => sql`(SELECT value FROM json_each(${JSON.stringify(list)}))`
