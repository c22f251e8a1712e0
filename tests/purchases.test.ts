/*
 * Drives the purchase pages of the app as the owner and checks what they do to stock, debt, cash,
 * serial numbers and invoices. buyer() gives the person at the screen, a direct line to the same
 * service, and figures(), a snapshot of the numbers. The first two tests take a snapshot before
 * they act and compare later ones with it, so they lean on differences more than on the sample
 * data. The direct line sets up purchases and sales around the one that is made on the screen.
 */
import { expect, test } from 'vitest'
import { ask } from './app'
import { aUser } from './user'

interface List<Row> {
  list: Row[]
}
interface Stock {
  barCode: string
  realCount: number
  winCount: number
  costPrice: number
}
interface Serial {
  serialId: string
  serialNo: string
}

const water = '清岚饮用天然水 350ml'
const cooker = '晴川电饭煲 3L'
const shirt = '法兰绒衬衫'
const supplier = '匠心五金制品厂'

/** The owner, and every figure that a purchase touches. */
async function buyer() {
  const user = await aUser()
  const main = await ask(user.service)
  // Takes the first row that the search finds, so the key has to single out one product; without a
  // match the destructuring throws. Only these four fields are kept, so that a later toEqual
  // compares nothing else of the row.
  const stockOf = async (searchKey: string) => {
    const { realCount, winCount, costPrice, barCode } = (
      await main<List<Stock>>('Stock/PageQuery', { searchKey })
    ).list[0]!
    return { realCount, winCount, costPrice, barCode }
  }
  // Asks the service anew at each call, so call it only once the screen has shown that a step is
  // done. The cash is that of the account marked as default.
  const figures = async () => {
    const [partner] = (await main<List<{ totalAmt: number }>>('Supplier/PageQuery', { searchKey: supplier }))
      .list
    const accounts = await main<List<{ currentAmt: number; isDefault: number }>>('Account/PageQuery')
    return {
      water: await stockOf(water),
      cooker: await stockOf(cooker),
      owed: partner!.totalAmt,
      cash: accounts.list.find(({ isDefault }) => isDefault === 1)!.currentAmt,
    }
  }
  return { user, main, figures }
}

test('a purchase arrives later: stock, batch, serial numbers, cost, debt and money are right, and as before once it is void', async () => {
  const { user, main, figures } = await buyer()
  await main('AppParam/Save', {
    paramCode: 'BuyTax',
    paramName: '进货税率',
    paramValue: '13',
    paramStatus: 0,
  })
  // The page was opened before the tax rate was saved, so it is loaded again to start with that
  // rate.
  await user.page.reload()
  const before = await figures()

  await user.opens('应用', '进货')
  await user.taps('新增')
  await user.looksUp('供应商', supplier)
  await user.taps('选择商品')
  await user.picks(water, { 瓶: 20 })
  await user.picks(shirt, { '红色;L': 2, '绿色;M': 1 })
  await user.taps(/^已选/)
  await user.taps('扫码录入')
  await user.scans(before.cooker.barCode, cooker)
  await user.taps(cooker)
  await user.types('请填写进货单价', 100)
  await user.taps('确定')
  await user.taps(/^已选/)
  await user.entersSerials(cooker, ['JH1', 'JH2'])
  await user.entersBatch(water, '', 30)
  await user.taps('结算')

  // 20 × 0.90 + 3 × 61 + 2 × 100 = 401.00, with 13 % tax 453.13
  expect(await user.counts('应付')).toBe(453.13)
  // Paying 153.13 of 453.13 leaves a debt of 300, which keeps debt and cash apart in the checks
  // below.
  await user.types('实付', 153.13)
  await user.saves('保存')
  // Saved without stocking in, the purchase moves money at once but no goods: realCount stays. The
  // 20 in winCount is compared as a whole and not as a growth, so it holds only while no other
  // water is on its way.
  const announced = await figures()
  expect(announced.water).toMatchObject({ realCount: before.water.realCount, winCount: 20 })
  expect(announced.owed - before.owed).toBeCloseTo(300, 4)
  expect(announced.cash - before.cash).toBeCloseTo(-153.13, 4)

  await user.taps(supplier)
  await user.sees('待入库')
  await user.taps('入库')
  await user.sees('已入库')
  // The day on which it was made names the batch.
  await user.at(water).sees(/批次：\d{8}\/生产/)
  await user.at(cooker).sees('SN：JH1,JH2')
  const after = await figures()
  // The new cost is the average of old and new pieces, weighted by count; the two new ones enter
  // at 100 each, without tax. Ten pieces at 90 would give (900 + 200) / 12, about 91.67.
  const { realCount, costPrice } = before.cooker
  expect(after.cooker.realCount).toBe(realCount + 2)
  expect(after.cooker.costPrice).toBeCloseTo((realCount * costPrice + 200) / (realCount + 2), 3)

  // One of the pieces is sold meanwhile.
  const goods = (await main<List<{ productId: string; skuId: string; unitId: string }>>(
    'Product/PageQuerySKU',
    {
      searchKey: cooker,
    },
  ))!.list[0]!
  const serials = await main<Serial[]>('SerialNo/SeriList', { status: 1, skuId: goods.skuId })
  // The spread rows supply the fields of customer and warehouse. A later key replaces an earlier
  // one of the same name, so the sale's own fields come last.
  const saleIds = await main<string>('Sale/Save', {
    ...(await main<List<object>>('Custom/PageQuery', { isDefault: 1 })).list[0],
    ...(await main<List<object>>('Warehouse/PageQuery')).list[0],
    outStatus: 1,
    sysSaleDetailList: [
      {
        ...goods,
        productUnitId: goods.unitId,
        saleCount: 1,
        salePrice: 200,
        serialIdArray: [serials.find(({ serialNo }) => serialNo === 'JH2')!.serialId],
      },
    ],
  })
  // Both steps happen on the page of the purchase and do not leave it, so the attempt can be
  // repeated after a refusal.
  const makeVoid = async () => {
    await user.taps('作废')
    await user.confirms('作废')
  }
  await makeVoid()
  await user.sees('作废失败！序列号JH2已有后续单据，不可作废')
  // Once the sale is taken back, JH2 is in stock again and no later document stands in the way of
  // the void.
  await main('Sale/WriteBack', { saleIds })
  await makeVoid()
  await user.sees('已作废')
  expect(await figures()).toEqual(before)
})

test('a purchase is copied with numbers of its own, invoiced in two parts, and a piece of it goes back', async () => {
  const { user, main, figures } = await buyer()
  const goods = (await main<List<{ productId: string; skuId: string; unitId: string }>>(
    'Product/PageQuerySKU',
    {
      searchKey: cooker,
    },
  ))!.list[0]!
  const [partner] = (await main<List<object>>('Supplier/PageQuery', { searchKey: supplier })).list
  const [place] = (await main<List<object>>('Warehouse/PageQuery')).list
  // Two pieces at 100, stocked in at once, give the 200 that the invoice form proposes later, and
  // the numbers K1 and K2 that the copy runs into.
  await main('Buy/Save', {
    ...partner,
    ...place,
    inStatus: 1,
    isInvoice: 1,
    sysBuyDetailList: [
      { ...goods, productUnitId: goods.unitId, buyCount: 2, buyPrice: 100, serialNoArray: ['K1', 'K2'] },
    ],
  })
  // Taken after the first purchase, so that only the copy and the return count from here on.
  const before = await figures()

  await user.opens('应用', '进货')
  await user.taps(supplier)
  await user.taps('复制')
  await user.taps('编辑已选商品')
  // K1 is in stock already and K3 is new. The clash shows up on saving; with K1 deleted one piece
  // is left, so the stock grows by 1 and not by 2.
  await user.entersSerials(cooker, ['K1', 'K3'])
  await user.taps('结算')
  await user.types('实付', 0)
  await user.taps('保存并入库')
  await user.sees('序列号K1已存在')
  await user.taps('编辑已选商品')
  await user.at(cooker).taps(/^[选录]?SN/)
  await user.taps('删除K1')
  await user.confirms()
  await user.taps('确定')
  await user.taps('结算')
  await user.saves('保存并入库')
  expect((await figures()).cooker.realCount).toBe(before.cooker.realCount + 1)

  await user.goesBack()
  await user.opens('应用', '进货开票')
  // The form must come up with the proposed amount by itself before the invoiced one is typed over
  // it. The second call proves the first: 200 − 120 leaves 80.
  const invoices = async (proposed: number, invoiced: number) => {
    await user.at('开票流水').taps('开票')
    expect(await user.counts('开票金额')).toBe(proposed)
    await user.types('开票金额', invoiced)
    await user.confirms('保存')
    await user.sees('保存成功')
    await user.goesBack()
  }
  await user.taps('开票')
  await invoices(200, 120)
  // The first invoice takes the purchase off this list although 80 is still open, so the rest is
  // reached through 已开票.
  await user.sees('没有需要开票的单据')
  await user.chooses('需开票', '已开票')
  await user.taps('流水')
  await invoices(80, 80)
  await user.sees('已开票：￥200.00')

  await user.goesBack()
  await user.opens('应用', '进货退货')
  await user.taps('新增')
  await user.looksUp('供应商', supplier)
  await user.taps('选择商品')
  await user.picks(cooker)
  await user.taps(/^已选/)
  await user.choosesSerials(cooker, ['K2'])
  await user.taps('结算')
  await user.types('实退', 0)
  await user.saves('保存并出库')
  const after = await figures()
  // One piece came with the copy and one went back, so the count equals the snapshot. For an
  // array, toMatchObject compares the length too: K2 must be the only number with status 3.
  expect(after.cooker.realCount).toBe(before.cooker.realCount)
  expect(await main<Serial[]>('SerialNo/SeriList', { status: 3, skuId: goods.skuId })).toMatchObject([
    { serialNo: 'K2' },
  ])
})

test('a purchase that is put right keeps its numbers; one of them, sold since, is found by typing it and leads to its sale', async () => {
  const { user, main } = await buyer()
  const goods = (await main<List<{ skuId: string; unitId: string }>>('Product/PageQuerySKU', {
    searchKey: cooker,
  }))!.list[0]!
  const [partner] = (await main<List<object>>('Supplier/PageQuery', { searchKey: supplier })).list
  const [place] = (await main<List<object>>('Warehouse/PageQuery')).list
  // The spread carries all fields of the row at run time, not just the two that the type names.
  const line = { ...goods, productUnitId: goods.unitId }
  await main('Buy/Save', {
    ...partner,
    ...place,
    inStatus: 1,
    sysBuyDetailList: [{ ...line, buyCount: 3, buyPrice: 100, serialNoArray: ['K1', 'K2', 'K3'] }],
  })
  await user.opens('应用', '进货')
  await user.taps(supplier)
  await user.taps('作废')
  await user.confirms('作废')
  // The void has released K1 to K3, so the copy can take them over; nobody enters them again here.
  await user.taps('复制')
  await user.types('实付', 300)
  await user.saves('保存并入库')
  await user.goesBack()

  const serials = await main<Serial[]>('SerialNo/SeriList', { status: 1, skuId: goods.skuId })
  // Sets aside other numbers that the product may have in stock. Three hits show that the copy
  // kept all three.
  const sold = serials.filter(({ serialNo }) => /^K\d$/.test(serialNo))
  expect(sold).toHaveLength(3)
  // The second of the filtered numbers is sold while the search below is for K2, so this counts on
  // the service listing them in the order K1, K2, K3.
  await main('Sale/Save', {
    ...(await main<List<object>>('Custom/PageQuery', { isDefault: 1 })).list[0],
    ...place,
    outStatus: 1,
    sysSaleDetailList: [{ ...line, saleCount: 1, salePrice: 200, serialIdArray: [sold[1]!.serialId] }],
  })
  await user.opens('商品', '序列号')
  await user.searches('K2')
  await user.at('K2').sees('已出库')
  await user.taps('K2')
  await user.taps(/^销售/)
  await user.sees('销售单详情')
})
