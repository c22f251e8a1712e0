/*
 * Measures the service itself, called directly without HTTP, beside plain SQL on the same
 * database. fill writes a year of documents with their ledgers, and fillMovements and fillShop
 * build on that before any list is timed. measure then runs each list through ask and through its
 * bare queries and gathers the results in one table. After that come the large documents, the
 * start of the service and the crowd, which saves the sale that documents answers with. The reset
 * is last, as it takes away the rows the others need.
 */
import { answer } from '../service/answer.ts'
import type { Database, Row } from '../service/database.ts'
import { crowd } from './crowd.ts'
import { documents } from './documents.ts'
import { fillMovements, goodsLists, stockLists } from './goods.ts'
import { moneyLists } from './money.ts'
import { reports } from './reports.ts'
import { fillShop, shopLists } from './shop.ts'
import { starting } from './start.ts'
import { compare, print, timed, type Result } from './table.ts'
import { raw, Sql, sql } from '../service/sql.ts'

const yearly = 100_000

/** Fills the sample company with a year of documents of five lines, as its ledgers would hold them. */
function fill(db: Database): void {
  // The documents belong to the administrator's company and branch, the same company that the
  // lists are asked for.
  const { companyId, branchId, userId } = db.one(
    sql`SELECT companyId, branchId, userId FROM User WHERE isAdmin = 1`,
  )!
  const { warehouseId, accountId } = db.one(
    sql`SELECT warehouseId, accountId FROM Warehouse, Account
      WHERE Warehouse.isDefault = 1 AND Account.isDefault = 1`,
  )!
  const count = (table: string) => db.value(sql`SELECT count(*) FROM ${raw(table)}`)
  // A single transaction: all the ledgers are written or none, and SQLite doesn't have to commit
  // after each statement.
  db.write(() => {
    // Numbers the goods from 1 without gaps, so a remainder plus 1 hits exactly one of them. Buyer
    // does the same for the customers.
    db.run(sql`CREATE TEMP TABLE Goods AS SELECT row_number() OVER () AS n, ProductSku.* FROM ProductSku`)
    db.run(sql`CREATE TEMP TABLE Buyer AS SELECT row_number() OVER () AS n, customId FROM Custom`)
    // Without these two indexes each document and line would have to search through the whole
    // table for its number.
    db.run(sql`CREATE INDEX GoodsByNumber ON Goods (n)`)
    db.run(sql`CREATE INDEX BuyerByNumber ON Buyer (n)`)
    // Documents lie 315 seconds apart, so 100,000 of them reach back about 365 days, with number 1
    // the oldest. Of four in a row two are of type 201, one of 202 and one of 301. Each tenth is
    // unpaid and each hundredth is not stocked: number 10 is a 201 that still owes 500,000.
    db.run(
      sql`WITH RECURSIVE number (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM number WHERE n < ${raw(yearly)})
        INSERT INTO Doc (docId, companyId, type, code, busiDate, branchId, busiUserId, createUserId, createTime,
        partnerId, warehouseId, accountId, subType, isStocked, goodsAmt, dueAmt, paidAmt)
        SELECT 'bench' || number.n, ${companyId}, CASE number.n % 4 WHEN 0 THEN 202 WHEN 1 THEN 301 ELSE 201 END,
          'B' || number.n,
          strftime('%Y-%m-%dT%H:%M:%S', 'now', '-' || ((${raw(yearly)} - number.n) * 315) || ' seconds'),
          ${branchId}, ${userId}, ${userId}, '', customId, ${warehouseId}, ${accountId}, '0', number.n % 100 != 0,
          500000, 500000, iif(number.n % 10, 500000, 0)
        FROM number JOIN Buyer ON Buyer.n = number.n % ${count('Custom')} + 1`,
    )
    // Five lines of 100,000 make up the 500,000 of the document. The goods go on from one document
    // to the next: the rowid 3 takes remainders 15 to 19, and the modulus starts over at the end
    // of the list.
    db.run(
      sql`WITH line (n) AS (VALUES (0), (1), (2), (3), (4))
        INSERT INTO DocLine (docId, productId, skuId, ratio, productName, count, price, amt, realAmt)
        SELECT docId, productId, skuId, 10000, productCode, 10000, 100000, 100000, 100000
        FROM Doc JOIN line JOIN Goods ON Goods.n = (Doc.rowid * 5 + line.n) % ${count('ProductSku')} + 1
          JOIN Product USING (productId)
        WHERE docId LIKE 'bench%'`,
    )
    // A year's sales leave some of everything.
    db.run(
      sql`INSERT INTO StockMove (companyId, type, busiDate, skuId, warehouseId, count)
        SELECT s.companyId, 100, '', skuId, warehouseId, 10000000 FROM ProductSku s CROSS JOIN Warehouse`,
    )
    // Type 201 takes goods out and the other two bring them in, and the cost has the same sign as
    // the count. A document that isn't stocked gets isWaiting 1.
    db.run(
      sql`INSERT INTO StockMove (companyId, docId, lineId, type, busiDate, skuId, warehouseId, count, isWaiting,
        costAmt)
        SELECT companyId, docId, lineId, type, busiDate, skuId, warehouseId, iif(type = 201, -10000, 10000),
          1 - isStocked, iif(type = 201, -80000, 80000)
        FROM DocLine JOIN Doc USING (docId) WHERE docId LIKE 'bench%'`,
    )
    // Type 202 counts against what is owed, so both of its amounts are turned round. A paid
    // document adds 500,000 to each column and leaves a balance of 0.
    db.run(
      sql`INSERT INTO PartnerMove (companyId, docId, type, busiDate, partnerId, arrearsAmt, paidAmt)
        SELECT companyId, docId, type, busiDate, partnerId, iif(type = 202, -dueAmt, dueAmt),
          iif(type = 202, -paidAmt, paidAmt)
        FROM Doc WHERE docId LIKE 'bench%'`,
    )
    // Money comes in with type 201 and goes out with the others. Unpaid documents are left out, so
    // 90,000 of the 100,000 have an entry.
    db.run(
      sql`INSERT INTO MoneyMove (companyId, docId, type, busiDate, accountId, amt)
        SELECT companyId, docId, type, busiDate, accountId, iif(type = 201, paidAmt, -paidAmt)
        FROM Doc WHERE docId LIKE 'bench%' AND paidAmt != 0`,
    )
  })
  // Gives SQLite's planner the new sizes of the tables. Both sides of the comparison run on this
  // database, so both profit from it.
  db.run(sql`ANALYZE`)
}

const day = (back: number) => new Date(Date.now() - back * 86_400_000).toISOString().slice(0, 10)
const sales = 'FROM Doc WHERE companyId = ?1 AND type = 201'
/**
 * Has its own AND in front, ready to be put behind a WHERE.
 */
const month = `AND busiDate >= '${day(30)}'`

/** What the list of sales asks for when it opens. */
const usual = { isWriteBack: 0, isDel: 0, searchType: 2, sortType: 'desc', sortOrder: 'sale_date' }
/**
 * Reads partnerId from the query around it, so it fits wherever Doc is selected.
 */
const customer = '(SELECT customName FROM Custom WHERE customId = partnerId)'
/**
 * The condition goes into the page and its count alike. It has to be empty or begin with AND.
 */
const page = (condition: string) => [
  `SELECT *, ${customer} ${sales} AND isWriteBack = 0 ${condition} ORDER BY busiDate DESC, docId LIMIT 15`,
  `SELECT count(*) ${sales} AND isWriteBack = 0 ${condition}`,
]

/** Lists beside the least SQL that gives the same page: what, action, body, queries. */
const lists: [what: string, path: string, body: object, bare: string[]][] = [
  ['销售列表', 'Sale/PageQuery', usual, page('')],
  [
    '销售列表，近30天未出库',
    'Sale/PageQuery',
    { ...usual, busiDateStart: day(30), outStatus: 0 },
    page(`${month} AND isStocked = 0`),
  ],
  [
    '销售列表，未结清',
    'Sale/PageQuery',
    { ...usual, isNeedHx: 1 },
    page('AND dueAmt - paidAmt != coalesce((SELECT sum(amt) FROM WriteOff WHERE billDocId = Doc.docId), 0)'),
  ],
  [
    '销售列表，按商品搜索',
    'Sale/PageQuery',
    { ...usual, searchType: 1, searchKey: '大米' },
    page(
      `AND (code LIKE '%大米%' OR remark LIKE '%大米%' OR ${customer} LIKE '%大米%'
         OR EXISTS (SELECT 1 FROM DocLine WHERE docId = Doc.docId AND productName LIKE '%大米%'))`,
    ),
  ],
  [
    '销售合计，近30天',
    'Sale/PageQueryTotal',
    { ...usual, busiDateStart: day(30) },
    [
      `SELECT sum(goodsAmt), sum(otherFee), sum(discountAmt), sum(depositAmt), sum(dueAmt), sum(paidAmt)
       ${sales} AND isWriteBack = 0 ${month}`,
    ],
  ],
  [
    '待办数量',
    'Data/TodoCount',
    {},
    [`SELECT count(*) FROM Doc WHERE companyId = ?1 AND type IN (200, 201, 300, 301) AND isStocked = 0`],
  ],
  [
    '客户列表和欠款',
    'Custom/PageQuery',
    {},
    [
      `SELECT *, (SELECT sum(arrearsAmt - paidAmt - discountAmt) FROM PartnerMove WHERE partnerId = customId)
       FROM Custom WHERE companyId = ?1 ORDER BY createTime DESC, customCode DESC LIMIT 15`,
      `SELECT count(*) FROM Custom WHERE companyId = ?1`,
    ],
  ],
]

export async function service(db: Database, folder: string, token: string, passWord: string): Promise<void> {
  // The order matters: fillMovements copies the movements that fill has written and picks the
  // busiest SKU from the result.
  fill(db)
  const busiest = fillMovements(db)
  fillShop(db)
  // Calls answer in this process, so the times hold no network and no server.
  const ask = <T = Row>(path: string, body = {}) => answer(db, folder, path, token, body) as T
  const companyId = db.value<string>(sql`SELECT companyId FROM User WHERE isAdmin = 1`)
  const results: Result[] = []
  const measure = async (runs: number, measured: typeof lists) => {
    // The bare side is the sum of all queries of a list, usually the page and its count, because
    // the service has to answer with both in one call.
    for (const [what, path, body, bare] of measured) {
      const times = await compare(
        runs,
        () => timed(() => ask(path, body)),
        () => timed(() => bare.forEach(text => db.all(new Sql(text, [companyId])))),
      )
      results.push({ what, unit: 'ms', ...times, goal: { times: 2 } })
    }
  }
  // The lists for money and shop are made here, after the filling, since they are built from what
  // the database holds.
  await measure(15, [...lists, ...goodsLists, ...stockLists(busiest), ...moneyLists(db), ...shopLists(db)])
  // A year of lines takes the bare queries seconds.
  await measure(3, reports)
  print(`服务，${yearly.toLocaleString()} 张五行单据和 2 万种商品（对照：只有 SQL）`, results)

  const sale = await documents(db, ask)
  await starting(folder)
  await crowd(folder, sale)
  reset(db, () => ask('SysReset/Reset', { passWord }))
}

/** A company that starts again, beside a copy of the rows that go. The app waits a minute for it. */
function reset(db: Database, run: () => unknown): void {
  // Has to be timed before run, which clears the rows that are copied here. The copies are
  // temporary tables named OldDoc, OldDocLine and OldStockMove.
  const bare = timed(() => {
    for (const table of ['Doc', 'DocLine', 'StockMove'])
      db.run(sql`CREATE TEMP TABLE Old${raw(table)} AS SELECT * FROM ${raw(table)}`)
  })
  print('系统重置（对照：把同样的行抄一遍）', [
    { what: '重置', unit: 'ms', ours: timed(run), bare, goal: { most: 60_000 } },
  ])
}
