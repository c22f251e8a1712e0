import { expect, test } from 'vitest'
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
