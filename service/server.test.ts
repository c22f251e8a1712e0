/*
 * Tests the service at three depths. `post` sends requests through the routes in this process and
 * leaves its writes in the shared in-memory database; `attempt` calls `answer` directly, inside
 * `undone`; `started` runs the real program as a process with a database file. The first two share
 * `db` and the sessions `owner` and `stranger`, which exist only once `beforeAll` has run. The
 * started programs share one data folder, so later ones open the books that earlier ones left.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { copyFileSync, existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { actions } from './actions.ts'
import { answer } from './answer.ts'
import { createCompany } from './people/newCompany.ts'
import { Database, type Row } from './database.ts'
import { sampleCompany } from './sample/company.ts'
import { createService } from './server.ts'
import { openSession } from './people/session.ts'
import { raw, sql } from './sql.ts'
import { bodyOf, undone } from './testing.ts'

const folder = mkdtempSync(join(tmpdir(), 'karvo-unit-'))
const db = new Database(':memory:')
/**
 * The tables of `test.each` are built before `beforeAll` runs, so neither token can stand in them;
 * `post` reads its default only when it is called.
 */
let owner: string, stranger: string

/** The sample company, and a second one beside it. */
beforeAll(() => {
  sampleCompany(db, folder)
  // The query names no company, so it runs before `createCompany` adds the second one.
  owner = openSession(db, db.value(sql`SELECT userId FROM User WHERE isAdmin = 1`)).token
  stranger = openSession(db, createCompany(db, { phone: '13900000000', password: 'secret' })).token
  return () => {
    db.close()
    rmSync(folder, { recursive: true })
  }
})

const service = createService(db, folder)
const post = async (path: string, body: BodyInit | null, token = owner) => {
  // `path` begins with the area, as in `api/Custom/PageQuery`. The route drops `api` and looks for
  // the action `Custom/PageQuery`, but keeps another area as part of the name.
  const reply = await service.request(`/api/${path}`, { method: 'POST', body, headers: { token } })
  return { status: reply.status, ...((await reply.json()) as Row) } as Row
}

test.each([
  ['no JSON', 'api/Custom/PageQuery', '{"page":', '请求格式不正确'],
  ['a list', 'api/Custom/PageQuery', '[1]', '请求格式不正确'],
  ['20 MB', 'api/Custom/PageQuery', `"${'x'.repeat(20 * 1024 * 1024)}"`, '提交的内容过大'],
  ['an unknown action', 'api/Custom/Explode', '{}', '没有此操作'],
  ['a name that every object has', 'constructor/constructor/constructor', '{}', '没有此操作'],
])('%s is refused with a text', async (_, path, body, invMessage) => {
  expect(await post(path, body)).toMatchObject({ status: 200, invStaus: false, invMessage })
})

test('a long bill of a session that is over leads to the sign-in page; strangers have little to say', async () => {
  // 20,000 letters are over the 16 KB for strangers and far under the 8 MB for users. So the
  // forged token hears that its session is over, the empty one that the body is too large, and the
  // owner's bill reaches the action, which misses the warehouse.
  const long = JSON.stringify({ remark: 'x'.repeat(20_000) })
  expect(await post('api/Sale/Save', long, 'forged')).toMatchObject({ invState: '003' })
  expect(await post('api/Login/Login', long, '')).toMatchObject({ invMessage: '提交的内容过大' })
  expect(await post('api/Sale/Save', long)).toMatchObject({ invMessage: '请选择仓库' })
})

test.each([
  ['127.0.0.1', 'https://shop.example/files'],
  ['192.168.1.7', 'http://localhost/files'],
])(
  'files are found where the app is: a proxy on this machine says where, not %s',
  async (remoteAddress, prefix) => {
    const headers = { token: owner, 'x-forwarded-proto': 'https', 'x-forwarded-host': 'shop.example' }
    // The caller's address comes in through `env`, where the Node server puts its socket. The
    // forwarded headers count only for a loopback address; otherwise the request's own scheme and
    // host are used.
    const env = { incoming: { socket: { remoteAddress } } }
    const reply = await service.request('/api/api/Company/Detail', { method: 'POST', headers }, env)
    expect(((await reply.json()) as Row).ossPrefix).toBe(prefix)
  },
)

test('without a session every action but the open ones asks to sign in again', async () => {
  for (const [path, action] of Object.entries(actions)) {
    if (action.open) continue
    const { invState } = await post(path.includes('manage/') ? path : `api/${path}`, '{}', 'forged')
    expect(invState, path).toBe('003')
  }
})

test('no question waits for somebody who saves', () => {
  const file = join(folder, 'busy.db')
  // Two connections need a file: an in-memory database belongs to the connection that opened it.
  const [asking, saving] = [new Database(file), new Database(file)]
  const { token } = openSession(asking, createCompany(asking, { phone: '13900000000', password: 'secret' }))
  // The questions are asked inside the callback, on the same thread. The writer cannot finish
  // before they are answered, so any waiting for it would show in the time measured. The session
  // is opened earlier because that writes, too.
  saving.write(() => {
    const since = Date.now()
    for (const path of ['ReportBIForManage/BusiData', 'ReportForProfit/IncomeAndOutcome', 'Sale/PageQuery'])
      answer(asking, folder, path, token, { busiDateStart: '2026-01-01', busiDateEnd: '2026-12-31' })
    expect(Date.now() - since).toBeLessThan(4000)
  })
  asking.close()
  saving.close()
})

test('texts come back as they were typed, whatever a database or a page would make of them', async () => {
  const companyName = `O'Neil "茶" <img src=x onerror=alert(1)>; DROP TABLE Doc; -- %_\\ \u{1f375}`
  await post('api/Company/Update', JSON.stringify({ companyName }))
  expect((await post('api/Company/Detail', null)).returnData.companyName).toBe(companyName)
})

test('what is sent again because its reply got lost is done once', async () => {
  const write = (userName: string, tryId: string, path = 'User/Save') =>
    post(`api/${path}`, JSON.stringify({ type: 3, userName, tryId }), stranger)
  const written = async () =>
    (await post('api/User/PageQuery', '{"userType":"3"}', stranger)).returnData.total
  await write('王大力', 'a')
  // The same path and `tryId` bring back the stored reply, so the count stays at 1.
  expect(await write('王大力', 'a')).toMatchObject({ invStaus: true })
  expect(await written()).toBe(1)
  // The path is part of what is remembered. The same `tryId` on another action runs that action,
  // which fails here instead of repeating the stored success.
  expect(await write('', 'a', 'Role/Save')).toMatchObject({ invStaus: false })
  // A namesake is meant where the first one was answered, or where something else was done since.
  await write('王大力', 'b')
  // A session remembers only its last try. This one displaces `b`, so the next line writes again:
  // 1 + 3 = 4.
  await write('李大力', 'c')
  await write('王大力', 'b')
  expect(await written()).toBe(4)
})

/**
 * Goes past HTTP, so `path` is a key of `actions`, without the area `api`. `look` lets a test read
 * the database from within `undone`.
 */
const attempt = (path: string, token: string, body: object, look?: () => void) =>
  undone(db, () => answer(db, folder, path, token, body), path, look)

test.each([
  ['objects', {}],
  ['lists of nothing', [null]],
  ['lists of lists', [[]]],
  ['lists of records', [bodyOf(() => '1')]],
  ['SQL', `'; DROP TABLE Doc; --`],
  ['wildcards', '%_\\'],
  ['long texts', 'x'.repeat(100_000)],
  ['negative numbers', -1],
  ['huge numbers', 1e300],
  ['fractions', '0.123456789'],
  ['truth', true],
  ['nothing', null],
  ['names that every object has', 'constructor'],
])('no action breaks on %s in its fields', (_, value) => {
  for (const path of Object.keys(actions)) {
    // `sortOrder` goes alone first, so that no other odd field can stop the action before it.
    // Replies are not checked: the test fails if `attempt` throws.
    attempt(path, owner, { sortOrder: value })
    attempt(
      path,
      owner,
      bodyOf(() => value),
    )
  }
})

/** The forms of saved records: the table, what a record is named by, and what else the form says. */
const forms: Record<string, [table: string, id: string, sent?: (said: Row) => object]> = {
  'Account/Update': ['Account', 'accountId'],
  'AppParam/Update': ['AppParam', 'paramId'],
  'Branch/Update': ['Branch', 'branchId', ({ branchId, ...said }) => ({ belongBranchId: branchId, ...said })],
  'Company/Update': ['Company', 'companyId'],
  'Custom/Update': ['Custom', 'customId'],
  'CustomAddress/Update': ['CustomAddress', 'addressId'],
  'CustomGrade/Update': ['CustomGrade', 'gradeId'],
  'Dictionary/Update': ['Dictionary', 'dictId'],
  'Product/Update': ['Product', 'productId'],
  'ProductClass/UpdateNode': ['ClassNode', 'classId'],
  'Role/Update': ['Role', 'roleId'],
  'Sale/UpdateExtend': ['Doc', 'docId', ({ docId, ...said }) => ({ saleId: docId, ...said })],
  'StorageType/Update': ['StorageType', 'typeId'],
  'StoreInfo/Update': ['StoreInfo', 'storeId'],
  'Supplier/Update': ['Supplier', 'supplierId'],
  'SysSpec/Update': ['SysSpec', 'specTemplateId'],
  'Unit/Update': ['Unit', 'unitId'],
  'User/Update': ['User', 'userId'],
  'Warehouse/Update': ['Warehouse', 'warehouseId'],
}

test('a form that is saved changes what it says, and keeps the rest: that may be newer than the form', () => {
  const pages = Object.keys(actions).filter(path => /\/Update(Node|Extend)?$/.test(path))
  // Pre-orders are written anew with all that stands on them; the other trees of classes have the action of the first.
  const others = /^(SaleOffer|BuyOffer|(Custom|Supplier|Finance)Class)\//
  // A new update action fails here until it stands in `forms`, and at its sorted place, since the
  // keys are compared in order.
  expect(pages.filter(path => !others.test(path)).sort()).toEqual(Object.keys(forms))

  const companyId = db.value<string>(sql`SELECT companyId FROM User WHERE loginName = '13800000001'`)
  /** What the database itself keeps up, a customer's other terms, and the lock of a warehouse that is deleted. */
  const follows = ['edition', 'searchText', 'maxArrears', 'isLock']
  for (const [path, [table, id, sent = (said: Row) => said]] of Object.entries(forms)) {
    // Gives the names of the columns that differ once the form has been sent, or undefined if
    // `look` was not called and `now` stayed empty.
    const changed = (record: Row, said: object) => {
      let now: Row | undefined
      const look = () => (now = db.one(sql`SELECT * FROM ${raw(table)} WHERE ${raw(id)} = ${record[id]}`))
      attempt(path, owner, sent({ [id]: record[id], ...said }), look)
      return now && Object.keys(record).filter(column => now![column] !== record[column])
    }
    // Deleted ones are refused.
    const records = db.all(sql`SELECT * FROM ${raw(table)} WHERE companyId = ${companyId}`)
    // An empty array is truthy, so this finds the first record whose form is accepted, though
    // nothing changed in it.
    const record = records.find(record => changed(record, {}))
    expect(changed(record!, {}), path).toEqual([])
    for (const column of Object.keys(record!).filter(name => !name.endsWith('Id'))) {
      const columns = changed(record!, { [column]: typeof record![column] === 'string' ? '9' : 1 }) ?? []
      // To be read the other way round: each changed column must be the one that was sent or one
      // in `follows`. A form that ignores the column passes; one that resets a neighbour fails.
      expect([column, ...follows], `${path} of ${column}`).toEqual(expect.arrayContaining(columns))
    }
  }
})

test.each([
  ['alone', false],
  ['in records', true],
])('another company’s ids, %s in lists, open nothing and change nothing', (_, inRecords) => {
  const theirs = db.value<string>(sql`SELECT companyId FROM User WHERE loginName = '13800000001'`)
  const tables = db
    .all<{ name: string }>(
      sql`SELECT name FROM sqlite_schema WHERE type = 'table' AND sql LIKE '%companyId%'`,
    )
    .map(({ name }) => name)
  const records = () =>
    JSON.stringify(tables.map(table => db.all(sql`SELECT * FROM ${raw(table)} WHERE companyId = ${theirs}`)))

  /** For a field such as `customId` or `skuIdArray`, the id of one of their records. */
  const ids = new Map<string, string>()
  // One record for each table will do. Where tables share a column name, the id from the later
  // table stays.
  for (const table of tables) {
    const record = db.one(sql`SELECT * FROM ${raw(table)} WHERE companyId = ${theirs} LIMIT 1`) ?? {}
    for (const [name, value] of Object.entries(record))
      if (name.endsWith('Id') && name !== 'companyId' && value) ids.set(name, String(value))
  }
  const fieldOf = (name: string): unknown => {
    // `skuIdArray` and `customIds` lose their endings to find `skuId` and `customId`. A name in Id
    // or Ids that is still unknown falls back on the id of a document.
    const id =
      ids.get(name.replace(/(s|Array|ArrayStr|List)$/, '')) ?? (/Ids?$/.test(name) && ids.get('docId'))
    // A list holds the bare id or, in the second run and where no id is known, the body itself as
    // its one record. `body` is declared below, so no list field may be asked for before that line
    // is done.
    if (/(Array|ArrayStr|List)$/.test(name)) return [id && !inRecords ? id : body]
    return id || '1'
  }
  const body = bodyOf(fieldOf)

  const before = records()
  // `total_changes()` counts the rows changed over this connection, so the costly comparison of
  // all their records runs only after an action that wrote something.
  const changes = () => db.value(sql`SELECT total_changes()`)
  for (const path of Object.keys(actions)) {
    const written = changes()
    const reply = attempt(path, stranger, body, () => {
      if (changes() !== written) expect(records() === before, `${path} changes their records`).toBe(true)
    })
    // 江湾 stands in the names and addresses of the sample warehouses, so a reply that contains it
    // shows their data.
    expect(JSON.stringify(reply ?? null), path).not.toContain('江湾')
  }
})

/** Only Linux tells in files which processes there are. */
const testOfProcesses = test.runIf(existsSync('/proc'))

/** The service as `npm start` runs it, on a folder of its own. */
const data = join(folder, 'started')
async function started(settings: NodeJS.ProcessEnv = { PROCESSES: '3' }, ...words: string[]) {
  // `settings` comes last and wins. With port 0 the system picks a free port, which is why the
  // address is read from the output below.
  const env = { ...process.env, DATA_DIR: data, PORT: '0', SAMPLE_PASSWORD: 'secret', ...settings }
  const running = spawn(process.execPath, ['service/main.ts', ...words], {
    env,
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  onTestFinished(() => void running.kill('SIGKILL'))
  let told = ''
  running.stdout.on('data', text => (told += text))
  await vi.waitUntil(() => /^密码/m.test(told), 30_000)
  // The lookahead leaves out the closing slash, since the paths added later bring their own.
  const address = told.match(/^http\S+(?=\/$)/m)![0]
  const ask = async (path: string, body: object, token = '') => {
    const reply = await fetch(`${address}/api/api/${path}`, {
      method: 'POST',
      body: JSON.stringify(body),
      headers: { token },
    })
    return (await reply.json()) as Row
  }
  const account = { loginName: '13800000001', passWord: 'secret' }
  const { token } = (await ask('Login/Login', account)).returnData
  // Read anew at each call, as the children change when one dies.
  const others = () =>
    readFileSync(`/proc/${running.pid}/task/${running.pid}/children`, 'utf8')
      .split(' ')
      .filter(Boolean)
      .map(Number)
  return { running, address, ask, token, others, told: () => told }
}

test('one process serves the whole network as well, from the sources too: the app, and nothing that lies beside it', async () => {
  const { address } = await started({ HOST: '0.0.0.0' }, '--dev')
  const statusOf = async (path: string) => (await fetch(address + path)).status
  expect([await statusOf('/'), await statusOf('/src/main.ts')]).toEqual([200, 200])
  // The data folder lies here, too.
  expect([await statusOf('/README.md'), await statusOf('/service/main.ts?raw')]).toEqual([403, 403])
})

test('what was answered as saved survives a process that is killed while it saves', async () => {
  const { running, ask, token } = await started()
  const saved: string[] = []
  const save = async (first: number) => {
    // Four savers start at 0, 1, 2 and 3 and count in fours, so no two send the same code. The
    // loop has no end of its own: `ask` rejects once the service is gone.
    for (let number = first; ; number += 4) {
      const paramCode = `note${number}`
      if ((await ask('AppParam/Save', { paramCode, paramValue: '1' }, token)).invStaus) saved.push(paramCode)
    }
  }
  const ended = Promise.allSettled([0, 1, 2, 3].map(save))
  await vi.waitUntil(() => saved.length > 50, 20_000)
  running.kill('SIGKILL')
  await ended

  const after = new Database(join(data, 'karvo.db'))
  const kept = after.all(sql`SELECT paramCode FROM AppParam`).map(param => param.paramCode)
  // Compared in one direction only: a code may be in the file without an answer if the kill came
  // between the two.
  expect(saved.filter(code => !kept.includes(code))).toEqual([])
  expect(after.value(sql`PRAGMA integrity_check`)).toBe('ok')
  after.close()
})

testOfProcesses('once it has ended, the one file holds all books, whoever was left to close it', async () => {
  const { running, ask, token, others } = await started()
  await ask('AppParam/Save', { paramCode: 'last', paramValue: '1' }, token)
  for (const pid of others()) process.kill(pid, 'SIGKILL')
  running.kill('SIGINT')
  expect(await once(running, 'exit')).toEqual([0, null])

  const copy = join(folder, 'copy.db')
  // Only the main file is copied. Rows still in a file beside it, such as SQLite's `-wal`, would
  // be missing from the copy.
  copyFileSync(join(data, 'karvo.db'), copy)
  const books = new Database(copy)
  expect(books.value(sql`SELECT count(*) FROM AppParam WHERE paramCode = 'last'`)).toBe(1)
  books.close()
})

test('costs that no longer follow from their movements are right again soon after a start', async () => {
  const { running } = await started()
  running.kill('SIGTERM')
  await once(running, 'exit')
  const books = new Database(join(data, 'karvo.db'))
  onTestFinished(() => books.close())
  const cost = () => books.value(sql`SELECT sum(costAmt) FROM StockMove`)
  const right = cost()
  books.run(sql`UPDATE StockMove SET costAmt = costAmt + 10000 WHERE isWriteBack = 0 AND isWaiting = 0`)
  // Without a row to raise, the sum would be right at once and the wait below would prove nothing.
  expect(cost()).not.toBe(right)
  await started()
  await vi.waitUntil(() => cost() === right, 10_000)
})

testOfProcesses('a process that dies is replaced, and with the first one all of them end', async () => {
  const { running, ask, token, others, told } = await started()
  await vi.waitUntil(() => others().length === 3, 10_000)
  const all = others()
  // `shift` picks the process to kill and drops it from `all`. That leaves the two survivors, so a
  // last child that is not in `all` is the new one.
  process.kill(all.shift()!, 'SIGKILL')
  await vi.waitUntil(() => others().length === 3 && !all.includes(others().at(-1)!), 10_000)
  await vi.waitUntil(async () => (await ask('Company/Detail', {}, token).catch(() => null))?.invStaus, 10_000)
  expect(told().match(/^密码/gm)).toHaveLength(1)

  // With the replacement added, `all` again names three processes, and none of them may be left in
  // `/proc` at the end.
  all.push(others().at(-1)!)
  running.kill('SIGTERM')
  const [code] = await once(running, 'exit')
  expect(code).toBe(0)
  expect(all.filter(pid => existsSync(`/proc/${pid}`))).toEqual([])
})
