/*
 * Checks warehouses with their areas and locations, and above all who may see or change them.
 * `ask` acts as the main user and `as` as somebody else on the same database, so one test can
 * compare what both get. Steps within a test build on each other: many a refusal is followed by
 * the change that lifts it, and the same request then succeeds.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { createCompany } from '../people/newCompany.ts'
import type { Database } from '../database.ts'
import { shop } from '../documents/testShop.ts'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'

/**
 * The columns of a listed warehouse that the tests read; the flags are 0 or 1.
 */
interface Warehouse {
  warehouseId: string
  warehouseName: string
  isDefault: number
  isLock: number
}

/**
 * A row in the shape that areas and locations are sent in; `code('')` stands for a row left empty.
 */
const code = (code: string) => ({ code })

/** A colleague with his own sign-in, who may use these warehouses only and sees neither purchase prices nor costs. */
function colleague(db: Database, mainUserId: string, warehouseIds: string[]): string {
  // The user is written straight into the tables, in the main user's company and branch, and has
  // no role yet. Rights must be added by the test.
  const userId = randomUUID()
  const { companyId, branchId, createTime } = db.one(sql`SELECT * FROM User WHERE userId = ${mainUserId}`)!
  db.insert('User', {
    userId,
    companyId,
    branchId,
    createTime,
    userName: '小林',
    userType: 2,
    pricePerm: '001010000',
  })
  // The order given becomes the colleague's own order. An empty list writes no row, which leaves
  // him without any warehouse.
  for (const [sort, warehouseId] of warehouseIds.entries())
    db.insert('UserWarehouse', { userId, warehouseId, sort })
  return userId
}

test('a new company can trade at once; a new default takes the mark from the former one', () => {
  const { ask } = testCompany()
  // Asks anew at each call, so it shows the state after the latest change.
  const listed = () => ask<{ list: Warehouse[] }>('Warehouse/PageQuery').list
  expect(listed()).toMatchObject([{ warehouseName: '默认仓库', isDefault: 1, isLock: 0 }])
  expect(ask('Account/PageQuery').list).toMatchObject([{ accountName: '现金', isDefault: 1, currentAmt: 0 }])

  ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '后仓', isDefault: 1 })
  // The list goes by code and the new warehouse comes second, so the mark has moved from the first
  // to it.
  expect(listed().map(({ isDefault }) => isDefault)).toEqual([0, 1])
  // The name is a new one; the code alone causes the refusal.
  expect(() => ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '冷库' })).toThrow('编号已存在')
})

test('what new documents begin with is in use: a default is not stopped, and what is stopped is no default', () => {
  const { ask } = testCompany()
  // Warehouses and accounts keep the same rules, so one body runs for both; column names such as
  // `accountCode` are put together from the kind.
  for (const [kind, id] of [
    ['Warehouse', 'warehouseId'],
    ['Account', 'accountId'],
  ] as const) {
    const [{ [id]: first }] = ask(`${kind}/PageQuery`).list
    ask(`${kind}/Save`, { [`${kind.toLowerCase()}Code`]: '2', [`${kind.toLowerCase()}Name`]: '二' })
    const second = ask(`${kind}/PageQuery`).list.find((row: Warehouse) => !row.isDefault)[id]
    const change = (name: string, to: object) => ask(`${kind}/Update`, { [id]: name, ...to })
    // The first is still the default here.
    expect(() => change(first, { status: 1 }), kind).toThrow('停用')
    change(second, { status: 1 })
    expect(() => change(second, { isDefault: 1 }), kind).toThrow('停用')
    // Both changes in one request pass, as the outcome is a default in use. This also takes the
    // mark from the first, which is why the next line may stop it.
    change(second, { status: 0, isDefault: 1 })
    change(first, { status: 1 })
  }
})

test('whoever works with a warehouse may turn its lock, and nothing else of it', () => {
  const { ask, as, db, userId } = testCompany()
  ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '后仓' })
  const [front, back] = ask<{ list: Warehouse[] }>('Warehouse/PageQuery').list
  // He may use the second warehouse only and holds no right to change warehouses.
  const lin = as(colleague(db, userId, [back!.warehouseId]))

  // The whole record is sent back, as a form does. Only columns that differ from the stored ones
  // count, so this is a mere turn of the lock.
  lin('Warehouse/Update', { ...back, isLock: 1 })
  expect(ask('Warehouse/PageQuery').list[1]).toMatchObject({ warehouseName: '后仓', isLock: 1 })
  // `isDefault` differs as well, so this needs the right to change, even in his own warehouse.
  expect(() => lin('Warehouse/Update', { ...back, isDefault: 1 })).toThrow('无此操作权限')
  // Only the lock differs, but the warehouse is not among his.
  expect(() => lin('Warehouse/Update', { ...front, isLock: 1 })).toThrow('无此仓库的权限')
})

test('records of another company are not there, whatever id is sent', () => {
  const { ask, as, db } = testCompany()
  // A second company in the same database, with real ids that the first one then sends.
  const other = as(createCompany(db, { phone: '13900000001', password: 'secret' }))
  const { warehouseId } = other<{ list: Warehouse[] }>('Warehouse/PageQuery').list[0]!
  const { accountId } = other('Account/PageQuery').list[0]
  other('WarehouseArea/Save', { warehouseId, areCodeArray: [code('A')] })
  const { areaId } = other('WarehouseArea/PageQuery').list[0]

  // Path, body and expected message. The answer is that the record does not exist, so it does not
  // reveal that the id belongs to somebody else.
  const refused: [string, object, string][] = [
    ['Warehouse/Update', { warehouseId, isLock: 1 }, '仓库不存在'],
    ['WarehouseArea/Save', { warehouseId, areCodeArray: [code('B')] }, '仓库不存在'],
    ['WarehouseArea/Remove', { areaId }, '库区不存在'],
    ['WarehouseLocation/Save', { warehouseId, areaId, locationCodeArray: [code('1')] }, '库区不存在'],
    ['Account/Update', { accountId, accountCode: '1', accountName: '现金', isDel: 1 }, '账户不存在'],
  ]
  for (const [path, body, message] of refused) expect(() => ask(path, body), path).toThrow(message)
  // The other company's area A is not listed either, though its warehouse id is asked for.
  expect(ask('WarehouseArea/PageQuery', { warehouseId }).total).toBe(0)
})

test('areas and locations: empty rows are skipped, doubles refused whole, what is in use stays', () => {
  const { ask } = testCompany()
  const { warehouseId } = ask<{ list: Warehouse[] }>('Warehouse/PageQuery').list[0]!
  ask('WarehouseArea/Save', { warehouseId, areCodeArray: [code(''), code('A'), code('B')] })
  // C would be new, but A exists already; the list below shows that C was not saved either.
  expect(() => ask('WarehouseArea/Save', { warehouseId, areCodeArray: [code('C'), code('A')] })).toThrow(
    '默认仓库已有库区A',
  )
  const areas = ask('WarehouseArea/PageQuery', { warehouseId }).list
  expect(areas.map((area: { areaCode: string }) => area.areaCode)).toEqual(['A', 'B'])

  const [{ areaId }] = areas
  ask('WarehouseLocation/Save', { warehouseId, areaId, locationCodeArray: [code('A-1'), code('A-2')] })
  // Places must go from the inside out: the locations first, then their area.
  expect(() => ask('WarehouseArea/Remove', { areaId })).toThrow('库区A下还有库位，不可删除')
  const { list } = ask('WarehouseLocation/PageQuery', { areaId })
  expect(list[0]).toMatchObject({ locationCode: 'A-1', areaCode: 'A', warehouseName: '默认仓库', state: 0 })
  ask('WarehouseLocation/BatchRemove', {
    locationIdArray: list.map((location: { locationId: string }) => location.locationId),
  })
  ask('WarehouseArea/Remove', { areaId })
})

test('goods are assigned to places; a line looks for them at the first one of its warehouse', () => {
  const { ask } = testCompany()
  const { warehouseId } = ask<{ list: Warehouse[] }>('Warehouse/PageQuery').list[0]!
  ask('WarehouseArea/Save', { warehouseId, areCodeArray: [code('A')] })
  const { areaId } = ask('WarehouseArea/PageQuery').list[0]
  ask('WarehouseLocation/Save', { warehouseId, areaId, locationCodeArray: [code('A-1'), code('A-2')] })
  const [first, second] = ask('WarehouseLocation/PageQuery').list
  ask('Product/Save', {
    productCode: 'SP1',
    productName: '牛奶',
    classId: ask('ProductClass/RootQuery').classId,
    unitList: [{ unitId: ask<string>('Unit/Save', { unitName: '箱' }), barCode: '6901' }],
    skuList: [{ skuId: 'sku', upStatus: 1 }],
  })
  // A-2 is assigned first and sent again with A-1 in the next save. It keeps its earlier rank, so
  // the list below starts with A-2 although A-1 stands first in the request.
  ask('ProductSkuLocation/Save', { skuId: 'sku', locationIdArray: [second.locationId] })
  ask('ProductSkuLocation/Save', { skuId: 'sku', locationIdArray: [first.locationId, second.locationId] })

  // The SKU `other` has no place and adds no row to the answer.
  const lines = [{ skuId: 'sku', saleCount: 2 }, { skuId: 'other' }]
  const codes = ask('ProductSkuLocation/List', { warehouseId, skuIdArray: lines }).map(
    (place: { locationCode: string }) => place.locationCode,
  )
  expect(codes).toEqual(['A-2', 'A-1'])
  // The same field finds goods by name and by barcode.
  for (const productName of ['牛奶', '6901'])
    expect(ask('ProductSkuLocation/PageQuery', { productName }).list).toMatchObject([
      { skuId: 'sku', warehouseLocation: [{ warehouseId, locationInfoArray: [{}, {}] }] },
    ])
  // A location that holds goods cannot be removed; taking the assignment away frees it.
  expect(() => ask('WarehouseLocation/BatchRemove', { locationIdArray: [first.locationId] })).toThrow(
    '库位A-1上还有商品',
  )
  ask('ProductSkuLocation/Remove', { skuId: 'sku', locationIdArray: [first.locationId] })
  ask('WarehouseLocation/BatchRemove', { locationIdArray: [first.locationId] })

  // Goods that are gone leave their place to others.
  ask('Product/Remove', ask('Product/PageQuery').list[0])
  expect(ask('WarehouseLocation/PageQuery').list).toMatchObject([{ locationCode: 'A-2', state: 0 }])
  ask('WarehouseLocation/BatchRemove', { locationIdArray: [second.locationId] })
})

test('a colleague knows what lies, moved and runs short in his own warehouses alone', () => {
  const { ask, as, db, userId, warehouseId } = shop()
  ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '后仓' })
  const back = ask<{ list: Warehouse[] }>('Warehouse/PageQuery').list[1]!.warehouseId
  db.run(sql`UPDATE Product SET warningSwitch = 1`)
  // Stored 10,000-fold, this is a limit of 40, so the 30 pieces of water run short.
  db.run(sql`UPDATE ProductSku SET lowStock = 400000`)
  ask('Role/Save', { roleName: '理货' })
  const { roleId } = ask('Role/PageQuery').list[0]
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '30016', menuValue: '1000000000' }] })

  const water = { skuId: 'water' }
  // Each call makes a new colleague, who is refused the warnings until he gets the role. The same
  // four questions are then asked as him.
  const known = (warehouseIds: string[]) => {
    const colleagueId = colleague(db, userId, warehouseIds)
    const lin = as(colleagueId)
    expect(() => lin('StockWarning/LowPageQuery')).toThrow('无此操作权限')
    db.insert('UserRole', { userId: colleagueId, roleId })
    return {
      lies: lin('Stock/PageQuery').list[0].realCount,
      places: lin('Stock/Distributed', water).length,
      moved: lin('Stock/FlowPageQuery', water).total,
      short: lin('StockWarning/LowPageQuery').list.map((row: { avalidCount: number }) => row.avalidCount),
    }
  }
  expect(known([warehouseId])).toEqual({ lies: 30, places: 1, moved: 1, short: [30] })
  // An own warehouse without stock still warns, as 0 is below 40.
  expect(known([back])).toEqual({ lies: 0, places: 0, moved: 0, short: [0] })
  // Without any warehouse there is no warning at all, rather than one for 0 pieces.
  expect(known([])).toEqual({ lies: 0, places: 0, moved: 0, short: [] })
  // This colleague has no role: the sale price shows, while purchase prices and cost come as null.
  expect(as(colleague(db, userId, [warehouseId]))('Stock/PageQuery').list).toMatchObject([
    { salePrice: 3, buyPrice: null, costAmt: null, sysProductUnitList: [{ buyPrice: null }, {}] },
  ])
})
