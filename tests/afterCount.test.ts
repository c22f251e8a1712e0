/*
 * Plays an owner who sells cement, has it counted, and only then voids a bill from before the
 * count. Sales and voids go through the app, while counts and stock readings go straight to the
 * service through `main`. The steps build on each other's stock, so their order matters: 40 at
 * first, 37 after the first count, 35 at the end.
 */
import { expect, test } from 'vitest'
import { newOwner } from './newShop'

interface List<Row> {
  list: Row[]
}

test(
  'a wrong bill is found after a count: it is made void and written anew, and its goods leave once',
  { timeout: 240_000 },
  async () => {
    const { owner, main } = await newOwner()
    const [{ unitId }] = (await main<List<{ unitId: string }>>('Unit/PageQuery')).list as [{ unitId: string }]
    const [{ warehouseId }] = (await main<List<{ warehouseId: string }>>('Warehouse/PageQuery')).list as [
      { warehouseId: string },
    ]
    const { classId } = await main<{ classId: string }>('ProductClass/RootQuery')
    const productId = await main<string>('Product/Save', {
      productCode: 'SN',
      productName: '水泥',
      classId,
      skuList: [{ skuId: 'cement', upStatus: 1 }],
      unitList: [{ unitId, isMain: 1, ratio: 1, pfPrice: 20, salePrice: 25, buyPrice: 18 }],
      initStockList: [{ skuId: 'cement', warehouseId, initStock: 40, initPrice: 18 }],
    })
    const stock = async () =>
      (await main<List<{ realCount: number }>>('Stock/PageQuery', { queryZero: 1 })).list[0]!.realCount
    // Sends what was counted as `realCount`, next to what the books hold at this moment as
    // `currentCount`.
    const count = async (realCount: number) =>
      main('Invtak/Save', {
        warehouseId,
        editStatus: 1,
        sysInvtakDetailList: [
          { productId, skuId: 'cement', productUnitId: unitId, realCount, currentCount: await stock() },
        ],
      })
    // Relies on the list of sales beginning with the newest.
    const latest = async () => (await main<List<{ saleCode: string }>>('Sale/PageQuery')).list[0]!.saleCode
    /** From the list of sales, to which he comes back. */
    async function sells(pieces: number) {
      await owner.taps('新增')
      await owner.taps('选择商品')
      await owner.picks('水泥', pieces)
      await owner.taps('结算')
      await owner.taps('代入应收')
      await owner.taps('保存并出库')
    }
    const isSaved = async () => {
      await owner.sees('保存成功')
      await owner.sees(await latest())
    }
    await owner.opens('应用', '销售')
    await sells(30)
    await isSaved()
    // Kept now, since `latest` names another bill as soon as the next one is saved.
    const wrong = await latest()
    // The books stood at 40 - 30 = 10; 37 says that just 3 pieces had really left.
    await count(37)

    await owner.taps(wrong)
    await owner.taps('作废')
    await owner.confirms('作废')
    await owner.sees('货回来了吗？')
    await owner.confirms('盘点后没动')
    await owner.sees('作废成功！')
    await owner.goesBack()
    await sells(3)
    await owner.sees(`开${wrong}（已作废）时就拿走的，请选盘点前已拿走`)
    await owner.taps('盘点前已拿走')
    await isSaved()
    // Neither voiding the 30 nor the new bill of 3 may move the stock, because the count of 37
    // already has those 3 missing.
    expect(await stock()).toBe(37)
    await sells(2)
    await isSaved()
    expect(await stock()).toBe(35)

    const former = await latest()
    // Counts what the books say anyway, so that a count lies between the bill and its copy.
    await count(35)
    await owner.taps(former)
    await owner.taps('复制')
    await owner.taps('保存并出库')
    await isSaved()
    const copy = await latest()
    await owner.taps(former)
    await owner.taps('作废')
    await owner.confirms('作废')
    await owner.sees(`${copy}是照它复制的。`)
    await owner.confirms('是重开的')
    await owner.sees('作废成功！')
    // The count of 35 was taken with the 2 pieces gone, so bill and copy together must take them
    // once.
    expect(await stock()).toBe(35)
  },
)
