import { expect, test } from 'vitest'
import { actions } from './actions.ts'
import { kinds } from './documents/kinds/index.ts'
import { shop } from './documents/testShop.ts'
import { menuModules } from './people/menus.ts'
import { raw, sql } from './sql.ts'
import { bodyOf, testCompany, undone, type TestCompany } from './testing.ts'

/**
 * A second store of the company, with a warehouse and an account of its own, a manager and a seller who may do
 * everything.
 */
function openStore({ db, ask, as }: TestCompany) {
  ask('Branch/Save', { branchCode: '江边', branchName: '江边店' })
  const belongBranchId = db.value<string>(sql`SELECT branchId FROM Branch WHERE branchCode = '江边'`)
  ask('Warehouse/Save', { warehouseCode: '江边', warehouseName: '江边仓', belongBranchId })
  ask('Account/Save', { accountCode: '江边', accountName: '江边收款码', belongBranchId })
  const warehouseId = db.value<string>(sql`SELECT warehouseId FROM Warehouse WHERE warehouseName = '江边仓'`)
  const accountId = db.value<string>(sql`SELECT accountId FROM Account WHERE accountCode = '江边'`)
  ask('Role/Save', { roleName: '店员' })
  const roleIds = db.value<string>(sql`SELECT roleId FROM Role WHERE roleName = '店员'`)
  const menus = menuModules.flatMap(({ entries }) => entries)
  ask('RoleMenu/Save', {
    roleId: roleIds,
    menuList: menus.map(({ menuId }) => ({ menuId, menuValue: '1111111111' })),
  })
  const hire = (userName: string, more: object) => {
    const signIn = { loginName: userName, loginPassword: 'secret', pricePerm: '000000000' }
    ask('User/Save', { type: 2, userName, ...signIn, roleIds, belongBranchId, ...more })
    return as(db.value(sql`SELECT userId FROM User WHERE userName = ${userName}`))
  }
  return {
    hire,
    second: { warehouseId, accountId },
    manager: hire('店长', { branchAdmin: 1 }),
    seller: hire('导购', { warehousePerm: warehouseId }),
  }
}

/** Such a store beside the shop, where 10 of its 30 bottles lie. */
function twoStores() {
  const first = shop()
  const { ask, bill, line, productId, piece } = first
  const store = openStore(first)
  const water = { productId, productName: '矿泉水', skuId: 'water', productUnitId: piece }
  const move = (outWarehouseId: string, inWarehouseId: string, transCount: number, outStatus = 1) => ({
    outWarehouseId,
    inWarehouseId,
    outStatus,
    sysTransDetailList: [{ ...water, transCount }],
  })
  ask('Trans/Save', move(bill.warehouseId, store.second.warehouseId, 10))
  return {
    ...first,
    ...store,
    move,
    sale: (fields: object) => ({ ...bill, sysSaleDetailList: [line(2, 3)], receiveAmt: 6, ...fields }),
  }
}

test('people of one store work with its warehouses, accounts and customers alone, whatever ids they send', () => {
  const { ask, manager, seller, db, bill, sale, move, second } = twoStores()
  const { classId } = db.one(sql`SELECT classId FROM ClassNode WHERE tree = 'Custom'`)!
  const customId = ask('Custom/Save', { customName: '老城客户', classId })
  const { warehouseId, accountId } = bill
  for (const [action, body] of [
    ['Sale/Save', sale({ ...second, warehouseId })],
    ['Sale/Save', sale({ ...second, accountId })],
    ['Sale/Save', sale({ ...second, customId })],
    ['Trans/Save', move(warehouseId, second.warehouseId, 1)],
    ['AccountTrans/Save', { sourceAccount: accountId, destAccount: second.accountId, transAmt: 5 }],
    ['Warehouse/Update', { warehouseId, isLock: 1 }],
    ['Account/Update', { accountId, status: 1 }],
  ] as const)
    expect(() => manager(action, body), `${action} ${JSON.stringify(body)}`).toThrow('门店')
  expect(() => ask('Sale/Save', sale(second))).toThrow('其他门店')

  manager('Sale/Save', sale(second))
  seller('Sale/Save', sale(second))
  ask('Custom/Update', { customId, shareFlag: 1 })
  manager('Sale/Save', sale({ ...second, customId }))
  const accounts = manager('Account/PageQuery').list as { accountId: string; currentAmt: number | null }[]
  expect(accounts.find(account => account.accountId === accountId)!.currentAmt).toBeNull()
  expect(accounts.find(account => account.accountId === second.accountId)!.currentAmt).toBe(18)
})

test('a manager’s stock and warnings are those of his store, and he may look into the others', () => {
  const { ask, manager, db, bill } = twoStores()
  db.run(sql`UPDATE ProductSku SET lowStock = 150000 WHERE skuId = 'water'`)
  db.run(sql`UPDATE Product SET warningSwitch = 1`)
  const count = (by: typeof ask, body = {}) => by('Stock/PageQuery', body).list[0].realCount
  expect([count(ask), count(manager), count(manager, { warehouseId: bill.warehouseId })]).toEqual([
    30, 10, 20,
  ])
  expect([ask('StockWarning/LowPageQuery').total, manager('StockWarning/LowPageQuery').total]).toEqual([0, 1])
  expect(manager('Stock/Distributed', { skuId: 'water' })).toHaveLength(2)
  expect(manager('Stock/FlowPageQuery', { skuId: 'water' }).list).toMatchObject([
    { warehouseName: '江边仓', inCount: 10 },
  ])
})

test('what goes from store to store is read on both sides, and sent off or made void by the main account alone', () => {
  const { ask, manager, hire, move, bill, second, db } = twoStores()
  const belongBranchId = db.value<string>(sql`SELECT branchId FROM Branch WHERE isMain = 1`)
  const managers = [manager, hire('总店长', { branchAdmin: 1, belongBranchId })]
  const [here, there] = [bill, second]
  const money = (from: typeof second, to: typeof second) => ({
    sourceAccount: from.accountId,
    destAccount: to.accountId,
    transAmt: 5,
  })
  for (const [kind, body] of [
    ['Trans', move(here.warehouseId, there.warehouseId, 1, 0)],
    ['Trans', move(there.warehouseId, here.warehouseId, 1, 0)],
    ['AccountTrans', money(here, there)],
    ['AccountTrans', money(there, here)],
  ] as const) {
    const transId = ask<string>(`${kind}/Save`, body)
    for (const reader of managers) {
      const { branchId: queryBranchId } = reader('Login/Detail')
      expect(reader(`${kind}/Detail`, { transId })).toMatchObject({ isWriteBack: 0, isBetweenStores: 1 })
      expect(reader(`${kind}/PageQuery`, { queryBranchId }).list).toContainEqual(
        expect.objectContaining({ transId }),
      )
      expect(() => reader(`${kind}/WriteBack`, { transIds: transId })).toThrow('其他门店')
      if (kind === 'Trans')
        expect(() => reader('Trans/BatchOutStorage', { transIds: transId })).toThrow('其他门店')
    }
    if (kind === 'Trans') ask('Trans/BatchOutStorage', { transIds: transId })
    ask(`${kind}/WriteBack`, { transIds: transId })
  }
  // The store that pays sees the fee among its own costs.
  const paid = ask<string>('AccountTrans/Save', { ...money(there, here), feeAmt: 1 })
  expect(ask('AccountTrans/Detail', { transId: paid }).branchName).toBe('江边店')
})

test('another store’s customer is traded with and changed by his own; what he owes is found after he is shared no more', () => {
  const { ask, manager, seller, sale, second } = twoStores()
  const { classId } = ask('CustomClass/RootQuery')
  const shared = (customName: string) => ask<string>('Custom/Save', { customName, classId, shareFlag: 1 })
  const [customId, other] = [shared('面馆'), shared('酒楼')]
  for (const [action, body] of [
    ['Custom/Update', { initAmt: 5 }],
    ['Custom/Update', { status: 1 }],
    ['Custom/Update', { shareFlag: 0 }],
    ['Custom/Update', { isDel: 1 }],
    ['CustomPoint/BatchSetInitPoints', { customInitPointsArrays: [{ customId, initPoints: 5 }] }],
  ] as const)
    expect(() => manager(action, { customId, ...body }), JSON.stringify(body)).toThrow('其他门店')

  manager('Sale/Save', sale({ ...second, customId, receiveAmt: 0 }))
  const saleIds = manager<string>('Sale/Save', sale({ ...second, customId: other, receiveAmt: 0 }))
  manager('Sale/WriteBack', { saleIds })
  for (const id of [customId, other]) ask('Custom/Update', { customId: id, shareFlag: 0 })
  const names = (by: typeof ask) =>
    by('Custom/PageQuery', { status: 0 }).list.map((row: { customName: string }) => row.customName)
  expect(names(manager).sort()).toEqual(['散客', '面馆'])
  expect(names(seller)).toEqual(['散客'])
  expect(manager('Custom/Detail', { customId }).totalAmt).toBe(6)
  manager('CustomReceive/Save', { customId, accountId: second.accountId, receiveAmt: 6 })
})

test('each store begins with its own default customer, and with that of the head store until it has one', () => {
  const { ask, manager, seller, second, sale } = twoStores()
  const { classId } = ask('CustomClass/RootQuery')
  const presets = () =>
    [ask, manager, seller].map(by => by('Custom/PageQuery', { isDefault: 1 }).list[0].customName)
  expect(presets()).toEqual(['散客', '散客', '散客'])
  const customId = manager<string>('Custom/Save', { customName: '江边散客', classId, isDefault: 1 })
  expect(presets()).toEqual(['散客', '江边散客', '江边散客'])
  const regular = manager<string>('Custom/Save', {
    customName: '老客',
    classId,
    phone: '13800000007',
    isDefault: 1,
  })
  expect(presets()).toEqual(['散客', '老客', '老客'])
  manager('Custom/Save', { customName: '散户', classId, isDefault: 1 })
  // Everybody goes on finding all who stand for whoever comes in, and no more the one that is not the default.
  seller('Sale/Save', sale({ ...second, customId }))
  expect(seller('Custom/PageQuery', { status: 0 }).list).toMatchObject([
    { customName: '散户' },
    { customName: '江边散客' },
  ])
  expect(() => seller('Custom/Detail', { customId: regular })).toThrow('客户不存在')
})

test('money that is written off by hand settles what a customer owes in all stores', () => {
  const { ask, manager, sale, second, customId } = twoStores()
  ask('AppParam/Save', { paramCode: 'setFinance', paramValue: '1,0' })
  ask('Sale/Save', sale({ receiveAmt: 0 }))
  manager('Sale/Save', sale({ ...second, receiveAmt: 0 }))
  const { list } = manager('Sale/PageQuery', { customId, isNeedHx: 1 })
  const hxRecordList = list.map(({ saleId }: { saleId: string }) => ({ saleId, hxAmount: 6 }))
  manager('CustomReceive/Save', { customId, accountId: second.accountId, receiveAmt: 12, hxRecordList })
  expect(ask('Sale/PageQuery', { customId, isNeedHx: 1 }).total).toBe(0)
  expect(manager('Sale/PageQuery', { customId }).total).toBe(1)
})

test('a store finds what the customers and suppliers of all stores owe and are owed, once it trades with them', () => {
  const { ask, manager, sale, second, db } = twoStores()
  const queryBranchId = manager('Login/Detail').branchId
  const owing = () =>
    manager('CustomReceivable/TotalSum', { queryBranchId, queryReceiveableType: 1 }).totalAmt
  expect(owing()).toBe(0)
  manager('Sale/Save', sale({ ...second, receiveAmt: 0 }))
  expect(owing()).toBe(6)
  const branches = db.all<{ branchId: string }>(sql`SELECT branchId FROM Branch`)
  const byStore = branches.map(
    ({ branchId }) => ask('CustomReceivable/TotalSum', { queryBranchId: branchId }).totalAmt as number,
  )
  expect(byStore.sort()).toEqual([0, 6])
})

test('the people of one store neither read nor change what is another’s, whatever they ask', () => {
  const company = testCompany(true)
  const { db, ask } = company
  const { manager, seller } = openStore(company)
  const first = db.value<string>(sql`SELECT branchId FROM Branch WHERE isMain = 1`)
  /** Of each kind a document that is done, and one that still waits for its goods. */
  const documents = kinds.flatMap(kind =>
    db
      .all(sql`SELECT docId FROM Doc WHERE type = ${kind.type} AND isWriteBack = 0 GROUP BY isStocked`)
      .map(({ docId }) => ({ kind, docId: docId as string })),
  )
  for (const { kind, docId } of documents) {
    expect(() => manager(`${kind.name}/Detail`, { [kind.id]: docId }), kind.name).toThrow('不存在')
    expect(manager(`${kind.name}/PageQuery`).total, kind.name).toBe(0)
  }

  // Even with customers that all stores share, and documents that he wrote before he came here.
  db.run(sql`UPDATE Custom SET shareFlag = 1`)
  db.run(sql`UPDATE Doc SET createUserId = (SELECT userId FROM User WHERE userName = '店长')`)
  db.run(sql`DELETE FROM Annex`)
  const picture = { busiType: 201, relativePath: 'karvo/phoneImg/2026/05/01/1.jpg' }
  ask('Annex/Append', { ...picture, busiId: documents[0]!.docId })

  const owned = ['Doc', 'Custom', 'Warehouse', 'Account', 'StoreInfo', 'Combo']
  const moved = ['StockMove', 'PartnerMove', 'WriteOff', 'InvoiceRecord', 'Annex']
  const placed = ['WarehouseArea', 'WarehouseLocation', 'ProductSkuLocation', 'ShopperCustom']
  const records = () =>
    JSON.stringify([
      owned.map(table => db.all(sql`SELECT * FROM ${raw(table)} WHERE branchId = ${first}`)),
      [...moved, ...placed].map(table => db.all(sql`SELECT * FROM ${raw(table)}`)),
      db.all(sql`SELECT m.* FROM MoneyMove m JOIN Account USING (accountId) WHERE branchId = ${first}`),
      db.all(sql`SELECT * FROM PointMove WHERE busiDate = ''`),
    ])
  const ids = new Map<string, string>()
  for (const table of [...owned, ...placed, 'Annex', 'ProductUnit', 'Shopper', 'ClassNode'])
    for (const [name, value] of Object.entries(db.one(sql`SELECT * FROM ${raw(table)} LIMIT 1`)!))
      if (name.endsWith('Id') && value && !ids.has(name)) ids.set(name, String(value))

  const before = records()
  const changes = () => db.value(sql`SELECT total_changes()`)
  const changed = new Set<string>()
  function tries(path: string, docId: string) {
    const idFor = (name: string) =>
      ids.get(name.replace(/(s|Array|ArrayStr|List)$/, '')) ?? (/Ids?$/.test(name) ? docId : undefined)
    for (const otherwise of [undefined, '1']) {
      const body = bodyOf((name): unknown => {
        const id = idFor(name)
        return /(Array|ArrayStr|List)$/.test(name) ? [id && otherwise ? id : body] : (id ?? otherwise)
      })
      for (const act of [manager, seller]) {
        const written = changes()
        undone(
          db,
          () => act(path, body),
          path,
          () => {
            if (changes() !== written && records() !== before) changed.add(path)
          },
        )
      }
    }
  }
  for (const path of Object.keys(actions)) tries(path, documents[0]!.docId)
  for (const { kind, docId } of documents)
    for (const path of Object.keys(actions)) if (path.startsWith(`${kind.name}/`)) tries(path, docId)
  expect([...changed]).toEqual([])
})

test('who may see others’ documents finds the pre-orders of his own store, to approve them', () => {
  const { ask, manager, hire, bill, second, productId, piece } = twoStores()
  const [clerk, colleague] = ['000001000', '000000000'].map(pricePerm => hire(pricePerm, { pricePerm }))
  const goods = { productId, productName: '矿泉水', skuId: 'water', productUnitId: piece }
  const order = { saleType: 0, sysSaleOfferDetailList: [{ ...goods, offerCount: 2, offerPrice: 3 }] }
  const { customId } = bill
  ask('SaleOffer/Save', { ...order, customId })
  const offerId = manager<string>('SaleOffer/Save', { ...order, ...second, customId })
  expect(clerk!('SaleOffer/PageQuery').list).toMatchObject([{ offerId }])
  expect(clerk!('Data/TodoCount')).toContainEqual({ typeCode: 'saleOfferAuditCount', count: 1 })
  expect(colleague!('SaleOffer/PageQuery').list).toEqual([])
  clerk!('SaleOffer/Audit', { offerIds: offerId, auditStatus: 1 })
  expect(clerk!('SaleOffer/Detail', { offerId }).auditStatus).toBe(1)
})
