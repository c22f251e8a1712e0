import { mostRows, type Body } from './body.ts'
import type { Database, Row, Value } from './database.ts'
import { partsOf, wordsOf } from './words.ts'

/** The conditions of one query, with their values bound in place. */
export class Where {
  readonly #parts: string[] = []
  readonly values: Value[] = []

  constructor(condition: string, ...values: Value[]) {
    this.and(condition, ...values)
  }

  and(condition: string, ...values: Value[]): this {
    this.#parts.push(`(${condition})`)
    this.values.push(...values)
    return this
  }

  /** Adds the condition only when there is something to compare with: an empty filter means "all". */
  andIf(value: Value | undefined, condition: string): this {
    if (value === '' || value === null || value === undefined) return this
    return this.and(condition, ...Array<Value>(condition.split('?').length - 1).fill(value))
  }

  /**
   * Every part of the keyword stands in one of the columns, whatever the order, the case and the blanks: "炒锅28" finds
   * 不粘炒锅 28 cm. % and _ are letters like others.
   */
  search(keyword: string, ...columns: string[]): this {
    for (const part of partsOf(keyword)) {
      const patterns = wordsOf(part).map(word => `%${word.replace(/[\\%_]/g, '\\$&')}%`)
      const holds = (column: string) =>
        patterns.map(() => `replace(${column}, ' ', '') LIKE ? ESCAPE '\\'`).join(' AND ')
      this.and(columns.map(holds).join(' OR '), ...columns.flatMap(() => patterns))
    }
    return this
  }

  /** One of these, in the same words however many they are; where it is only one, SQLite finds the rows in their order. */
  in(column: string, list: Value[]): this {
    if (list.length === 1) return this.and(`${column} = ?`, list[0]!)
    return this.and(`${column} IN (SELECT value FROM json_each(?))`, JSON.stringify(list))
  }

  toString(): string {
    return this.#parts.join(' AND ')
  }
}

/**
 * The page that the body asks for, with the number of rows of the whole query. `selected` and `joined` are the values
 * bound in `select` and `from`.
 */
export function pageOf<T = Row>(
  db: Database,
  body: Body,
  query: {
    select: string
    selected?: Value[]
    from: string
    joined?: Value[]
    /** The part of `from` that the conditions need: rows are counted without the tables that only add columns. */
    counted?: string
    /** The number of rows, where it is known already. */
    total?: number
    where: Where
    order: string
    group?: string
  },
): { list: T[]; total: number } {
  const { select, selected = [], from, joined = [], where, order, group, counted = from } = query
  const pageSize = Math.min(Math.max(body.whole('pageSize', 15), 1), mostRows)
  const page = Math.max(body.whole('page', 1), 1)
  const condition = `WHERE ${where}${group ? ` GROUP BY ${group}` : ''}`
  // The limit keeps this a query of its own, from which SQLite leaves out every LEFT JOIN that only adds columns.
  const total =
    query.total ??
    db.value<number>(
      `SELECT count(*) FROM (SELECT 1 FROM ${counted} ${condition} LIMIT -1)`,
      ...(query.counted ? [] : joined),
      ...where.values,
    )
  if (!total) return { list: [], total }
  const list = db.all<T>(
    `SELECT ${select} FROM ${from} ${condition} ORDER BY ${order} LIMIT ? OFFSET ?`,
    ...selected,
    ...joined,
    ...where.values,
    pageSize,
    (page - 1) * pageSize,
  )
  return { list, total }
}

/** The same for rows that had to be computed all at once, such as the days of a report. */
export function pageOfRows<T>(body: Body, rows: T[]): { list: T[]; total: number } {
  const pageSize = Math.max(body.whole('pageSize', 15), 1)
  const from = (Math.max(body.whole('page', 1), 1) - 1) * pageSize
  return { list: rows.slice(from, from + pageSize), total: rows.length }
}

/** The order that the body asks for, out of those on offer: a column name from outside never reaches the query. */
export function orderOf(body: Body, orders: Record<string, string>, otherwise: string): string {
  const asked = body.text('sortOrder')
  const column = Object.hasOwn(orders, asked) ? orders[asked] : undefined
  return column
    ? `${column} ${body.text('sortType').toLowerCase() === 'asc' ? 'ASC' : 'DESC'}, ${otherwise}`
    : otherwise
}
