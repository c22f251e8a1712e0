import { mostRows, type Body } from './body.ts'
import type { Database, Row } from './database.ts'
import { among, raw, Sql, sql, type Value } from './sql.ts'
import { partsOf, wordsOf } from './words.ts'

/** The conditions of one query. */
export class Where extends Sql {
  constructor({ text, values }: Sql) {
    super(`(${text})`, [...values])
  }

  and({ text, values }: Sql): this {
    this.text += ` AND (${text})`
    this.values.push(...values)
    return this
  }

  /** Adds the condition only when there is something to compare with: an empty filter means "all". */
  andIf(condition: Sql): this {
    return condition.values.some(value => value === '' || value === null) ? this : this.and(condition)
  }

  /** In the days that the body asks for: "T" comes before "U", so the last one is whole. */
  days(body: Body, column: string): this {
    const [first, last] = ['busiDateStart', 'busiDateEnd'].map(field => body.text(field).slice(0, 10))
    return this.andIf(sql`${raw(column)} >= ${first!}`).andIf(sql`${raw(column)} < ${last!} || 'U'`)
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
      const values = columns.flatMap(() => patterns)
      this.and(new Sql(columns.map(holds).join(' OR '), values))
    }
    return this
  }

  /** One of these, in the same words however many they are; where it is only one, SQLite finds the rows in their order. */
  in(column: string, list: Value[]): this {
    return this.and(
      list.length === 1 ? sql`${raw(column)} = ${list[0]!}` : sql`${raw(column)} IN ${among(list)}`,
    )
  }
}

/** The page that the body asks for, with the number of rows of the whole query. */
export function pageOf<T = Row>(
  db: Database,
  body: Body,
  query: {
    select: Sql
    from: Sql
    /** The part of `from` that the conditions need: rows are counted without the tables that only add columns. */
    counted?: Sql
    /** The number of rows, where it is known already. */
    total?: number
    where: Where
    order: Sql
    group?: Sql
  },
): { list: T[]; total: number } {
  const { select, from, where, order, group, counted = from } = query
  const pageSize = Math.min(Math.max(body.whole('pageSize', 15), 1), mostRows)
  const page = Math.max(body.whole('page', 1), 1)
  const condition = group ? sql`WHERE ${where} GROUP BY ${group}` : sql`WHERE ${where}`
  // The limit keeps this a query of its own, from which SQLite leaves out every LEFT JOIN that only adds columns.
  const total =
    query.total ??
    db.value<number>(sql`SELECT count(*) FROM (SELECT 1 FROM ${counted} ${condition} LIMIT -1)`)
  if (!total) return { list: [], total }
  const list = db.all<T>(
    sql`SELECT ${select} FROM ${from} ${condition} ORDER BY ${order} LIMIT ${pageSize} OFFSET ${(page - 1) * pageSize}`,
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
export function orderOf(body: Body, orders: Record<string, string>, otherwise: string): Sql {
  const asked = body.text('sortOrder')
  const column = Object.hasOwn(orders, asked) ? orders[asked] : undefined
  const way = body.text('sortType').toLowerCase() === 'asc' ? 'ASC' : 'DESC'
  return raw(column ? `${column} ${way}, ${otherwise}` : otherwise)
}
