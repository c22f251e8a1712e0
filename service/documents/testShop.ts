import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'

/** For tests: a shop with one product, sold by piece and by box of 12, and 30 pieces at 2 yuan in stock. */
export function shop() {
  const company = testCompany()
  const { db, ask } = company
  const { classId } = db.one(sql`SELECT classId FROM ClassNode WHERE tree = 'Product'`)!
  const { warehouseId, accountId, customId } = db.one(
    sql`SELECT warehouseId, accountId, customId FROM Warehouse, Account, Custom`,
  )!
  const [piece, box] = ['个', '箱'].map(unitName => ask<string>('Unit/Save', { unitName }))
  ask('Product/Save', {
    productCode: 'SP1',
    productName: '矿泉水',
    classId,
    unitList: [
      { unitId: piece, isMain: 1, ratio: 1, salePrice: 3 },
      { unitId: box, isMain: 0, ratio: 12, salePrice: 30 },
    ],
    skuList: [{ skuId: 'water', upStatus: 1 }],
    initStockList: [{ skuId: 'water', warehouseId, initStock: 30, initPrice: 2 }],
  })
  const productId = ask('Product/PageQuery').list[0].productId
  const line = (saleCount: number, salePrice: number, fields = {}) => {
    const saleAmt = saleCount * salePrice
    return {
      productId,
      productName: '矿泉水',
      skuId: 'water',
      productUnitId: piece,
      saleCount,
      salePrice,
      saleAmt,
      realAmt: saleAmt,
      ...fields,
    }
  }
  /** A sale without its lines. */
  const bill = { customId, warehouseId, accountId, outStatus: 1, saleType: 0 }
  const sell = (lines: object[], fields = {}) =>
    ask<string>('Sale/Save', { ...bill, sysSaleDetailList: lines, ...fields })
  /** Every figure that a sale touches. */
  const figures = () => ({
    stock: ask('Stock/PageQuery').list[0].realCount,
    available: ask('Stock/PageQuery').list[0].avalidCount,
    debt: ask('Custom/PageQuery', { isDefault: 1 }).list[0].totalAmt,
    account: ask('Account/PageQuery').list[0].currentAmt,
  })
  return { ...company, customId, productId, piece, box, line, bill, sell, figures, warehouseId }
}

/** A shop with a seller who may do all with sales but what `pricePerm` forbids. */
export function shopWithSeller(pricePerm: string) {
  const at = shop()
  const { db, ask, as, warehouseId } = at
  ask('Role/Save', { roleName: '销售员' })
  const [{ roleId }] = ask('Role/PageQuery').list
  ask('RoleMenu/Save', {
    roleId,
    menuList: ['10001', '10002'].map(menuId => ({ menuId, menuValue: '1111111111' })),
  })
  const account = { type: 2, userName: '李', loginName: 'li', loginPassword: '123456' }
  ask('User/Save', { ...account, roleIds: roleId, warehousePerm: warehouseId, pricePerm })
  const sellerId = db.value<string>(sql`SELECT userId FROM User WHERE loginName = 'li'`)
  return { ...at, sellerId, seller: as(sellerId) }
}
