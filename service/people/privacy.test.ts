/*
 * Checks what an employee with narrow rights can read and change, mostly by sending the same
 * request as the main account and as the seller and comparing the answers. shopWithSeller prepares
 * each test: a role, a seller who holds it, and one sale that is not hers. The tests then swap the
 * role's grant or edit her rows directly in the database. Hidden values are expected as null,
 * hidden records as missing ones, and forbidden changes as refusals.
 */
import { expect, test } from 'vitest'
import { shop } from '../documents/testShop.ts'
import { sql } from '../sql.ts'

/** A seller of one warehouse who may bill and invoice, and sees neither others' sales nor purchase prices. */
function shopWithSeller() {
  const at = shop()
  const { ask, as, db, warehouseId, sell, line } = at
  ask('Role/Save', { roleName: '销售员' })
  const [{ roleId }] = ask('Role/PageQuery').list
  // RoleMenu/Save replaces the whole grant, so a test that calls it again takes these two entries
  // away. Flags that an entry does not offer are stored as 0, so ten ones mean all that it has.
  ask('RoleMenu/Save', {
    roleId,
    menuList: [
      { menuId: '10002', menuValue: '1111111111' },
      { menuId: '30010', menuValue: '1000000000' },
    ],
  })
  const account = { type: 2, userName: '李', loginName: 'li', loginPassword: '123456' }
  ask('User/Save', { ...account, roleIds: roleId, warehousePerm: warehouseId, pricePerm: '001010000' })
  // Made by the main account, so to the seller this is somebody else's sale.
  const others = sell([line(1, 3)])
  const seller = as(db.value<string>(sql`SELECT userId FROM User WHERE loginName = 'li'`))
  return { ...at, others, seller }
}

test('balances, purchase prices, partners and other warehouses are for those who may see them', () => {
  const { ask, db, others, seller, productId } = shopWithSeller()
  // Prices are kept in ten-thousandths: 20000 is read as 2 below.
  db.run(sql`UPDATE ProductUnit SET buyPrice = 20000`)
  db.run(sql`UPDATE Doc SET paidAmt = 30000 WHERE docId = ${others}`)
  const balance = (as: typeof ask) => as('Account/PageQuery').list[0].currentAmt
  // The account itself stays in the seller's list; only its amount is null.
  expect([balance(ask), balance(seller)]).toEqual([expect.any(Number), null])

  const buyPrice = (as: typeof ask) =>
    as('Product/SpuDetail', { productId }).sysProductUnitList.map(
      (unit: { buyPrice: number }) => unit.buyPrice,
    )
  expect([buyPrice(ask), buyPrice(seller)]).toEqual([
    [2, 2],
    [null, null],
  ])

  // Moves her to a warehouse without flows. The sale above still has its flow, so the empty list
  // comes from her warehouse and not from missing data.
  db.run(sql`UPDATE UserWarehouse SET warehouseId = 'another'`)
  expect(seller('Stock/FlowPageQuery', { skuId: 'water' }).list).toEqual([])
})

test('flows name a customer to who may see him or the bill, and tell of the walk-in customer’s debts one’s own', () => {
  const { ask, db, seller, sell, line, bill, customId } = shopWithSeller()
  const [{ roleId }] = ask('Role/PageQuery').list
  // Leaves the role with this one entry alone, since the save drops whatever is not sent. After
  // the first call the sales entry from shopWithSeller is gone.
  const add = (menuId: string) =>
    ask('RoleMenu/Save', { roleId, menuList: [{ menuId, menuValue: '1100000000' }] })
  const { classId } = ask('CustomClass/RootQuery')
  const colleagues = ask<string>('Custom/Save', { customName: '同事的客户', classId })
  const paid = { customId: colleagues, receiveAmt: 3 }
  sell([line(1, 3)], paid)
  const names = (by: typeof ask, path: string, name: string) =>
    by(path, { skuId: 'water' }).list.map((row: Record<string, string>) => row[name])
  const ofGoods = (by: typeof ask) => names(by, 'Stock/FlowPageQuery', 'correspondingUnitName')
  // The newest flow comes first: the sale to the colleague's customer, then the walk-in sale from
  // shopWithSeller, then a flow without a partner.
  expect(ofGoods(ask)).toEqual(['同事的客户', '散客', null])
  expect(ofGoods(seller)).toEqual([null, '散客', null])

  seller('Sale/Save', { ...bill, sysSaleDetailList: [line(1, 2)] })
  add('40001')
  // She gets only her own sale, with a debt of 2. The 2 expected from the main account further
  // down is a number of flows: hers and the earlier one.
  expect(seller('CustomReceivable/Flow', { correspondingUnitId: customId }).list).toMatchObject([
    { arrearsAmt: 2 },
  ])
  expect(ask('CustomReceivable/Flow', { correspondingUnitId: customId }).total).toBe(2)

  add('40008')
  const ofMoney = () => names(seller, 'CapitalFlow/PageQuery', 'supplierCustomName')
  expect(ofMoney()).toEqual([null])
  // The search must not find a name that the list hides, or trying out names would reveal it.
  expect(seller('CapitalFlow/PageQuery', { searchKey: '同事' }).total).toBe(0)
  // A bill that she wrote herself opens for her, whoever looks after the customer by now.
  db.run(
    sql`UPDATE Doc SET busiUserId = (SELECT userId FROM User WHERE loginName = 'li')
      WHERE partnerId = ${colleagues}`,
  )
  expect(ofMoney()).toEqual(['同事的客户'])
  // Who has nothing to do with customers learns no names.
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '30006', menuValue: '1000000000' }] })
  // Four flows by now, her own sale included, and even the walk-in customer's name is withheld.
  expect(ofGoods(seller)).toEqual([null, null, null, null])
})

// Each row becomes the role's only entry while her pricePerm stays as it was. With 30010 at
// '1000000000' the first test reads null for the purchase price; here its second flag is set too,
// and the price appears.
test.each([
  ['30001', '1010000000'],
  ['30002', '1100000000'],
  ['30003', '1100000000'],
  ['30008', '1100000000'],
  ['30010', '1100000000'],
])('who puts prices on goods that are bought begins with what they cost: %s %s', (menuId, menuValue) => {
  const { ask, db, seller } = shopWithSeller()
  db.run(sql`UPDATE ProductUnit SET buyPrice = 20000`)
  const [{ roleId }] = ask('Role/PageQuery').list
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId, menuValue }] })
  expect(seller('Product/PageQuery').list[0].sysProductUnitList[0].buyPrice).toBe(2)
})

test('who may not see purchase prices reads what came in, without what it is worth', () => {
  const { ask, db, seller, productId, piece, warehouseId } = shopWithSeller()
  const { typeId } = db.one(sql`SELECT typeId FROM StorageType WHERE typeName = '其他入库'`)!
  // The amount has to fit the rest: 5 × 2 = 10, which the main account reads back at the end.
  const line = { productId, skuId: 'water', productUnitId: piece, inCount: 5, inPrice: 2, inAmt: 10 }
  ask('Instorage/Save', { warehouseId, typeId, sysInstorageDetailList: [line] })
  // Only the sixth flag differs from what shopWithSeller gave her; the amounts stay hidden all the
  // same.
  db.run(sql`UPDATE User SET pricePerm = '001011000' WHERE loginName = 'li'`)
  const [row] = seller('Instorage/PageQuery').list
  expect(row).toMatchObject({ productName: '矿泉水', inAmt: null })
  const read = (as: typeof ask) => as('Instorage/Detail', { instorageId: row.instorageId })
  // The count remains readable, while the price and both amounts are null, in the lines as well as
  // in the head.
  expect(read(seller)).toMatchObject({
    inAmt: null,
    sysInstorageDetailList: [{ inCount: 5, inPrice: null, inAmt: null }],
  })
  // The amount is stored, so the nulls above depend on who reads.
  expect(read(ask).inAmt).toBe(10)
})

test('pictures and invoices of a sale are for those who may see the sale', () => {
  const { ask, others: busiId, seller } = shopWithSeller()
  const picture = { busiId, busiType: 201, relativePath: 'karvo/phoneImg/2026/05/01/1.jpg' }
  ask('Annex/Append', picture)
  const [{ annexId }] = ask('Annex/List', { busiId })
  const invoice = { busiId, busiType: 201, sysInvoiceRecordList: [{ invoiceAmt: 1 }] }
  const tries = {
    'Annex/List': { busiId },
    'Annex/Append': picture,
    'Annex/Remove': { annexId },
    'Invoice/List': { busiId },
    'Invoice/SaveOrUpdate': invoice,
  }
  // The seller goes first, while the picture still exists; after the main account's Annex/Remove,
  // "record does not exist" would prove nothing. The main account then succeeds with the same
  // body, so the refusal is due to who asks.
  for (const [action, body] of Object.entries(tries)) {
    expect(() => seller(action, body), action).toThrow('记录不存在')
    ask(action, body)
  }
})

test('who may only look at a record removes none of its pictures, and who may not change prices no member prices', () => {
  const { ask, db, others, seller, customId, bill, line } = shopWithSeller()
  const [{ roleId }] = ask('Role/PageQuery').list
  // Replaces the whole grant, so the role holds one entry at a time.
  const grant = (menuId: string, menuValue: string) =>
    ask('RoleMenu/Save', { roleId, menuList: [{ menuId, menuValue }] })
  const { classId } = db.one(sql`SELECT classId FROM ClassNode WHERE tree = 'Supplier'`)!
  const supplierId = ask<string>('Supplier/Save', { supplierName: '粮油批发', classId })
  // She sees others' sales from now on.
  db.run(sql`UPDATE User SET pricePerm = '000001001' WHERE loginName = 'li'`)
  for (const [menuId, busiId] of [
    ['10002', others],
    ['10005', customId],
    ['30005', supplierId],
  ] as const) {
    grant(menuId, '1100000000')
    const picture = { busiId, busiType: 201, relativePath: 'karvo/phoneImg/2026/05/01/1.jpg' }
    seller('Annex/Append', picture)
    const [{ annexId }] = ask('Annex/List', { busiId })
    // The same picture is tried twice, and between the tries only the third flag of the entry
    // changes. That flag, and not the record or the picture, decides.
    expect(() => seller('Annex/Remove', { annexId }), menuId).toThrow('无此操作权限')
    grant(menuId, '1110000000')
    seller('Annex/Remove', { annexId })
  }
  // Without the third flag she can still remove a picture from a sale that she wrote herself.
  grant('10002', '0100000000')
  const busiId = seller<string>('Sale/Save', { ...bill, sysSaleDetailList: [line(1, 3)] })
  seller('Annex/Append', { busiId, busiType: 201, relativePath: 'karvo/phoneImg/2026/05/01/1.jpg' })
  seller('Annex/Remove', { annexId: seller('Annex/List', { busiId })[0].annexId })

  grant('10005', '1110000000')
  const grade = { gradeName: '老客', precent: 50, pfPrecent: 50 }
  // The full customer entry does not suffice: changing prices is a right of its own, and it is
  // asked for when a grade is saved and when it is updated.
  expect(() => seller('CustomGrade/Save', grade)).toThrow('无修改价格权限')
  // Percentages are meant, so 90 is nine tenths. A 9 is taken for a slip and refused even to the
  // main account.
  expect(() => ask('CustomGrade/Save', { ...grade, precent: 9 })).toThrow('九折请填90')
  ask('CustomGrade/Save', grade)
  const { gradeId } = ask('CustomGrade/List')[0]
  expect(() => seller('CustomGrade/Update', { gradeId, precent: 1 })).toThrow('无修改价格权限')
})

test('an account with money on it stays', () => {
  const { ask, sell, line } = shopWithSeller()
  const [account] = ask('Account/PageQuery').list
  const remove = () => ask('Account/Update', { ...account, isDel: 1 })
  // Puts 3 on the account; an opening balance of −3 then brings it to 0, and only then can it be
  // removed.
  sell([line(1, 3)], { saleAmt: 3, handleAmt: 3, receiveAmt: 3 })
  expect(() => remove()).toThrow('账户还有余额')
  ask('Account/Update', { ...account, initAmt: -3 })
  remove()
  expect(ask('Account/PageQuery').list).toEqual([])
})

test('who renames an account without seeing what lies on it leaves its opening balance alone', () => {
  const { ask, seller } = shopWithSeller()
  ask('RoleMenu/Save', {
    roleId: ask('Role/PageQuery').list[0].roleId,
    menuList: [{ menuId: '40009', menuValue: '0010000000' }],
  })
  const [account] = ask('Account/PageQuery').list
  ask('Account/Update', { ...account, initAmt: 500 })
  // Sends back the row as she was shown it, with just the name changed. What was hidden from her
  // must not overwrite the 500.
  seller('Account/Update', { ...seller('Account/PageQuery').list[0], accountName: '钱箱' })
  // Of what is not sent, nothing changes.
  ask('Account/Update', { accountId: account.accountId, isDefault: 0 })
  // Checks both updates at once: the name she gave and the opening balance have outlived a request
  // that carried neither.
  expect(ask('Account/PageQuery').list).toMatchObject([{ accountName: '钱箱', initAmt: 500 }])
})
