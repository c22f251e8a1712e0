/*
 * Checks what stocktaking does to the books when sales, a second phone or a voided document come
 * between. Each test begins with `storekeeper`, which starts a service and returns helpers tied to
 * one warehouse; `aUser` then works the app on that same service. Sales and counts that merely set
 * the scene go straight to the service, and the steps under test go through the screens. Expected
 * stock is either the counted number or an offset from what was read at the start, so those
 * readings must come before anything moves.
 */
import { expect, test } from 'vitest'
import { ask, startService } from './app'
import { aUser, type User } from './user'

interface Goods {
  productId: string
  productName: string
  skuId: string
  unitId: string
  barCode: string
  isSerial: number
  realCount: number
}
interface List<Row> {
  list: Row[]
}

const water = '清岚饮用天然水 350ml'
const cooker = '晴川电饭煲 3L'
const spring = '溪口矿泉水 380ml'
const place = '江湾一号仓'
/** Two hundred goods are read and counted by hand. */
const long = { timeout: 90_000 }

/** The company's goods, and what lies of them in the warehouse that is counted. */
async function storekeeper() {
  const service = await startService()
  const main = await ask(service)
  const { list } = await main<List<{ warehouseId: string; warehouseName: string }>>('Warehouse/PageQuery')
  const { warehouseId } = list.find(({ warehouseName }) => warehouseName === place)!
  const goods = async (searchKey = '') =>
    (
      await main<List<Goods>>('Product/PageQuerySKU', {
        searchKey,
        stockQueryWarehouseId: warehouseId,
        pageSize: 200,
      })
    ).list
  // Takes the first hit of the search, so the name has to be full enough to bring the wanted goods
  // to the top.
  const stock = async (name: string) => (await goods(name))[0]!.realCount
  // With `outStatus` 0 the goods are sold but still wait to leave, and the stock does not fall
  // yet. The fixed price of 2 lets a test recognise a sale by its amount.
  const sell = async (name: string, saleCount: number, outStatus = 1) => {
    const [sku] = await goods(name)
    // Counting locks the warehouse, so it is freed before the sale. It is not locked again
    // afterwards.
    await main('Warehouse/Update', { warehouseId, isLock: 0 })
    await main('Sale/Save', {
      ...(await main<List<object>>('Custom/PageQuery', { isDefault: 1 })).list[0],
      warehouseId,
      outStatus,
      sysSaleDetailList: [{ ...sku, productUnitId: sku!.unitId, saleCount, salePrice: 2 }],
    })
  }
  // A number leaves this list when a count books its piece as lost, and returns when that count is
  // made void.
  const serials = async (name: string) =>
    main<{ serialNo: string }[]>('SerialNo/SeriList', {
      status: 1,
      warehouseId,
      skuId: (await goods(name))[0]!.skuId,
    })
  return { service, main, warehouseId, goods, stock, sell, serials }
}

/**
 * Leaves the user on a new count with the warehouse locked and no goods chosen yet.
 */
async function beginsCounting(user: User) {
  await user.opens('应用', '盘点')
  await user.taps(/^新增/)
  await user.chooses('盘点仓库', place)
  await user.confirms('锁定并选中')
}

/**
 * Asked for serial numbers or batches that nobody noted, he says that this is meant so; a warehouse may still be
 * locked.
 */
async function saves(user: User, button: string, andThen?: string) {
  // The button decides between a draft and a final count. `andThen` is the answer to the question
  // about the lock and is passed only where the test expects that question.
  await user.taps(button)
  await user.answers(/^部分商品未选/, '继续保存')
  if (andThen) await user.answers(/仍锁定中/, andThen)
  await user.sees('盘点历史')
}

test(
  'two hundred goods are counted over two days while the shop sells, and then lie in the books as on the shelves',
  long,
  async () => {
    const { service, main, warehouseId, goods, stock, sell, serials } = await storekeeper()
    const [bottles, cookers] = [await stock(water), await stock(cooker)]
    const rest = (await goods()).filter(({ productName }) => ![water, cooker].includes(productName))
    // Every tenth entry is found with one piece more, unless it has serial numbers, since a found
    // piece would then need one. The condition covers the whole `||`: with 7 in the books, index
    // 20 gives 8 and index 21 gives 7.
    const found = (sku: Goods, i: number) => sku.realCount + (i % 10 || sku.isSerial ? 0 : 1)
    // The bulk is saved as a draft through the service, which leaves just two goods to be counted
    // by hand.
    await main('Invtak/Save', {
      warehouseId,
      editStatus: 0,
      sysInvtakDetailList: rest.map((sku, i) => ({
        ...sku,
        productUnitId: sku.unitId,
        currentCount: sku.realCount,
        realCount: found(sku, i),
      })),
    })

    const user = await aUser({ service })
    await user.opens('应用', '盘点')
    await user.taps(place)
    await user.sees('盘点草稿详情')
    await user.taps('编辑')
    await user.taps('选择商品')
    await user.picks(water, bottles - 5)
    await user.picks(cooker, cookers - 1)
    await user.taps('选好了')
    await user.sees(`本次盘点${rest.length + 2}/种商品`)
    await saves(user, '保存为草稿')
    // A draft must not move the stock.
    expect(await stock(water)).toBe(bottles)
    // Sold between counting and saving. The count found 5 missing, so the final stock must be
    // `bottles - 8`: the shortage is taken off what is left after the sale, and the sale is not
    // overwritten.
    await sell(water, 3)
    await sell(spring, 1)

    await user.taps(place)
    await user.taps('编辑')
    await user.taps('选择商品')
    await user.picks(spring, 1) // counted again
    await user.taps('选好了')
    await user.taps('编辑已选商品')
    await user.taps('完成')
    // One cooker fewer than in the books means that the user has to say which number is gone
    // before he can go on.
    await user.sees('请录入部分盘亏商品序列号')
    const [lost] = await serials(cooker)
    await user.choosesSerials(cooker, [lost!.serialNo])
    await user.taps('完成')
    await saves(user, '保存')

    const counted = new Map((await goods()).map(({ skuId, realCount }) => [skuId, realCount]))
    // `found` depends on the position, so `i` must be the index in `rest`. The one deviation
    // allowed is the spring water, which was counted anew as 1 after its sale.
    const wrong = rest.filter((sku, i) => counted.get(sku.skuId) !== found(sku, i))
    expect(wrong.map(({ productName }) => productName)).toEqual([spring])
    expect([await stock(water), await stock(cooker), await stock(spring)]).toEqual([
      bottles - 8,
      cookers - 1,
      1,
    ])
    expect(await serials(cooker)).not.toContainEqual(lost)

    await user.taps(place)
    expect(await user.counts('盘亏金额')).toBeGreaterThan(0)
    expect(await user.counts('盘盈金额')).toBeGreaterThan(0)
    await user.taps('作废')
    await user.confirms('作废')
    await user.sees('已作废')
    // Making the count void gives back the 5 missing bottles but not the 3 that were sold, and the
    // lost serial number returns as well.
    expect([await stock(water), await stock(cooker)]).toEqual([bottles - 3, cookers])
    expect(await serials(cooker)).toContainEqual(lost)
  },
)

test(
  'two phones count at once: each piece is scanned, an empty shelf is a count, and found goods bring their numbers',
  long,
  async () => {
    const { service, stock, goods, serials } = await storekeeper()
    const [bottles, cookers] = [await stock(water), await stock(cooker)]
    const [{ barCode }] = (await goods(water)) as [Goods]
    const [first, second] = [await aUser({ service }), await aUser({ service })]
    await beginsCounting(first)
    await first.taps('扫码录入')
    await first.scans(barCode, water)
    await first.taps('确定')
    await first.taps('选择商品')
    // The number entered here replaces the single bottle that the scan counted.
    await first.picks(water, bottles - 2)
    await first.picks(spring, 0)
    await first.at(spring).sees('实际：0瓶')
    await first.searches('法兰绒衬衫')
    await first.taps('选规格')
    await first.sets('红色;M', 0)
    await first.sees('已选1种商品')
    await first.goesBack()
    await first.answers(/继续退出？/, '继续退出')
    await first.taps('看已选')
    await first.sees(/^盘亏:2/)

    await second.opens('应用', '盘点')
    await second.taps(/^新增/)
    await second.sees(place)
    await second.taps('选择商品')
    // Both phones miss the same two bottles. The stock must end at `bottles - 2`, not `bottles -
    // 4`, so the shortage is booked once.
    await second.picks(water, bottles - 2)
    await second.picks(cooker, cookers + 1)
    await second.taps('看已选')
    await second.entersSerials(cooker, ['FOUND1'])
    await second.taps('完成')

    await first.taps('完成')
    // The first phone keeps the lock because the second has yet to save; the second one then
    // releases it.
    await saves(first, '保存', '暂不解锁')
    await saves(second, '保存', '解锁')
    expect([await stock(water), await stock(cooker), await stock(spring)]).toEqual([
      bottles - 2,
      cookers + 1,
      0,
    ])
    expect(await serials(cooker)).toContainEqual(expect.objectContaining({ serialNo: 'FOUND1' }))
  },
)

test(
  'after a count a wrong sale is made void and the stock stays; what waited on the shelf leaves once its warehouse is free',
  long,
  async () => {
    const { service, main, warehouseId, goods, stock, sell } = await storekeeper()
    const bottles = await stock(water)
    // Five bottles wait to leave and the stock stays as it is. The next sale does leave: 100 × 2 =
    // 200 is the amount by which it is found below.
    await sell(water, 5, 0)
    await sell(water, 100)
    const { list } = await main<List<{ saleCode: string; saleAmt: number }>>('Sale/PageQuery')
    const wrong = list.find(({ saleAmt }) => saleAmt === 200)
    const [{ unitId: productUnitId, ...sku }] = (await goods(water)) as [Goods]
    // The books say `bottles - 100` and the shelf holds `bottles - 10`, so the count already
    // corrects 90 of the wrongly sold pieces.
    const line = { ...sku, productUnitId, currentCount: bottles - 100, realCount: bottles - 10 }
    await main('Invtak/Save', { warehouseId, editStatus: 1, sysInvtakDetailList: [line] })

    const user = await aUser({ service })
    await user.opens('应用', '销售')
    await user.taps(wrong!.saleCode)
    await user.taps('作废')
    await user.confirms('作废')
    await user.sees('货回来了吗？')
    // Going back without an answer must call the voiding off, not pick one of the two outcomes.
    await user.goesBack()
    await user.sees(/^作废失败/)
    await user.taps('作废')
    await user.confirms('作废')
    // Unmoved goods keep the counted stock; returned ones add the 100 of the sale, and −10 + 100
    // gives +90. The page groups thousands with commas, hence `toLocaleString`.
    await user.sees(`盘点后没动：库存${(bottles - 10).toLocaleString('en')}瓶`)
    await user.sees(`盘点后回来：库存${(bottles + 90).toLocaleString('en')}瓶`)
    await user.confirms('盘点后没动')
    await user.sees('作废成功！')
    expect(await stock(water)).toBe(bottles - 10)

    await main('Warehouse/Update', { warehouseId, isLock: 1 })
    await user.goesBack()
    await user.taps('待出库')
    await user.taps('出库')
    await user.answers(/已锁定盘点中/, '解锁')
    await user.answers(/什么时候拿走的/, '盘点后才拿走')
    await user.sees('出库成功！')
    // The five waiting bottles left after the count, so they come off the counted number: −10 − 5
    // = −15.
    expect(await stock(water)).toBe(bottles - 15)
  },
)

test('a sale from before the count is typed after it, though the shelf was found empty', long, async () => {
  const { service, main, warehouseId, goods, stock } = await storekeeper()
  const [{ unitId: productUnitId, ...sku }] = (await goods(cooker)) as [Goods]
  const line = { ...sku, productUnitId, currentCount: sku.realCount, realCount: 0 }
  await main('Invtak/Save', { warehouseId, editStatus: 1, sysInvtakDetailList: [line] })
  await main('Warehouse/Update', { warehouseId, isLock: 0 })

  const user = await aUser({ service })
  await user.opens('应用', '销售')
  await user.taps('新增')
  await user.taps('选择商品')
  await user.picks(cooker, 1)
  await user.taps(/^已选/)
  await user.taps('结算')
  // The date puts the sale before the count, which raises the question of when the goods were
  // taken. As they were gone before it, the empty shelf already accounts for them and the stock
  // stays 0 instead of falling to −1.
  await user.datesBackAYear()
  await user.taps('代入应收')
  await user.taps('保存并出库')
  await user.answers(/^部分商品未选择序列号/, '继续保存')
  await user.answers(/什么时候拿走的/, '盘点前已拿走')
  await user.sees('保存成功')
  expect(await stock(cooker)).toBe(0)
})
