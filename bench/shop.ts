/*
 * Fills a benchmark database with shop orders, prepayments and points, and pairs page requests
 * with bare SQL over the same records. The filling copies sales whose docId begins with bench, so
 * these have to be there first. Its copies get the prefixes order and stored, by which later steps
 * find them again. The lists look up the customer with the most point moves, so they come after
 * the filling.
 */
import type { Database } from '../service/database.ts'
import type { goodsLists } from './goods.ts'
import { raw, sql } from '../service/sql.ts'

const orders = 20_000

/**
 * Adds to the year's sales what brought them about: 20,000 orders from the online shop, half of them delivered
 * since, and as many sums that customers paid ahead and drew on. Every sale earns points.
 */
export function fillShop(db: Database): void {
  // Ends inside its WHERE, so that a step can append a condition. The copies never match bench%,
  // so each step picks the same sales.
  const sales = raw`FROM Doc WHERE docId LIKE 'bench%' AND type = 201 AND rowid <= ${orders * 2}`
  // Serves as target columns and as selected ones, which keeps both in the same order.
  const copied = raw`companyId, branchId, busiUserId, createUserId, createTime, accountId, busiDate, goodsAmt,
    dueAmt`
  db.write(() => {
    db.run(
      sql`
        INSERT INTO Doc (docId, type, code, ${copied})
        SELECT 'order ' || docId, 210, code, ${copied} ${sales}`,
    )
    db.run(
      sql`
        INSERT INTO ShopOrder (docId, shopperId, payType, orderStatus)
        SELECT docId, (SELECT min(shopperId) FROM Shopper), 1, 2 FROM Doc WHERE docId LIKE 'order %'`,
    )
    db.run(
      sql`
        INSERT INTO DocLine (docId, productId, skuId, ratio, productName, count, price, amt, realAmt)
        SELECT 'order ' || docId, productId, skuId, ratio, productName, count, price, amt, realAmt
        FROM DocLine WHERE docId IN (SELECT docId ${sales})`,
    )
    // Remainders 0 to 3 of 8 count as delivered: rowid 9 leaves 1 and gets its order as source,
    // rowid 13 leaves 5 and gets none.
    db.run(
      sql`UPDATE Doc SET sourceId = 'order ' || docId WHERE docId IN (SELECT docId ${sales} AND rowid % 8 < 4)`,
    )
    // Needs the sourceId set just before. Lines pair up by skuId; one without a partner gets NULL.
    db.run(
      sql`
        UPDATE DocLine SET sourceLineId = (
          SELECT lineId FROM DocLine line
          WHERE line.docId = 'order ' || DocLine.docId AND line.skuId = DocLine.skuId)
        WHERE docId IN (SELECT docId FROM Doc WHERE sourceId LIKE 'order %')`,
    )

    db.run(
      sql`
        INSERT INTO Doc (docId, type, code, partnerId, paidAmt, ${copied})
        SELECT 'stored ' || docId, 107, code, partnerId, dueAmt, ${copied} ${sales}`,
    )
    db.run(
      sql`
        INSERT INTO StoredValue (docId, amount, discountType)
        SELECT docId, paidAmt, 1 FROM Doc WHERE docId LIKE 'stored %'`,
    )
    db.run(
      sql`
        INSERT INTO MoneyMove (companyId, docId, type, busiDate, accountId, amt)
        SELECT companyId, docId, type, busiDate, accountId, paidAmt FROM Doc WHERE docId LIKE 'stored %'`,
    )
    // Draws all, a half or a third: with 120 due, rowid 6 draws 120, rowid 7 draws 60 and rowid 8
    // draws 40. So some prepayments are used up and others are not.
    db.run(
      sql`
        INSERT INTO PickUp (saleDocId, storedDocId, pieces, amount)
        SELECT docId, 'stored ' || docId, 0, dueAmt / (1 + rowid % 3) ${sales}`,
    )

    // Type 202 takes points away: 50 due gives -50. This step covers all bench documents of both
    // types, not just the chosen sales.
    db.run(
      sql`
        INSERT INTO PointMove (companyId, customId, docId, type, busiDate, points)
        SELECT companyId, partnerId, docId, type, busiDate, iif(type = 201, dueAmt, -dueAmt)
        FROM Doc WHERE docId LIKE 'bench%' AND type IN (201, 202)`,
    )
  })
}

/**
 * Stays NULL where no sale counts for the order, as a sum over no rows does; the list of open
 * orders asks for just that.
 */
const delivered = `(SELECT sum(line.count) FROM Doc sale JOIN DocLine line USING (docId)
  WHERE sale.sourceId = Doc.docId AND sale.isWriteBack = 0)`
const ordered = 'FROM Doc JOIN ShopOrder USING (docId) WHERE companyId = ?1 AND type = 210'
/**
 * Nothing drawn has to be 0 here: amount > NULL is not true and would drop an untouched prepayment
 * from the list.
 */
const drawn = `coalesce((SELECT sum(PickUp.amount) FROM PickUp JOIN Doc sale ON sale.docId = saleDocId
  WHERE storedDocId = Doc.docId AND sale.isWriteBack = 0), 0)`
const stored =
  'FROM Doc JOIN StoredValue USING (docId) WHERE companyId = ?1 AND type = 107 AND isWriteBack = 0'
const points = `FROM Custom JOIN PointMove USING (customId) WHERE Custom.companyId = ?1 AND isWriteBack = 0 GROUP BY customId`

/** What the pages of the online shop and of marketing ask for, beside the least SQL that gives the same: what, action, body, queries. */
export function shopLists(db: Database): typeof goodsLists {
  const customId = db.value<string>(
    sql`SELECT customId FROM PointMove GROUP BY customId ORDER BY count(*) DESC LIMIT 1`,
  )
  // Both tables have companyId and busiDate, hence the m; the left join keeps moves without a
  // document.
  const entries = `FROM PointMove m LEFT JOIN Doc USING (docId) WHERE m.companyId = ?1 AND customId = '${customId}'`
  return [
    [
      '网店订单',
      'StoreOrder/PageQuery',
      {},
      [`SELECT *, ${delivered} ${ordered} ORDER BY busiDate DESC LIMIT 15`, `SELECT count(*) ${ordered}`],
    ],
    [
      '网店订单，待转单',
      'StoreOrder/PageQuery',
      { orderStatus: 2 },
      [
        `SELECT * ${ordered} AND orderStatus = 2 AND ${delivered} IS NULL ORDER BY busiDate DESC LIMIT 15`,
        `SELECT count(*) ${ordered} AND orderStatus = 2 AND ${delivered} IS NULL`,
      ],
    ],
    [
      '储值列表，未提完',
      'CustomCz/PageQuery',
      { czType: 1, isWriteBack: 0, czStatus: 3 },
      [
        `SELECT *, ${drawn} ${stored} AND amount > ${drawn} ORDER BY busiDate DESC LIMIT 15`,
        `SELECT count(*) ${stored} AND amount > ${drawn}`,
      ],
    ],
    [
      '客户积分',
      'CustomPoint/PageQuery',
      {},
      [
        `SELECT customId, sum(points), sum(max(points, 0)) ${points} ORDER BY 2 DESC LIMIT 15`,
        `SELECT count(DISTINCT customId) FROM PointMove WHERE companyId = ?1`,
      ],
    ],
    [
      '一个客户的积分流水',
      'CustomPoint/PageQueryFlow',
      { customId },
      [`SELECT * ${entries} ORDER BY m.busiDate DESC, moveId DESC LIMIT 15`, `SELECT count(*) ${entries}`],
    ],
  ]
}
