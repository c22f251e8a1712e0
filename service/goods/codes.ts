import type { Database, Row } from '../database.ts'
import { Refusal, refuseIf } from '../refusal.ts'
import { among, raw, sql, type Sql } from '../sql.ts'

/**
 * A code as it is compared. 12 digits that prove themselves are the same one with a 0 before them: scanners tell it
 * either way.
 */
export const plainCode = (code: string) => (/^0\d{12}$/.test(code) && isProven(code) ? code.slice(1) : code)

/** The last digit proves the others: three times each second one, from the right, and the rest make whole tens. */
const isProven = (digits: string) =>
  [...digits].reverse().reduce((sum, digit, i) => sum + Number(digit) * (i % 2 ? 3 : 1), 0) % 10 === 0

/** All ways in which a code may have been entered. */
function writingsOf(code: string): string[] {
  const plain = plainCode(code)
  return /^\d{12}$/.test(plain) && isProven(plain) ? [plain, `0${plain}`] : [code]
}

/** What a code stands for: a SKU that has it as its own, a unit by its barcode, or goods by their number. */
interface Bearer {
  productId: string
  skuId: string | null
  unitId: string | null
}

/**
 * The goods in the catalogue that carry the barcode or SKU code. SKUs keep theirs while 一品多码 is off: codes that nobody
 * sees block no other goods, nor does a scan find them.
 */
const bearers = (db: Database, companyId: string, code: string) =>
  db.all<Bearer>(
    sql`SELECT productId, skuId, NULL AS unitId FROM ProductSku s JOIN Product USING (productId)
        WHERE s.companyId = ${companyId} AND skuCode IN ${among(writingsOf(code))}
          AND isDel = 0 AND isOpenSkuCode = 1
      UNION ALL SELECT productId, NULL, unitId FROM ProductUnit u JOIN Product USING (productId)
        WHERE u.companyId = ${companyId} AND barCode IN ${among(writingsOf(code))}
          AND isDel = 0`,
  )

/** Whether goods other than the named product carry the barcode or SKU code. */
export const isCodeTaken = (db: Database, companyId: string, code: string, productId = ''): boolean =>
  bearers(db, companyId, code).some(bearer => bearer.productId !== productId)

/** The number of goods as the shop's own labels have it: without the letters S, P and M. */
export const onLabel = raw`replace(replace(replace(productCode, 'S', ''), 'P', ''), 'M', '')`

/**
 * All that a scanned code may stand for, each product once. Labels outlive the list of goods: one without its letters may
 * bear the number that other goods were given since.
 */
export function goodsOfCode(db: Database, companyId: string, code: string): Bearer[] {
  const numbered = (number: Sql) =>
    sql`SELECT productId, NULL AS skuId, NULL AS unitId FROM Product
      WHERE companyId = ${companyId} AND isDel = 0 AND ${number} IN ${among(writingsOf(code))}`
  const byNumber = db.all<Bearer>(sql`${numbered(sql`productCode`)} UNION ALL ${numbered(onLabel)}`)
  const goods = new Map<string, Bearer>()
  for (const bearer of [...bearers(db, companyId, code), ...byNumber])
    if (!goods.has(bearer.productId)) goods.set(bearer.productId, bearer)
  return [...goods.values()]
}

/** What a label says of goods by their number. The letters stay where the rest would mean others, too. */
export function labelCode(db: Database, companyId: string, product: Row): string {
  const { productId, productCode } = product
  const short = productCode.replace(/[SPM]/g, '')
  const isOthers = goodsOfCode(db, companyId, short).some(bearer => bearer.productId !== productId)
  return short && !isOthers ? short : productCode
}

/** The barcodes and SKU codes that stand for a product or for its parts. */
const codesOf = (db: Database, productId: string) =>
  db
    .all<{ code: string | null }>(
      sql`SELECT barCode AS code FROM ProductUnit WHERE productId = ${productId} AND barCode IS NOT NULL
        UNION ALL SELECT skuCode FROM ProductSku JOIN Product USING (productId)
          WHERE productId = ${productId} AND skuOpen = 1 AND isOpenSkuCode = 1`,
    )
    .map(({ code }) => code)

/** A scanned code has to stand for one thing: neither this product's units and SKUs nor other goods may share it. */
export function checkCodes(db: Database, companyId: string, productId: string): void {
  const codes = new Set<string>()
  for (const code of codesOf(db, productId)) {
    refuseIf(!code, '已开启一品多码，请录入子商品条码或编码')
    if (codes.has(plainCode(code!)) || isCodeTaken(db, companyId, code!, productId))
      throw new Refusal(`条形码重复了：${code}`, '', 'barCode')
    codes.add(plainCode(code!))
  }
  keepSearchable(db, productId)
}

/** Goods that were gone from the catalogue for a while leave the codes to the goods that were given them since. */
export function leaveTakenCodes(db: Database, companyId: string, productId: string): void {
  for (const code of codesOf(db, productId)) {
    if (!code || !isCodeTaken(db, companyId, code, productId)) continue
    db.update('ProductUnit', { barCode: null }, { productId, barCode: code })
    db.update('ProductSku', { skuCode: null }, { productId, skuCode: code })
  }
  keepSearchable(db, productId)
}

/** Codes are kept where the search finds them, beside what the goods are called. */
function keepSearchable(db: Database, productId: string): void {
  const codes = codesOf(db, productId).filter(Boolean).join()
  db.run(
    sql`UPDATE Product SET searchCodes = productCode || ',' || ${onLabel} || ',' || ${codes},
        searchText = productName || ' ' || coalesce(
          (SELECT group_concat(specValName, ' ') FROM ProductSpecVal JOIN ProductSpec USING (specId)
            WHERE productId = ${productId}),
          (SELECT specification FROM ProductSku WHERE productId = ${productId}), '')
      WHERE productId = ${productId}`,
  )
}

const skuCodeCounter = 110

/**
 * The company's next free SKU codes, nine digits each. They are given out once, whether or not the goods they were
 * drawn for are ever saved, so that two phones never hold the same one.
 */
export function drawSkuCodes(db: Database, companyId: string, count: number): string[] {
  let last =
    db.value<number | null>(
      sql`SELECT lastNo FROM Billno WHERE companyId = ${companyId} AND busiType = ${raw(skuCodeCounter)}`,
    ) ?? 0
  const codes: string[] = []
  while (codes.length < count) {
    const code = String(++last).padStart(9, '0')
    if (!isCodeTaken(db, companyId, code)) codes.push(code)
  }
  db.run(
    sql`INSERT INTO Billno (companyId, busiType, lastNo) VALUES (${companyId}, ${raw(skuCodeCounter)}, ${last})
      ON CONFLICT DO UPDATE SET lastNo = excluded.lastNo`,
  )
  return codes
}
