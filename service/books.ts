/*
 * Searches the ledgers for contradictions and returns them as lines of text. The rules in `checks`
 * are SQL queries that return rows only for what is wrong; unposted adds one that needs the
 * amounts which the document kinds compute in TypeScript. checkBooks runs them all and repairs
 * nothing. openBooks first has costs recomputed where they fail their check, then prints whatever
 * checkBooks still finds, so every other contradiction is left for a person.
 */
import type { Database } from './database.ts'
import type { Doc } from './documents/kind.ts'
import { kinds } from './documents/kinds/index.ts'
import { owedAmt, settledAmt } from './documents/open.ts'
import { pickedUp } from './documents/pickUps.ts'
import { used } from './documents/sources.ts'
import { types } from './recordTypes.ts'
import { holdsStock } from './goods/stockScope.ts'
import { balance } from './ledger/money.ts'
import { replayCost } from './ledger/cost.ts'
import { pickedUpCount } from './ledger/promised.ts'
import { unnamedPieces, withoutPieces } from './ledger/serials.ts'
import { raw, sql } from './sql.ts'

/**
 * Shared as a key by `checks` and openBooks, which runs this one query by itself and hands each
 * `name` to replayCost; the query must therefore return the bare skuId. The rule by example: 100
 * came in and 40 left as -40, so the last movement by busiDate and moveId must have afterAmt 60.
 * Goods whose counts sum to 0 may keep no cost.
 */
const valueKept = 'what came in is not what left and what is left'

/**
 * Groups both DocCount and Doc. The UNION ALL in that check matches columns by position, so these
 * names must stand in the order of DocCount's own columns, which count follows there. Kept counts
 * go in positive and real documents negative: 3 kept and 2 found leave 1, which is reported. A
 * group that only one side has shows up too, which an inner join would miss.
 */
const counted = 'companyId, type, isWriteBack, isDraft, isStocked, branchId, busiUserId'
/**
 * Gives lineAmt, lineTaxAmt, lineCount and the same three for issued. Each name must be a column
 * of both Doc and DocSum, because the check writes the list out once for either and compares the
 * two as row values.
 */
const sums = ['line', 'issued'].flatMap(side => [`${side}Amt`, `${side}TaxAmt`, `${side}Count`])
// The costs do not follow the pattern of the other names; with them eight columns are compared.
sums.push('inCostAmt', 'outCostAmt')

/** What does not add up, as a query whose rows each name one case. */
const checks: Record<string, string> = {
  'stock is not the sum of its movements': `
    SELECT skuId || ' ' || warehouseId || ' ' || expiryId AS name FROM (
      SELECT skuId, warehouseId, expiryId, realCount, winCount - woutCount AS waiting FROM Stock
      UNION ALL SELECT skuId, warehouseId, coalesce(expiryId, ''), iif(isWaiting, 0, -count), iif(isWaiting, -count, 0)
        FROM StockMove WHERE isWriteBack = 0)
    GROUP BY skuId, warehouseId, expiryId HAVING sum(realCount) != 0 OR sum(waiting) != 0`,
  [valueKept]: `
    SELECT skuId AS name FROM StockMove m WHERE isWriteBack = 0 AND isWaiting = 0 GROUP BY skuId
    HAVING sum(costAmt) != (SELECT afterAmt FROM StockMove last WHERE last.skuId = m.skuId AND isWriteBack = 0
      AND isWaiting = 0 ORDER BY busiDate DESC, moveId DESC LIMIT 1) OR sum(count) = 0 AND sum(costAmt) != 0`,
  'a void document still counts, or a valid one does not': [
    'StockMove',
    'SerialFlow',
    'MoneyMove',
    'PartnerMove',
    'PointMove',
  ]
    .map(
      ledger => `SELECT code || ' in ${ledger}' AS name FROM ${ledger} entry JOIN Doc USING (docId)
        WHERE entry.isWriteBack != Doc.isWriteBack AND NOT (Doc.isWriteBack AND ${used('depositAmt')})`,
    )
    .join(' UNION ALL '),
  'of a deposit not just what was used outlives its pre-order': `
    SELECT code AS name FROM Doc WHERE isWriteBack = 1 AND ${used('depositAmt')} !=
      (SELECT total(abs(amt)) FROM MoneyMove WHERE docId = Doc.docId AND isWriteBack = 0)`,
  'a draft moved something': ['StockMove', 'SerialFlow', 'MoneyMove', 'PartnerMove']
    .map(ledger => `SELECT code AS name FROM ${ledger} JOIN Doc USING (docId) WHERE isDraft = 1`)
    .join(' UNION ALL '),
  'a document is not the sum of its lines, or of what its goods cost': `
    SELECT code AS name FROM Doc JOIN DocSum s USING (docId)
    WHERE (${sums.map(sum => `Doc.${sum}`)}) != (${sums.map(sum => `s.${sum}`)})`,
  'the lines of a bill do not have all of its fee, its discount or what its goods cost': `
    SELECT code AS name FROM DocLine l JOIN Doc USING (docId) WHERE type < ${types.stocktaking} GROUP BY docId
    HAVING sum(feeShare) != otherFee OR sum(discountShare) != Doc.discountAmt OR sum(l.costAmt) != inCostAmt + outCostAmt`,
  'a count did not find what was missing in the books': `
    SELECT code || ' ' || productName AS name FROM DocLine l JOIN Doc USING (docId)
    WHERE type = ${types.stocktaking} AND isDraft = 0 AND isWriteBack = 0 AND
      abs((SELECT total(count) FROM StockMove WHERE docId = l.docId AND lineId = l.lineId) - (count - bookCount) * ratio / 1e4) > ratio / 1e4`,
  'more was settled than a document left open': `
    SELECT code AS name FROM Doc WHERE docId IN (SELECT billDocId FROM WriteOff UNION SELECT payerDocId FROM WriteOff)
      AND ${settledAmt} > abs(${owedAmt})`,
  'documents were counted wrong': `
    SELECT type || ' of ' || busiUserId AS name FROM (
      SELECT *, count AS n FROM DocCount
      UNION ALL SELECT ${counted}, 0, -count(*) FROM Doc GROUP BY ${counted})
    GROUP BY ${counted} HAVING sum(n) != 0`,
  'a serial number is not where its last movement left it': `
    SELECT serialNo AS name FROM SerialNo n JOIN SerialFlow f ON flowId = (
      SELECT max(flowId) FROM SerialFlow WHERE serialId = n.serialId AND isWriteBack = 0)
    WHERE n.status != f.status OR n.warehouseId != f.warehouseId`,
  'serial numbers are in stock where no piece is left': `SELECT serialNo AS name FROM (${withoutPieces})`,
  'more serial numbers left than pieces': `
    SELECT code AS name FROM (SELECT DISTINCT docId, skuId FROM SerialFlow JOIN SerialNo USING (serialId) WHERE isWriteBack = 0) f
      JOIN StockMove m USING (docId, skuId) JOIN Doc USING (docId)
    WHERE m.count < 0 GROUP BY docId, skuId HAVING ${unnamedPieces} < 0`,
  'goods or money lie where nobody finds them': `
    SELECT productName || ' in ' || warehouseName AS name FROM Stock JOIN Warehouse w USING (warehouseId)
      JOIN ProductSku USING (skuId) JOIN Product p USING (productId)
    WHERE w.isDel OR p.isDel GROUP BY skuId, warehouseId HAVING ${holdsStock}
    UNION ALL SELECT accountName FROM Account a WHERE isDel AND ${balance} != 0`,
  'an opening balance differs from its record': `
    SELECT accountName AS name FROM Account a WHERE initAmt != (
      SELECT coalesce(sum(amt), 0) FROM MoneyMove WHERE accountId = a.accountId AND docId IS NULL)
    UNION ALL SELECT partnerId FROM (
      SELECT partnerId, arrearsAmt, paidAmt FROM OpeningDebt
      UNION ALL SELECT partnerId, -arrearsAmt, -paidAmt FROM PartnerMove WHERE docId IS NULL)
    GROUP BY partnerId HAVING sum(arrearsAmt) != 0 OR sum(paidAmt) != 0`,
  'money left one account and did not reach the other': `
    SELECT code AS name FROM Doc WHERE type = ${types.accountTransfer} AND (-paidAmt - otherFee, paidAmt) != (
      SELECT total(iif(type = ${types.moneyOut}, amt, 0)), total(iif(type = ${types.moneyIn}, amt, 0)) FROM MoneyMove WHERE docId = Doc.docId)`,
  'more was picked up than a customer has here': `
    SELECT code AS name FROM Doc JOIN StoredValue stored USING (docId)
    WHERE ${pickedUp} > iif(isWriteBack, 0, stored.amount)
    UNION ALL SELECT productName FROM DocLine line
    WHERE lineId IN (SELECT lineId FROM PickUp) AND ${pickedUpCount('line')} > count`,
  'what was picked up is not worth what was paid for it': `
    SELECT code AS name FROM Doc WHERE type = ${types.sale} AND subType IN ('2', '3') AND
      (SELECT total(realAmt) FROM DocLine WHERE docId = Doc.docId) !=
      (SELECT total(worth) FROM PickUp WHERE saleDocId = Doc.docId)`,
  'more was turned than ordered': `
    SELECT line.productName AS name FROM DocLine turned JOIN Doc bill USING (docId) JOIN DocLine line ON line.lineId = turned.sourceLineId
    WHERE bill.isWriteBack = 0 GROUP BY line.lineId HAVING sum(turned.count) > line.count`,
}

/** Where one thing is wrong a thousand times, so many tell it. */
const most = 20

/** What in the books does not add up, a line each; nothing when all is well. */
export function checkBooks(db: Database): string[] {
  // The limit is appended to the text, so a check may not end in a LIMIT or semicolon of its own;
  // after a UNION ALL it holds for the whole. Each query has to call its column `name`, and in a
  // UNION ALL the first SELECT decides that.
  const wrong = Object.entries(checks).flatMap(([what, query]) =>
    db.all<{ name: string }>(raw`${query} LIMIT ${most}`).map(({ name }) => `${what}: ${name}`),
  )
  return [...wrong, ...unposted(db)]
}

/** A document's entries for its partner and its account are those that its amounts ask for. */
function unposted(db: Database): string[] {
  return kinds.flatMap(({ type, owes, earns }) => {
    // A kind with neither function asks for no entries, so its documents are not read.
    if (!owes && !earns) return []
    // A subquery in the select list yields one column, so the three totals travel as one text and
    // are split below. total() gives 0.0 where there are no rows, so a document without partner
    // entries reads '0.0 0.0 0.0' and not NULL. Void documents are held against their void
    // entries, since both flags must be equal.
    const documents = db.all<Doc & { owed: string; earned: number }>(
      sql`SELECT *, (SELECT total(arrearsAmt) || ' ' || total(paidAmt) || ' ' || total(discountAmt)
        FROM PartnerMove WHERE docId = Doc.docId AND isWriteBack = Doc.isWriteBack) AS owed,
          (SELECT total(amt) FROM MoneyMove WHERE docId = Doc.docId AND isWriteBack = Doc.isWriteBack) AS earned
        FROM Doc WHERE type = ${type} AND isDraft = 0`,
    )
    // The filter runs over all documents read for the kind and the limit applies after it, so up
    // to 20 are told for each kind.
    return documents
      .filter(doc => {
        // A missing function, no result and a left-out amount each count as 0, and the ledger must
        // then show 0 as well.
        const { arrearsAmt = 0, paidAmt = 0, discountAmt = 0 } = owes?.(doc) ?? {}
        const [arrears, paid, discount] = doc.owed.split(' ').map(Number)
        const isOwed = arrears === arrearsAmt && paid === paidAmt && discount === discountAmt
        return !isOwed || doc.earned !== (earns?.(doc) ?? 0)
      })
      .slice(0, most)
      .map(({ code }) => `a document is not in the books as it says: ${code}`)
  })
}

/**
 * What the service does with its books when it starts. Costs follow from the movements: where they no longer add up, as
 * after a change of the rules, they are computed anew. Anything else is told to whoever runs the service.
 */
export function openBooks(db: Database): void {
  // Goods by goods, so that whoever saves meanwhile comes in between.
  for (const { name } of db.all<{ name: string }>(raw(checks[valueKept]!)))
    db.write(() => replayCost(db, name, ''))
  // Comes after the replays, so costs that replaying did not mend are printed too. Contradictions
  // are only printed; they do not keep openBooks from returning.
  for (const wrong of checkBooks(db)) console.error(`账目不符 ${wrong}`)
}
