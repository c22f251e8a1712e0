import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import { scale, type Body } from '../body.ts'
import { nextNumber } from '../actions/billNumber.ts'
import type { Row } from '../database.ts'
import { chosenBatch, enteredBatch } from '../ledger/batches.ts'
import { enterSerials, moveSerials } from '../ledger/serials.ts'
import { moveStock, type Movement, type Source } from '../ledger/stock.ts'
import { found, refuseIf } from '../refusal.ts'
import { now } from '../time.ts'
import type { DocumentKind } from './kind.ts'

/** Saves a new document and posts it: goods, batches, serial numbers, cost, the partner's balance and the account. */
export function saveDocument(call: Call, kind: DocumentKind): string {
  const { db, user, body } = call
  const lines = body.rows(kind.lines.list, 1000)
  refuseIf(!lines.length, '请选择商品')

  const doc = header(call, kind)
  const savedBefore = db.one(
    'SELECT docId, partnerId, dueAmt, createUserId FROM Doc WHERE companyId = ? AND type = ? AND code = ?',
    user.companyId,
    kind.type,
    doc.code,
  )
  if (savedBefore) {
    // The reply to the first attempt was lost and the user pressed again: it is the same document.
    const same = (['partnerId', 'dueAmt', 'createUserId'] as const).every(
      name => savedBefore[name] === doc[name],
    )
    refuseIf(!same || linesOf(call, savedBefore.docId) !== lines.length, '单号已存在')
    return savedBefore.docId
  }

  db.insert('Doc', doc)
  keepPictures(call, kind, doc.docId)
  postLines(call, kind, doc, lines)
  const { companyId, docId, type, busiDate, partnerId, accountId } = doc
  const entry = { companyId, docId, type, busiDate }
  if (kind.owes && partnerId) db.insert('PartnerMove', { ...entry, partnerId, ...kind.owes(doc) })
  const amt = kind.earns?.(doc)
  if (amt && accountId) db.insert('MoneyMove', { ...entry, accountId, amt })
  return docId
}

const linesOf = ({ db }: Call, docId: string) =>
  db.value('SELECT count(*) FROM DocLine WHERE docId = ?', docId)

function header({ db, user, body }: Call, kind: DocumentKind): Row {
  const own = (table: string, key: string, value: string, missing: string) => {
    const record = db.one(
      `SELECT 1 FROM ${table} WHERE ${key} = ? AND companyId = ? AND isDel = 0`,
      value,
      user.companyId,
    )
    refuseIf(!record, missing)
    return value
  }
  const warehouseId = own('Warehouse', 'warehouseId', body.text('warehouseId'), '请选择仓库')
  refuseIf(user.warehouses !== 'all' && !user.warehouses.includes(warehouseId), '无此仓库的使用权限')
  const subType = kind.subType ? body.text(kind.subType) : null
  if (kind.storageType) {
    const type =
      'SELECT 1 FROM StorageType WHERE typeId = ? AND companyId = ? AND storageType = ? AND isDel = 0'
    found(db.one(type, subType, user.companyId, kind.storageType), '请选择业务类型')
  }
  const partner = kind.partner
  const accountId = body.text('accountId')
  const handler = body.text('busiUserId')
  const amounts = Object.entries(kind.amounts).map(([column, field]) => [
    column,
    body.amount(field) ?? undefined,
  ])
  return {
    paidAmt: 0,
    depositAmt: 0,
    dueAmt: 0,
    ...Object.fromEntries(amounts.filter(([, amount]) => amount !== undefined)),
    docId: randomUUID(),
    companyId: user.companyId,
    type: kind.type,
    code: body.text(kind.code, 50) || nextNumber(db, user.companyId, kind.type),
    busiDate: businessDate(body.text(kind.date), user.keepsBusinessDate),
    branchId: user.branchId,
    busiUserId: handler && user.billsForOthers ? own('User', 'userId', handler, '请选择经手人') : user.userId,
    createUserId: user.userId,
    createTime: now(),
    partnerId: partner ? own(partner.table, partner.id, body.text(partner.id), partner.missing) : null,
    warehouseId,
    accountId: accountId ? own('Account', 'accountId', accountId, '请选择结算账户') : null,
    subType,
    isStocked: kind.stocked ? body.flag(kind.stocked.field) : 1,
    isInvoice: body.flag('isInvoice'),
    sendStatus: body.flag('sendStatus'),
    sendName: body.text('sendName') || null,
    sendLinkPhone: body.text('sendLinkPhone') || null,
    sendAddress: body.text('sendAddress') || null,
    sendDate: body.text('sendDate') || null,
    remark: body.text('remark', 2048),
  }
}

/** The date as picked, or the clock's where nothing readable came or the user may not choose one. */
function businessDate(date: string, keepsClock: boolean): string {
  const time = date.replace(' ', 'T')
  return !keepsClock && /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d$/.test(time) ? time : now()
}

function keepPictures({ db, user, body }: Call, { type }: DocumentKind, docId: string): void {
  body.rows('annexList', 20).forEach((picture, sort) => {
    db.insert('Annex', {
      annexId: randomUUID(),
      companyId: user.companyId,
      busiId: docId,
      detailId: docId,
      busiType: type,
      annexName: picture.text('annexName'),
      relativePath: picture.required('relativePath', '附件无效'),
      sort,
    })
  })
}

function postLines({ db, user, body }: Call, kind: DocumentKind, doc: Row, lines: Body[]): void {
  const { count: countField, price, amt, way, taxed } = kind.lines
  const { companyId, docId, type, busiDate, warehouseId } = doc
  const source: Source = { companyId, docId, type, busiDate, isWaiting: !doc.isStocked }
  const batches = new Map(body.rows('sysExpiryDetailList').map(batch => [batch.text('detailId'), batch]))
  const moves: Movement[] = []

  for (const line of lines) {
    const skuId = line.text('skuId')
    const unitId = line.text('productUnitId')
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
    const count = line.amount(countField) ?? 0
    refuseIf(count < 0, '商品数量不能为负数')
    const record = {
      docId,
      productId: goods.productId,
      skuId,
      unitId,
      ratio: goods.ratio,
      productName: line.text('productName'),
      count,
      price: (price && line.amount(price)) || 0,
      amt: (amt && line.amount(amt)) || 0,
      taxRate: (taxed && line.amount('taxRate')) || 0,
      taxAmt: (taxed && line.amount('taxAmt')) || 0,
      realAmt: (taxed ? line.amount('realAmt') : amt && line.amount(amt)) || 0,
      discountAmt: line.amount('discountAmt'),
      giftFlag: line.flag('giftFlag'),
      locationId: line.text('locationId') || null,
      remark: line.text('remark'),
    }
    refuseIf(record.price < 0, '商品单价不能为负数')
    db.insert('DocLine', record)
    const lineId = db.value('SELECT last_insert_rowid()')

    const mainCount = Math.round((count * goods.ratio) / scale)
    const batch = batches.get(line.text('detailId'))
    if (way === 'out') {
      const expiryId = batch ? chosenBatch(db, companyId, skuId, batch.text('expiryId')) : null
      moves.push({ skuId, warehouseId, lineId, expiryId, count: -mainCount })
      moveSerials(db, source, { skuId, warehouseId, lineId }, line.texts('serialIdArray'))
    } else {
      const expiryId = batch ? enteredBatch(db, companyId, skuId, batch) : null
      const inPrice = mainCount ? Math.round((record.amt * scale) / mainCount) : null
      moves.push({ skuId, warehouseId, lineId, expiryId, count: mainCount, inPrice })
      enterSerials(db, source, { skuId, warehouseId, lineId }, line.texts('serialNoArray'))
    }
  }
  moveStock(db, source, moves)
}
