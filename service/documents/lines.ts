import type { Call } from '../action.ts'
import { scale, type Body } from '../body.ts'
import type { Row } from '../database.ts'
import { chosenBatch, enteredBatch } from '../ledger/batches.ts'
import { enterSerials, moveSerials } from '../ledger/serials.ts'
import { moveStock, type Movement, type Source } from '../ledger/stock.ts'
import { found, refuseIf } from '../refusal.ts'
import type { DocumentKind } from './kind.ts'

/** A line as it is kept, and as it was sent: with the batch and serial numbers that move with it. */
export interface Line {
  record: Row
  sent: Body
}

export function linesFrom({ db, user, body }: Call, kind: DocumentKind): Line[] {
  const { list, count: countField, price: priceField, amt: amtField, taxed } = kind.lines
  const lines = body.rows(list, 1000)
  refuseIf(!lines.length, '请选择商品')
  return lines.map(sent => {
    const skuId = sent.text('skuId')
    const unitId = sent.text('productUnitId')
    const goods = found(
      db.one(
        `SELECT productId, ratio FROM ProductSku JOIN ProductUnit USING (productId)
         WHERE skuId = ? AND unitId = ? AND ProductSku.companyId = ?`,
        skuId,
        unitId,
        user.companyId,
      ),
      '商品或单位不存在',
    )
    const count = sent.amount(countField) ?? 0
    const price = (priceField && sent.amount(priceField)) || 0
    const amt = (amtField && sent.amount(amtField)) || 0
    refuseIf(count < 0, '商品数量不能为负数')
    refuseIf(price < 0, '商品单价不能为负数')
    const record = {
      productId: goods.productId,
      skuId,
      unitId,
      ratio: goods.ratio,
      productName: sent.text('productName'),
      count,
      price,
      amt,
      taxRate: (taxed && sent.amount('taxRate')) || 0,
      taxAmt: (taxed && sent.amount('taxAmt')) || 0,
      realAmt: (taxed ? sent.amount('realAmt') : amt) || 0,
      discountAmt: sent.amount('discountAmt'),
      giftFlag: sent.flag('giftFlag'),
      locationId: sent.text('locationId') || null,
      remark: sent.text('remark'),
    }
    return { record, sent }
  })
}

/** Keeps the lines, and moves their goods with batches and serial numbers. */
export function postLines({ db, body }: Call, kind: DocumentKind, doc: Row, lines: Line[]): void {
  const { companyId, docId, type, busiDate, warehouseId } = doc
  const source: Source = { companyId, docId, type, busiDate, isWaiting: !doc.isStocked }
  const batches = new Map(body.rows('sysExpiryDetailList').map(batch => [batch.text('detailId'), batch]))
  const moves: Movement[] = []

  for (const { record, sent } of lines) {
    db.insert('DocLine', { docId, ...record })
    const lineId = db.value('SELECT last_insert_rowid()')
    const { skuId } = record
    const place = { skuId, warehouseId, lineId }
    const count = Math.round((record.count * record.ratio) / scale)
    const batch = batches.get(sent.text('detailId'))
    if (kind.lines.way === 'out') {
      const expiryId = batch ? chosenBatch(db, companyId, skuId, batch.text('expiryId')) : null
      moves.push({ ...place, expiryId, count: -count })
      moveSerials(db, source, place, sent.texts('serialIdArray'))
    } else {
      const expiryId = batch ? enteredBatch(db, companyId, skuId, batch) : null
      moves.push({
        ...place,
        expiryId,
        count,
        inPrice: count ? Math.round((record.amt * scale) / count) : null,
      })
      enterSerials(db, source, place, sent.texts('serialNoArray'))
    }
  }
  moveStock(db, source, moves)
}
