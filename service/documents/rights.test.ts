/*
 * Sends requests to the shop's actions as somebody with narrowed rights and checks what passes,
 * what is refused and what comes back blanked out. As a rule `ask` lays down goods, customers,
 * roles and earlier bills, and `seller` then tries the request; where both read the same record,
 * the difference between the answers is what the missing right takes away. The steps of a test
 * build on one another in one shop, so a price may be refused, pass later and be refused again.
 * Their order therefore matters.
 */
import { expect, test } from 'vitest'
import { sql } from '../sql.ts'
import { shop, shopWithSeller } from './testShop.ts'

test('who may not change prices sells at the prices that others have set, and at no other', () => {
  const at = shopWithSeller('000000001')
  const { db, ask, seller, sellerId, line, productId, box } = at
  const { classId } = ask('CustomClass/RootQuery')
  const customId = ask<string>('Custom/Save', { customName: '面馆', classId, shareFlag: 1 })
  const bill = { ...at.bill, customId }
  const sell = (lines: object[], fields = {}) => at.sell(lines, { customId, ...fields })
  const sells = (price: number, fields = {}, more = {}) =>
    seller('Sale/Save', { ...bill, sysSaleDetailList: [line(1, price, fields)], ...more })
  // 85 percent of the 3 that a bottle costs is 2.55. The grade exists from here on, but 2.55 stays
  // refused until the customer is put into it.
  ask('CustomGrade/Save', { gradeName: '会员', precent: 85, pfPrecent: 50, status: 0 })
  // The message names the product, so a request that failed for another reason would not pass for
  // a refused price.
  const refused = '矿泉水：无修改价格权限！'
  sells(3)
  sells(30, { productUnitId: box })
  // Marking a line as a gift is no way round the price: 0 is refused like any other price that
  // nobody set.
  expect(() => sells(0, { giftFlag: 1 })).toThrow(refused)
  expect(() => sells(1)).toThrow(refused)
  // 3 is a set price, but that of the bottle. A line is held against the price of its own unit,
  // and the box costs 30.
  expect(() => sells(3, { productUnitId: box })).toThrow(refused)
  // Here the price is right and the amount is a cent short of 1 × 3, so the amounts of a line are
  // checked as well as its price.
  expect(() => sells(3, { saleAmt: 2.99, realAmt: 2.99 })).toThrow(refused)

  expect(() => sells(2.55)).toThrow(refused)
  // The price of the grade takes the place of the usual one and does not stand beside it: 2.55
  // passes now, and 3, which passed before, is refused.
  db.run(sql`UPDATE Custom SET gradeId = (SELECT gradeId FROM CustomGrade) WHERE customId = ${customId}`)
  sells(2.55)
  expect(() => sells(3)).toThrow(refused)

  db.run(sql`UPDATE Custom SET gradeId = NULL WHERE customId = ${customId}`)
  expect(() => sells(2.8)).toThrow(refused)
  // One sale to this customer at 2.8, written by somebody who may set prices, is enough to open
  // that price to the seller.
  const agreed = sell([line(1, 2.8)])
  sells(2.8)
  sell([line(1, 2.9)])
  sells(2.9)
  // The sale at 2.9 has replaced the earlier agreement. The last price counts, not each one that
  // he ever got.
  expect(() => sells(2.8)).toThrow(refused)
  // The bill that is to be copied is not the seller's own, so the copy fails before its price
  // matters, with the message for a record that does not exist.
  expect(() => sells(2.8, {}, { copiedId: agreed })).toThrow('记录不存在')
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  // The same sale in the seller's name, so that he may copy it. It is made void next, and its 2.7
  // then holds for the copy although the bill itself no longer counts.
  const own = sell([line(1, 2.7), line(1, 28, { productUnitId: box })], { busiUserId: sellerId })
  ask('Sale/WriteBack', { saleIds: own })
  sells(2.7, {}, { copiedId: own })
  expect(() => sells(2.3333, {}, { copiedId: own })).toThrow(refused)
  // What was agreed with him is nothing to the next one.
  expect(() => sells(2.7, {}, { copiedId: own, customId: at.bill.customId })).toThrow(refused)
  // Nor is what a stranger got to the next stranger, but his own bill is put right.
  const stranger = at.bill.customId
  const strangers = sell([line(1, 2.7)], { customId: stranger, busiUserId: sellerId })
  // Kept as a function so that exactly the same request runs twice: refused while the stranger's
  // bill stands, taken once it is void. That way a bill is replaced, and its price is not handed
  // on to a second sale.
  const again = () => sells(2.7, {}, { copiedId: strangers, customId: stranger })
  expect(again).toThrow(refused)
  ask('Sale/WriteBack', { saleIds: strangers })
  again()
  ask('Product/Update', { productId, unitList: [{ unitId: box, ratio: 24 }] })
  // The old bill had a box of 12 at 28, which is 28 / 12 = 2.3333 for a bottle. The same copy was
  // refused that price while the box still held 12; it is taken now that the box holds 24. The
  // amounts are sent rounded to the cent.
  sells(2.3333, { saleAmt: 2.33, realAmt: 2.33 }, { copiedId: own })
})

test('who may not change prices buys at those that are set, and for 0 what has none yet', () => {
  const { ask, seller, bill, piece, productId } = shopWithSeller('000000001')
  const [{ roleId }] = ask('Role/PageQuery').list
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '30002', menuValue: '1111111111' }] })
  const { classId } = ask('SupplierClass/RootQuery')
  const supplierId = ask<string>('Supplier/Save', { supplierName: '水厂', classId })
  const goods = { productId, productName: '矿泉水', skuId: 'water', productUnitId: piece, buyCount: 1 }
  const buys = (buyPrice: number) =>
    seller('Buy/Save', { ...bill, supplierId, inStatus: 1, sysBuyDetailList: [{ ...goods, buyPrice }] })
  // No buying price is set yet, so 0 goes through.
  buys(0)
  ask('Product/Update', { productId, unitList: [{ unitId: piece, buyPrice: 2 }] })
  // The purchase at 0 that was just made from this supplier does not keep 0 open: once 2 is set, 2
  // is what has to be paid.
  expect(() => buys(0)).toThrow('无修改价格权限')
  buys(2)
})

test('who may not change prices gives back what the customer paid, the discount on the whole bill taken off', () => {
  const { ask, as, sellerId, sell, line, bill, piece } = shopWithSeller('000000001')
  const [{ roleId }] = ask('Role/PageQuery').list
  const menuList = ['10002', '10003'].map(menuId => ({ menuId, menuValue: '1111111111' }))
  ask('RoleMenu/Save', { roleId, menuList })
  const { classId } = ask('CustomClass/RootQuery')
  const customId = ask<string>('Custom/Save', { customName: '面馆', classId, shareFlag: 1 })
  // 3 × 2.9 = 8.7, less 1.7 on the whole bill, leaves 7 paid, which is 7 / 3 = 2.3333 for each
  // bottle.
  sell([line(3, 2.9)], { customId, discountAmt: 1.7, handleAmt: 7 })
  const seller = as(sellerId)
  const asked = { customId, skuIdUnitIdConditionList: [{ skuId: 'water', unitId: piece }] }
  expect(seller('CustomSkuprice/List', asked)).toMatchObject([{ lastSalePrice: 2.9 }])
  // With `comesBack` the discount on the bill is taken off. Without it the answer is the price on
  // the line, 2.9, as a new sale would need it.
  expect(seller('CustomSkuprice/List', { ...asked, comesBack: 1 })).toMatchObject([{ lastSalePrice: 2.3333 }])
  const returns = (returnPrice: number, returnAmt: number, tax = {}) =>
    seller('SaleReturn/Save', {
      ...bill,
      customId,
      returnAmt,
      retireAmt: returnAmt,
      inStatus: 1,
      sysSaleReturnDetailList: [
        { ...line(3, returnPrice), returnCount: 3, returnPrice, returnAmt, realAmt: returnAmt, ...tax },
      ],
    })
  // Less than the customer paid is refused too: the right is about changing the price in either
  // direction.
  expect(() => returns(2, 6)).toThrow('无修改价格权限')
  // Price and amount are those of the sale, but its tax was not 13. A rate that differs is refused
  // just as a price that differs.
  expect(() => returns(2.3333, 7, { taxRate: 13, taxAmt: 0 })).toThrow('无修改价格权限')
  returns(2.3333, 7)
})

test('single cans of a box come back at their part of its price, and with the tax of that sale', () => {
  const { ask, sell, line, piece, box } = shop()
  const { classId } = ask('CustomClass/RootQuery')
  const customId = ask<string>('Custom/Save', { customName: '面馆', classId })
  // Tax comes on top of the price: 13% of 30 is 3.9, together 33.9. The price asked for below is
  // the one without it.
  const taxed = { taxRate: 13, taxAmt: 3.9, realAmt: 33.9 }
  sell([line(1, 30, { productUnitId: box, ...taxed })], { customId, saleDate: '2026-05-02T09:00:00' })
  const paid = (unitId: string | undefined, comesBack = 1) =>
    ask('CustomSkuprice/List', {
      customId,
      comesBack,
      skuIdUnitIdConditionList: [{ skuId: 'water', unitId }],
    })
  // 30 for a box of 12 gives 30 / 12 = 2.5 for a can, and the rate of that sale goes with it.
  expect(paid(piece)).toMatchObject([{ unitId: piece, lastSalePrice: 2.5, taxRate: 13 }])
  // For a new sale a price by the box says nothing about single cans, so there is no answer at
  // all.
  expect(paid(piece, 0)).toEqual([])
  // What he bought by the can, he paid for by the can.
  sell([line(1, 3)], { customId, saleDate: '2026-05-01T09:00:00' })
  // This sale is dated a day before that of the box and still wins, because a line in the unit
  // asked for goes before a later one in another unit. Its tax of 0 comes with it.
  expect(paid(piece)).toMatchObject([{ lastSalePrice: 3, taxRate: 0 }])
})

test('who may not change prices takes orders at those of a combo, with its gifts, for as much as it asks for', () => {
  const { ask, seller, bill, productId, piece, box } = shopWithSeller('000000001')
  const [bottle, boxed] = [piece, box].map(productUnitId => ({
    productId,
    productName: '矿泉水',
    skuId: 'water',
    productUnitId,
  }))
  // At least 6 bottles cost 2.5 each, and every 12 of them bring one box as a gift.
  ask('ProductCombo/ComboSave', {
    code: '1',
    name: '夏',
    productList: [{ ...bottle, comboPrice: 2.5, comboCount: 6 }],
    giftList: [{ giftCount: 12, giftProductList: [{ ...boxed, giftCount: 1 }] }],
  })
  const orders = (count: number, offerPrice: number, gifts = 0) =>
    seller('SaleOffer/Save', {
      ...bill,
      saleType: 0,
      sysSaleOfferDetailList: [
        { ...bottle, offerCount: count, offerPrice },
        ...(gifts ? [{ ...boxed, offerCount: gifts, offerPrice: 0, giftFlag: 1 }] : []),
      ],
    })
  orders(6, 2.5)
  // 24 / 12 = 2, so two boxes are the most that may be given with it.
  orders(24, 2.5, 2)
  // Each case breaks one term: a price below the combo's, one bottle short of 6, one short of the
  // 12 for a gift, a third box where two are due, and a gift with bottles at the usual 3, which
  // are no part of the combo.
  for (const [count, price, gifts] of [
    [6, 2.4],
    [5, 2.5],
    [11, 2.5, 1],
    [24, 2.5, 3],
    [24, 3, 1],
  ] as const)
    expect(() => orders(count, price, gifts), `${count} at ${price}, ${gifts}`).toThrow('无修改价格权限')
  // Price and count that passed on an order are refused on a sale: the combo does not reach that
  // far.
  expect(() =>
    seller('Sale/Save', { ...bill, sysSaleDetailList: [{ ...bottle, saleCount: 6, salePrice: 2.5 }] }),
  ).toThrow('无修改价格权限')
})

test('who may not see others’ sales cannot read, change, stock out or void them either', () => {
  const { ask, seller, bill, line, sell } = shopWithSeller('000000000')
  const others = sell([line(1, 3)], { outStatus: 0 })
  const tries = {
    'Sale/Detail': { saleId: others },
    'Sale/UpdateExtend': { saleId: others, remark: '改' },
    'Sale/BatchOutStorage': { saleIds: others },
    'Sale/WriteBack': { saleIds: others },
  }
  // The message is the one for a sale that does not exist, so the seller does not even learn that
  // it is there.
  for (const [action, body] of Object.entries(tries))
    expect(() => seller(action, body), action).toThrow('记录不存在')
  expect(seller('Sale/PageQuery').total).toBe(0)
  // Read by the one who wrote it, to see that the refused calls had left nothing behind: not
  // stocked out, not void, no new remark.
  expect(ask('Sale/Detail', { saleId: others })).toMatchObject({ outStatus: 0, isWriteBack: 0, remark: '' })

  // The seller may void what he sold himself, so the refusals above depend on whose sale it is.
  const own = seller('Sale/Save', { ...bill, sysSaleDetailList: [line(1, 3)] })
  seller('Sale/WriteBack', { saleIds: own })
})

test('the clock and the seller’s own name stand on a sale of who may choose neither', () => {
  const { seller, sellerId, userId, bill, line } = shopWithSeller('000000100')
  // Neither value is refused. The sale is saved, and both are replaced.
  const chosen = { saleDate: '2020-01-01T09:00:00', busiUserId: userId }
  const saleId = seller('Sale/Save', { ...bill, ...chosen, sysSaleDetailList: [line(1, 3)] })
  const { saleDate, busiUserId } = seller('Sale/Detail', { saleId })
  expect(busiUserId).toBe(sellerId)
  // Dates are compared as text: the one that was sent begins with 2020 and would sort before
  // "2026".
  expect(saleDate > '2026').toBe(true)
})

test('a customer whom somebody may not see is not sold to, and no document opens his record', () => {
  const { ask, seller, sellerId, bill, line, sell } = shopWithSeller('000000000')
  const { classId } = ask('CustomClass/RootQuery')
  const customId = ask<string>('Custom/Save', { customName: '同事的客户', classId, initAmt: 500 })
  const sysSaleDetailList = [line(1, 3)]
  expect(() => seller('Sale/Save', { ...bill, customId, sysSaleDetailList })).toThrow('该客户属于')
  // Written for the seller in his own name, this sale is his to read although the customer is not.
  // The bill shows him the customer's name, but what the customer owes is null.
  const saleId = sell([line(1, 3)], { customId, busiUserId: sellerId })
  for (const action of ['Custom/Detail', 'CustomAddress/List'])
    expect(() => seller(action, { customId }), action).toThrow('客户不存在')
  expect(seller('Sale/Detail', { saleId })).toMatchObject({
    customName: '同事的客户',
    totalReceviceAmt: null,
  })
  const asked = { customId, skuIdUnitIdConditionList: [{ skuId: 'water', unitId: line(1, 3).productUnitId }] }
  // There is a sale to this customer at 3, yet the answer is empty: what he pays is kept back
  // along with his record.
  expect(seller('CustomSkuprice/List', asked)).toEqual([])
  // With the customer now his own, the request that was refused at the start goes through
  // unchanged.
  ask('Custom/Update', { customId, belongUserId: sellerId })
  seller('Sale/Save', { ...bill, customId, sysSaleDetailList })
})

/** Who may see all documents, and works with these entries alone. */
function clerkWith(pricePerm: string, ...menus: string[]) {
  const at = shopWithSeller(pricePerm)
  const [{ roleId }] = at.ask('Role/PageQuery').list
  at.ask('RoleMenu/Save', { roleId, menuList: menus.map(menuId => ({ menuId, menuValue: '1111111111' })) })
  return {
    ...at,
    goods: { productId: at.productId, productName: '矿泉水', skuId: 'water', productUnitId: at.piece },
  }
}

test('what a purchase came to is told neither by the money that paid it nor by its pictures', () => {
  const { ask, seller, bill, goods } = clerkWith('001001000', '40004')
  const { classId } = ask('SupplierClass/RootQuery')
  const supplierId = ask<string>('Supplier/Save', { supplierName: '水厂', classId })
  const annexList = [{ relativePath: 'karvo/phoneImg/2026/05/01/1.jpg' }]
  const sysBuyDetailList = [{ ...goods, buyCount: 1, buyPrice: 7 }]
  const bought = { ...bill, supplierId, inStatus: 1, annexList, sysBuyDetailList }
  const buyId = ask<string>('Buy/Save', { ...bought, payAmt: 1 })
  // The purchase came to 7 and 1 was paid at once, so this payment of 6 settles the rest.
  const payId = ask<string>('SupplierPay/Save', { supplierId, accountId: bill.accountId, payAmt: 6 })
  // Both questions find the same settlement. Asked from the purchase, its amount is hidden, as it
  // would help to tell what the goods cost; asked from the payment, it is shown.
  expect(seller('SupplierPay/PageQuerForHx', { buyId }).list).toMatchObject([{ payId, hxAmt: null }])
  expect(seller('SupplierPay/PageQuerForHx', { payId }).list).toMatchObject([{ buyId, hxAmt: 6 }])
  // Shows that there is a picture, so that the refusal after it is not about an empty list.
  expect(ask('Annex/List', { busiId: buyId })).toHaveLength(1)
  expect(() => seller('Annex/List', { busiId: buyId })).toThrow('无此操作权限')

  const [{ roleId }] = ask('Role/PageQuery').list
  // This entry opens the purchase itself. Even there the account is named without the amount taken
  // from it.
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '40002', menuValue: '1000000000' }] })
  expect(seller('Buy/Detail', { buyId }).accountChanges).toEqual([{ accountName: '现金', changeAmt: null }])
})

test('what a stocktaking found is worth what goods cost on average: who may not see that reads the pieces alone', () => {
  const { ask, seller, bill, goods } = clerkWith('000011000', '30007')
  // One piece more was found than the books had, and it is worth 2, which is hidden both on the
  // whole document and on its line.
  const line = { ...goods, realCount: 31, currentCount: 30 }
  const invtakId = ask<string>('Invtak/Save', { ...bill, editStatus: 1, sysInvtakDetailList: [line] })
  expect(ask('Invtak/Detail', { invtakId }).surplusAmt).toBe(2)
  const told = seller('Invtak/Detail', { invtakId })
  expect(told).toMatchObject({
    surplusAmt: null,
    sysInvtakDetailList: [{ surplusCount: 1, surplusAmt: null }],
  })
})

test('who turns pre-orders reads and prints the sales that he makes of them, and turns none that he may not see', () => {
  const { ask, seller, bill, goods } = clerkWith('000000000', '10001')
  const order = { ...bill, sysSaleOfferDetailList: [{ ...goods, offerCount: 1, offerPrice: 3 }] }
  // The order is written and approved by whoever is passed in, but the sale is always made by the
  // seller. So the two calls differ in whose order he turns.
  function turn(by: typeof ask) {
    const offerId = by<string>('SaleOffer/Save', order)
    by('SaleOffer/Audit', { offerIds: offerId, auditStatus: 1 })
    // The line of the sale has to point to the line of the order that it fulfils, and that id is
    // known only after saving.
    const [{ detailId }] = by('SaleOffer/Detail', { offerId }).sysSaleOfferDetailList
    const sysSaleDetailList = [{ ...goods, saleCount: 1, salePrice: 3, offerDetailId: detailId }]
    return seller<string>('Sale/Save', { ...bill, offerId, receiveAmt: 3, sysSaleDetailList })
  }
  const saleId = turn(seller)
  expect(seller('Sale/Detail', { saleId }).saleId).toBe(saleId)
  const printed = { printTemplateFilePath: 'Sale', printData: JSON.stringify({ saleId }) }
  expect(seller('CloudPrintBill/GenHtmlOrPdf', printed)).toMatch(/\.pdf$/)
  // The order is now somebody else's, and turning it fails as if it did not exist.
  expect(() => turn(ask)).toThrow('记录不存在')
})
