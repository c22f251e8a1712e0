/*
 * Books a receipt through the pages, one product picked from the list and one scanned, then tries
 * to void it. Direct requests read the stock before and after and make the sale that stands in the
 * way. The order carries the test: voiding is refused while the sale stands, and works once that
 * is taken back.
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
  costPrice: number
}

test('goods enter stock by list and by scanning, and leave it again unless a piece was sold', async () => {
  const user = await aUser()
  const main = await ask(user.service)
  const [water, cooker] = ['清岚饮用天然水 350ml', '晴川电饭煲 3L'] as const
  // Gives the whole row, so the last comparison covers the cost price as well as the count.
  const stockOf = async (searchKey: string) =>
    (await main<List<Stock>>('Stock/PageQuery', { searchKey })).list[0]!
  const before = [await stockOf(water), await stockOf(cooker)] as const

  await user.opens('应用', '其他入库')
  await user.taps('新增')
  await user.taps('选择商品')
  await user.picks(water, { 瓶: 10 })
  await user.taps('选好了')
  await user.taps('扫码录入')
  await user.scans(before[1].barCode, cooker)
  await user.taps(cooker)
  await user.types('请填写单价', 100)
  await user.taps('确定')
  await user.taps('结算')

  await user.taps('编辑已选商品')
  // Water is kept by batch, the cooker by serial number. No count is typed for the cooker; its
  // three numbers go with the rise of 3 checked below.
  await user.entersBatch(water, 'ZP01')
  await user.entersSerials(cooker, ['ZP1', 'ZP2', 'ZP3'])
  await user.taps('结算')
  await user.saves()

  await user.taps(`${water};${cooker}`)
  await user.at(water).sees('批次：ZP01')
  await user.at(cooker).sees('SN：ZP1,ZP2,ZP3')
  const after = [await stockOf(water), await stockOf(cooker)] as const
  expect(after.map(({ realCount }, i) => realCount - before[i]!.realCount)).toEqual([10, 3])
  const { realCount, costPrice } = before[1]
  // The new cost is the average weighted by pieces. With 5 in stock at 80, 3 more at 100 would
  // give (400 + 300) / 8 = 87.5.
  expect(after[1].costPrice).toBeCloseTo((realCount * costPrice + 3 * 100) / (realCount + 3), 3)

  // One of the pieces is sold.
  const [saved] = (await main<List<{ instorageId: string; warehouseId: string }>>('Instorage/PageQuery')).list
  const { sysInstorageDetailList } = await main<{ sysInstorageDetailList: { serialIdString: string }[] }>(
    'Instorage/Detail',
    saved,
  )
  // The cooker was added second, so its line has index 1. Its serial ids stand in one string,
  // parted by commas, and index 1 there is ZP2, the number that the refusal names.
  const line = sysInstorageDetailList[1]!
  const [custom] = (await main<List<{ customId: string }>>('Custom/PageQuery')).list
  const saleIds = await main<string>('Sale/Save', {
    ...custom,
    warehouseId: saved!.warehouseId,
    outStatus: 1,
    sysSaleDetailList: [{ ...line, saleCount: 1, serialIdArray: [line.serialIdString.split(',')[1]] }],
  })
  // Leaves the outcome to the caller, since the first attempt is refused and the second goes
  // through.
  const makeVoid = async () => {
    await user.taps('作废')
    await user.confirms('作废')
  }
  await makeVoid()
  await user.sees('作废失败！序列号ZP2已有后续单据，不可作废')
  await main('Sale/WriteBack', { saleIds })
  await makeVoid()
  await user.sees('已作废')
  expect([await stockOf(water), await stockOf(cooker)]).toEqual(before)
})
