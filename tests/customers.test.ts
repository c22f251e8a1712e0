/*
 * Follows customers and suppliers through the app: written during a sale or purchase, changed on
 * two phones at once, visited on a round, and stopped. The screens are worked through `aUser`,
 * while `ask` on the same service supplies ids and totals and confirms what was stored. Several
 * steps rest on earlier ones, such as the unpaid sale that later blocks both a new order and the
 * deletion of the customer. A fresh `goto` between such parts starts the app anew.
 */
import { expect, test } from 'vitest'
import { ask, startService } from './app'
import { aUser } from './user'

interface List<Row> {
  list: Row[]
  total: number
}

const wok = '不粘炒锅 28cm'

test('a customer is written on the way out of a sale: chosen at once, at his grade’s price, and locked by his credit terms', async () => {
  const user = await aUser()
  const main = await ask(user.service)
  await user.taps('3.销售')
  await user.taps('客户')
  await user.taps('新增')
  // The form is saved while still incomplete, and again after each correction, to see the mistakes
  // named one at a time.
  await user.taps('保存')
  await user.sees('请填写客户名称')
  await user.types('填写客户名称', '巷口小吃')
  await user.types('填写电话', '没有')
  await user.taps('请选择分类')
  await user.taps('餐饮')
  await user.taps('确定')
  await user.taps('保存')
  await user.sees('请输入正确的电话号码')
  await user.types('填写电话', '13812345678')
  await user.types('客户地址', '菜场弄8号')

  await user.taps('开启账期')
  await user.taps('按额度')
  await user.types('填写金额', -5)
  await user.taps('保存')
  await user.sees('账期额度不能为负数')
  // The smallest whole limit is enough, as the unpaid sale below goes far beyond it.
  await user.types('填写金额', 1)
  await user.taps('请选择等级')
  await user.taps('金卡会员')

  await user.taps('添加送货地址')
  await user.types('填写联系人', '老李')
  await user.types('填写联系电话', '13900000008')
  await user.types('填写收货地址', '菜场后门')
  await user.turns('默认送货信息')
  await user.taps('完成')
  await user.saves()
  await user.taps('巷口小吃')

  const { list } = await main<List<{ customId: string }>>('Custom/PageQuery', { searchKey: '巷口小吃' })
  const { customId } = list[0]!
  // The place that was marked stays the default; his own address comes after it.
  expect(await main('CustomAddress/List', { customId })).toMatchObject([
    { recName: '老李', isDefault: 1 },
    { recName: '巷口小吃', recAddress: '菜场弄8号', isDefault: 0 },
  ])

  await user.taps('选择商品')
  await user.picks(wok, 2)
  await user.taps('已选')
  await user.chooses('切换价格', '会员批发价')
  await user.taps('结算')
  // Nothing is paid, so the whole amount becomes debt: 2 × 104.80 × 0.95 = 199.12.
  await user.types('实收', 0)
  await user.saves('保存并出库')
  // Gold members pay 95 % of 104.80.
  expect(await main('Custom/Detail', { customId })).toMatchObject({ totalAmt: 199.12 })

  // Whoever owes as much as he may is told so when he comes again.
  await user.page.goto(user.service.address)
  await user.taps('3.销售')
  await user.looksUp('客户', '巷口小吃')
  await user.answers('[巷口小吃]当前欠款超出最大欠款额度，无法开单！', '知道了')

  await user.page.goto(user.service.address)
  await user.opens('应用', '客户')
  await user.taps('巷口小吃')
  await user.sees('菜场后门')
  await user.taps('删除')
  await user.answers('您确定要删除此客户吗？', '删除')
  await user.sees(/还有未结清的欠款/)
})

test('two phones change one customer: each change stands, and his twin is refused', async () => {
  const service = await startService()
  const main = await ask(service)
  const [one, two] = [await aUser({ service }), await aUser({ service })]
  // Both forms are opened before either is saved, so the second phone still holds the customer as
  // he was before the first one's change.
  for (const user of [one, two]) {
    await user.opens('应用', '客户')
    await user.searches('老王牛肉面')
    await user.taps('更多：老王牛肉面')
    await user.taps('编辑')
    await user.sees('编辑客户')
  }
  await one.sees('杨帆')
  await one.types('备注', '周一休息')
  await one.saves()
  await two.types('填写电话', '13812345678')
  await two.saves()
  const { list } = await main<List<object>>('Custom/PageQuery', { searchKey: '老王牛肉面' })
  // The second save must not write its old, unseen remark over the new one; both changes have to
  // be there.
  expect(list[0]).toMatchObject({ remark: '周一休息', phone: '13812345678' })

  // His twin would split his debts.
  await two.taps('新增')
  await two.types('填写客户名称', '老王牛肉面')
  await two.types('填写电话', '13812345678')
  await two.taps('请选择分类')
  await two.taps('餐饮')
  await two.taps('确定')
  await two.taps('保存')
  await two.sees('已有同名同电话的客户')
})

test('a seller goes on her round: her own customers, the nearest first, one visit at a time, with two photos', async () => {
  const service = await startService()
  const main = await ask(service)
  const seller = await aUser({ as: '13800000002', service })
  const { page } = seller
  await page.context().grantPermissions(['geolocation'])
  // Position and permission are given before the page for visits opens, so that 附近 has a place to
  // measure from.
  await page.context().setGeolocation({ longitude: 121.47, latitude: 31.29 })
  // Read with the main account and used as the upper bound: the seller must see fewer customers
  // than the shop has.
  const all = await main<List<object>>('Custom/PageQuery', { status: 0 })

  await seller.opens('应用', '拜访')
  await seller.sees(/^总数：\d+/)
  await seller.taps('今日')
  // The wait has to begin together with the tap; started afterwards, it could miss the answer.
  const [answer] = await Promise.all([page.waitForResponse(/Custom\/PageQuery/), seller.taps('近7天')])
  const { returnData } = (await answer.json()) as { returnData: List<object> }
  const before = returnData.total
  await seller.sees(`总数：${before}`)
  // Cuts off the three characters of 总数： and reads the rest as a number.
  const waiting = async () => Number((await page.getByText(/^总数：\d+/).innerText()).slice(3))
  expect(before).toBeGreaterThan(0)
  expect(before).toBeLessThan(all.total)

  await seller.taps('附近')
  await expect.poll(waiting).toBeLessThan(before)
  const rows = page.locator('a.row:visible')
  // Names are taken once the nearby filter has shortened the list; read sooner, they could belong
  // to the longer one.
  const [first, second] = await rows.locator('h3').allInnerTexts()
  await seller.taps(first!)
  await seller.types('填写拜访备注', '要两箱水')
  await seller.taps('签到')
  await seller.sees('拜访图片')
  for (const picture of ['图片1', '图片2']) {
    await seller.picksPhotos('添加图片')
    await page.getByAltText(picture).waitFor()
  }
  await seller.taps('关闭')
  await seller.sees('正在拜访...', '拍照附件上传成功！')
  await seller.taps(second!)
  // While the first visit is open, the second customer is refused.
  await seller.sees('当前有未签退，不允许再次拜访！')
  // A colleague's call at the same customer's leaves hers to be ended.
  const visited = (await main<List<{ customId: string }>>('CustomVisit/PageQuery', { signStatus: 0 }))
    .list[0]!
  await main('CustomVisit/SignIn', visited)
  await seller.taps('正在拜访...')
  await seller.taps('签退')
  await seller.noLongerSees('正在拜访...')

  await seller.taps('所有客户')
  // With the nearby filter off again, the total is one less than before, as the visited customer
  // no longer waits.
  await expect.poll(waiting).toBe(before - 1)
  await seller.goesBack()
  await seller.taps('拜访记录')
  await seller.at(first!, 1).taps(first!)
  await seller.sees('已签退', '要两箱水')
  // The record must keep both photos, not just the last.
  expect(await page.getByAltText(/^拜访图片/).count()).toBe(2)
})

test('a new shop’s second step leads to its first supplier and what he delivers', async () => {
  const user = await aUser()
  await user.taps('2.进货')
  await user.taps('供应商')
  await user.taps('新增')
  await user.types('填写供应商名称', '新丰食品厂')
  await user.taps('请选择分类')
  await user.taps('食品')
  await user.taps('确定')
  await user.saves()
  await user.taps('新丰食品厂')
  await user.taps('选择商品')
  // Any goods will do here; what counts is that a supplier written a moment ago can be bought
  // from.
  await user.picks(wok, 3)
  await user.taps('已选')
  await user.taps('结算')
  // With nothing paid, the purchase can still be saved and put into stock.
  await user.types('实付', 0)
  await user.saves('保存并入库')

  await user.page.goto(user.service.address)
  await user.opens('应用', '供应商')
  await user.taps('更多：新丰食品厂')
  await user.taps('停用')
  await user.answers('停用新丰食品厂？', '停用')
  // Once stopped, he disappears from the list without a reload.
  await user.noLongerSees('新丰食品厂')
})
