/*
 * Swells the sample company to a shop of some 20,000 products and a million stock movements, and
 * holds the SQL with which its lists of goods and stock are compared. fillGoods multiplies the
 * goods tables inside the database; fillMovements then doubles the movements of the 'bench'
 * documents, so these must be written before it runs. The lists pair a call to the service with
 * query texts put together from shared fragments. In those texts ?1 is the company, which whoever
 * runs them has to bind.
 */
import type { Database } from '../service/database.ts'
import { raw, sql } from '../service/sql.ts'

/** The tables that hold goods, with the columns that name a record and so differ from copy to copy. */
const tables: Record<string, string[]> = {
  Product: ['productId', 'productCode', 'productName', 'searchText'],
  ProductUnit: ['productId'],
  ProductSku: ['skuId', 'productId'],
  ProductSpec: ['specId', 'productId'],
  ProductSpecVal: ['specValId', 'specId'],
  ProductSkuSpecVal: ['skuId', 'specId', 'specValId'],
  ExpiryNo: ['expiryId', 'skuId'],
  SkuCost: ['skuId'],
  Annex: ['annexId', 'busiId', 'detailId'],
  SerialNo: ['serialId', 'skuId'],
  SerialFlow: ['serialId'],
}

/** Copies the goods of the sample company, with their stock, until there are some 20,000. */
export function fillGoods(db: Database): void {
  // With 30 products this gives 666 copies, which with the originals makes 20,010. The numbering
  // below starts with a plain SELECT 1, so at least one copy is made even if this comes to 0.
  const copies = Math.floor(20_000 / db.value(sql`SELECT count(*) FROM Product`))
  // One transaction for all tables, so the goods are not left half copied if a statement fails.
  db.write(() => {
    for (const [table, own] of Object.entries(tables)) {
      // Keys that are counted up are given anew.
      const columns = db
        .all<{ name: string }>(
          sql`SELECT name FROM pragma_table_info('${raw(table)}') WHERE NOT (pk AND type = 'INTEGER')`,
        )
        .map(column => column.name)
      // Copy 3 of the key p1 becomes 'p1 3'. Tables that refer to each other get the same suffix
      // for the same n, so the copied SKUs belong to the copied product. An empty reference stays
      // empty, and columns not named in the table's list, such as the company, are taken over as
      // they are. A new column that holds such a key must be added to that list.
      const values = columns.map(name =>
        own.includes(name) ? `iif(${name} = '', '', ${name} || ' ' || n)` : name,
      )
      // The statement reads the table it writes to. SQLite puts the selected rows aside first in
      // this case, so copies are not copied again.
      db.run(
        sql`WITH RECURSIVE number (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM number WHERE n < ${copies})
          INSERT INTO ${raw(table)} (${raw(columns)}) SELECT ${raw(values)} FROM number CROSS JOIN ${raw(table)}`,
      )
    }
    // What lies there was there from the start.
    db.run(
      sql`WITH RECURSIVE number (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM number WHERE n < ${copies})
        INSERT INTO StockMove (companyId, type, busiDate, skuId, warehouseId, expiryId, count)
        SELECT companyId, 100, '', skuId || ' ' || n, warehouseId, iif(expiryId = '', NULL, expiryId || ' ' || n),
          realCount
        FROM (SELECT * FROM Stock WHERE realCount != 0) CROSS JOIN number`,
    )
  })
}

/**
 * Moves everything that the documents moved in another warehouse as well: a million movements for the stock to be the sum
 * of. Answers with the SKU that moved most.
 */
export function fillMovements(db: Database): string {
  // Numbers the warehouses that are not the default from 0 and lets moveId choose one: with three
  // of them, movement 7 goes to number 1. Without any such warehouse the join is empty and nothing
  // is added. 500,000 lines thus become a million movements, and the copies keep docId and lineId.
  db.write(() =>
    db.run(
      sql`WITH other AS (SELECT warehouseId AS id, row_number() OVER () - 1 AS n FROM Warehouse
        WHERE isDefault = 0)
        INSERT INTO StockMove (companyId, docId, lineId, type, busiDate, skuId, warehouseId, count, isWaiting,
        costAmt)
        SELECT companyId, docId, lineId, type, busiDate, skuId, id, count, isWaiting, costAmt
        FROM StockMove JOIN other ON n = moveId % (SELECT count(*) FROM other) WHERE docId LIKE 'bench%'`,
    ),
  )
  // Counted after the doubling, over all movements, so that the stock flow is measured on the
  // longest history there is.
  return db.value(sql`SELECT skuId FROM StockMove GROUP BY skuId ORDER BY count(*) DESC LIMIT 1`)
}

/**
 * Starts at FROM and ends within its WHERE, so that a page and its count can share it and further
 * conditions can be added with AND.
 */
const goods = 'FROM Product p WHERE companyId = ?1 AND isDel = 0 AND status = 0'
const skus = 'FROM Product p JOIN ProductSku s USING (productId) WHERE p.companyId = ?1 AND isDel = 0'
/**
 * Looks up the row of the query around it, which therefore has to name Product p. The two
 * fragments below need ProductSku as s in the same way.
 */
const picture = '(SELECT relativePath FROM Annex WHERE busiId = p.productId AND isMainImg = 1 LIMIT 1)'
/**
 * For a SKU without any Stock rows the sum is NULL. A test for != 0 then fails, so such a SKU is
 * left out just like one whose sum is 0.
 */
const stock = '(SELECT sum(realCount) FROM Stock WHERE skuId = s.skuId)'
const cost = '(SELECT costPrice FROM SkuCost WHERE skuId = s.skuId)'
/**
 * One row for each SKU and expiryId, summed over the warehouses. As the text ends in GROUP BY, its
 * count has to be taken from a subquery; a direct count(*) would give a number for each group.
 */
const batches = `FROM Product p JOIN ProductSku s USING (productId) JOIN Stock k USING (skuId)
  LEFT JOIN ExpiryNo e USING (expiryId) WHERE p.companyId = ?1 AND isDel = 0 AND isExpiry = 1 AND upStatus = 1
  GROUP BY s.skuId, k.expiryId HAVING sum(realCount) != 0`

/** A page of goods, with the units, specifications and stock that each row tells. */
function pageOfGoods(condition = ''): string[] {
  // A condition has to begin with AND, because it is put behind the WHERE of goods.
  const page = `${goods} ${condition} ORDER BY sort DESC LIMIT 15`
  // Repeats the page as a subquery with its order and limit, so units and SKUs are read for the 15
  // products shown and not for all that match.
  const ofPage = `productId IN (SELECT productId ${page})`
  return [
    `SELECT *, ${picture} ${page}`,
    `SELECT count(*) ${goods} ${condition}`,
    `SELECT * FROM ProductUnit WHERE ${ofPage}`,
    `SELECT *, ${stock} FROM ProductSku s WHERE ${ofPage}`,
  ]
}

/** Lists of goods beside the least SQL that gives the same page: what, action, body, queries. */
export const goodsLists: [what: string, path: string, body: object, bare: string[]][] = [
  ['商品列表', 'Product/PageQuery', { status: 0 }, pageOfGoods()],
  ['搜商品', 'Product/PageQuery', { status: 0, searchKey: '水' }, pageOfGoods("AND searchText LIKE '%水%'")],
  [
    '标签打印',
    'Product/PageQuerySKU',
    { upStatus: 1 },
    [
      `SELECT *, ${picture}, ${stock} ${skus} AND upStatus = 1 ORDER BY p.sort DESC, s.sort LIMIT 15`,
      `SELECT count(*) ${skus} AND upStatus = 1`,
    ],
  ],
  [
    '成本价，不含零库存',
    'Stock/PageQuery',
    { status: 0, queryZero: 1 },
    [
      `SELECT *, ${stock}, ${cost} ${skus} AND status = 0 AND ${stock} != 0 ORDER BY p.sort DESC, s.sort LIMIT 15`,
      `SELECT count(*) ${skus} AND status = 0 AND ${stock} != 0`,
    ],
  ],
  [
    '批次保质期',
    'ExpiryFlow/PageQueryForStock',
    { upStatus: 1, queryZero: 1 },
    [
      `SELECT *, sum(realCount) ${batches} ORDER BY overdueDate LIMIT 15`,
      `SELECT count(*) FROM (SELECT 1 ${batches})`,
    ],
  ],
]

/**
 * Takes woutCount off in each Stock row before adding up: rows of 10 with 4 and 5 with 0 give 11.
 */
const available = '(SELECT sum(realCount - woutCount) FROM Stock WHERE skuId = s.skuId)'
const onSale = `${skus} AND upStatus = 1`
/**
 * A lowStock of 0 counts as no limit set. With a limit of 5, a SKU with 4 available is listed and
 * one with 5 is not.
 */
const short = `${onSale} AND warningSwitch = 1 AND lowStock != 0 AND ${available} < lowStock`

/** The same for the stock, one SKU's flow included. */
export const stockLists = (skuId: string): typeof goodsLists => [
  [
    '查库存，按库存量',
    'Stock/PageQuery',
    { sortOrder: 'avalid_count', sortType: 'desc' },
    [`SELECT *, ${available} AS n ${onSale} ORDER BY n DESC LIMIT 15`, `SELECT count(*) ${onSale}`],
  ],
  [
    '库存合计',
    'Stock/QueryTotalByWarehouse',
    {},
    [
      `SELECT sum(realCount), sum(realCount * costPrice / 1e8), sum(realCount * pfPrice / 1e8), sum(realCount * salePrice / 1e8)
       FROM Stock JOIN ProductSku USING (skuId) JOIN Product p USING (productId) LEFT JOIN SkuCost USING (skuId)
       WHERE p.companyId = ?1`,
    ],
  ],
  [
    '低库存预警',
    'StockWarning/LowPageQuery',
    {},
    [`SELECT *, ${available} ${short} ORDER BY p.sort DESC, s.sort LIMIT 15`, `SELECT count(*) ${short}`],
  ],
  [
    '一种商品的库存流水',
    'Stock/FlowPageQuery',
    { skuId },
    [
      `SELECT * FROM StockMove m JOIN Warehouse USING (warehouseId) LEFT JOIN Doc USING (docId)
       WHERE m.companyId = ?1 AND skuId = '${skuId}' ORDER BY m.busiDate DESC, moveId DESC LIMIT 15`,
      `SELECT count(*) FROM StockMove WHERE companyId = ?1 AND skuId = '${skuId}'`,
    ],
  ],
]
