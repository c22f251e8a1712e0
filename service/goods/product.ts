/*
 * Answers the requests about goods, from paging, searching and scanning to pricing and removal.
 * The paged lists first select one page of products or SKU ids, then pass it to goodsRows or
 * skuRows, which add units, stock and prices. A scanned code goes through skusOfCode, which
 * settles on one SKU and one unit for each bearer of the code. The price change and the removal
 * fetch their product through ownProduct and run their checks before they write.
 */
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { drawSkuCodes, goodsOfCode, isCodeTaken, labelCode } from './codes.ts'
import { productDetail } from './detail.ts'
import { addProduct, changeProduct, ownProduct } from './entry.ts'
import { chosenGoods, ofSkus } from './filter.ts'
import { pricesFrom } from './prices.ts'
import { goodsRows, productColumns, skuRows } from './rows.ts'
import { unitAsSeen, unitsOf } from './productUnits.ts'
import { toldByCounts } from '../ledger/counted.ts'
import { isOrdered, pickedUpCount } from '../ledger/promised.ts'
import { orderOf, pageOf, Where } from '../query.ts'
import { types } from '../recordTypes.ts'
import { Refusal, refuseIf } from '../refusal.ts'
import { among, sql, type Sql } from '../sql.ts'
import { today } from '../time.ts'
import { holdsStock } from './stockScope.ts'

const day = 86_400_000
/** What sells well, or what a customer buys often, is what was sold lately. */
const recentDays = 180

/** Catalogue, and all that documents ask about goods while they are being written. */
export const product: Actions = {
  'Product/PageQuery': signedIn(call => {
    const { db, body } = call
    // Both sources call the product table p, so the same columns and conditions fit either. The
    // sales source is an inner join: with `dimension` set, a product without a recent sale is
    // absent from the list, not merely last.
    const [from, first] = body.flag('dimension') ? [soldLately(call), 'times'] : [sql`Product p`, 'p.sort']
    const orders = { '': first, product_name: 'p.productName', product_code: 'p.productCode' }
    const { list, total } = pageOf(db, body, {
      select: productColumns,
      from,
      where: chosenGoods(call),
      order: orderOf(body, orders, 'p.sort DESC'),
    })
    return { list: goodsRows(call, list), total }
  }),

  'Product/PageQuerySKU': signedIn(call => {
    const { db, body } = call
    const where = chosenGoods(call, ofSkus).andIf(sql`s.upStatus = ${body.text('upStatus')}`)
    const skuIds = body.texts('querySkuIdStrs')
    // An empty list of ids means no narrowing; it does not mean that nothing matches.
    if (skuIds.length) where.in('s.skuId', skuIds)
    // Only ids are paged here. skuRows answers in the order of the ids it gets, so the sorting
    // done by this query survives.
    const { list, total } = pageOf(db, body, {
      select: sql`s.skuId`,
      from: sql`Product p JOIN ProductSku s USING (productId)`,
      where,
      order: sql`p.sort DESC, s.sort`,
    })
    const rows = skuRows(
      call,
      list.map(row => row.skuId),
    )
    if (skuIds.length) {
      const told = toldByCounts(db, call.user, body.text('stockQueryWarehouseId'))
      // Fields that `told` returns replace those of the same name that skuRows has set.
      for (const row of rows) Object.assign(row, told(row.skuId, row.productId))
    }
    if (body.flag('labels')) for (const row of rows) row.labelCode = labelCode(db, call.user.companyId, row)
    return { list: rows, total }
  }),

  'Product/SpuDetail': signedIn(productDetail),

  'Product/SmartMatchSku': signedIn(call => {
    const onSale = skusOfCode(call, true)
    // What is not to be sold may be off sale; a code still belongs to the goods on sale first.
    const found = onSale.length || !call.body.flag('offSale') ? onSale : skusOfCode(call, false)
    // A size of 0 becomes 20. Exactly 20 matches are still returned, while 21 are refused by name
    // instead of being cut short.
    const most = call.body.whole('maxQuerySize') || 20
    // Whoever takes one cannot ask which: any of them may be the wrong one.
    const names = found.map(({ productName, productCode }) => `${productName} ${productCode}`)
    refuseIf(found.length > most, `此码有多个商品：${names.join('、')}`)
    return found
  }),

  'Product/MainPicture': signedIn(({ db, body, user }) =>
    db.all(
      sql`SELECT skuId, relativePath, relativePath AS mainPictureURL
        FROM ProductSku s JOIN Annex ON busiId = productId AND detailId = skuId AND isMainImg = 1
        WHERE s.companyId = ${user.companyId} AND skuId IN ${among(body.texts('skuIdStrs'))}`,
    ),
  ),

  'Product/CheckBarCodeRepeat': signedIn(({ db, body, user }) =>
    isCodeTaken(db, user.companyId, body.text('barCode')),
  ),

  'Product/DrawSkuCodes': writing.allowed(['product.add', 'product.change'], ({ db, body, user }) => {
    const count = body.whole('count')
    // Both ends are allowed, 1 and 1000. The check stands before the draw, so a refused request
    // draws no codes.
    refuseIf(count < 1 || count > 1000, '一次最多生成1000个编码')
    return drawSkuCodes(db, user.companyId, count)
  }),

  'Product/Save': writing.allowed('product.add', addProduct),
  'Product/Update': writing.allowed('product.change', changeProduct),

  'Product/UpdatePrice': writing.allowed('prices.see', call => {
    const { db, body } = call
    const { productId, skuOpen } = ownProduct(call)
    // With skuOpen each SKU carries its own prices; otherwise they belong to the units. The same
    // switch decides in skuRows where prices are read, so the two must agree.
    const [table, key, list] = skuOpen
      ? (['ProductSku', 'skuId', 'skuList'] as const)
      : (['ProductUnit', 'unitId', 'unitList'] as const)
    for (const row of body.rows(list)) {
      // Called for its refusal alone. If the sender saw a box of 12 and the stored ratio is now
      // 10, the price was meant for another quantity and is not written. A row that sends no
      // earlier ratio passes.
      unitAsSeen(db, productId, row)
      // The productId in the key keeps a row from changing a unit or SKU of another product: such
      // an id matches nothing and is refused.
      const changed = db.update(table, pricesFrom(row), { productId, [key]: row.text(key) })
      refuseIf(!changed, '商品已变更，请重新打开')
    }
  }),

  'Product/Remove': writing.allowed('product.change', call => {
    const { db } = call
    const { productId } = ownProduct(call)
    // Grouping by SKU and warehouse judges each pair by itself, so counts in one warehouse cannot
    // offset those in another.
    const stocked = db.one(
      sql`SELECT 1 FROM ProductSku JOIN Stock USING (skuId)
        WHERE productId = ${productId} GROUP BY skuId, warehouseId HAVING ${holdsStock}`,
    )
    refuseIf(stocked, '该商品还有库存，不可删除')
    // A prepaid line blocks removal while its count exceeds what was picked up: 10 paid and 7
    // fetched leaves 3 owed. Documents that were written back do not count.
    const isOwed = db.one(
      sql`SELECT 1 FROM ProductSku JOIN DocLine line USING (skuId) JOIN Doc USING (docId)
        WHERE ProductSku.productId = ${productId} AND type IN (${types.storedValue}, ${types.deposit})
          AND isWriteBack = 0
          AND line.count > ${pickedUpCount('line')}`,
    )
    refuseIf(isOwed, '客户预付的该商品还未提完，不可删除')
    refuseIf(isOrdered(db, productId), '该商品还有订单未完成，不可删除')
    // The row is only marked, so its SKUs and document lines keep their product, and
    // restoreRemoved can set isDel back to 0 when a void sale returns stock.
    db.update('Product', { isDel: 1 }, { productId })
  }),

  'ProductUnit/List': signedIn(({ db, body, user }) => {
    // unitsOf filters by product id alone, so the ids are first narrowed to the user's company.
    // Ids that fall out here are left out of the answer without an error.
    const products = db.all(
      sql`SELECT productId FROM Product
        WHERE companyId = ${user.companyId} AND productId IN ${among(body.texts('productIdArray'))}`,
    )
    const productIds = products.map(({ productId }) => productId as string)
    const units = unitsOf(db, productIds)
    return productIds.map(productId => ({
      productId,
      sysProductUnitList: units.filter(unit => unit.productId === productId),
    }))
  }),

  // The public library of barcodes is a service of its own, which a shop's local service does not reach.
  'BarCodeHouse/Query': signedIn(() => {
    throw new Refusal('没有接入条码库，请手工填写商品资料')
  }),
}

/** All that a scanned code may stand for, each with the unit that it counts: that of its barcode, else the main one. */
function skusOfCode(call: Call, onSale: boolean): Row[] {
  const { db, body, user } = call
  const code = body.text('searchKey')
  if (!code) return []
  const found = goodsOfCode(db, user.companyId, code).flatMap(bearer => {
    const { productId, skuId, unitId } = bearer
    // When the bearer names no SKU, coalesce compares skuId with itself, so every SKU of the
    // product qualifies and the lowest sort wins. With onSale false the bound is 0, which also
    // admits SKUs on sale.
    const sku = db.one<{ skuId: string }>(
      sql`SELECT skuId FROM ProductSku
        WHERE productId = ${productId} AND skuId = coalesce(${skuId}, skuId) AND upStatus >= ${Number(onSale)}
        ORDER BY sort LIMIT 1`,
    )
    // An empty array makes flatMap drop a bearer without a fitting SKU, which keeps `found` free
    // of gaps.
    return sku ? { ...sku, isOwn: !!skuId, unitId } : []
  })
  const rows = skuRows(
    call,
    found.map(({ skuId }) => skuId),
  )
  // Pairing by index works because skuRows returns one row per id, in order, repeats included.
  // Repeated ids share one row object, so each result is a fresh copy that can carry its own unit.
  return rows.map((row, i) => {
    const { isOwn, unitId } = found[i]!
    const units = row.sysProductUnitList as Row[]
    // unitsOf puts the main unit first, so units[0] is the fallback when the code names no unit.
    const { unitName, barCode } = units.find(unit => unit.unitId === unitId) ?? units[0]!
    // Only a SKU's own code settles which SKU is meant: without it the app asks for the specification.
    return { ...row, ...(unitId && { unitId, unitName, barCode }), skuCode: isOwn ? row.skuCode : null }
  })
}

/** The goods sold in the last months, to the named customer or to all, and how many times. */
function soldLately({ body, user }: Call): Sql {
  // The window opens 180 days before now. Drafts and written-back sales are left out.
  const sales = new Where(
    sql`companyId = ${user.companyId} AND type = ${types.sale} AND isWriteBack = 0 AND isDraft = 0
      AND busiDate >= ${today(new Date(Date.now() - recentDays * day))}`,
  ).andIf(sql`partnerId = ${body.text('customId')}`)
  // Document lines are counted, not pieces: one line of 50 pieces adds 1, and two lines for the
  // same product in one sale add 2.
  return sql`(SELECT productId, count(*) AS times FROM Doc JOIN DocLine USING (docId)
    WHERE ${sales} GROUP BY productId) JOIN Product p USING (productId)`
}
