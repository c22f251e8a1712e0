import { randomUUID } from 'node:crypto'
import type { Body } from '../body.ts'
import type { Database } from '../database.ts'
import { found, refuseIf } from '../refusal.ts'

/** The batch that came with goods entering stock: a number known for the SKU is that batch again, else a new one. */
export function enteredBatch(db: Database, companyId: string, skuId: string, batch: Body): string {
  const expiryNo = batch.required('expiryNo', '请输入批次号', 50)
  const known = db.one('SELECT expiryId FROM ExpiryNo WHERE skuId = ? AND expiryNo = ?', skuId, expiryNo)
  if (known) return known.expiryId
  const expiryId = randomUUID()
  db.insert('ExpiryNo', {
    expiryId,
    companyId,
    skuId,
    expiryNo,
    productDate: batch.text('productDate').slice(0, 10) || null,
    overdueDate: batch.text('overdueDate').slice(0, 10) || null,
    validDayNum: batch.number('validDayNum'),
  })
  return expiryId
}

/** A batch chosen for goods leaving stock. */
export function chosenBatch(db: Database, companyId: string, skuId: string, expiryId: string): string {
  const batch = db.one('SELECT skuId FROM ExpiryNo WHERE expiryId = ? AND companyId = ?', expiryId, companyId)
  refuseIf(found(batch, '批次不存在').skuId !== skuId, '批次不属于该商品')
  return expiryId
}
