import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { gunzipSync } from 'node:zlib'
import { expect, onTestFinished, test } from 'vitest'
import { Database } from './database.ts'

const types: Record<string, string> = { INTEGER: 'number', REAL: 'number', TEXT: 'string' }

test('tables.ts tells the columns of every table', async () => {
  const db = new Database(':memory:')
  const tables = db.all<{ name: string }>(
    `SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%' ORDER BY name`,
  )
  const columnsOf = (table: string) =>
    db
      .all(
        // The columns of a primary key hold something, also where nobody says so.
        `SELECT name, type, "notnull" OR pk AS isFilled FROM pragma_table_info(?)`,
        table,
      )
      .map(({ name, type, isFilled }) => `    ${name}: ${types[type]}${isFilled ? '' : ' | null'}\n`)
  const lines = tables.map(({ name }) => `  ${name}: {\n${columnsOf(name).join('')}  }\n`)
  await expect(
    '// Written from the schema: `npx vitest run service/tables.test.ts -u` does it anew.\n\n' +
      `/** The columns of each table, as rows are written. */\nexport interface Tables {\n${lines.join('')}}\n`,
  ).toMatchFileSnapshot('tables.ts')
})

test('the books of the first version get the tables that new ones have', () => {
  const folder = mkdtempSync(join(tmpdir(), 'karvo-unit-'))
  const path = join(folder, 'first.db')
  writeFileSync(path, gunzipSync(readFileSync('service/schema/changes/first.db.gz')))
  const kept = new DatabaseSync(path, { enableForeignKeyConstraints: false })
  // What each had long been, and whether he is many people: the mark of default customers was also that of the walk-in
  // one.
  const customers: [name: string, company: string, code: string, columns: object, isWalkIn: boolean][] = [
    ['散客', '一', 'KH000', {}, true],
    ['老王', '一', 'KH001', { isDefault: 1 }, true],
    ['有电话的', '一', 'KH002', { isDefault: 1, phone: '13800000001' }, false],
    ['有期初的', '一', 'KH003', { isDefault: 1, initAmt: 5 }, false],
    ['普通的', '一', 'KH004', {}, false],
    ['默认的散客', '二', 'KH000', { isDefault: 1, phone: '13800000001' }, true],
    ['改成某人的散客', '三', 'KH000', { phone: '13800000001' }, false],
  ]
  for (const [customName, companyId, customCode, columns] of customers) {
    const row = {
      customId: customName,
      companyId,
      branchId: '',
      customCode,
      customName,
      classId: '',
      ...columns,
    }
    kept.exec(
      `INSERT INTO Custom (${Object.keys(row).join()}, createTime) VALUES ('${Object.values(row).join("', '")}', '')`,
    )
  }
  // He fetched some kilograms that he had paid for by weight or by the sack, and single bottles out of boxes.
  const fetched = [
    { unit: 1, counts: [1.12, 1.005, 0.008], pieces: [1.12, 1.005, 0.008] },
    { unit: 25, counts: [0.0402], pieces: [1.005] },
    { unit: 12, counts: [0.5833], pieces: [7] },
    { unit: 24, counts: [...Array(23).fill(0.0417), 0.0409], pieces: Array(24).fill(1) },
  ]
  kept.exec(`INSERT INTO Doc (docId, companyId, type, code, busiDate, branchId, busiUserId, createUserId, createTime)
    SELECT '寄存', companyId, 108, 'JC1', '', branchId, userId, userId, '' FROM User`)
  for (const [lineId, { unit, counts }] of fetched.entries()) {
    kept.exec(`INSERT INTO DocLine (lineId, docId, productId, skuId, ratio, productName, count)
      VALUES (${lineId}, '寄存', '米', '米', ${unit * 1e4}, '米', 20000)`)
    for (const count of counts)
      kept.exec(`INSERT INTO PickUp (saleDocId, storedDocId, lineId, count, amount)
        VALUES ('寄存', '寄存', ${lineId}, ${Math.round(count * 1e4)}, 1)`)
  }
  kept.close()
  const [changed, made] = [new Database(path), new Database(':memory:')]
  onTestFinished(() => {
    changed.close()
    made.close()
    rmSync(folder, { recursive: true })
  })
  expect(tablesOf(changed)).toEqual(tablesOf(made))
  expect(changed.value('SELECT companyPhone FROM Company')).toBe('')
  expect(changed.all('SELECT pieces / 1e4 AS pieces FROM PickUp ORDER BY pickUpId')).toEqual(
    fetched.flatMap(({ pieces }) => pieces.map(each => ({ pieces: each }))),
  )
  expect(changed.value('PRAGMA integrity_check')).toBe('ok')
})

test('whatever belongs to a document or a line is found by it: drafts are written anew each time they are saved', () => {
  const db = new Database(':memory:')
  const unfound = db.all(
    `SELECT t.name || '.' || owner."from" AS name FROM sqlite_schema t, pragma_foreign_key_list(t.name) owner
     WHERE t.type = 'table' AND owner."table" IN ('Doc', 'DocLine') AND NOT EXISTS (
       SELECT 1 FROM pragma_index_list(t.name) i, pragma_index_info(i.name) c WHERE c.seqno = 0 AND c.name = owner."from")`,
  )
  db.close()
  expect(unfound).toEqual([])
})

/** Every table with its columns, and the text of every index, trigger and view without its comments. */
function tablesOf(db: Database) {
  const text = (sql: string) => sql.replace(/--.*/g, '').replace(/\s+/g, ' ').trim()
  const all = db.all<{ type: string; name: string; sql: string | null }>(
    'SELECT type, name, sql FROM sqlite_schema ORDER BY type, name',
  )
  return Object.fromEntries(
    all.map(({ type, name, sql }) => [
      `${type} ${name}`,
      type === 'table'
        ? ['table_list', 'table_xinfo', 'foreign_key_list'].map(told =>
            db.all(`SELECT * FROM pragma_${told}(?)`, name),
          )
        : sql && text(sql),
    ]),
  )
}
