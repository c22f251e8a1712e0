/*
 * Plays through sales, returns and exchanges and checks which price and tax the goods come back
 * at, and what a seller without the right to change prices is refused. The tests call `counter`
 * for a shop with one named customer, then send requests either as the main account through `ask`
 * or as that seller. Steps build on each other: what is expected of a later request follows from
 * the bills before it, so their order and dates matter. Results are read back from details, price
 * lists and reports, and several tests end by checking the books.
 */
import { expect, test } from 'vitest'
import { checkBooks } from '../books.ts'
import type { Row as Line } from '../database.ts'
import { shirtsFor, shopWithSeller } from './testShop.ts'

/** A shop where one customer buys, and a seller who may not change prices takes goods back. */
function counter() {
  const at = shopWithSeller('000000001')
  const { ask, as, sellerId, bill, line, piece, box, warehouseId } = at
  const [{ roleId }] = ask('Role/PageQuery').list
  const menuList = ['10001', '10002', '10003', '10007', '30003'].map(menuId => ({
    menuId,
    menuValue: '1111111111',
  }))
  ask('RoleMenu/Save', { roleId, menuList })
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  const { classId } = ask('CustomClass/RootQuery')
  const customId = ask<string>('Custom/Save', { customName: '面馆', classId, shareFlag: 1 })
  const seller = as(sellerId)
  // Makes a return line out of a sale line: the sale's count is left out and its amount goes on as
  // `returnAmt`, while taxes and other `fields` pass through unchanged.
  const back = (count: number, price: number, fields = {}) => {
    const { saleCount: _, saleAmt, ...goods } = line(count, price, fields)
    return { ...goods, returnCount: count, returnPrice: price, returnAmt: saleAmt }
  }
  // One condition is asked for, so the first row is the answer. It may be missing, which is why
  // the callers below use `?.`.
  const settled = (count: number, unitId?: string) =>
    seller('CustomSkuprice/List', {
      customId,
      comesBack: 1,
      skuIdUnitIdConditionList: [{ skuId: 'water', unitId, count }],
    })[0]
  return {
    ...at,
    customId,
    seller,
    // `fields` come last, so a test can set the date or type of the sale, or even another
    // customer.
    buys: (lines: object[], fields = {}) => at.sell(lines, { customId, ...fields }),
    /** What he is told to get for a piece, or a box, when so many come back, and whether these are more than he has. */
    price: (count: number, unitId = piece) => settled(count, unitId)?.lastSalePrice,
    isBeyond: (count: number) => settled(count, piece)?.isBeyond,
    bringsBack: (...lines: object[]) =>
      seller('SaleReturn/Save', { ...bill, customId, inStatus: 1, sysSaleReturnDetailList: lines }),
    back,
    box,
    // The place in the pair becomes `exchaType`: 0 for what comes back, 1 for what is issued.
    // Swapping the two turns the exchange around. `amounts` come last and may replace the customer
    // too.
    exchanges: (sides: [back: object, issued: object], amounts = {}) =>
      seller('Excha/Save', {
        ...bill,
        customId,
        outWarehouseId: warehouseId,
        inWarehouseId: warehouseId,
        status: 1,
        sysExchaDetailList: sides.map((side, exchaType) => ({ ...side, exchaType })),
        ...amounts,
      }),
  }
}

test('what a customer was given comes back for nothing, and no more is paid out than he paid', () => {
  const { db, buys, line, price, back, bringsBack, box } = counter()
  // He has bought nothing yet, so there is no price to tell.
  expect(price(1)).toBe(undefined)
  buys([line(6, 0, { giftFlag: 1 })], { saleDate: '2026-05-01T09:00:00' })
  expect(price(1)).toBe(0)
  // Five of the six free ones go back, which leaves one that cost nothing.
  bringsBack(back(5, 0))
  buys([line(5, 2.48)], { saleDate: '2026-05-02T09:00:00' })
  // The five at 2.48 are counted first, then the free one: 5 × 2.48 = 12.40, and 12.40 / 6 =
  // 2.0667. A box holds 12, of which 11 count at 2.48 and one at 0, which makes 27.28.
  expect([1, 5, 6].map(count => price(count))).toEqual([2.48, 2.48, 2.0667])
  // Six more than the books know: they were bought without his name.
  expect(price(1, box)).toBe(27.28)
  // Six at 2.48 would be 14.88, but he paid 12.40 for them.
  expect(() => bringsBack(back(6, 2.48))).toThrow('无修改价格权限')
  expect(() => bringsBack(back(6, 3))).toThrow('无修改价格权限')
  // On two lines they cost the same.
  const amounts = [10.33, 2.07].map(returnAmt => ({ returnAmt, realAmt: returnAmt }))
  // 10.33 and 2.07 add up to the 12.40 that he paid, although the price per piece is rounded.
  bringsBack(...[5, 1].map((count, i) => ({ ...back(count, 2.0667), ...amounts[i] })))
  expect(checkBooks(db)).toEqual([])
})

test('more goods than a customer has left seem to come back twice', () => {
  const { buys, line, back, bringsBack, isBeyond } = counter()
  // Two bought and one brought back leave one: bringing back one is within that, two is beyond it.
  buys([line(2, 3)])
  bringsBack(back(1, 3))
  expect([1, 2].map(isBeyond)).toEqual([false, true])
})

/** After all this, the bills of these numbers say that some of their shirts went back already. */
test.each<[string, trades: string, told: number[]]>([
  ['whatever is bought later', '→ 2 S 9; 1 S 9 →; → 1 S 9', [1]],
  ['and not by older bills', '→ 1 S 9; → 1 S 9; 1 S 9 →', [2]],
  ['unless these were for some of them', '→ 1 S 9; → 1 S 9; 2 S 9 →', [1, 2]],
  ['or for that size', '→ 1 S 9; → 1 M 9; 1 S 9 →', [1]],
  ['also in exchange for another one', '→ 1 S 9; 1 S 9 → 1 M 9', [1]],
  ['which may come back, too', '→ 1 S 9; 1 S 9 → 1 M 9; 1 M 9 →', [1, 2]],
  ['but a sound one takes the place of a faulty one', '→ 1 S 9; 1 S 9 → 1 S 9', []],
  ['and is of the same bill', '→ 1 S 9; 1 S 9 → 1 S 9; 1 S 9 →', [1]],
])('shirts that went back are told by the last bill before that, %s', (_, trades, told) => {
  // In the trades, what stands left of the arrow comes back and what stands right of it goes out,
  // as count, size and price. The documents are read only after the last trade, because a later
  // return changes what an earlier bill says. `told` counts from 1: [1] with three documents means
  // the first names the shirt and the other two say null.
  const at = counter()
  const trade = shirtsFor(at, at.customId)
  const documents = trades.split('; ').map(trade)
  const cameBack = documents.map(detail => at.ask(...detail).cameBack)
  expect(cameBack).toEqual(documents.map((_, i) => (told.includes(i + 1) ? '衬衫' : null)))
})

test('goods that come back have the tax of the day on which they were sold or bought, also without a name', () => {
  const { ask, buys, sell, seller, line, back, bringsBack, bill, piece, productId, warehouseId } = counter()
  const goods = { skuIdUnitIdConditionList: [{ skuId: 'water', unitId: piece, count: 1 }] }
  // 13 % of 3 is 0.39, so 3.39 with tax.
  const taxed = { taxRate: 13, taxAmt: 0.39, realAmt: 3.39 }
  sell([line(1, 3)], { saleDate: '2026-05-01T09:00:00' })
  sell([line(1, 3, taxed)], { saleDate: '2026-05-02T09:00:00' })
  // The later of the two sales had the tax, so 13 is told. For this customer there is no price,
  // only the rate.
  const told = seller('CustomSkuprice/List', { ...goods, customId: bill.customId, comesBack: 1 })
  expect(told).toMatchObject([{ lastSalePrice: null, taxRate: 13 }])

  buys([line(1, 3)])
  // The price of 3 is right, but this customer bought without tax. Price and rate must both match,
  // so the line is refused; without the tax it passes below.
  expect(() => bringsBack(back(1, 3, taxed))).toThrow('矿泉水：无修改价格权限')
  bringsBack(back(1, 3))

  const { classId } = ask('SupplierClass/RootQuery')
  const supplierId = ask<string>('Supplier/Save', { supplierName: '水厂', classId })
  const bought = { productId, skuId: 'water', productUnitId: piece, buyCount: 2, buyPrice: 3 }
  const buyId = ask<string>('Buy/Save', {
    ...bill,
    supplierId,
    inStatus: 1,
    // Two and one free: who sends one back is asked for what the two cost.
    sysBuyDetailList: [bought, { ...bought, buyCount: 1, buyPrice: 0 }],
    discountAmt: 1,
  })
  // Two at 3 less the discount of 1 are 5, and 5 / 2 = 2.5. Shared among all three pieces it would
  // be 1.67.
  const paid = { lastSalePrice: 2.5, taxRate: 0 }
  expect(seller('SupplierSkuprice/List', { ...goods, supplierId })).toMatchObject([paid])
  // `fields` override the price of 2.5 that was told, so each call below departs from the accepted
  // return in just what it names.
  const returns = (fields: object) =>
    seller('BuyReturn/Save', {
      ...bill,
      supplierId,
      warehouseId,
      outStatus: 1,
      sysBuyReturnDetailList: [{ ...bought, returnCount: 1, returnPrice: 2.5, ...fields }],
    })
  expect(() => returns({ taxRate: 13, taxAmt: 0.33 })).toThrow('无修改价格权限')
  // 3 stands on the purchase line, but that is the price before the discount.
  expect(() => returns({ returnPrice: 3 })).toThrow('无修改价格权限')
  returns({})
  // The purchase now names the goods that went back to the supplier, as a sale does for its
  // customer.
  expect(ask('Buy/Detail', { buyId }).cameBack).toBe('矿泉水')
})

test('goods are changed for the same ones at the price of a sale, wholesale or retail, and come back for what was paid', () => {
  const { ask, buys, line, exchanges, back, bringsBack } = counter()
  // One shape serves both sides of an exchange.
  const side = (price: number) => ({ ...line(1, price), exchaCount: 1, price })
  // The discount brings the two down to 4 altogether, yet the exchange below goes by the 2.5 on
  // the line.
  buys([line(2, 2.5)], { discountAmt: 1 })
  buys([line(1, 2.9)], { saleType: 1 })
  exchanges([side(2.5), side(2.5)])
  exchanges([side(2.9), side(2.9)])
  // Each price is one that he could have had, but not both at once.
  expect(() => exchanges([side(2.9), side(2.5)], { payAmt: 0.4 })).toThrow('无修改价格权限')
  // He paid 4 for two and 2.9 for one: 6.9 / 3 = 2.3. The even exchanges in between leave that as
  // it was.
  bringsBack({ ...back(3, 2.3), returnAmt: 6.9, realAmt: 6.9 })

  // 3.992 kg at 5.63 are 22.47496, which is no half cent.
  buys([line(1, 5.63)], { saleDate: '2099-05-01T09:00:00' })
  const weighed = { ...side(5.63), exchaCount: 3.992 }
  const exchaId = exchanges([weighed, weighed])
  // Rounded once, 22.47496 gives 22.47. Rounded to 22.475 first, it would end up as 22.48.
  expect(ask('Excha/Detail', { exchaId }).sysExchaDetailList).toMatchObject([{ amt: 22.47 }, { amt: 22.47 }])
})

test('what was ordered in a combo is nobody’s last price, comes back at that price, and keeps its gifts beside it', () => {
  const { db, ask, customId, seller, buys, line, price, bill, productId, piece, box } = counter()
  // An ordinary sale at 2.9, against which the price of the combo can be told apart later.
  buys([line(1, 2.9)], { saleDate: '2026-05-01T09:00:00' })
  const [bottle, boxed] = [piece, box].map(productUnitId => ({ productId, skuId: 'water', productUnitId }))
  const comboId = ask<string>('ProductCombo/ComboSave', {
    code: '1',
    name: '夏',
    productList: [{ ...bottle, comboPrice: 2.5, comboCount: 6 }],
    giftList: [{ giftCount: 12, giftProductList: [{ ...boxed, giftCount: 1 }] }],
  })
  // The seller may write 2.5 and the free boxes because both lines name the combo that offers
  // them.
  const offerId = seller('SaleOffer/Save', {
    ...bill,
    customId,
    saleType: 0,
    sysSaleOfferDetailList: [
      { ...bottle, offerCount: 24, offerPrice: 2.5, comboId },
      { ...boxed, offerCount: 2, offerPrice: 0, giftFlag: 1, comboId },
    ],
  })
  // Read anew on each call, so that the ids sent are those of the order as it stands after the
  // last change.
  const lines = () => seller('SaleOffer/Detail', { offerId }).sysSaleOfferDetailList
  // Sends counts but no prices. `counts` go by the order of the lines: first the bottles, then the
  // free boxes.
  const keeps = (...counts: number[]) =>
    seller('SaleOffer/Update', {
      offerId,
      sysSaleOfferDetailList: lines().map(({ detailId, skuId, productUnitId }: Line, i: number) => ({
        detailId,
        skuId,
        productUnitId,
        offerCount: counts[i],
      })),
    })
  // The order had 24 bottles and 2 free boxes, which are 24 pieces. With 6 bottles left, 24 × 24 =
  // 576 exceeds 24 × 6 = 144, so the gifts are too many.
  expect(() => keeps(6, 2)).toThrow('商品减少后，赠品也要相应减少')
  // Three boxes are 36 free pieces where the order had 24, which is refused whatever the number of
  // bottles.
  expect(() => keeps(24, 3)).toThrow('无修改价格权限')
  // Half of both passes just at the limit: 12 × 24 = 288 and 24 × 12 = 288.
  keeps(12, 1)

  ask('SaleOffer/Audit', { offerIds: offerId, auditStatus: 1 })
  // `offerDetailId` ties the sold lines to those of the order. The combo isn't sent; that both
  // sale lines carry it below shows that it came from there.
  const sold = lines().map(({ detailId, offerCount, offerPrice, giftFlag, productUnitId }: Line) =>
    line(offerCount, offerPrice, { productUnitId, giftFlag, offerDetailId: detailId }),
  )
  const saleId = buys(sold, { offerId })
  expect(ask('Sale/Detail', { saleId }).sysSaleDetailList).toMatchObject([{ comboId }, { comboId }])
  const skuIdUnitIdConditionList = [{ skuId: 'water', unitId: piece }]
  // Asked without `comesBack`, so this is the price for a new sale: 2.9, not the 2.5 of the combo.
  const last = ask('CustomSkuprice/List', { customId, skuIdUnitIdConditionList })
  expect(last).toMatchObject([{ lastSalePrice: 2.9 }])
  // For goods that come back the combo does count: twelve bottles were paid at 2.5, and the free
  // box doesn't lower that.
  expect(price(12)).toBe(2.5)
  expect(checkBooks(db)).toEqual([])
})

/** After all this an L goes back at that price and tax. */
test.each<[string, bought: string, swapped: string, price: number, taxRate?: number]>([
  ['as what was given for them', '1 S 153', '1 S 110 → 1 L 110', 153],
  ['so also after two swaps', '1 S 99', '1 S 110 → 1 M 110; 1 M 120 → 1 L 120', 99],
  ['or where a sound one came for a faulty one', '1 L 153', '1 L 110 → 1 L 110', 153],
  ['at the average of several sizes', '2 S 150, 1 M 120', '2 S 110, 1 M 110 → 3 L 110', 140],
  ['at the average with the rest, where more went out', '1 S 120', '1 S 80 13 → 4 L 80 13', 90, 8.6667],
  ['at the price of an exchange that was not even', '1 S 153', '1 S 110 → 1 L 120', 120],
  ['such as new ones for worn ones', '1 S 153', '1 S 10 → 1 L 110', 110],
  ['or where nobody knows who had bought the others', '1 M 153', '1 S 110 → 1 L 110', 110],
])('shirts that came by an exchange go back %s', (_, bought, swapped, price, taxRate = 0) => {
  // The customer first buys, then swaps step by step, and at the end one L is asked about. In the
  // notation a fourth figure is the tax rate. Where one S bought at 120 went back for four L at
  // 80, the price is (120 + 3 × 80) / 4 = 90. The rate is weighted by amount: 240 of the 360 bear
  // 13 %, which gives 8.6667.
  const at = counter()
  const { ask, customId, piece } = at
  const trade = shirtsFor(at, customId)
  for (const step of [`→ ${bought}`, ...swapped.split('; ')]) trade(step)
  const skuIdUnitIdConditionList = [{ skuId: 'L', unitId: piece, count: 1 }]
  expect(ask('CustomSkuprice/List', { customId, comesBack: 1, skuIdUnitIdConditionList })).toMatchObject([
    { lastSalePrice: price, taxRate },
  ])
})

test('what a stranger is paid back less than is due is a fee; where he gets nothing, it stays open', () => {
  const { db, ask, line, bill, back, exchanges } = counter()
  const { customId } = bill
  // Two returns of 2 × 3 = 6 each: one is paid out with 5, the other not at all.
  const [less, nothing] = [5, 0].map(realReturnAmt =>
    ask('SaleReturn/Save', { ...bill, inStatus: 1, realReturnAmt, sysSaleReturnDetailList: [back(2, 3)] }),
  )
  // The missing 1 becomes a fee of -1, and the amount due drops from 6 to 5, so nothing stays
  // open.
  expect(ask('SaleReturn/Detail', { returnId: less })).toMatchObject({
    otherFee: -1,
    retireAmt: 5,
    openAmt: 0,
  })
  expect(ask('SaleReturn/Detail', { returnId: nothing })).toMatchObject({ retireAmt: 6, openAmt: 6 })
  // Five come back and one goes out at 3, so 12 are due to him. He gets 10, and the 2 kept are a
  // fee, here with a positive sign.
  const [returned, issued] = [5, 1].map(exchaCount => ({ ...line(exchaCount, 3), exchaCount, price: 3 }))
  const exchaId = exchanges([returned!, issued!], { customId, payAmt: 12, realPayAmt: 10 })
  expect(ask('Excha/Detail', { exchaId })).toMatchObject({ otherFee: 2, payAmt: 10, openAmt: 0 })
  // Only the return without any payment is still owed; the other two are settled by their fees.
  expect(ask('Custom/Detail', { customId }).totalAmt).toBe(-6)

  const profit = ask<{ financeName: string; financeAmt: number }[]>('ReportForProfit/List')
  const fees = profit.filter(({ financeName }) => financeName.endsWith('其他费用'))
  // The 2 come from the exchange and the -1 from the return. They stay apart here and in both
  // sales reports below instead of being netted to 1.
  expect(fees.map(({ financeAmt }) => financeAmt)).toEqual([2, -1])
  for (const by of ['BusiDate', 'Product'])
    expect(ask(`ReportForSale/PageQueryFor${by}`).list).toMatchObject([
      { saleOtherAmt: 2, returnOtherAmt: -1 },
    ])
  expect(checkBooks(db)).toEqual([])
})
