import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import { keepAnnex } from '../annexes.ts'
import { type Body, scale } from '../body.ts'
import { classOf } from '../actions/classTree.ts'
import type { Database } from '../database.ts'
import { found, refuseIf } from '../refusal.ts'
import { refuseTakenCodes } from './codes.ts'
import { isUnitUsed } from './detail.ts'
import { enterOpeningStock } from './openingStock.ts'
import { pricesFrom } from './prices.ts'

const mostUnits = 4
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
    const specName = spec.required('specName', '请输入规格名称', 50)
    db.insert('ProductSpec', { specId: idFrom(spec, 'specId'), productId, specName })
  }
  writeUnits(call, productId, skuOpen)
  addSpecValues(db, productId, body.rows('specValList'))
  for (const sku of skus) {
    db.insert('ProductSku', {
      skuId: idFrom(sku, 'skuId'),
      productId,
      companyId,
      ...skuFrom(call, sku, skuOpen),
    })
  }
  if (skuOpen) nameSkus(db, productId, body.rows('skuSepcValList'))
  checkCodes(call, productId)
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
    const skuId = idFrom(sku, 'skuId')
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
  checkCodes(call, productId)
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

function writeUnits(call: Call, productId: string, skuOpen: number): void {
  const { db, body, user } = call
  const units = body.rows('unitList')
  refuseIf(!units.length, '请选择单位')
  refuseIf(units.length > mostUnits, '最多添加3个副单位')
  refuseIf(units.length > 1 && skuOpen, '多单位商品不支持多规格！')
  refuseIf(units.length > 1 && body.flag('isSerial'), '多单位商品不支持序列号！')
  const records = units.map((unit, index) => {
    const unitId = unit.required('unitId', '请选择单位')
    const { isDecimal } = found(
      db.one(
        'SELECT isDecimal FROM Unit WHERE unitId = ? AND companyId = ? AND isDel = 0',
        unitId,
        user.companyId,
      ),
      '单位不存在或已删除',
    )
    refuseIf(isDecimal && index === 0 && body.flag('isSerial'), '商品单位允许小数位，不允许开启序列号！')
    const ratio = index === 0 ? scale : unit.amount('ratio')
    refuseIf(ratio === null, '请输入多单位换算倍率')
    refuseIf(ratio! <= 0, '换算率必须大于0')
    return {
      productId,
      unitId,
      companyId: user.companyId,
      isMain: index === 0 ? 1 : 0,
      ratio: ratio!,
      barCode: unit.text('barCode', 50) || null,
      ...pricesFrom(unit),
    }
  })
  refuseIf(new Set(records.map(unit => unit.unitId)).size < records.length, '多单位名称不可重复')
  const old = db.all('SELECT unitId, isMain FROM ProductUnit WHERE productId = ?', productId)
  for (const { unitId, isMain } of old) {
    const kept = records.some(unit => unit.unitId === unitId && unit.isMain === isMain)
    refuseIf(!kept && isUnitUsed(call, productId, unitId), '该商品单位已使用，不可修改')
  }
  db.run('DELETE FROM ProductUnit WHERE productId = ?', productId)
  for (const unit of records) db.insert('ProductUnit', unit)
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

function addSpecValues(db: Database, productId: string, values: Body[]): void {
  for (const value of values) {
    const specId = specOf(db, productId, value)
    db.insert('ProductSpecVal', {
      specId,
      specValId: idFrom(value, 'specValId'),
      specValName: value.text('specValName', 50),
    })
  }
}

const specOf = (db: Database, productId: string, row: Body): string =>
  found(
    db.one(
      'SELECT specId FROM ProductSpec WHERE specId = ? AND productId = ?',
      row.text('specId'),
      productId,
    ),
    '规格不存在',
  ).specId

/** Ties new SKUs to one value of each specification; the names of these make up what the SKU is called. */
function nameSkus(db: Database, productId: string, links: Body[]): void {
  for (const link of links) {
    const [skuId, specId, specValId] = [
      link.text('skuId'),
      specOf(db, productId, link),
      link.text('specValId'),
    ]
    found(
      db.one('SELECT 1 FROM ProductSku WHERE skuId = ? AND productId = ?', skuId, productId),
      '子商品不存在',
    )
    found(
      db.one('SELECT 1 FROM ProductSpecVal WHERE specValId = ? AND specId = ?', specValId, specId),
      '规格值不存在',
    )
    db.insert('ProductSkuSpecVal', { skuId, specId, specValId })
  }
  const unnamed = db.all<{ skuId: string; names: string; values: number }>(
    `SELECT k.skuId, group_concat(specValName, ';' ORDER BY s.sort) AS names, count(specValName) AS "values"
     FROM ProductSku k LEFT JOIN ProductSkuSpecVal l USING (skuId) LEFT JOIN ProductSpec s USING (specId)
       LEFT JOIN ProductSpecVal v USING (specValId)
     WHERE k.productId = ? AND specification IS NULL GROUP BY k.sort`,
    productId,
  )
  const specs = db.value('SELECT count(*) FROM ProductSpec WHERE productId = ?', productId)
  for (const { skuId, names, values } of unnamed) {
    refuseIf(values !== specs, '子商品缺少规格值')
    db.update('ProductSku', { specification: names }, { skuId })
  }
}

/** Checks the barcodes and SKU codes as they stand now, and keeps them where the search finds them. */
function checkCodes({ db, user }: Call, productId: string): void {
  const codes = db
    .all<{ code: string }>(
      `SELECT barCode AS code FROM ProductUnit WHERE productId = ?1 AND barCode IS NOT NULL
       UNION ALL SELECT skuCode FROM ProductSku WHERE productId = ?1 AND skuCode IS NOT NULL`,
      productId,
    )
    .map(({ code }) => code)
  refuseTakenCodes(db, user.companyId, productId, codes)
  db.run(
    `UPDATE Product SET searchText = productName || ' ' || productCode || ' ' || ? WHERE productId = ?`,
    codes.join(' '),
    productId,
  )
}

/** The full set of the product's pictures replaces what there was. */
function writePictures(call: Call, productId: string): void {
  const { db, body } = call
  db.run('DELETE FROM Annex WHERE busiId = ?', productId)
  for (const picture of body.rows('annexList', mostSkus * 2)) {
    keepAnnex(call, { busiId: productId, detailId: picture.text('skuId'), busiType: 100 }, picture)
  }
}

/** Ids of SKUs, specifications and values are made on the phone, so that the form can tie them together. */
const idFrom = (row: Body, name: string) => row.required(name, `缺少参数${name}`, 50)
