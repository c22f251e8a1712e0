/*
 * Runs whole documents through the service's actions and checks what they leave behind in stock,
 * cost, debts and accounts. `largerShop` gives the posting tests their common start: 30 pieces of
 * water at 2 yuan in the first warehouse, and none in the second. Each of those tests saves
 * documents with `ask` or `sell`, compares the figures after every step, and ends by expecting
 * `checkBooks` to find nothing. The last two tests go over the list of kinds instead, so a kind
 * that is added there falls under them too.
 */
import { expect, test } from 'vitest'
import { checkBooks } from '../books.ts'
import type { Row } from '../database.ts'
import { balance } from '../ledger/money.ts'
import { shop } from './testShop.ts'
import { kindOf, kinds } from './kinds/index.ts'
import { nameOf, prefixOf } from '../recordTypes.ts'
import { among, sql } from '../sql.ts'
import { testCompany, undone } from '../testing.ts'

/** A second warehouse and second goods, a supplier, and what lies where. */
function largerShop() {
  const at = shop()
  const { db, ask, piece, productId, warehouseId } = at
  ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '二号仓' })
  // The ids are read back from the tables by the code or the `skuId` that was just saved, so these
  // must stay unique within the shop.
  const second = db.value<string>(sql`SELECT warehouseId FROM Warehouse WHERE warehouseCode = '02'`)
  ask('Product/Save', {
    productCode: 'SP2',
    productName: '礼盒',
    classId: ask('ProductClass/RootQuery').classId,
    unitList: [{ unitId: piece, isMain: 1, ratio: 1, salePrice: 20 }],
    skuList: [{ skuId: 'gift', upStatus: 1 }],
  })
  const gift = db.value<string>(sql`SELECT productId FROM ProductSku WHERE skuId = 'gift'`)
  // What a line of any kind needs to name its goods. `fields` comes last, so a test adds its
  // kind's own count and price, or overrides a default.
  const goods = (skuId = 'water', fields = {}) => ({
    productId: skuId === 'gift' ? gift : productId,
    productName: skuId,
    skuId,
    productUnitId: piece,
    ...fields,
  })
  // Pieces in the first and the second warehouse, in that order. Counts are kept in
  // ten-thousandths, and SQLite's `total` answers 0 instead of null where nothing has ever lain.
  const stock = (skuId = 'water') =>
    [warehouseId, second].map(place =>
      db.value(
        sql`SELECT total(realCount) / 1e4 FROM Stock WHERE skuId = ${skuId} AND warehouseId = ${place}`,
      ),
    )
  // What the goods in both warehouses cost together: the sum over all moves that were not written
  // back. Goods that only change place leave it as it is.
  const value = (skuId: string) =>
    db.value(sql`SELECT total(costAmt) / 1e4 FROM StockMove WHERE skuId = ${skuId} AND isWriteBack = 0`)
  const supplierId = ask<string>('Supplier/Save', {
    supplierName: '厂家',
    classId: ask('SupplierClass/RootQuery').classId,
  })
  const accountId = db.value<string>(sql`SELECT accountId FROM Account`)
  return { ...at, second, goods, stock, value, supplierId, accountId }
}

test('a transfer takes goods, batch and serial numbers to the other warehouse, also when they travel a while', () => {
  const { db, ask, goods, stock, value, warehouseId, second, accountId } = largerShop()
  const [{ typeId }] = ask('StorageType/PageQuery', { storageType: 1 }).list
  // The batch is told in a list of its own and finds its line by the `detailId` they share, here
  // `x`. With these 2 pieces there are 32, worth 60 + 4 = 64.
  ask('Instorage/Save', {
    typeId,
    warehouseId,
    sysInstorageDetailList: [
      goods('water', { inCount: 2, inPrice: 2, inAmt: 4, serialNoArray: ['A1', 'A2'], detailId: 'x' }),
    ],
    sysExpiryDetailList: [{ detailId: 'x', expiryNo: 'B1', productDate: '2026-05-01', validDayNum: 30 }],
  })
  const [serial] = ask('SerialNo/SeriList', { status: 1, skuId: 'water', warehouseId })
  const [batch] = ask('ExpiryNo/ExpiryList', { skuId: 'water', stockQueryWarehouseId: warehouseId })
  const send = (transCount: number, fields = {}) =>
    ask<string>('Trans/Save', {
      outWarehouseId: warehouseId,
      inWarehouseId: second,
      accountId,
      otherFee: 8,
      outStatus: 0,
      sysTransDetailList: [goods('water', { transCount, serialIdArray: [serial.serialId], detailId: 'x' })],
      sysExpiryDetailList: [{ detailId: 'x', expiryId: batch.expiryId }],
      ...fields,
    })
  expect(() => send(1, { inWarehouseId: warehouseId })).toThrow('不能相同')
  // There are 32 pieces in the warehouse, but batch B1 came in with 2, so 3 of it cannot leave.
  expect(() => send(3)).toThrow('库存不足')
  // With `outStatus` 0 the transfer is saved and nothing moves yet; `BatchOutStorage` then takes
  // the piece out of one warehouse and into the other in one step.
  const transIds = send(1)
  expect(stock()).toEqual([32, 0])
  ask('Trans/BatchOutStorage', { transIds })
  expect(stock()).toEqual([31, 1])
  // Still 64, since what leaves one warehouse at cost enters the other at the same. The fee of 8
  // is not added to the goods; it shows on the account.
  expect(value('water')).toBe(64)
  expect(ask('Account/PageQuery').list[0].currentAmt).toBe(-8)
  expect(ask('SerialNo/SeriList', { status: 1, skuId: 'water', warehouseId: second })).toEqual([serial])
  expect(ask('ExpiryNo/ExpiryList', { skuId: 'water', stockQueryWarehouseId: second })).toMatchObject([
    { expiryNo: 'B1', avalidCount: 1 },
  ])
  expect(ask('Trans/Detail', { transId: transIds })).toMatchObject({
    outWarehouseName: '默认仓库',
    inWarehouseName: '二号仓',
    productCount: 1,
    sysTransDetailList: [{ serialNoString: serial.serialNo, expiryNo: 'B1' }],
  })
  ask('Trans/WriteBack', { transIds })
  expect(stock()).toEqual([32, 0])
  expect(ask('SerialNo/SeriList', { status: 1, skuId: 'water', warehouseId })).toHaveLength(2)
  expect(checkBooks(db)).toEqual([])
})

test('goods are made out of others, and taken apart when the document is void', () => {
  const { db, ask, goods, stock, value, warehouseId, second } = largerShop()
  const assemblyIds = ask<string>('Assembly/Save', {
    oriWarehouseId: warehouseId,
    newWarehouseId: second,
    sysAssemblyDetailList: [
      goods('water', { detailType: 0, productCount: 12, price: null }),
      goods('gift', { detailType: 1, productCount: 2, price: 13 }),
    ],
  })
  expect([stock('water'), stock('gift')]).toEqual([
    [18, 0],
    [0, 2],
  ])
  // The sources leave at their average: 60 - 12 × 2 = 36. What is made comes in at the price its
  // line gives, 2 × 13 = 26, and not at the 24 that its sources cost.
  expect([value('water'), value('gift')]).toEqual([36, 26])
  ask('Assembly/WriteBack', { assemblyIds })
  expect([stock('water'), stock('gift')]).toEqual([
    [30, 0],
    [0, 0],
  ])
  expect(checkBooks(db)).toEqual([])
})

test('a stocktaking counts as a draft and moves the difference to the books once it is finished', () => {
  const { db, ask, goods, stock, line, sell, warehouseId } = largerShop()
  ask('Warehouse/Update', { warehouseId, isLock: 1 })
  // A draft unless `editStatus` says otherwise. The line always claims that 30 were in the books
  // when it was counted, whatever has been sold since.
  const count = (realCount: number, fields = {}) =>
    ask<string>('Invtak/Save', {
      warehouseId,
      editStatus: 0,
      invtakCode: 'PD1',
      sysInvtakDetailList: [goods('water', { currentCount: 30, realCount })],
      ...fields,
    })
  const invtakId = count(28)
  expect(stock()[0]).toBe(30)
  expect(() => sell([line(1, 3)])).toThrow('仓库已锁定')
  // Saving with the `invtakId` of a draft writes over that draft and keeps its id.
  expect(count(27, { invtakId, invtakCode: 'PD2' })).toBe(invtakId)
  ask('Warehouse/Update', { warehouseId, isLock: 0 })
  sell([line(5, 3)])
  // The difference is posted, not the count: 27 - 30 = -3 on the 25 that are left after the sale
  // gives 22. Setting the stock to 27 would bring the 5 sold pieces back.
  count(27, { invtakId, invtakCode: 'PD3', editStatus: 1 })
  expect(stock()[0]).toBe(22)
  expect(() => count(20, { invtakId, invtakCode: 'PD4' })).toThrow('已完成')
  expect(ask('Invtak/PageQuery').list).toMatchObject([{ invtakId, invtakCode: 'PD3', editStatus: 1 }])
  ask('Invtak/WriteBack', { invtakIds: invtakId })
  expect(stock()[0]).toBe(25)
  expect(checkBooks(db)).toEqual([])
})

test('a pre-order is turned in parts, never beyond what was ordered or paid ahead', () => {
  const { db, ask, goods, stock, line, sell, figures, customId, accountId } = largerShop()
  const offerId = ask<string>('SaleOffer/Save', {
    customId,
    accountId,
    depositAmt: 10,
    sysSaleOfferDetailList: [goods('water', { offerCount: 10, offerPrice: 3 })],
  })
  // A deposit is money in the account that the shop owes the customer, hence the debt of -10. The
  // ordered goods stay where they are.
  expect([stock()[0], figures()]).toMatchObject([30, { debt: -10, account: 10 }])
  const offerDetailId = db.value(sql`SELECT lineId FROM DocLine WHERE docId = ${offerId}`)
  const turn = (count: number, depositAmt: number) =>
    sell([line(count, 3, { offerDetailId })], { offerId, depositAmt })
  expect(() => turn(1, 0)).toThrow('未审核')
  db.update('Doc', { auditStatus: 1 }, { docId: offerId })
  const first = turn(6, 10)
  // The 6 pieces cost 18, and the deposit covers 10 of it: -10 + 18 = 8. The account stays at 10,
  // because that money came in with the order.
  expect([stock()[0], figures()]).toMatchObject([24, { debt: 8, account: 10 }])
  // 6 + 5 would be 11 of 10 ordered. The next one keeps to the count with 4, but the first bill
  // has used up the whole deposit.
  expect(() => turn(5, 0)).toThrow('超出未转数量')
  expect(() => turn(4, 1)).toThrow('超出剩余定金')
  expect(() => sell([line(1, 3)], { depositAmt: 1 })).toThrow('没有预订单')
  // Making the bill void gives the order back both its 6 pieces and its deposit of 10, or the next
  // turn for all of it would be refused.
  ask('Sale/WriteBack', { saleIds: first })
  turn(10, 10)
  expect([stock()[0], figures()]).toMatchObject([20, { debt: 20, account: 10 }])
  expect(checkBooks(db)).toEqual([])
})

test('an exchange moves both sides, and only the difference is owed', () => {
  const { db, ask, goods, stock, figures, customId, accountId, warehouseId, second } = largerShop()
  // Side 0 comes back from the customer into the second warehouse, 2 × 5 = 10; side 1 goes out to
  // him from the first, 4 × 3 = 12. So he owes 2, and a `receiveAmt` of 3 does not match the
  // lines.
  const exchange = (fields: object) =>
    ask<string>('Excha/Save', {
      customId,
      accountId,
      outWarehouseId: warehouseId,
      inWarehouseId: second,
      status: 1,
      sysExchaDetailList: [
        goods('water', { exchaType: 0, exchaCount: 2, price: 5 }),
        goods('water', { exchaType: 1, exchaCount: 4, price: 3 }),
      ],
      ...fields,
    })
  expect(() => exchange({ receiveAmt: 3 })).toThrow('不符')
  const exchaIds = exchange({ receiveAmt: 2, realReceiveAmt: 1.5 })
  expect(stock()).toEqual([26, 2])
  // He pays 1.5 of the 2, which goes to the account, and 0.5 stays as his debt.
  expect(figures()).toMatchObject({ debt: 0.5, account: 1.5 })
  expect(ask('Excha/PageQuery').list).toMatchObject([
    { receiveAmt: 2, realReceiveAmt: 1.5, payAmt: 0, realPayAmt: 0 },
  ])
  ask('Excha/WriteBack', { exchaIds })
  expect(stock()).toEqual([30, 0])
  expect(checkBooks(db)).toEqual([])
})

test('a purchase entered after its goods were sold mends what the sale cost and earned', () => {
  const { db, ask, goods, line, sell, supplierId, accountId, warehouseId } = largerShop()
  // The sale below takes 40 pieces where 30 lie, so the stock has to be allowed to fall below
  // zero.
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  sell([line(40, 5)], { saleDate: '2026-05-10 09:00:00' })
  const profit = () =>
    ask('ReportForSale/PageQueryForBusiDate', { busiDateStart: '2026-05-10', busiDateEnd: '2026-05-10' })
      .list[0].grossProfitAmt
  // Sold for 200. All 40 pieces are costed at 2 for now, also the 10 that were not there: 200 - 80
  // = 120.
  expect(profit()).toBe(120)
  const buy = (buyCount: number, buyPrice: number, fields = {}) =>
    ask<string>('Buy/Save', {
      supplierId,
      accountId,
      warehouseId,
      inStatus: 1,
      sysBuyDetailList: [
        goods('water', { buyCount, buyPrice, taxRate: 13, taxAmt: buyCount * buyPrice * 0.13 }),
      ],
      ...fields,
    })
  // Ten pieces were sold before they came in, and cost 4 yuan each.
  buy(50, 4, { payAmt: 100, buyDate: '2026-05-12 09:00:00' })
  expect(profit()).toBe(100)
  // An older delivery was forgotten: with 30 pieces at 2 yuan and 30 at 4, each cost 3.
  const buyIds = buy(30, 4, { buyDate: '2026-05-09 09:00:00' })
  // Dated before the sale, this delivery changes the average the sale took its goods at: 200 - 40
  // × 3 = 80.
  expect(profit()).toBe(80)
  // The tax comes on top of the price: 320 + 41.6 = 361.6 for both purchases, less the 100 paid
  // with the first.
  expect(ask('Supplier/PageQuery').list).toMatchObject([{ totalAmt: 261.6 }])
  expect(ask('Buy/DetailPageTotal')).toEqual({ buyAmt: 320, buyCount: 80, taxAmt: 41.6, realAmt: 361.6 })
  ask('Buy/WriteBack', { buyIds })
  expect(profit()).toBe(100)
  expect(checkBooks(db)).toEqual([])
})

test('a purchase that was sold in part is copied first, and then made void; one from an order can’t be', () => {
  const { db, ask, goods, line, sell, supplierId, accountId, warehouseId } = largerShop()
  const bill = { supplierId, accountId, warehouseId }
  const buy = (fields = {}, ofLine = {}) =>
    ask<string>('Buy/Save', {
      ...bill,
      inStatus: 1,
      sysBuyDetailList: [goods('water', { buyCount: 10, buyPrice: 2, ...ofLine })],
      ...fields,
    })
  const makeVoid = (buyIds: string) => ask('Buy/WriteBack', { buyIds })
  const buyId = buy()
  sell([line(34, 3)])
  // Of 40 pieces 6 are left, fewer than the 10 that would have to go back. The copy brings them to
  // 16, so the void can take its 10 and leave 6 to sell.
  expect(() => makeVoid(buyId)).toThrow('商品已出库，请先复制此单并入库，再作废：矿泉水')
  buy({ copiedId: buyId })
  makeVoid(buyId)
  sell([line(6, 3)])

  const [{ typeId }] = ask('StorageType/PageQuery', { storageType: 1 }).list
  const receive = (inPrice: number) => {
    const sysInstorageDetailList = [goods('water', { inCount: 10, inPrice })]
    return ask<string>('Instorage/Save', { warehouseId, typeId, sysInstorageDetailList })
  }
  // The same for goods received without a supplier. The refusal words its advice differently, and
  // the second receipt does not name the first: that it brings enough goods is what counts, even
  // at another price.
  const instorageIds = receive(20)
  sell([line(4, 3)])
  const takeBack = () => ask('Instorage/WriteBack', { instorageIds })
  expect(takeBack).toThrow('商品已出库，请先重新开单并入库，再作废：矿泉水')
  receive(2)
  takeBack()
  sell([line(6, 3)])

  const ordered = goods('water', { offerCount: 10, offerPrice: 2 })
  const offerId = ask<string>('BuyOffer/Save', { ...bill, sysBuyOfferDetailList: [ordered] })
  ask('BuyOffer/Audit', { offerIds: offerId, auditStatus: 1 })
  const [{ detailId }] = ask('BuyOffer/Detail', { offerId }).sysBuyOfferDetailList
  const arrived = buy({ offerId }, { offerDetailId: detailId })
  sell([line(4, 3)])
  // Again 6 pieces are left of the 10 to give back, but a purchase turned from an order is refused
  // outright, with no copy offered as a way out.
  expect(() => makeVoid(arrived)).toThrow('商品已出库，不可作废：矿泉水')
  expect(checkBooks(db)).toEqual([])
})

test('who makes a document void, of whatever kind, reads before by how much each account changes', () => {
  const { db, ask } = testCompany(true)
  const accounts = () => db.all(sql`SELECT accountName, ${balance} AS amt FROM Account a`)
  const voided = new Set<number>()
  function makeVoid({ docId, type }: Row) {
    const { name, id } = kindOf(type)!
    // The forecast has to be read before anything is made void, and so do the balances and the
    // bills that were turned from the document.
    const { accountChanges } = ask(`${name}/Detail`, { [id]: docId })
    const before = accounts()
    const bills = db.all(sql`SELECT docId, type FROM Doc WHERE sourceId = ${docId} AND isWriteBack = 0`)
    // Compares the forecast with what the accounts really did, so it must run while the document
    // is void. Balances are paired by their place in the list. The forecast leaves out accounts
    // that don't change and puts the greatest loss first.
    const look = () => {
      const changes = accounts().map(({ accountName, amt }, i) => ({
        accountName,
        changeAmt: (amt - before[i]!.amt) / 1e4,
      }))
      const changed = changes.filter(({ changeAmt }) => changeAmt)
      expect(accountChanges).toEqual(changed.toSorted((a, b) => a.changeAmt - b.changeAmt))
      // A kind counts as tried only once its forecast has held.
      voided.add(type)
      // They give back what they have used of its deposit.
      bills.forEach(makeVoid)
    }
    undone(db, () => ask(`${name}/WriteBack`, { [id]: docId }), name, look)
  }
  const types = kinds.map(({ type }) => type)
  // SQLite picks one document of each group, so every kind is tried with and without money paid,
  // and with and without bills turned from it, as far as the company has such documents.
  db.all(
    sql`SELECT docId, type FROM Doc WHERE type IN ${among(types)} AND isWriteBack = 0 AND isDraft = 0
      GROUP BY type, paidAmt != 0, docId IN (SELECT sourceId FROM Doc)`,
  ).forEach(makeVoid)
  // Fails for a kind of which the test company has no valid document: a new kind needs an example
  // there.
  expect([...voided].toSorted()).toEqual(types.toSorted())
})

test('every kind has numbers and a name of its own', () => {
  const told = kinds.map(({ type }) => [prefixOf(type), nameOf(type)])
  expect(told.flat().every(Boolean)).toBe(true)
  // Two kinds with the same prefix would make the set smaller than the list.
  expect(new Set(told.map(([prefix]) => prefix)).size).toBe(kinds.length)
})
