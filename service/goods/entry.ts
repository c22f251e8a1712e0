import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import { keepAnnex } from '../company/annexes.ts'
import type { Body } from '../body.ts'
import { classOf } from './classTree.ts'
import type { Database } from '../database.ts'
import { found, refuseIf } from '../refusal.ts'
import { checkCodes } from './codes.ts'
import { enterOpeningStock } from './openingStock.ts'
import { pricesFrom } from './prices.ts'
import { addSpecValues, nameSkus } from './productSpecs.ts'
import { writeUnits } from './productUnits.ts'

const mostSpecs = 4
const mostSkus = 100

/** A new product with its units, SKUs, pictures and the stock that the shop already held. */
export function addProduct(call: Call): void {
  const { db, body, user } = call
  const { companyId } = user
  const productId = randomUUID()
  const productCode = body.required('productCode', '请输入商品编号', 50)
  const skus = body.rows('skuList')
  const specs = body.rows('specList')
  refuseIf(specs.length > mostSpecs, '规格最大支持4种')
  refuseIf(skus.length > mostSkus, '多规格商品最大支持100个')
  // A reply that got lost leaves the form open: saving it again must not make the goods twice.
  const firstSku = skus[0]?.text('skuId') ?? ''
  refuseIf(db.one('SELECT 1 FROM ProductSku WHERE skuId = ?', firstSku), '该商品已保存，请到商品列表查看')
  refuseIf(
    db.one(
      'SELECT 1 FROM Product WHERE companyId = ? AND productCode = ? AND isDel = 0',
      companyId,
      productCode,
    ),
    '编号已存在',
  )
  const skuOpen = body.flag('skuOpen')
  refuseIf(skuOpen ? !specs.length || !skus.length : skus.length !== 1, '请选择规格')
  db.insert('Product', { productId, companyId, productCode, skuOpen, ...fieldsFrom(call) })
  for (const spec of specs) {
    const specId = spec.required('specId', '规格不存在', 50)
    const specName = spec.required('specName', '请输入规格名称', 50)
    db.insert('ProductSpec', { specId, productId, specName })
  }
  writeUnits(call, productId, skuOpen)
  addSpecValues(db, productId, body.rows('specValList'))
  for (const sku of skus) {
    const skuId = sku.required('skuId', '子商品不存在', 50)
    db.insert('ProductSku', { skuId, productId, companyId, ...skuFrom(call, sku, skuOpen) })
  }
  if (skuOpen) nameSkus(db, productId, body.rows('skuSepcValList'))
  checkCodes(db, companyId, productId)
  writePictures(call, productId)
  enterOpeningStock(call, productId)
}

/** A saved product keeps its code, its specifications and every SKU; values, SKUs and unused units may come and change. */
export function changeProduct(call: Call): void {
  const { db, body, user } = call
  const { companyId } = user
  const { productId, skuOpen } = ownProduct(call)
  db.update('Product', fieldsFrom(call), { productId })
  writeUnits(call, productId, skuOpen)
  const known = knownIds(db, productId)
  const isAdded = (row: Body, key: 'skuId' | 'specValId') => !row.flag('isNew') && !known.has(row.text(key))
  addSpecValues(
    db,
    productId,
    body.rows('specValList').filter(value => isAdded(value, 'specValId')),
  )
  for (const sku of body.rows('skuList')) {
    const skuId = sku.required('skuId', '子商品不存在', 50)
    const record = skuFrom(call, sku, skuOpen)
    if (isAdded(sku, 'skuId')) {
      refuseIf(!skuOpen, '单规格商品不可增加子商品')
      db.insert('ProductSku', { skuId, productId, companyId, ...record })
    } else {
      refuseIf(!db.update('ProductSku', record, { skuId, productId }), '子商品不存在')
    }
  }
  const links = body.rows('skuSepcValList').filter(link => isAdded(link, 'skuId'))
  if (skuOpen) nameSkus(db, productId, links)
  checkCodes(db, companyId, productId)
  writePictures(call, productId)
}

/** SKUs and values that the product has. After a lost reply the form still calls some of them new. */
function knownIds(db: Database, productId: string): Set<string> {
  const rows = db.all<{ id: string }>(
    `SELECT skuId AS id FROM ProductSku WHERE productId = ?1
     UNION ALL SELECT specValId FROM ProductSpecVal JOIN ProductSpec USING (specId) WHERE productId = ?1`,
    productId,
  )
  return new Set(rows.map(({ id }) => id))
}

export function ownProduct({ db, body, user }: Call): { productId: string; skuOpen: 0 | 1 } {
  return found(
    db.one<{ productId: string; skuOpen: 0 | 1 }>(
      'SELECT productId, skuOpen FROM Product WHERE productId = ? AND companyId = ? AND isDel = 0',
      body.text('productId'),
      user.companyId,
    ),
    '商品不存在或已删除',
  )
}

function fieldsFrom(call: Call) {
  const { body } = call
  const { classId } = classOf(call, ['Product'], body.required('classId', '请选择分类'))
  return {
    productName: body.required('productName', '请输入商品名称', 100),
    classId: classId as string,
    remark: body.text('remark', 200),
    warningSwitch: body.flag('warningSwitch'),
    isSerial: body.flag('isSerial'),
    isExpiry: body.flag('isExpiry'),
    validDayNum: body.whole('validDayNum'),
    isOpenSkuCode: body.flag('isOpenSkuCode'),
  }
}

function skuFrom({ body }: Call, sku: Body, skuOpen: number) {
  const limits = {
    upStatus: sku.flag('upStatus'),
    lowStock: sku.amount('lowStock') ?? 0,
    highStock: sku.amount('highStock') ?? 0,
  }
  if (!skuOpen) return { ...limits, specification: sku.text('specification', 100) || null }
  // A code that nobody sees any more must not block other goods, nor be found by a scan.
  const skuCode = body.flag('isOpenSkuCode')
    ? sku.required('skuCode', '已开启一品多码，请录入子商品条码或编码', 30)
    : null
  return { ...limits, ...pricesFrom(sku), skuCode }
}

/** The full set of the product's pictures replaces what there was. */
function writePictures(call: Call, productId: string): void {
  const { db, body } = call
  db.run('DELETE FROM Annex WHERE busiId = ?', productId)
  for (const picture of body.rows('annexList')) {
    keepAnnex(call, { busiId: productId, detailId: picture.text('skuId'), busiType: 100 }, picture)
  }
}
