/*
 * Measures saving and opening documents of 50 to 500 lines, with plain reads and inserts for
 * comparison. Bodies are built from the default warehouse, account and customer and from up to 500
 * goods, then handed to ask. A stocktaking draft and an offer are saved first, since the measured
 * work opens or changes them by id. For the other side copy clones rows of the 'bench' documents,
 * which must therefore be in the database already. The clones are deleted before the results are
 * printed.
 */
import type { Database, Row } from '../service/database.ts'
import { compare, print, timed } from './table.ts'
import { raw, sql } from '../service/sql.ts'

/**
 * Opens and saves documents of many lines beside the least SQL that reads or writes the same rows. Answers a sale of
 * three lines, to be saved by many at once.
 */
export async function documents(db: Database, ask: (path: string, body: object) => unknown): Promise<object> {
  const place = db.one(
    sql`SELECT warehouseId, accountId, customId FROM Warehouse, Account, Custom
      WHERE Warehouse.isDefault = 1 AND Account.isDefault = 1 AND Custom.isDefault = 1`,
  )!
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  const goods = db.all(
    sql`SELECT productId, skuId, unitId AS productUnitId, productName
      FROM ProductSku JOIN Product USING (productId)
      JOIN ProductUnit USING (productId) WHERE isMain = 1 AND isSerial = 0 AND isExpiry = 0 LIMIT 500`,
  )
  // Gives fewer lines than count if the query found fewer goods. Fields replace columns of the
  // same name.
  const lines = (count: number, fields: object) => goods.slice(0, count).map(line => ({ ...line, ...fields }))

  const sale = (count: number) => ({
    ...place,
    outStatus: 1,
    saleAmt: count * 10,
    handleAmt: count * 10,
    sysSaleDetailList: lines(count, { saleCount: 1, salePrice: 10, saleAmt: 10, realAmt: 10 }),
  })
  // Each time something is different, or there is nothing to save.
  let edition = 0
  const draft = (fields = {}) => ({
    ...place,
    ...fields,
    editStatus: 0,
    invtakCode: `draft ${++edition}`,
    sysInvtakDetailList: lines(500, { currentCount: 5, realCount: edition }),
  })
  // The amount agrees with the lines, as both use the same edition: 100 lines of 3 pieces at 10
  // make 3,000.
  const order = (fields = {}) => ({
    ...place,
    ...fields,
    handleAmt: ++edition * 1000,
    sysSaleOfferDetailList: lines(100, { offerCount: edition, offerPrice: 10 }),
  })
  const invtakId = ask('Invtak/Save', draft())
  const offerId = ask('SaleOffer/Save', order())

  // Numbers the clones bare1, bare2 and so on, so that repeated runs don't collide on docId and
  // one prefix finds them all afterwards.
  let copies = 0
  const written = (count: number, isMoved = false) =>
    timed(() => db.write(() => copy(db, `bare${++copies}`, count, isMoved)))
  const read = () =>
    timed(() =>
      db.all(sql`SELECT * FROM DocLine JOIN Product USING (productId) WHERE docId = ${invtakId as string}`),
    )
  const work: [
    what: string,
    ours: () => unknown,
    bare: () => number,
    goal: { most?: number; times?: number },
  ][] = [
    ['保存 50 行的销售单', () => ask('Sale/Save', sale(50)), () => written(50, true), { most: 25 }],
    ['打开 500 种商品的盘点草稿', () => ask('Invtak/Detail', { invtakId }), read, { times: 10 }],
    ['再次保存这张草稿', () => ask('Invtak/Save', draft({ invtakId })), () => written(500), { times: 4 }],
    [
      '修改 100 行的预售单',
      () => ask('SaleOffer/Update', order({ offerId })),
      () => written(100),
      { times: 4 },
    ],
  ]
  const results = []
  for (const [what, ours, bare, goal] of work)
    results.push({ what, unit: 'ms' as const, ...(await compare(15, () => timed(ours), bare)), goal })
  // The rows that carry the docId go before the Doc itself. What ask has saved stays in the
  // database.
  for (const table of ['StockMove', 'DocLine', 'Doc'])
    db.run(sql`DELETE FROM ${raw(table)} WHERE docId LIKE 'bare%'`)
  print('多行的单据（对照：只读写同样的行）', results)
  return sale(3)
}

/** Writes the rows of a document and nothing else. */
function copy(db: Database, docId: string, lines: number, isMoved: boolean): void {
  // The source rows may come from many documents: with five lines in each, 500 rows take a hundred
  // of them. Reading them is part of the measured time.
  const rows = (columns: string, table: string): Row[] =>
    db.all(sql`SELECT ${raw(columns)} FROM ${raw(table)} WHERE docId LIKE 'bench%' LIMIT ${lines}`)
  const [doc] = db.all(sql`SELECT * FROM Doc WHERE docId = 'bench1'`)
  // The later docId and code replace those of bench1, whose other columns are kept.
  db.insert('Doc', { ...doc, docId, code: docId })
  for (const line of rows('productId, skuId, ratio, productName, count, price, amt, realAmt', 'DocLine'))
    db.insert('DocLine', { ...line, docId })
  // Just the sale of 50 lines is compared with stock movements too; the draft and the offer are
  // compared with their lines alone.
  if (!isMoved) return
  for (const move of rows('companyId, type, busiDate, skuId, warehouseId, count, costAmt', 'StockMove'))
    db.insert('StockMove', { ...move, docId })
}
