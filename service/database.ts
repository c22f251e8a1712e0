import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync, type StatementSync } from 'node:sqlite'
import { refuseIf } from './refusal.ts'
import { raw, Sql, sql, type Value } from './sql.ts'
import type { Tables } from './tables.ts'

// Rows are as wide as their query; the action that asks names the columns.
export type Row = Record<string, any> // eslint-disable-line @typescript-eslint/no-explicit-any

const filled = (columns: object): Record<string, Value> =>
  Object.fromEntries(Object.entries(columns).filter(([, value]) => value !== undefined))

/** Some of a table's columns; what is undefined is left out. */
export type Columns<Table extends keyof Tables> = {
  [Name in keyof Tables[Table]]?: Tables[Table][Name] | undefined
}

const mostStatements = 1000

/** One SQLite file. Statements are prepared once; all work runs in `read` or `write`, which may be nested. */
export class Database {
  readonly #file: DatabaseSync
  readonly #statements = new Map<string, StatementSync>()

  constructor(path: string) {
    // Another process on the same file, such as a second start, is waited for.
    this.#file = new DatabaseSync(path, { timeout: 5000 })
    // FULL: what was answered as saved is on the disk, whatever happens to the process or the machine.
    this.#file.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = OFF')
    // Lists of all goods jump about in the file, and SQLite's own cache holds but 2 MB of it. Not mapped into memory:
    // whenever another process has written, the whole map is laid anew, and 200 people wait for that.
    this.#file.exec('PRAGMA cache_size = -65536')
    this.#prepareTables()
    this.#file.exec('PRAGMA foreign_keys = ON')
  }

  all<T = Row>({ text, values }: Sql): T[] {
    return this.#prepare(text).all(...values) as T[]
  }

  one<T = Row>({ text, values }: Sql): T | undefined {
    return this.#prepare(text).get(...values) as T | undefined
  }

  /** The first column of the first row, for sums and counts. */
  value<T = number>(query: Sql): T {
    const row = this.one(query)
    return (row ? Object.values(row)[0] : null) as T
  }

  /** Runs a statement and tells how many rows it changed. */
  run({ text, values }: Sql): number {
    return Number(this.#prepare(text).run(...values).changes)
  }

  insert<Table extends keyof Tables>(table: Table, columns: Columns<Table>): void {
    const record = filled(columns)
    const names = Object.keys(record)
    const text = `INSERT INTO ${table} (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`
    this.run(new Sql(text, Object.values(record)))
  }

  /** Changes the named columns of one company's record; undefined leaves a column as it is. */
  update<Table extends keyof Tables>(table: Table, columns: Columns<Table>, key: Columns<Table>): number {
    const [changes, record] = [filled(columns), filled(key)]
    const equal = (columns: Record<string, Value>, separator: string) =>
      new Sql(
        Object.keys(columns)
          .map(name => `${name} = ?`)
          .join(separator),
        Object.values(columns),
      )
    const where = equal(record, ' AND ')
    if (!Object.keys(changes).length)
      return this.value(sql`SELECT count(*) FROM ${raw(table)} WHERE ${where}`)
    return this.run(sql`UPDATE ${raw(table)} SET ${equal(changes, ', ')} WHERE ${where}`)
  }

  /** Answers a question from one state of the books. It waits for nobody, nobody waits for it, and it changes nothing. */
  read<T>(work: () => T): T {
    const isWithin = this.#file.isTransaction
    this.#file.exec(isWithin ? 'PRAGMA query_only = ON' : 'PRAGMA query_only = ON; BEGIN')
    try {
      return work()
    } finally {
      // Where the disk is full, SQLite has ended it already; the next save has to go through all the same.
      if (!isWithin && this.#file.isTransaction) this.#file.exec('COMMIT')
      this.#file.exec('PRAGMA query_only = OFF')
    }
  }

  /** All or nothing. One writes at a time, and the others wait for him. */
  write<T>(work: () => T): T {
    if (this.#file.isTransaction) return work()
    this.#file.exec('BEGIN IMMEDIATE')
    try {
      const result = work()
      this.#file.exec('COMMIT')
      return result
    } catch (cause) {
      if (this.#file.isTransaction) this.#file.exec('ROLLBACK')
      throw cause
    }
  }

  close(): void {
    this.#statements.clear()
    this.#file.close()
  }

  #prepare(text: string): StatementSync {
    let statement = this.#statements.get(text)
    if (!statement) {
      // Searches and filters ask in ever new words, and each question takes some 50 KB to remember.
      if (this.#statements.size === mostStatements) this.#statements.clear()
      this.#statements.set(text, (statement = this.#file.prepare(text)))
    }
    return statement
  }

  /**
   * A new file gets the tables as `schema` describes them, a file for each room. Books that are there already are brought up
   * to them by `schema/changes`, in the order of their numbers; SQLite's `user_version` is the last one that they have seen.
   * So whoever changes a table says it in both places. References are not enforced meanwhile, so that a table can be laid
   * anew under the rows that name it.
   */
  #prepareTables(): void {
    const folder = join(import.meta.dirname, 'schema')
    const filesIn = (path: string) => readdirSync(path).filter(name => name.endsWith('.sql'))
    const run = (path: string) => this.#file.exec(readFileSync(path, 'utf8'))
    const changes = filesIn(join(folder, 'changes')).sort()
    // Of two that were merged with one number, books that have seen the first would never see the other.
    const misnumbered = changes.find((name, before) => parseInt(name) !== before + 1)
    if (misnumbered) throw new Error(`schema/changes/${misnumbered} does not have the next number`)
    this.write(() => {
      const isNew = !this.one(sql`SELECT 1 FROM sqlite_schema`)
      const seen = this.value(sql`PRAGMA user_version`)
      if (isNew) for (const name of filesIn(folder)) run(join(folder, name))
      else {
        // The test versions noted their changes by name, the last one all of these.
        const isEarly = !seen && !this.one(sql`SELECT 1 FROM Migration WHERE name = '250-who-comes-in.sql'`)
        refuseIf(
          isEarly,
          '数据来自更早的测试版，本版本打不开。数据没有改动：请先用上一版启动一次，再启动本版本',
        )
        refuseIf(
          seen > changes.length,
          '数据来自更新的版本，本版本打不开。数据没有改动：请更新本程序后再启动',
        )
        for (const name of changes.slice(seen)) run(join(folder, 'changes', name))
      }
      if (seen !== changes.length) this.#file.exec(`PRAGMA user_version = ${changes.length}`)
    })
  }
}
