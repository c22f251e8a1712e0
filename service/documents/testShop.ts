/*
 * Fills a test company with goods, units, roles and users by sending requests through `ask`; SQL
 * is used just to look up ids. `shop` comes first: `shopWithSeller` spreads its result and adds a
 * role and a user, while `shirtsFor` takes four of its members and a customer's id. What they
 * return are ids and closures over them, so a test states only counts, prices and whatever fields
 * differ.
 */
import type { Row } from '../database.ts'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'

/** For tests: a shop with one product, sold by piece and by box of 12, and 30 pieces at 2 yuan in stock. */
export function shop() {
  const company = testCompany()
  const { db, ask } = company
  const { classId } = db.one(sql`SELECT classId FROM ClassNode WHERE tree = 'Product'`)!
  // The join has no condition and pairs all rows of the three tables, so the ids are definite only
  // while each table holds a single one.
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
  // `addProduct` draws the product's id itself, so it is read back from the list; position 0 is
  // right as long as no other product is listed first.
  const productId = ask('Product/PageQuery').list[0].productId
  const line = (saleCount: number, salePrice: number, fields = {}) => {
    // Worked out before `fields` are spread: `line(2, 3)` has 6 for both amounts, and with `{
    // realAmt: 5 }` `saleAmt` stays 6. Overriding `saleCount` there recalculates neither.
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

type Shop = Pick<ReturnType<typeof shop>, 'ask' | 'bill' | 'piece' | 'warehouseId'>

/**
 * Shirts in three sizes, and how a customer trades them: "2 M 110 13" are two of size M at 110 and 13 % tax, "→ 1 S 110"
 * is a sale, "1 S 110 →" brings it back, and with both sides it is an exchange. Answers how its detail is asked for.
 */
export function shirtsFor({ ask, bill, piece, warehouseId }: Shop, customId: string) {
  // Each size serves as SKU id, value id and value name at once, so the letter in a trade goes
  // straight into `skuId`. The ids are fixed: `addProduct` refuses a first SKU id that exists, so
  // one database takes these shirts once.
  const [sizes, specId] = [['S', 'M', 'L'], 'size']
  ask('Product/Save', {
    productCode: 'CS',
    productName: '衬衫',
    classId: ask('ProductClass/RootQuery').classId,
    skuOpen: 1,
    unitList: [{ unitId: piece, isMain: 1, ratio: 1 }],
    specList: [{ specId, specName: '尺码' }],
    specValList: sizes.map(specValId => ({ specId, specValId, specValName: specValId })),
    skuSepcValList: sizes.map(skuId => ({ skuId, specId, specValId: skuId })),
    skuList: sizes.map(skuId => ({ skuId, upStatus: 1 })),
    initStockList: sizes.map(skuId => ({ skuId, warehouseId, initStock: 9, initPrice: 5 })),
  })
  const { productId } = ask('Product/PageQuery', { searchKey: '衬衫' }).list[0]
  const linesOf = (side: string, count: string, price: string, fields = {}): Row[] =>
    side.split(', ').map(shirt => {
      const [pieces, skuId, each, taxRate = 0] = shirt.split(' ')
      return { productId, skuId, productUnitId: piece, [count]: pieces, [price]: each, taxRate, ...fields }
    })
  // The parts of a trade are still strings here, and the multiplication turns them into numbers:
  // "2 M 110 13" comes to 2 × 110 × 1.13, about 248.6.
  const worth = (lines: Row[]) =>
    lines.reduce((sum, { exchaCount, price, taxRate }) => sum + exchaCount * price * (1 + taxRate / 100), 0)
  return (trade: string): [path: string, body: object] => {
    // Trimming makes a blank side an empty string, which the two tests below rely on, and keeps a
    // leading space from shifting the parts of a line. Without an arrow `out` is undefined and the
    // trade counts as a return.
    const [back, out] = trade.split('→').map(side => side.trim()) as [string, string]
    const his = { ...bill, customId, inStatus: 1, status: 1 }
    if (!back) {
      const sysSaleDetailList = linesOf(out, 'saleCount', 'salePrice')
      return ['Sale/Detail', { saleId: ask('Sale/Save', { ...his, sysSaleDetailList }) }]
    }
    if (!out) {
      const sysSaleReturnDetailList = linesOf(back, 'returnCount', 'returnPrice')
      return ['SaleReturn/Detail', { returnId: ask('SaleReturn/Save', { ...his, sysSaleReturnDetailList }) }]
    }
    // The position becomes `exchaType`: 0 for what comes back, 1 for what goes out.
    const sides = [back, out].map((side, exchaType) => linesOf(side, 'exchaCount', 'price', { exchaType }))
    // "1 S 110 → 2 M 110 13" leaves about 138.6 to receive and 0 to pay; with the sides swapped it
    // is the reverse.
    const due = worth(sides[1]!) - worth(sides[0]!)
    const places = { outWarehouseId: warehouseId, inWarehouseId: warehouseId }
    const amounts = { receiveAmt: Math.max(due, 0), payAmt: Math.max(-due, 0) }
    const sent = { ...his, ...places, ...amounts, sysExchaDetailList: sides.flat() }
    return ['Excha/Detail', { exchaId: ask('Excha/Save', sent) }]
  }
}
