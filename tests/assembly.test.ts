/*
 * Turns goods into other goods on the 组装拆卸 form and compares the stock that the service reports
 * before and after. The first journey makes baskets, voids the document and then tries to take a
 * basket apart that is no longer there. The second sets shirts to zero by a count and then enters
 * an older document that still uses two of them. Goods and counts are prepared through `ask`,
 * beside the app.
 */
import { expect, test } from 'vitest'
import { ask } from './app'
import { aUser } from './user'

interface List<Row> {
  list: Row[]
}

const shirts = '纯棉圆领T恤'
/**
 * Each of the goods with the unit it is picked in; the names serve as search keys for the stock,
 * too.
 */
const parts = { '清岚饮用天然水 350ml': '瓶', '溪口矿泉水 380ml': '瓶', 小满儿童成长牛奶: '盒' }

test('a gift basket is made out of three goods and taken apart again; stock and cost are right on both sides', async () => {
  const user = await aUser()
  const main = await ask(user.service)
  const [unit] = (await main<List<{ unitId: string }>>('Unit/PageQuery')).list
  await main('Product/Save', {
    productName: '夏日礼篮',
    productCode: 'LL1',
    classId: (await main<{ classId: string }>('ProductClass/RootQuery')).classId,
    unitList: [{ unitId: unit!.unitId, isMain: 1, ratio: 1, buyPrice: 30 }],
    skuList: [{ skuId: 'basket', upStatus: 1 }],
  })
  // Gives count and cost for the three parts and then the basket, in this order whichever reply
  // comes first, so index 3 is the basket.
  const stock = async () => {
    const found = await Promise.all(
      [...Object.keys(parts), '夏日礼篮'].map(searchKey =>
        main<List<{ realCount: number; costPrice: number }>>('Stock/PageQuery', { searchKey }),
      ),
    )
    return found.map(({ list }) => [list[0]!.realCount, list[0]!.costPrice] as const)
  }
  const before = await stock()
  const warehouse = '江湾一号仓'

  await user.opens('应用', '组装拆卸')
  await user.taps('新增')
  // Tapped too early on purpose: goods can be chosen only once the warehouse they leave is known.
  await user.taps('选原品')
  await user.sees('请选择出库仓')
  await user.chooses('出库仓', warehouse)
  await user.chooses('入库仓', warehouse)
  await user.taps('选原品')
  for (const [name, unitName] of Object.entries(parts)) await user.picks(name, { [unitName]: 4 })
  await user.taps('选好了')
  // One side alone is refused; the parts are there, but no basket yet.
  await user.taps('保存')
  await user.sees('请选择原商品或新商品！')
  await user.taps('选新品')
  await user.picks('夏日礼篮', 2)
  await user.taps('选好了')
  await user.taps('夏日礼篮')
  await user.types('入库金额', 25)
  await user.page.touchscreen.tap(200, 60) // beside the sheet, to put the keyboard away
  await user.confirms()
  // 25.00 for 2 baskets makes 12.50 each, the cost that the stock must show afterwards.
  await user.sees(/\*12.50\/入库价=25.00/)
  await user.saves()

  const made = await stock()
  expect(made.map(([count], i) => count - before[i]![0])).toEqual([-4, -4, -4, 2])
  expect(made[3]![1]).toBe(12.5)

  await user.taps(/^ZZ/)
  await user.sees(/计2件 ￥25.00/)
  await user.taps('作废')
  await user.confirms('作废')
  await user.sees('已作废')
  // Voiding gives the parts back and takes the baskets away. Only counts are compared here, not
  // costs.
  expect((await stock()).map(([count]) => count)).toEqual(before.map(([count]) => count))

  // What was taken apart cannot be taken apart again.
  await user.goesBack()
  await user.taps('新增')
  await user.chooses('出库仓', warehouse)
  await user.taps('选原品')
  await user.picks('夏日礼篮', 1)
  await user.taps('选好了')
  // The voided baskets are out of stock again, so not even one can leave.
  await user.answers(/库存不足/, '关闭')
  // Back on the form that he is writing, with the line at fault before him.
  expect(await user.reads('出库仓')).toBe(warehouse)
  await user.page.locator('.is-refused:visible', { hasText: '夏日礼篮' }).waitFor()
})

test('what was made out of shirts before they were counted is typed after it, though none are left', async () => {
  const user = await aUser()
  const main = await ask(user.service)
  const warehouseName = '江湾一号仓'
  const places = await main<List<{ warehouseId: string; warehouseName: string }>>('Warehouse/PageQuery')
  const { warehouseId } = places.list.find(place => place.warehouseName === warehouseName)!
  const query = { searchKey: shirts, stockQueryWarehouseId: warehouseId }
  const { list } = await main<List<{ specification: string; unitId: string; realCount: number }>>(
    'Product/PageQuerySKU',
    query,
  )
  // The service calls the unit `unitId` here, while the count wants `productUnitId`; the other
  // fields are passed on as they came.
  const { unitId: productUnitId, ...shirt } = list.find(({ specification }) => specification === '白色;M')!
  const none = { ...shirt, productUnitId, currentCount: shirt.realCount, realCount: 0 }
  // Counts the white shirts in M down to 0.
  await main('Invtak/Save', { warehouseId, editStatus: 1, sysInvtakDetailList: [none] })
  await main('Warehouse/Update', { warehouseId, isLock: 0 })

  await user.opens('应用', '组装拆卸')
  await user.taps('新增')
  await user.chooses('出库仓', warehouseName)
  await user.chooses('入库仓', warehouseName)
  // The date puts the document before the count just saved. That is why 2 shirts out of 0 lead to
  // a question about when they left, and not to a refusal.
  await user.datesBackAYear()
  await user.taps('选原品')
  await user.searches(shirts)
  await user.at(shirts).taps('选规格')
  await user.sets('白色;M', 2)
  await user.confirms()
  await user.taps('选好了')
  await user.taps('选新品')
  await user.picks('清岚饮用天然水 350ml', 1)
  await user.taps('选好了')
  await user.taps('保存')
  await user.answers(/什么时候拿走的/, '盘点前已拿走')
  await user.sees('保存成功')
})
