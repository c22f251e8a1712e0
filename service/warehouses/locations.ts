/*
 * Keeps the areas and places of warehouses, and which SKUs are assigned to which place. Requests
 * that change something check the records they name before they write; areas and places are only
 * marked isDel, while assignments are deleted outright. Saving areas or places notes the new ids,
 * and a form that comes again takes these back before its codes are checked. The conditions
 * isTaken and holdsLocations decide what may be taken back or removed, and both need the outer row
 * to be aliased `l`.
 */
import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import type { Body } from '../body.ts'
import { plainCode } from '../goods/codes.ts'
import { chosenGoods, ofSkus } from '../goods/filter.ts'
import { knownRecord, ownRecord } from '../masterRecords.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { noteWritten, writtenBefore } from '../sentAgain.ts'
import { among, raw, sql, type Sql } from '../sql.ts'
import { warehouseToChange } from './warehouses.ts'

/** The codes typed in one go; rows left empty count for nothing. */
function newCodes(rows: Body[], missing: string): string[] {
  // Blanks go first, so two empty rows are no duplicate, and a form with nothing but blanks is
  // refused with the caller's message.
  const codes = rows.map(row => row.text('code', 50)).filter(Boolean)
  refuseIf(!codes.length, missing)
  // A repeated code is found first at an earlier index: in A, B, A the last one stands at 2 but
  // indexOf gives 0, so A is named in the refusal.
  const twice = codes.find((code, i) => codes.indexOf(code) < i)
  refuseIf(twice, `${twice}重复了`)
  return codes
}

/** Sent again for want of an answer, what the form has named already is named anew; only what is in use by now stays. */
function takeBack(call: Call, table: 'WarehouseArea' | 'WarehouseLocation', isUsed: Sql): void {
  // A column name can't be a bound value, so it goes in raw, picked from two literals.
  const key = raw(table === 'WarehouseArea' ? 'areaId' : 'locationId')
  const { recordId = '' } = writtenBefore(call, call.body.text('formId', 50)) ?? {}
  // The ids were joined with commas, which a UUID doesn't contain. Where nothing was written
  // before, the split gives one empty string, and its update matches none of the generated ids.
  for (const id of recordId.split(','))
    call.db.run(sql`UPDATE ${raw(table)} AS l SET isDel = 1 WHERE ${key} = ${id} AND NOT ${isUsed}`)
}

/** The area that the body names, in a warehouse of his store. */
function ownArea(call: Call) {
  // The area's record comes first, since it tells which warehouse to check. The second call is
  // made for its check; its result is dropped.
  const area = ownRecord(call, 'WarehouseArea', call.body.text('areaId'), '库区不存在')
  warehouseToChange(call, area.warehouseId)
  return area
}

/** The places that the body names, each in a warehouse of his store. */
function ownLocations(call: Call): string[] {
  const locationIds = call.body.texts('locationIdArray')
  // A place knows its area but not its warehouse, so the way there leads through the area's
  // record. The whole list is checked before it is returned, so callers write nothing while a
  // later id could still be refused.
  for (const locationId of locationIds) {
    const { areaId } = ownRecord(call, 'WarehouseLocation', locationId, '库位不存在')
    warehouseToChange(call, knownRecord(call, 'WarehouseArea', areaId).warehouseId)
  }
  return locationIds
}

/** Whether goods lie at a place `l`. Those that were removed from the catalogue no longer take it up. */
const isTaken = raw`EXISTS (SELECT 1
  FROM ProductSkuLocation JOIN ProductSku USING (skuId) JOIN Product USING (productId)
  WHERE locationId = l.locationId AND isDel = 0)`

/** Whether there are places in an area `l`. */
const holdsLocations = raw`EXISTS (SELECT 1 FROM WarehouseLocation p WHERE p.areaId = l.areaId AND p.isDel = 0)`

const ownSku = (call: Call) => knownRecord(call, 'ProductSku', call.body.text('skuId'), '商品不存在').skuId

/** Areas of the warehouses, locations in the areas, and the goods that lie there. */
export const locations: Actions = {
  'WarehouseArea/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: sql`areaId, areaCode, warehouseId, warehouseName`,
      from: sql`WarehouseArea a JOIN Warehouse w USING (warehouseId)`,
      where: new Where(sql`a.companyId = ${user.companyId} AND a.isDel = 0 AND w.isDel = 0`).andIf(
        sql`warehouseId = ${body.text('warehouseId')}`,
      ),
      order: sql`warehouseCode, areaCode, areaId`,
    }),
  ),

  'WarehouseArea/Save': writing.allowed('warehouse.see', call => {
    const { db, user, body } = call
    const { warehouseId, warehouseName } = warehouseToChange(call, body.required('warehouseId', '请选择仓库'))
    // Has to run before the codes are looked up: when a form with area A comes a second time, the
    // A of the first time must no longer count as taken.
    takeBack(call, 'WarehouseArea', holdsLocations)
    const added: string[] = []
    for (const areaCode of newCodes(body.rows('areCodeArray'), '请填写库区名称')) {
      // Codes are unique among the areas of one warehouse that are not removed, so the code of a
      // removed area can be used again.
      const taken = db.one(
        sql`SELECT 1 FROM WarehouseArea
          WHERE warehouseId = ${warehouseId} AND areaCode = ${areaCode} AND isDel = 0`,
      )
      refuseIf(taken, `${warehouseName}已有库区${areaCode}`)
      const areaId = randomUUID()
      db.insert('WarehouseArea', { areaId, companyId: user.companyId, warehouseId, areaCode })
      added.push(areaId)
    }
    // This is the list that takeBack splits when the same form comes again.
    noteWritten(call, added.join())
  }),

  'WarehouseArea/Remove': writing.allowed('warehouse.see', call => {
    const { areaId, areaCode } = ownArea(call)
    const isUsed = call.db.one(
      sql`SELECT 1 FROM WarehouseArea l WHERE areaId = ${areaId} AND ${holdsLocations}`,
    )
    // The query of places doesn't look at the area's isDel, so places in a removed area would go
    // on being listed.
    refuseIf(isUsed, `库区${areaCode}下还有库位，不可删除`)
    call.db.update('WarehouseArea', { isDel: 1 }, { areaId })
  }),

  /** `state` 0: nothing is assigned to the place. */
  'WarehouseLocation/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: sql`locationId, locationCode, areaId, areaCode, warehouseId, warehouseName,
        ${isTaken} AS state`,
      from: sql`WarehouseLocation l JOIN WarehouseArea a USING (areaId) JOIN Warehouse w USING (warehouseId)`,
      where: new Where(sql`l.companyId = ${user.companyId} AND l.isDel = 0 AND w.isDel = 0`)
        .andIf(sql`warehouseId = ${body.text('warehouseId')}`)
        .andIf(sql`areaId = ${body.text('areaId')}`),
      order: sql`warehouseCode, areaCode, locationCode, locationId`,
    }),
  ),

  'WarehouseLocation/Save': writing.allowed('warehouse.see', call => {
    const { db, user, body } = call
    // Asked before ownArea, so that a missing choice gets its own message and not the one for an
    // unknown area.
    body.required('areaId', '请选择库区')
    const { areaId, areaCode, warehouseId } = ownArea(call)
    refuseIf(warehouseId !== body.text('warehouseId'), '库区不属于该仓库')
    // A place that was given goods since the first sending stays, and its code is then refused
    // below as taken.
    takeBack(call, 'WarehouseLocation', isTaken)
    const added: string[] = []
    for (const locationCode of newCodes(body.rows('locationCodeArray'), '请填写库位名称')) {
      // A code has to differ only within its area: two areas of one warehouse may both have a
      // place 01.
      const taken = db.one(
        sql`SELECT 1 FROM WarehouseLocation
          WHERE areaId = ${areaId} AND locationCode = ${locationCode} AND isDel = 0`,
      )
      refuseIf(taken, `库区${areaCode}已有库位${locationCode}`)
      const { companyId } = user
      const locationId = randomUUID()
      db.insert('WarehouseLocation', { locationId, companyId, areaId, locationCode })
      added.push(locationId)
    }
    noteWritten(call, added.join())
  }),

  'WarehouseLocation/BatchRemove': writing.allowed('warehouse.see', call => {
    for (const locationId of ownLocations(call)) {
      const used = call.db.one(
        sql`SELECT locationCode FROM WarehouseLocation l WHERE locationId = ${locationId} AND ${isTaken}`,
      )
      // The message is put together even when nothing was found, hence the optional access.
      refuseIf(used, `库位${used?.locationCode}上还有商品，不可删除`)
      // Assignments still left here belong to goods removed from the catalogue, which isTaken
      // passes over. ProductSkuLocation/List doesn't look at a place's isDel, so it could still
      // answer with them.
      call.db.run(sql`DELETE FROM ProductSkuLocation WHERE locationId = ${locationId}`)
      call.db.update('WarehouseLocation', { isDel: 1 }, { locationId })
    }
  }),

  /** SKUs with their places, grouped by warehouse. */
  'ProductSkuLocation/PageQuery': signedIn(call => {
    const { db, body } = call
    // The search text arrives as productName but is matched against the fields in ofSkus.
    const where = chosenGoods(call, ofSkus)
      .andIf(sql`skuId = ${body.text('skuId')}`)
      .search(plainCode(body.text('productName')), ...ofSkus)
    const { list, total } = pageOf(db, body, {
      select: sql`skuId, productName, productCode, specification`,
      from: sql`ProductSku s JOIN Product p USING (productId)`,
      where,
      order: sql`p.sort DESC, s.sort`,
    })
    // Places are read with one query for each SKU on the page, so the page size bounds their
    // number.
    return { list: list.map(sku => ({ ...sku, warehouseLocation: placesOf(sku.skuId) })), total }

    function placesOf(skuId: string) {
      const places = db.all(
        sql`SELECT warehouseId, warehouseName, locationId, locationCode
          FROM ProductSkuLocation p JOIN WarehouseLocation USING (locationId) JOIN WarehouseArea USING (areaId)
            JOIN Warehouse w USING (warehouseId)
          WHERE skuId = ${skuId} AND w.isDel = 0 ORDER BY warehouseCode, p.sort`,
      )
      // Groups keep the order in which their warehouse first appears, so the sorting by
      // warehouseCode holds. Places in W1, W1 and W2 give two groups, with two places and one.
      const byWarehouse = Map.groupBy(places, place => place.warehouseId)
      const groups = [...byWarehouse].map(([warehouseId, rows]) => ({
        warehouseId,
        warehouseName: rows[0]!.warehouseName,
        locationInfoArray: rows.map(({ locationId, locationCode }) => ({ locationId, locationCode })),
      }))
      return groups.length ? groups : null
    }
  }),

  /** Where the goods of a document's lines lie in its warehouse; the first place of a SKU is the line's own. */
  'ProductSkuLocation/List': signedIn(({ db, user, body }) =>
    db.all(
      sql`SELECT skuId, locationId, locationCode
        FROM ProductSkuLocation p JOIN WarehouseLocation l USING (locationId) JOIN WarehouseArea USING (areaId)
        WHERE l.companyId = ${user.companyId} AND warehouseId = ${body.text('warehouseId')}
          AND skuId IN ${among(body.rows('skuIdArray').map(line => line.text('skuId')))} ORDER BY p.sort`,
    ),
  ),

  'ProductSkuLocation/Save': writing.allowed('warehouse.change', call => {
    const skuId = ownSku(call)
    // Saving only adds: places that the SKU already has stay, named or not. OR IGNORE skips a row
    // that a uniqueness constraint rejects, so it doesn't fail the request.
    for (const locationId of ownLocations(call))
      call.db.run(
        sql`INSERT OR IGNORE INTO ProductSkuLocation (skuId, locationId) VALUES (${skuId}, ${locationId})`,
      )
  }),

  'ProductSkuLocation/Remove': writing.allowed('warehouse.change', call => {
    const skuId = ownSku(call)
    // A pair that isn't assigned deletes nothing and is not refused.
    for (const locationId of ownLocations(call))
      call.db.run(sql`DELETE FROM ProductSkuLocation WHERE skuId = ${skuId} AND locationId = ${locationId}`)
  }),
}
