/*
 * Checks the SQLite schema from three sides: its columns as TypeScript types, older books brought
 * up to it, and the indexes behind its references. The first test reads the tables of a fresh
 * in-memory database and compares the text it builds with the tables.ts snapshot. The second has
 * `lastTested` turn a new file back into an older one, reopens it through `Database`, whose
 * constructor does the upgrade, and compares the outcome with new books through `tablesOf`. The
 * last asks the schema for references that no index starts with.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, onTestFinished, test } from 'vitest'
import { scale } from './body.ts'
import { Database } from './database.ts'
import { raw, sql } from './sql.ts'

/**
 * A column type missing here would come out as the word undefined in the snapshot, since indexing
 * a Record<string, string> raises no compile error.
 */
const types: Record<string, string> = { INTEGER: 'number', REAL: 'number', TEXT: 'string' }

test('tables.ts tells the columns of every table', async () => {
  const db = new Database(':memory:')
  const tables = db.all<{ name: string }>(
    sql`SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%' ORDER BY name`,
  )
  // The columns of a primary key hold something, also where nobody says so.
  const columnsOf = (table: string) =>
    db
      .all(sql`SELECT name, type, "notnull" OR pk AS isFilled FROM pragma_table_info(${table})`)
      .map(({ name, type, isFilled }) => `    ${name}: ${types[type]}${isFilled ? '' : ' | null'}\n`)
  const lines = tables.map(({ name }) => `  ${name}: {\n${columnsOf(name).join('')}  }\n`)
  await expect(
    '// Written from the schema: `npx vitest run service/tables.test.ts -u` does it anew.\n\n' +
      `/** The columns of each table, as rows are written. */\nexport interface Tables {\n${lines.join('')}}\n`,
  ).toMatchFileSnapshot('tables.ts')
})

/** The books of the last version that noted its changes by name. */
function lastTested(path: string) {
  new Database(path).close()
  const kept = new DatabaseSync(path)
  // Renaming a column also rewrites the indexes and triggers that use it. Foreign keys go off
  // before the inserts because the empty ids point at no rows.
  kept.exec(`PRAGMA user_version = 0;
    CREATE TABLE Migration (name TEXT PRIMARY KEY) WITHOUT ROWID;
    INSERT INTO Migration VALUES ('250-who-comes-in.sql');
    ALTER TABLE Doc RENAME COLUMN tryId TO sentHash;
    ALTER TABLE Doc RENAME COLUMN formId TO sentBy;
    ALTER TABLE NewRecord RENAME COLUMN formId TO newId;
    ALTER TABLE Session RENAME COLUMN tryId TO doneHash;
    ALTER TABLE Session ADD COLUMN doneTime INTEGER;
    PRAGMA foreign_keys = OFF;
    INSERT INTO Doc (docId, companyId, type, code, busiDate, branchId, busiUserId, createUserId, createTime)
    VALUES ('sand', '', 0, '', '', '', '', '', '');
    INSERT INTO DocLine (docId, productId, skuId, productName, count, ratio)
    VALUES ('sand', '', '', '', 100 * 10000, 1000000 * 10000);
    UPDATE Doc SET lineCount = 100000000 * 100000000`)
  return kept
}

test('kept books get the tables that new ones have; others are left as they are, with a sentence', () => {
  const folder = mkdtempSync(join(tmpdir(), 'karvo-unit-'))
  const path = join(folder, 'kept.db')
  const kept = lastTested(path)
  const [changed, made] = [new Database(path), new Database(':memory:')]
  onTestFinished(() => {
    // Closing comes first, as some systems refuse to delete a file that is still open.
    for (const db of [kept, changed, made]) db.close()
    rmSync(folder, { recursive: true })
  })
  expect(tablesOf(changed)).toEqual(tablesOf(made))
  // A hundred tons by the gram, which that version wrote and could not read.
  expect(changed.value(sql`SELECT lineCount FROM Doc`)).toBe(100_000_000 * scale)
  kept.exec('PRAGMA user_version = 99')
  expect(() => new Database(path)).toThrow('请更新本程序后再启动')
  // This time Migration holds no row, so opening must fail, and user_version must still be 0
  // afterwards.
  kept.exec('PRAGMA user_version = 0; CREATE TABLE Migration (name TEXT PRIMARY KEY) WITHOUT ROWID')
  expect(() => new Database(path)).toThrow('请先用上一版启动一次')
  expect(kept.prepare('PRAGMA user_version').get()).toEqual({ user_version: 0 })
})

test('whatever belongs to a document or a line is found by it: drafts are written anew each time they are saved', () => {
  const db = new Database(':memory:')
  // seqno 0 is the first column of an index. One on (type, docId) does not count for docId, as its
  // entries are not ordered by docId.
  const unfound = db.all(
    sql`SELECT t.name || '.' || owner."from" AS name FROM sqlite_schema t, pragma_foreign_key_list(t.name) owner
      WHERE t.type = 'table' AND owner."table" IN ('Doc', 'DocLine') AND NOT EXISTS (
        SELECT 1 FROM pragma_index_list(t.name) i, pragma_index_info(i.name) c
        WHERE c.seqno = 0 AND c.name = owner."from")`,
  )
  db.close()
  expect(unfound).toEqual([])
})

/** Every table with its columns, and the text of every index, trigger and view without its comments. */
function tablesOf(db: Database) {
  // Comments go before the whitespace is folded: `.` stops at a line break, so on a single line
  // the first `--` would swallow everything after it.
  const plain = (text: string) => text.replace(/--.*/g, '').replace(/\s+/g, ' ').trim()
  const all = db.all<{ type: string; name: string; text: string | null }>(
    sql`SELECT type, name, sql AS text FROM sqlite_schema ORDER BY type, name`,
  )
  return Object.fromEntries(
    all.map(({ type, name, text }) => [
      `${type} ${name}`,
      type === 'table'
        ? ['table_list', 'table_xinfo', 'foreign_key_list'].map(told =>
            db.all(sql`SELECT * FROM pragma_${raw(told)}(${name})`),
          )
        : text && plain(text),
    ]),
  )
}
