import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import { annexesOf, keepAnnex } from '../company/annexes.ts'
import { listAfter, type Body } from '../body.ts'
import type { Row } from '../database.ts'
import { types } from '../recordTypes.ts'
import { classOf } from './classTree.ts'
import { ownRecord } from '../masterRecords.ts'
import { Refusal, refuseIf } from '../refusal.ts'
import { noteWritten, writtenBefore } from '../sentAgain.ts'
import { raw, sql } from '../sql.ts'
import { checkCodes } from './codes.ts'
import { enterOpeningStock } from './openingStock.ts'
import { priceNames, pricesFrom } from './prices.ts'
import { addSpecValues, nameSkus, orderSkus, skusThere } from './productSpecs.ts'
import { piecesFrom } from './pieces.ts'
import { checkPieces } from './serials.ts'
import { writeUnits } from './productUnits.ts'

const mostSpecs = 4
const mostSkus = 100

/**
 * A new product with its units, SKUs, pictures and the stock that the shop already held. It goes by the id of its first
 * SKU: sent again for want of an answer, it is the same one, and the form says what was `changed` since.
 */
export function addProduct(call: Call): void {
  const { db, body, user } = call
  const { companyId } = user
  const productId = randomUUID()
  const productCode = body.required('productCode', '请输入商品编号', 50)
  const skus = body.rows('skuList')
  const specs = body.rows('specList')
  refuseIf(specs.length > mostSpecs, '规格最大支持4种')
  refuseIf(skus.length > mostSkus, '多规格商品最大支持100个')
  const firstSku = skus[0]?.text('skuId') ?? ''
  const saved = writtenBefore(call, firstSku)
  if (saved && body.has('changed')) return correctProduct(call, saved.recordId, productCode, skus)
  refuseIf(db.one(sql`SELECT 1 FROM ProductSku WHERE skuId = ${firstSku}`), seeSaved)
  refuseTakenCode(call, productCode)
  const skuOpen = body.flag('skuOpen')
  refuseIf(skuOpen ? !specs.length || !skus.length : skus.length !== 1, '请选择规格')
  db.insert('Product', { productId, companyId, productCode, skuOpen, ...fieldsFrom(call, true) })
  for (const spec of specs) {
    const specId = spec.required('specId', '规格不存在', 50)
    const specName = spec.required('specName', '请输入规格名称', 50)
    db.insert('ProductSpec', { specId, productId, specName })
  }
  writeUnits(call, productId)
  const links = addSpecValues(db, productId, body.rows('specValList'), body.rows('skuSepcValList'))
  for (const sku of skus) addSku(call, productId, skuOpen, sku)
  if (skuOpen) nameSkus(db, productId, links)
  checkCodes(db, companyId, productId)
  writePictures(call, productId, skus)
  enterOpeningStock(call, productId)
  noteWritten(call, productId, firstSku)
}

const seeSaved = '该商品已保存，请到商品列表查看'

function refuseTakenCode({ db, user }: Call, productCode: string, productId = ''): void {
  const sameCode = sql`SELECT 1 FROM Product
    WHERE companyId = ${user.companyId} AND productCode = ${productCode} AND productId != ${productId}
      AND isDel = 0`
  if (db.one(sameCode)) throw new Refusal('编号已存在', '', 'productCode')
}

/** Of goods that were written down a moment ago everything can be corrected but their specifications. */
function correctProduct(call: Call, productId: string, productCode: string, skus: Body[]): void {
  const { db, body } = call
  const sent = skus.map(sku => sku.text('skuId'))
  const former = db.all(sql`SELECT skuId FROM ProductSku WHERE productId = ${productId}`)
  const changed = body.part('changed')
  refuseIf(changed.has('skuOpen') || former.some(({ skuId }) => !sent.includes(skuId)), seeSaved)
  refuseTakenCode(call, productCode, productId)
  db.update('Product', { productCode }, { productId })
  changeProduct({ ...call, body: changed.over({ productId }) })
}

/**
 * Changes what is sent of a saved product and nothing else, so that two people can work on the same goods. They keep
 * their code, their specifications and every SKU; values, SKUs and unused units may come and change. The answer names
 * the new SKUs that somebody else had added meanwhile: these stay as they are.
 */
export function changeProduct(call: Call): string[] {
  const { db, body, user } = call
  const { productId, skuOpen, isSerial } = ownProduct(call)
  db.update('Product', fieldsFrom(call), { productId })
  writeUnits(call, productId)

  const skus = body.rows('skuList')
  const known = new Set(
    db.all(sql`SELECT skuId FROM ProductSku WHERE productId = ${productId}`).map(({ skuId }) => skuId),
  )
  // After a lost reply the form still calls some of them new.
  const isAdded = (row: Body) => !row.flag('isNew') && !known.has(row.text('skuId'))
  const links = addSpecValues(
    db,
    productId,
    body.rows('specValList').filter(value => !value.flag('isNew')),
    body.rows('skuSepcValList').filter(isAdded),
  )
  const there = skusThere(db, productId, links)
  // A new one costs what the others do, unless told: who adds it may not see every price.
  const pricesOfOthers = db.one(
    sql`SELECT ${raw(priceNames)} FROM ProductSku WHERE productId = ${productId} ORDER BY sort LIMIT 1`,
  )
  const written = skus.filter(sku => !there.has(sku.text('skuId')))
  for (const sku of written) {
    const skuId = sku.required('skuId', '子商品不存在', 50)
    if (isAdded(sku)) {
      refuseIf(!skuOpen, '单规格商品不可增加子商品')
      addSku(call, productId, skuOpen, sku, pricesOfOthers)
    } else {
      refuseIf(!db.update('ProductSku', skuFrom(sku, skuOpen), { skuId, productId }), '子商品不存在')
    }
  }
  if (links.length) {
    nameSkus(
      db,
      productId,
      links.filter(({ skuId }) => !there.has(skuId)),
    )
    orderSkus(db, productId)
  }
  checkCodes(db, user.companyId, productId)
  writePictures(
    call,
    productId,
    written.filter(sku => sku.has('isAnnex')),
  )
  // It says what the goods cost.
  refuseIf(body.rows('initStockList').length && !user.seesPrice('buyPrice'), '无进货价权限，不可修改期初库存')
  enterOpeningStock(call, productId)
  // The numbers of what lay there may come along.
  if (body.flag('isSerial') && !isSerial) checkPieces(db, productId)
  return [...there.values()]
}

export const ownProduct = (call: Call) =>
  ownRecord(call, 'Product', call.body.text('productId'), '商品不存在或已删除')

function fieldsFrom(call: Call, isNew = false) {
  const { body } = call
  return body.said(isNew, {
    productName: () => body.required('productName', '请输入商品名称', 100),
    classId: () => classOf(call, ['Product'], body.required('classId', '请选择分类')).classId as string,
    remark: () => body.text('remark', 200),
    warningSwitch: () => body.flag('warningSwitch'),
    isSerial: () => body.flag('isSerial'),
    isExpiry: () => body.flag('isExpiry'),
    validDayNum: () => body.whole('validDayNum'),
    isOpenSkuCode: () => body.flag('isOpenSkuCode'),
  })
}

/** Goods with one SKU have their prices and their barcode by unit. */
function skuFrom(sku: Body, skuOpen: number, isNew = false) {
  return {
    ...(skuOpen && pricesFrom(sku)),
    ...sku.said(isNew, {
      upStatus: () => sku.flag('upStatus'),
      lowStock: () => piecesFrom(sku, 'lowStock', '预警库存') ?? 0,
      highStock: () => piecesFrom(sku, 'highStock', '预警库存') ?? 0,
      ...(skuOpen
        ? { skuCode: () => sku.text('skuCode', 30) || null }
        : { specification: () => sku.text('specification', 100) || null }),
    }),
  }
}

function addSku({ db, user }: Call, productId: string, skuOpen: number, sku: Body, prices?: Row): void {
  const skuId = sku.required('skuId', '子商品不存在', 50)
  const { companyId } = user
  db.insert('ProductSku', { ...prices, skuId, productId, companyId, ...skuFrom(sku, skuOpen, true) })
}

/** The pictures of these SKUs as the form has them, and those that a colleague added since it was opened. */
function writePictures(call: Call, productId: string, skus: Body[]): void {
  const { db, body, user } = call
  for (const sku of skus) {
    const detailId = sku.text('skuId')
    const pictures = new Map(
      body
        .rows('annexList')
        .filter(picture => picture.text('skuId') === detailId)
        .map(picture => [picture.text('relativePath'), picture]),
    )
    const stored = annexesOf(db, user.companyId, productId, detailId)
    const paths = stored.map(({ relativePath }) => relativePath)
    const before = sku.before.has('pictures') ? sku.before.texts('pictures') : undefined
    const kept = listAfter([...pictures.keys()], paths, before)
    for (const { annexId, relativePath } of stored)
      if (!kept.includes(relativePath)) db.run(sql`DELETE FROM Annex WHERE annexId = ${annexId}`)
    for (const [path, picture] of pictures)
      if (kept.includes(path) && !paths.includes(path))
        keepAnnex(call, { busiId: productId, detailId, busiType: types.product }, picture)
    db.run(
      sql`UPDATE Annex SET isMainImg = (sort = (SELECT min(sort) FROM Annex
        WHERE busiId = ${productId} AND detailId = ${detailId}))
        WHERE busiId = ${productId} AND detailId = ${detailId}`,
    )
  }
}
