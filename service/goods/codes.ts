import type { Database } from '../database.ts'
import { Refusal, refuseIf } from '../refusal.ts'

/**
 * Whether goods on the books, other than the named product, carry the barcode or SKU code. SKUs keep theirs while 一品多码
 * is off: codes that nobody sees block no other goods, nor does a scan find them.
 */
export function isCodeTaken(db: Database, companyId: string, code: string, productId = ''): boolean {
  return !!db.one(
    `SELECT 1 FROM (
       SELECT productId, 0 AS ofSku FROM ProductUnit WHERE companyId = ?1 AND barCode = ?2
       UNION ALL SELECT productId, 1 FROM ProductSku WHERE companyId = ?1 AND skuCode = ?2)
     JOIN Product USING (productId) WHERE isDel = 0 AND productId != ?3 AND isOpenSkuCode >= ofSku`,
    companyId,
    code,
    productId,
  )
}

/** The barcodes and SKU codes that stand for a product or for its parts. */
const codesOf = (db: Database, productId: string) =>
  db
    .all<{ code: string | null }>(
      `SELECT barCode AS code FROM ProductUnit WHERE productId = ?1 AND barCode IS NOT NULL
       UNION ALL SELECT skuCode FROM ProductSku JOIN Product USING (productId)
         WHERE productId = ?1 AND skuOpen = 1 AND isOpenSkuCode = 1`,
      productId,
    )
    .map(({ code }) => code)

/** A scanned code has to stand for one thing: neither this product's units and SKUs nor other goods may share it. */
export function checkCodes(db: Database, companyId: string, productId: string): void {
  const codes = new Set<string>()
  for (const code of codesOf(db, productId)) {
    refuseIf(!code, '已开启一品多码，请录入子商品条码或编码')
    if (codes.has(code!) || isCodeTaken(db, companyId, code!, productId))
      throw new Refusal(`条形码重复了：${code}`, '', 'barCode')
    codes.add(code!)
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
  db.run(
    `UPDATE Product SET searchCodes = productCode || ',' || ?2, searchText = productName || ' ' || coalesce(
       (SELECT group_concat(specValName, ' ') FROM ProductSpecVal JOIN ProductSpec USING (specId) WHERE productId = ?1),
       (SELECT specification FROM ProductSku WHERE productId = ?1), '')
     WHERE productId = ?1`,
    productId,
    codesOf(db, productId).filter(Boolean).join(),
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
      'SELECT lastNo FROM Billno WHERE companyId = ? AND busiType = ?',
      companyId,
      skuCodeCounter,
    ) ?? 0
  const codes: string[] = []
  while (codes.length < count) {
    const code = String(++last).padStart(9, '0')
    if (!isCodeTaken(db, companyId, code)) codes.push(code)
  }
  db.run(
    'INSERT INTO Billno (companyId, busiType, lastNo) VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET lastNo = excluded.lastNo',
    companyId,
    skuCodeCounter,
    last,
  )
  return codes
}
