/*
 * Plays the life of documents through whole requests: goods are sold, stocked in, delivered,
 * counted and made void, and the ledgers are compared before and after. Each test opens its own
 * shop(), which holds 30 pieces of one SKU, also sold in boxes of twelve, so no test depends on
 * another. Requests go through ask and its shorthand sell, while figures sums up stock, available
 * goods, debt and account. The database is touched directly where a test needs a state or a number
 * that it does not get by a request, and checkBooks confirms that the ledgers still agree.
 */
import { expect, test } from 'vitest'
import { answer } from '../answer.ts'
import { checkBooks } from '../books.ts'
import { openSession } from '../people/session.ts'
import { sql } from '../sql.ts'
import { shop } from './testShop.ts'

test('a sale moves stock, debt and money, and voiding it brings everything back', () => {
  const { ask, box, line, sell, figures } = shop()
  const before = figures()
  expect(before).toEqual({ stock: 30, available: 30, debt: 0, account: 0 })
  // Two pieces at 3 and a box at 30 make 36, of which 20 are paid at once.
  const saleId = sell([line(2, 3), line(1, 30, { productUnitId: box })], {
    saleAmt: 36,
    handleAmt: 36,
    receiveAmt: 20,
  })
  // 2 + 12 = 14 pieces leave 16 of 30, and 36 − 20 = 16 stay owed.
  expect(figures()).toEqual({ stock: 16, available: 16, debt: 16, account: 20 })
  // productCount adds up the counts as written, 2 + 1, and not the 14 pieces.
  expect(ask('Sale/Detail', { saleId })).toMatchObject({
    productCount: 3,
    handleAmt: 36,
    outStatus: 1,
    sysSaleDetailList: [
      { unitName: '个', saleCount: 2 },
      { unitName: '箱', saleCount: 1 },
    ],
  })
  ask('Sale/WriteBack', { saleIds: saleId })
  expect(figures()).toEqual(before)
  // A document can be made void once only; a second time would bring the goods back twice.
  expect(() => ask('Sale/WriteBack', { saleIds: saleId })).toThrow('单据已作废')
})

test('money that was taken belongs to an account', () => {
  const { line, sell } = shop()
  expect(() => sell([line(1, 3)], { accountId: '', receiveAmt: 3 })).toThrow('请选择结算账户')
})

test('a sale saved without stocking out holds its goods back until they leave', () => {
  const { ask, line, sell, figures } = shop()
  const saleId = sell([line(20, 3)], { outStatus: 0 })
  // The 20 pieces are still in the warehouse but promised, so only 30 − 20 = 10 can be sold.
  expect(figures()).toMatchObject({ stock: 30, available: 10 })
  // Eleven would fit the stock of 30; it is the available 10 that counts.
  expect(() => sell([line(11, 3)])).toThrow('库存不足')
  ask('Sale/BatchOutStorage', { saleIds: saleId })
  // Stock falls to 10 while available stays at 10, because the promise ends as the goods leave.
  expect(figures()).toMatchObject({ stock: 10, available: 10 })
  expect(() => ask('Sale/BatchOutStorage', { saleIds: saleId })).toThrow('单据已出库')
})

test('goods that left without an answer left once, and nobody is told so again when the sale was made void since', () => {
  const { db, folder, userId, ask, line, sell, figures } = shop()
  const saleIds = sell([line(20, 3)], { outStatus: 0 })
  const { token } = openSession(db, userId)
  // Sent through answer with a session and a tryId, as a client does that repeats a request after
  // losing the reply.
  const leave = () => answer(db, folder, 'Sale/BatchOutStorage', token, { saleIds, tryId: 'leaves' })
  leave()
  leave()
  // The repeated request neither throws nor moves goods: a second departure would have left −10.
  expect(figures()).toMatchObject({ stock: 10, available: 10 })
  ask('Sale/WriteBack', { saleIds })
  // The same tryId does not bring the old success back once the sale is void.
  expect(leave).toThrow('单据已作废')
  expect(figures()).toMatchObject({ stock: 30, available: 30 })
})

test('goods held back beyond the stock do not leave once negative stock is off', () => {
  const { ask, line, sell, figures } = shop()
  // With this parameter at 0 the shop may promise more than it has; at 1 it may not.
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  // Together the two sales promise 40 of 30 pieces, which has to happen before the parameter is
  // switched back.
  const [first, second] = [20, 20].map(count => sell([line(count, 3)], { outStatus: 0 }))
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 1 })
  ask('Sale/BatchOutStorage', { saleIds: first })
  // The first sale left 10 pieces, too few for the 20 of the second.
  expect(() => ask('Sale/BatchOutStorage', { saleIds: second })).toThrow('库存不足')
  // The refused sale still holds its goods: 10 − 20 = −10.
  expect(figures()).toMatchObject({ stock: 10, available: -10 })
})

test('two lines of one SKU together may not exceed its stock', () => {
  const { line, sell, figures } = shop()
  // Each line alone would fit into 30, but 16 + 16 = 32 does not, so the check has to add up lines
  // of one SKU.
  expect(() => sell([line(16, 3), line(16, 3)])).toThrow('库存不足')
  expect(figures()).toMatchObject({ stock: 30 })
})

test('a save whose reply was lost, pressed again, is one sale; what was changed in between is not taken for saved', () => {
  const { ask, line, sell } = shop()
  const first = { saleCode: 'XS1', tryId: 'form/1', handleAmt: 6, receiveAmt: 0 }
  // The same tryId gives the same id back, although the sale code is already taken by then.
  expect(sell([line(2, 3)], first)).toBe(sell([line(2, 3)], first))
  expect(ask('Sale/PageQuery').total).toBe(1)
  // Another try has another name; a client that gives none is told the number.
  for (const tryId of ['form/2', undefined])
    expect(() => sell([line(2, 3)], { ...first, tryId })).toThrow('单号已存在')
})

test('amounts that cannot be are refused, and nothing of the sale is kept', () => {
  const { ask, line, sell, figures } = shop()
  const before = figures()
  // The goods come to 2 × 3 = 6 in most cases. A discount of 7 exceeds that, a saleAmt of 60
  // contradicts it, and 6 − 1 + 2 makes a handleAmt of 7 and not 6. The refusal also labels the
  // assertion, so a failure tells which case it was.
  const cases: [refusal: string, lines: object[], fields?: object][] = [
    ['不能为负数', [line(2, 3)], { receiveAmt: -500 }],
    ['不能为负数', [line(2, 3)], { otherFee: -1 }],
    ['不能大于商品金额', [line(2, 3)], { discountAmt: 7 }],
    ['单据金额与商品明细不符', [line(2, 3)], { saleAmt: 60 }],
    ['应收应付金额与商品明细不符', [line(2, 3)], { discountAmt: 1, otherFee: 2, handleAmt: 6 }],
    ['没有预订单', [line(2, 3)], { depositAmt: 1 }],
    ['矿泉水：金额与数量、单价不符', [line(2, 3, { saleAmt: 5, realAmt: 5 })]],
    ['矿泉水：商品数量过大', [line(6901234567892, 3)]],
    ['业务日期不正确', [line(2, 3)], { saleDate: '2026-02-30 09:00:00' }],
  ]
  for (const [refusal, lines, fields] of cases) expect(() => sell(lines, fields), refusal).toThrow(refusal)
  // Compared only after all cases have run: neither a moved figure nor a stored sale may remain
  // from any of them.
  expect([figures(), ask('Sale/PageQuery').total]).toEqual([before, 0])
  // 10 yuan for three pieces are typed as an amount and make a price of 3.33.
  sell([line(3, 3.33, { saleAmt: 10, realAmt: 10 })])
})

test('whoever was stopped gets no documents; out of a warehouse that is being counted nothing leaves, nor comes back', () => {
  const { db, ask, line, sell, warehouseId } = shop()
  // Both sales are written before the lock, one with its goods still to leave, the other with
  // goods that could come back.
  const [waiting, sold] = [0, 1].map(outStatus => sell([line(1, 3)], { outStatus }))
  ask('Warehouse/Update', { warehouseId, isLock: 1 })
  // The three ways in which stock would move: a new sale, a later departure, and a return through
  // voiding.
  for (const move of [
    () => sell([line(1, 3)]),
    () => ask('Sale/BatchOutStorage', { saleIds: waiting }),
    () => ask('Sale/WriteBack', { saleIds: sold }),
  ])
    expect(move).toThrow('仓库已锁定盘点中，请先解锁')
  // Unlocked first, so that the next refusal can only come from the customer and not from the
  // warehouse.
  ask('Warehouse/Update', { warehouseId, isLock: 0 })
  db.run(sql`UPDATE Custom SET status = 1`)
  expect(() => sell([line(1, 3)])).toThrow('该客户已停用')
})

test('removed goods are not sold; when a void sale brings some back they are in the catalogue again, off sale', () => {
  const { db, ask, productId, piece, line, sell } = shop()
  // The same barcode is given to these goods first and to the new ones after their removal, so
  // that both lay claim to it once the old goods return.
  const coded = { unitList: [{ unitId: piece, barCode: '6901' }] }
  ask('Product/Update', { productId, ...coded })
  // Sells all 30 pieces, so the goods have no stock left when they are removed, and voiding has
  // something to bring back.
  const saleIds = sell([line(30, 3)])
  ask('Product/Remove', { productId })
  expect(() => sell([line(1, 3)])).toThrow('矿泉水：商品已删除')
  db.run(sql`UPDATE Product SET productCode = 'gone'`)
  const { classId } = db.one(sql`SELECT classId FROM Product`)!
  const newGoods = { productCode: 'new', productName: '新矿泉水', classId, ...coded }
  ask('Product/Save', { ...newGoods, skuList: [{ skuId: 'newWater', upStatus: 1 }] })
  ask('Sale/WriteBack', { saleIds })
  // Matching an array also checks its length: the restored product is the only one off sale, while
  // the new one, saved with upStatus 1, is not listed.
  expect(ask('Product/PageQuery', { isDel: 0, status: 1 }).list).toMatchObject([{ productId }])
  // Its barcode belongs to the new goods by now, which can be changed as before.
  const [{ productId: newId }] = ask('Product/PageQuery', { searchKey: '6901' }).list
  ask('Product/Update', { productId: newId, productName: '新矿泉水500ml' })
  // All 30 pieces lie under the old product again.
  expect(ask('Stock/PageQuery', { status: 1 }).list).toMatchObject([{ productId, realCount: 30 }])
})

test('goods that come back from a void document bring their deleted warehouse back', () => {
  const { db, ask, line, sell, warehouseId } = shop()
  // Empties the warehouse before it is deleted.
  const saleIds = sell([line(30, 3)])
  const warehouse = ask('Warehouse/PageQuery').list[0]
  // Lock and deletion are set together, yet the voiding below goes through.
  ask('Warehouse/Update', { warehouseId, isLock: 1, isDel: 1, warehouseName: warehouse.warehouseName })
  const { warehouseCode } = warehouse
  // Takes over the code of the deleted warehouse, so the two collide when that one returns.
  ask('Warehouse/Save', { warehouseCode, warehouseName: '新仓库' })
  ask('Sale/WriteBack', { saleIds })
  // The new warehouse keeps the code, and the one that came back gets the suffix -2.
  expect(ask('Warehouse/PageQuery').list).toMatchObject([
    { warehouseCode, warehouseName: '新仓库' },
    { warehouseCode: `${warehouseCode}-2`, warehouseId },
  ])
  expect(checkBooks(db)).toEqual([])
})

test('a batch gives what it holds, though others would have more', () => {
  const { ask, productId, piece, line, sell, warehouseId } = shop()
  const [{ typeId }] = ask('StorageType/PageQuery', { storageType: 1 }).list
  const goods = { productId, productName: '矿泉水', skuId: 'water', productUnitId: piece }
  // The index serves as detailId and ties each stock-in line to its batch, five pieces apiece.
  const bringIn = (batches: object[]) =>
    ask<string>('Instorage/Save', {
      typeId,
      warehouseId,
      sysInstorageDetailList: batches.map((_, i) => ({ ...goods, inCount: 5, detailId: `${i}` })),
      sysExpiryDetailList: batches.map((batch, i) => ({ detailId: `${i}`, validDayNum: 30, ...batch })),
    })
  const [first, second] = [
    { expiryNo: 'B1', productDate: '2026-05-01' },
    { expiryNo: 'B2', productDate: '2026-05-02' },
  ]
  // Within one document a batch number may not stand for two production dates, nor, as the next
  // line shows, for two lengths of validity.
  expect(() => bringIn([first!, { ...second, expiryNo: 'B1' }])).toThrow('批次B1已存在')
  expect(() => bringIn([first!, { ...first, validDayNum: 60 }])).toThrow('批次B1已存在')
  const instorageIds = bringIn([first!, second!])
  const [{ expiryId }] = ask('ExpiryNo/ExpiryList', { skuId: 'water', stockQueryWarehouseId: warehouseId })
  const sellBatch = (count: number) =>
    sell([line(count, 3, { detailId: 'x' })], { sysExpiryDetailList: [{ detailId: 'x', expiryId }] })
  // The shop holds 30 + 5 + 5 = 40 pieces, but a sale that names its batch gets no more than the 5
  // in it.
  expect(() => sellBatch(6)).toThrow('库存不足，无法开单！矿泉水 批次B1仅剩5个')
  sellBatch(5)
  // The stock-in can no longer be undone: its five pieces of B1 are gone, whatever else is in
  // stock.
  expect(() => ask('Instorage/WriteBack', { instorageIds })).toThrow('商品已出库')

  // Nobody said out of which batch these came.
  const third = bringIn([{ expiryNo: 'B3', productDate: '2026-04-01' }])
  bringIn([{ expiryNo: 'B4', productDate: '2026-05-04' }])
  // Before this sale there are 40 − 5 + 5 + 5 = 45 pieces, so 13 remain. It names no batch, and B3
  // has the earliest production date.
  sell([line(32, 3)])
  // Five of the remaining 13 can go back. The unnamed sale must not count as taken from B3, or
  // this would be refused.
  ask('Instorage/WriteBack', { instorageIds: third })
})

test('the last price of a customer is that of his newest valid sale, for each unit and way of selling', () => {
  const { db, ask, productId, piece, box, line, sell } = shop()
  const walkIn = db.value<string>(sql`SELECT customId FROM Custom`)
  const { classId } = ask('CustomClass/RootQuery')
  const customId = ask<string>('Custom/Save', { customName: '面馆', classId })
  // The gift line has the same unit and a price of 0, which must not pass for the last price.
  const sellTo = (price: number, saleDate: string, fields = {}) =>
    sell([line(1, price), line(1, 0, { giftFlag: 1 })], { customId, saleDate, ...fields })
  const pairs = [piece, box].map(unitId => ({ skuId: 'water', unitId }))
  const lastPrices = (fields = {}) =>
    ask('CustomSkuprice/List', { customId, saleType: 0, skuIdUnitIdConditionList: pairs, ...fields })
  expect(lastPrices()).toEqual([])
  // Written out of the order of their dates: the sale at 4 is saved after the one at 6 but dated
  // earlier, so the date decides and not the order of saving. The sales at 7 and 8 belong to
  // another way of selling and another customer.
  sellTo(5, '2026-05-02T09:00:00')
  const newest = sellTo(6, '2026-05-03T09:00:00')
  sellTo(4, '2026-05-01T09:00:00')
  sellTo(7, '2026-05-04T09:00:00', { saleType: 1 })
  sellTo(8, '2026-05-05T09:00:00', { customId: walkIn })
  const row = { skuId: 'water', unitId: piece }
  // Boxes were asked for as well, but none was sold yet, so only the piece has a row.
  expect(lastPrices()).toEqual([
    { ...row, lastSalePrice: 6, discountAmt: 0, updateTime: '2026-05-03T09:00:00' },
  ])
  ask('Sale/WriteBack', { saleIds: newest })
  // With the newest sale void, the one before it counts again.
  expect(lastPrices()).toMatchObject([{ lastSalePrice: 5 }])
  expect(lastPrices({ saleType: 1 })).toMatchObject([{ lastSalePrice: 7 }])
  sell([line(1, 30, { productUnitId: box, discountAmt: 3 })], { customId })
  ask('Product/Update', { productId, unitList: [{ unitId: box, ratio: 24 }] })
  // The box was sold at 30 with a discount of 3 when it held 12. At 24 pieces both are doubled, to
  // 60 and 6, so the price of a piece stays the same.
  expect(lastPrices()).toMatchObject([{ lastSalePrice: 5 }, { lastSalePrice: 60, discountAmt: 6 }])
  // Whoever walks in is somebody else each time.
  expect(lastPrices({ customId: walkIn })).toEqual([])
})

test('a box that holds another number by now leaves, comes back and is delivered as it was written', () => {
  const { db, ask, bill, productId, box, line, sell, figures, warehouseId } = shop()
  // Lines that state the ratio of 12, as a form opened before the change would send it.
  const boxes = (count: number, fields = {}) => [
    line(count, 30, { productUnitId: box, ratio: 12, ...fields }),
  ]
  const [ofBoxes] = boxes(1, { offerCount: 2, offerPrice: 30 })
  const offerId = ask<string>('SaleOffer/Save', { ...bill, sysSaleOfferDetailList: [ofBoxes] })
  ask('SaleOffer/Audit', { offerIds: offerId, auditStatus: 1 })
  // One box leaves at once and one is only promised: 30 − 12 = 18 in stock and 18 − 12 = 6
  // available.
  const [sold, waiting] = [1, 0].map(outStatus => sell(boxes(1), { outStatus }))
  const counted = (editStatus: number, fields = {}) =>
    ask<string>('Invtak/Save', {
      warehouseId,
      editStatus,
      invtakCode: `PD${editStatus}`,
      sysInvtakDetailList: boxes(0, { currentCount: 1.5, realCount: 1 }),
      ...fields,
    })
  const invtakId = counted(0)
  // The count is only a draft with editStatus 0 and moves nothing, though it found one box instead
  // of one and a half.
  expect(figures()).toMatchObject({ stock: 18, available: 6 })

  const unitList = [{ unitId: box, ratio: 5, salePrice: 13 }]
  ask('Product/Update', { productId, productName: '苏打水', unitList })
  expect(ask('Sale/Detail', { saleId: sold }).sysSaleDetailList).toMatchObject([{ saleCount: 1, ratio: 12 }])
  // A new sale may not use the old ratio, or the box would be priced and counted by different
  // contents.
  expect(() => sell(boxes(1))).toThrow('矿泉水：单位换算率已修改')
  ask('Sale/BatchOutStorage', { saleIds: waiting })
  // The waiting box leaves with the 12 pieces it was written with: 18 − 12 = 6. The new ratio
  // would have left 13.
  expect(figures()).toMatchObject({ stock: 6, available: 6 })
  for (const saleIds of [sold, waiting]) ask('Sale/WriteBack', { saleIds })
  // Both sales return 12 pieces each, 6 + 24 = 30.
  expect(figures()).toMatchObject({ stock: 30, available: 30 })

  const [{ detailId: offerDetailId }] = ask('SaleOffer/Detail', { offerId }).sysSaleOfferDetailList
  // The old ratio is accepted here because the line delivers one from an offer that was written
  // with it.
  sell(boxes(1, { offerDetailId }), { offerId })
  expect(figures().stock).toBe(18)
  // The draft is given in pieces now that the box has changed: 1.5 × 12 = 18 expected, 1 × 12 = 12
  // found, 6 lost.
  expect(ask('Invtak/Detail', { invtakId }).sysInvtakDetailList).toMatchObject([
    { unitName: '个', ratio: 1, currentCount: 18, realCount: 12, lostCount: 6 },
  ])
  counted(1, { invtakId, draftCode: 'PD0' })
  // Finishing the draft books the loss of 6 pieces, 18 − 6 = 12.
  expect(figures().stock).toBe(12)
  expect(checkBooks(db)).toEqual([])
})

test('other goods come in with batch and serial numbers, and cannot be taken back once one was sold', () => {
  const { db, ask, productId, piece, line, sell, warehouseId, figures } = shop()
  const [type] = ask('StorageType/PageQuery', { storageType: 1 }).list
  // The detailId x ties the batch to its line, and there are as many serial numbers as pieces.
  const stockIn = {
    warehouseId,
    typeId: type.typeId,
    inAmt: 12,
    sysInstorageDetailList: [
      {
        productId,
        productName: '矿泉水',
        skuId: 'water',
        productUnitId: piece,
        inCount: 3,
        inPrice: 4,
        inAmt: 12,
        serialNoArray: ['A1', 'A2', 'A3'],
        detailId: 'x',
      },
    ],
    sysExpiryDetailList: [
      { detailId: 'x', expiryNo: 'B1', productDate: '2026-05-01', validDayNum: 30, inCount: 3 },
    ],
  }
  const instorageId = ask<string>('Instorage/Save', stockIn)
  expect(figures().stock).toBe(33)
  // Costs are kept in ten-thousandths, so this is 2.1818, the average of 30 pieces at 2 and 3 at
  // 4: 72 / 33.
  expect(db.value(sql`SELECT costPrice FROM SkuCost`)).toBe(2_1818)
  const [serial] = ask('SerialNo/SeriList', { status: 1, skuId: 'water', warehouseId })
  const [batch] = ask('ExpiryNo/ExpiryList', { skuId: 'water', stockQueryWarehouseId: warehouseId })
  expect(batch).toMatchObject({ expiryNo: 'B1', avalidCount: 3 })
  const saleId = sell([line(1, 5, { serialIdArray: [serial.serialId], detailId: 'y' })], {
    sysExpiryDetailList: [{ detailId: 'y', expiryId: batch.expiryId, saleCount: 1 }],
  })
  expect(ask('Sale/Detail', { saleId }).sysSaleDetailList).toMatchObject([
    { serialNoString: 'A1', expiryNo: 'B1' },
  ])
  // A1 has been sold out of this stock-in, so the stock-in cannot be undone before the sale is.
  expect(() => ask('Instorage/WriteBack', { instorageIds: instorageId })).toThrow('A1已有后续单据')
  ask('Sale/WriteBack', { saleIds: saleId })
  ask('Instorage/WriteBack', { instorageIds: instorageId })
  expect(figures().stock).toBe(30)
  // The serial numbers disappear from stock together with the goods they came in with.
  expect(ask('SerialNo/SeriList', { status: 1, skuId: 'water', warehouseId })).toEqual([])
})

test('a ship load that is counted in grams opens, adds up and is made void like a few pieces', () => {
  const { db, ask, productId, box, warehouseId, figures } = shop()
  const [{ typeId }] = ask('StorageType/PageQuery', { storageType: 1 }).list
  // Stored in ten-thousandths, the count of this line is 99,999,990,000, more than 32 bits can
  // hold.
  const goods = { productId, skuId: 'water', productUnitId: box, inCount: 9_999_999 }
  const instorageId = ask<string>('Instorage/Save', { warehouseId, typeId, sysInstorageDetailList: [goods] })
  expect(ask('Instorage/Detail', { instorageId }).sysInstorageDetailList).toMatchObject([
    { inCount: 9_999_999 },
  ])
  expect(checkBooks(db)).toEqual([])
  ask('Instorage/WriteBack', { instorageIds: instorageId })
  expect(figures().stock).toBe(30)
})

test('a batch keeps its production date, until only void documents have named it', () => {
  const { ask, productId, piece, warehouseId } = shop()
  const [type] = ask('StorageType/PageQuery', { storageType: 1 }).list
  const goods = { productId, productName: '矿泉水', skuId: 'water', productUnitId: piece }
  const bringIn = (productDate: string) =>
    ask<string>('Instorage/Save', {
      typeId: type.typeId,
      warehouseId,
      sysInstorageDetailList: [{ ...goods, inCount: 1, detailId: 'x' }],
      sysExpiryDetailList: [{ detailId: 'x', expiryNo: 'B1', productDate, validDayNum: 30 }],
    })
  const instorageIds = bringIn('2026-05-01')
  // While a valid document names B1, its number stands for one production date.
  expect(() => bringIn('2026-06-01')).toThrow('批次B1已存在，生产日期为2026-05-01')
  ask('Instorage/WriteBack', { instorageIds })
  bringIn('2026-06-01')
  const [batch] = ask('ExpiryNo/ExpiryList', { skuId: 'water', stockQueryWarehouseId: warehouseId })
  // Only the second stock-in counts: one piece, under the new date.
  expect(batch).toMatchObject({ productDate: expect.stringContaining('2026-06-01'), avalidCount: 1 })
})

test('a stock-in names a type of its own kind, and keeps the name of one that was removed since', () => {
  const { ask, productId, piece, warehouseId } = shop()
  const typesOf = (storageType: number) => ask('StorageType/PageQuery', { storageType }).list
  const bringIn = (typeId?: string) =>
    ask('Instorage/Save', {
      typeId,
      warehouseId,
      sysInstorageDetailList: [
        { productId, productName: '矿泉水', skuId: 'water', productUnitId: piece, inCount: 1 },
      ],
    })
  ask('StorageType/Save', { typeName: '赠品', storageType: 1 })
  // The shop starts with one type for stock-ins, so the added one comes second.
  const [first, gift] = typesOf(1)
  expect(() => bringIn()).toThrow('请选择业务类型')
  // The type exists but belongs to storageType 2, and is refused like a missing one.
  expect(() => bringIn(typesOf(2)[0].typeId)).toThrow('请选择业务类型')
  bringIn(gift.typeId)
  ask('StorageType/Remove', gift)
  expect(typesOf(1)).toEqual([first])
  expect(() => bringIn(gift.typeId)).toThrow('请选择业务类型')
  // The one stock-in that succeeded still shows the name of its removed type, and the refused ones
  // left no document behind.
  expect(ask('Instorage/PageQuery').list).toMatchObject([{ typeName: '赠品', productName: '矿泉水' }])
})
