/*
 * Takes goods out of stock or from one warehouse to another and checks the counts on both sides.
 * The setup in keeper gives each test a user, direct requests, two warehouses and readers for
 * stock and serial numbers. The tests act through the pages, compare the stock with a copy read at
 * the start, and end by voiding the document, which must bring that copy back.
 */
import { expect, test } from 'vitest'
import { ask } from './app'
import { aUser } from './user'

interface List<Row> {
  list: Row[]
}
interface Place {
  warehouseId: string
  warehouseName: string
  realCount: number
}
interface Serial {
  serialId: string
  serialNo: string
}

const water = '清岚饮用天然水 350ml'
const cooker = '晴川电饭煲 3L'

/** The owner, and where two of the goods lie. */
async function keeper() {
  const user = await aUser()
  const main = await ask(user.service)
  const skuOf = async (searchKey: string) =>
    (
      await main<List<{ skuId: string; productId: string; unitId: string }>>('Product/PageQuerySKU', {
        searchKey,
      })
    ).list[0]!
  const skus = { water: await skuOf(water), cooker: await skuOf(cooker) }
  const [here, there] = (await main<List<Place>>('Warehouse/PageQuery', { pageSize: 50 })).list
  // A warehouse that the answer does not list counts as 0.
  const count = async (skuId: string, { warehouseId }: Place) =>
    (await main<Place[]>('Stock/Distributed', { skuId })).find(place => place.warehouseId === warehouseId)
      ?.realCount ?? 0
  // The order is fixed, and the tests rely on it by index: water here, water there, cooker here,
  // cooker there.
  const stock = async () => [
    await count(skus.water.skuId, here!),
    await count(skus.water.skuId, there!),
    await count(skus.cooker.skuId, here!),
    await count(skus.cooker.skuId, there!),
  ]
  const serialsIn = async ({ warehouseId }: Place) =>
    await main<Serial[]>('SerialNo/SeriList', { status: 1, skuId: skus.cooker.skuId, warehouseId })
  // Expects success. Where voiding should be refused, the test taps for itself.
  const makeVoid = async () => {
    await user.taps('作废')
    await user.confirms('作废')
    await user.sees('已作废')
  }
  return { user, main, skus, here: here!, there: there!, stock, serialsIn, makeVoid }
}

test('samples leave stock out of a chosen batch and with their serial numbers, and come back when that was a mistake', async () => {
  const { user, stock, serialsIn, here, makeVoid } = await keeper()
  const before = await stock()
  // Read before anything leaves, so the numbers chosen below are ones that lie in this warehouse.
  const [first, second] = await serialsIn(here)
  await user.opens('应用', '其他出库')
  await user.taps('新增')
  await user.taps('选择商品')
  await user.picks(water, { 瓶: 3 })
  await user.picks(cooker, 2)
  await user.taps('看已选')
  await user.choosesBatch(water)
  await user.choosesSerials(cooker, [first!.serialNo, second!.serialNo])
  await user.taps('结算')
  // Pieces of both goods are added up: 3 and 2.
  expect(await user.counts('出库总数')).toBe(5)
  await user.saves()
  // Only the first warehouse changes. From [50, 20, 8, 4], say, it would come to [47, 20, 6, 4].
  expect(await stock()).toEqual([before[0]! - 3, before[1], before[2]! - 2, before[3]])

  await user.taps(`${water};${cooker}`)
  await user.at(cooker).sees(`SN：${first!.serialNo},${second!.serialNo}`)
  await makeVoid()
  expect(await stock()).toEqual(before)
})

test('goods wait, travel and arrive with batch and serial number, and are sold where they are now', async () => {
  const { user, main, skus, stock, serialsIn, here, there, makeVoid } = await keeper()
  const before = await stock()
  const [serial] = await serialsIn(here)
  await user.opens('应用', '调拨')
  await user.taps('新增')
  await user.chooses('出库仓库', here.warehouseName)
  // The same warehouse twice, on purpose: the refusal comes when goods are to be chosen, and a new
  // choice of target is enough to go on.
  await user.chooses('入库仓库', here.warehouseName)
  await user.taps('选择商品')
  await user.sees('相同仓库不允许调拨，请重新选择仓库')
  await user.chooses('入库仓库', there.warehouseName)
  await user.taps('选择商品')
  await user.picks(water, { 瓶: 6 })
  await user.picks(cooker, 1)
  await user.taps('看已选')
  await user.choosesBatch(water)
  await user.choosesSerials(cooker, [serial!.serialNo])
  await user.taps('结算')
  await user.types('其他费用', 15)
  await user.saves('保存')
  // A transfer that is saved but has not gone out moves nothing yet.
  expect(await stock()).toEqual(before)

  await user.taps(`${here.warehouseName} → ${there.warehouseName}`)
  await user.sees('待出库')
  await user.taps('出库')
  await user.sees('已出库')
  // Going out books both sides at once: what the first warehouse loses, the second has already.
  expect(await stock()).toEqual([before[0]! - 6, before[1]! + 6, before[2]! - 1, before[3]! + 1])
  // The same serial, id and number alike, now lies in the other warehouse.
  expect(await serialsIn(there)).toContainEqual(serial)

  // Sells the cooker from where it has arrived. warehouseId comes after the customer's fields, so
  // it wins over one of the same name among them.
  const saleIds = await main<string>('Sale/Save', {
    ...(await main<List<object>>('Custom/PageQuery', { isDefault: 1 })).list[0],
    warehouseId: there.warehouseId,
    outStatus: 1,
    sysSaleDetailList: [
      {
        ...skus.cooker,

        productUnitId: skus.cooker.unitId,
        saleCount: 1,
        salePrice: 200,
        serialIdArray: [serial!.serialId],
      },
    ],
  })
  // The sold serial number holds the transfer fast, so makeVoid, which waits for 已作废, would fail
  // here.
  await user.taps('作废')
  await user.confirms('作废')
  await user.sees(`作废失败！序列号${serial!.serialNo}已有后续单据，不可作废`)
  // With the sale taken back, nothing later hangs on the number and the transfer can be voided.
  await main('Sale/WriteBack', { saleIds })
  await makeVoid()
  expect(await stock()).toEqual(before)
})
