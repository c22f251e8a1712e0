import { expect, test } from 'vitest'
import { shop } from './documents/testShop.ts'

/** A second store beside the shop, with a warehouse and an account of its own, 10 bottles, a manager and a seller. */
function twoStores() {
  const first = shop()
  const { db, ask, as, bill, line, productId, piece } = first
  ask('Branch/Save', { branchCode: '02', branchName: '江边店' })
  const belongBranchId = db.value<string>("SELECT branchId FROM Branch WHERE branchCode = '02'")
  ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '江边仓', belongBranchId })
  ask('Account/Save', { accountCode: '003', accountName: '江边收款码', belongBranchId })
  const warehouseId = db.value<string>("SELECT warehouseId FROM Warehouse WHERE warehouseCode = '02'")
  const accountId = db.value<string>("SELECT accountId FROM Account WHERE accountCode = '003'")
  ask('Role/Save', { roleName: '店员' })
  const roleIds = db.value<string>('SELECT roleId FROM Role')
  const menus = ['10002', '20004', '30013', '30016', '40001', '40009']
  const menuList = menus.map(menuId => ({ menuId, menuValue: '1111111111' }))
  ask('RoleMenu/Save', { roleId: roleIds, menuList })
  const hire = (userName: string, more: object) => {
    const signIn = { loginName: userName, loginPassword: 'secret', pricePerm: '000000000' }
    ask('User/Save', { type: 2, userName, ...signIn, roleIds, belongBranchId, ...more })
    return as(db.value('SELECT userId FROM User WHERE userName = ?', userName))
  }
  const water = { productId, productName: '矿泉水', skuId: 'water', productUnitId: piece }
  const move = (outWarehouseId: string, inWarehouseId: string, transCount: number) => ({
    outWarehouseId,
    inWarehouseId,
    outStatus: 1,
    sysTransDetailList: [{ ...water, transCount }],
  })
  ask('Trans/Save', move(bill.warehouseId, warehouseId, 10))
  return {
    ...first,
    move,
    second: { warehouseId, accountId },
    manager: hire('店长', { branchAdmin: 1 }),
    seller: hire('导购', { warehousePerm: warehouseId }),
    sale: (fields: object) => ({ ...bill, sysSaleDetailList: [line(2, 3)], receiveAmt: 6, ...fields }),
  }
}

test('people of one store work with its warehouses, accounts and customers alone, whatever ids they send', () => {
  const { ask, manager, seller, db, bill, sale, move, second } = twoStores()
  const { classId } = db.one("SELECT classId FROM ClassNode WHERE tree = 'Custom'")!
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
  db.run("UPDATE ProductSku SET lowStock = 150000 WHERE skuId = 'water'")
  db.run('UPDATE Product SET warningSwitch = 1')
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

test('a manager reads the transfers that brought goods and money to his store, and leaves them as they are', () => {
  const { ask, manager, move, bill, second } = twoStores()
  const { warehouseId, accountId } = bill
  const transId = ask<string>('Trans/Save', move(warehouseId, second.warehouseId, 1))
  const money = { sourceAccount: accountId, destAccount: second.accountId, transAmt: 5 }
  const moneyId = ask<string>('AccountTrans/Save', money)
  expect(manager('Trans/Detail', { transId })).toMatchObject({ inWarehouseName: '江边仓' })
  expect(manager('AccountTrans/Detail', { transId: moneyId })).toMatchObject({
    destAccountName: '江边收款码',
  })
  expect(() => manager('Trans/WriteBack', { transIds: transId })).toThrow('其他门店')
  expect(() => manager('AccountTrans/WriteBack', { transIds: moneyId })).toThrow('其他门店')
})

test('a store finds what the customers and suppliers of all stores owe and are owed, once it trades with them', () => {
  const { ask, manager, sale, second, db } = twoStores()
  const queryBranchId = manager('Login/Detail').branchId
  const owing = () =>
    manager('CustomReceivable/TotalSum', { queryBranchId, queryReceiveableType: 1 }).totalAmt
  expect(owing()).toBe(0)
  manager('Sale/Save', sale({ ...second, receiveAmt: 0 }))
  expect(owing()).toBe(6)
  const branches = db.all<{ branchId: string }>('SELECT branchId FROM Branch')
  const byStore = branches.map(
    ({ branchId }) => ask('CustomReceivable/TotalSum', { queryBranchId: branchId }).totalAmt as number,
  )
  expect(byStore.sort()).toEqual([0, 6])
})
