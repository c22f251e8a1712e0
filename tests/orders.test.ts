/*
 * Takes orders from the online shop through their states on the page and checks stock and debt
 * through the service. The helpers split the way: `finds` opens the list of a state, `does` picks
 * an action for one order, and `delivers` turns it into a sale. An order moves to another list
 * with each action, so `finds` has to be called again before the next one.
 */
import { expect, test } from 'vitest'
import { ask } from './app'
import { aUser, type User } from './user'

interface List {
  list: Record<string, string & number>[]
}

const [tissues, bags] = ['柔棉抽纸 130抽', '垃圾袋 45×50cm']
const patient = { timeout: 10_000 }
/** Each follows an order from the shop to the customer's door. */
const long = { timeout: 120_000 }

/** Orders of a state. */
async function finds(user: User, state: string) {
  // Loading the address anew leads back to the start from wherever the last step ended, so this
  // can be called at any point of a test.
  await user.page.goto(user.service.address)
  await user.opens('应用', '网店订单')
  await user.taps(state)
}

async function does(user: User, order: string, action: string) {
  await user.taps(`更多：${order}`)
  await user.confirms(action)
}

/** As many of these as are given, and none of the other goods of the order. */
async function delivers(user: User, goods: Record<string, number>) {
  // Only goods named here get a count, so what shall stay behind has to be named with 0, as the
  // bags are.
  for (const [name, count] of Object.entries(goods)) await user.sets(name, count)
  await user.taps('结算')
  await user.saves('保存并出库')
}

test(
  'an order from the shop is accepted, delivered in two sales and done; a void one opens its goods again',
  long,
  async () => {
    const user = await aUser()
    const main = await ask(user.service)
    const custom = async () => (await main<List>('Custom/PageQuery', { searchKey: '团长李梅' })).list[0]!
    const stock = async () => (await main<List>('Stock/PageQuery', { searchKey: tissues })).list[0]!.realCount
    // Both are read before the first action, as the checks below compare with them.
    const [{ totalAmt: owed }, before] = [await custom(), await stock()]

    await finds(user, '待接单')
    await does(user, '团长李梅', '接单')
    await user.answers('进行接单操作吗？', '确定')
    await user.sees('操作成功！')

    await finds(user, '已接单')
    await does(user, '团长李梅', '发货')
    await user.sees('未转 24')
    await delivers(user, { [tissues]: 20, [bags]: 0 })

    await finds(user, '已送货')
    await does(user, '团长李梅', '补货')
    await user.sees('已转 20　未转 4')
    await user.taps('结算')
    // It was paid when it was placed, so its customer owes nothing.
    expect(await user.counts('订单实付')).toBe(221)
    await user.saves('保存并出库')
    // 20 and 4 went out in two sales, so 24 are gone. The second sale sets no count and takes the
    // 4 that were left.
    await expect.poll(stock, patient).toBe(before! - 24)
    expect((await custom()).totalAmt).toBe(owed)

    await finds(user, '已送货')
    await does(user, '团长李梅', '完成')
    await user.answers('进行完成操作吗？', '确定')
    await user.sees('操作成功！')

    await finds(user, '已完成')
    await user.taps('团长李梅')
    await user.sees('已转销售单')
    await user.taps(/^XS/)
    await user.taps('作废')
    await user.answers('作废该单据', '作废')
    await user.sees('已作废')
    await user.goesBack()
    // One of the two sales still stands, so the order is only partly delivered and falls back from
    // done.
    await user.sees('部分转销售单', '已送货')
  },
)

test('an order waits until its shopper is bound to a customer, and has paid', long, async () => {
  const user = await aUser()
  await finds(user, '待接单')
  // Until a customer is bound, the order goes by this notice instead of a name. After the binding
  // it is found under the customer's name.
  await user.taps('更多：未绑定线下客户')
  await user.answers('未绑定线下客户！', '知道了')

  await user.page.goto(user.service.address)
  await user.opens('应用', '微信用户')
  // This shopper hasn't authorised the mini program, so he can't be bound; the next one can.
  await does(user, '无昵称', '绑定线下客户并授权')
  await user.sees('用户未授权小程序！无法绑定')
  await user.taps('更多：晚风')
  await user.looksUp('绑定线下客户并授权', '好街坊便利店')
  await user.sees('绑定成功！')
  await user.noLongerSees('晚风')

  await finds(user, '待接单')
  await user.taps('更多：好街坊便利店')
  await user.answers('待支付订单！无法操作', '知道了')

  await user.page.goto(user.service.address)
  await user.opens('应用', '微信用户')
  await user.taps('已授权')
  await does(user, '晚风', '解绑线下客户并取消授权')
  await user.sees('解绑成功！')
  await user.noLongerSees('晚风')
  await finds(user, '待接单')
  await user.noLongerSees('好街坊便利店')
})

test('two phones that deliver the same order at once deliver it once', long, async () => {
  const user = await aUser()
  const other = await aUser({ service: user.service })
  const main = await ask(user.service)
  const towels = async () =>
    (await main<List>('Stock/PageQuery', { searchKey: '厨房用纸' })).list[0]!.realCount
  const before = await towels()

  // Both phones get as far as the bill before either saves, so both count on the same open goods.
  for (const each of [user, other]) {
    await finds(each, '已接单')
    await does(each, '团长周小燕', '发货')
    await each.taps('结算')
    await each.sees('订单信息')
  }
  await Promise.all([user, other].map(each => each.taps('保存并出库')))
  // Either phone may be the slower one. `any` is content with one refusal and fails only if
  // neither phone shows it.
  await Promise.any([user, other].map(each => each.sees(/超出未转数量/)))
  // The order holds 8; a second delivery would make it 16.
  await expect.poll(towels, patient).toBe(before! - 8)
})
