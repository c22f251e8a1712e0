/*
 * Plays sellers at their phones against a real service and compares what they are told with what
 * the books hold. The shop helper gives each test that needs figures its own service, with
 * functions that ask for stock and number of sales afresh at each call. Most journeys go through
 * writesSale, which stops right before saving, so that a test can arrange a race, a lost reply, a
 * debt or a missing permission first.
 */
import { expect, test } from 'vitest'
import { ask, losesAnswer, startService } from './app'
import { aUser, type User } from './user'

interface List<Row> {
  list: Row[]
}

const wok = '不粘炒锅 28cm'

/** Writes a sale of so many woks up to the button that saves it. */
async function writesSale(user: User, count: number) {
  await user.taps('销售')
  await user.taps('新增')
  await user.taps('选择商品')
  await user.picks(wok, count)
  await user.taps('已选')
  // On the next page the button that saves lies at the same place.
  await user.tapsTwice('结算')
  // Nothing is received, so the sale is owed in full, which the test about the customer's debt
  // builds on.
  await user.types('实收', 0)
}

async function shop() {
  const service = await startService()
  const main = await ask(service)
  // The default warehouse's fields are spread into the stock query below, so the figure is that of
  // this warehouse.
  const [warehouse] = (await main<List<object>>('Warehouse/PageQuery', { isDefault: 1 })).list
  const stock = async () =>
    (await main<List<{ avalidCount: number }>>('Stock/PageQuery', { ...warehouse, searchKey: wok })).list[0]!
      .avalidCount
  const sales = async () => (await main<{ total: number }>('Sale/PageQuery', { pageSize: 1 })).total
  return { service, main, stock, sales }
}

test('two phones sell the last pieces at the same moment: one sale stands, the other seller is told', async () => {
  const { service, stock, sales } = await shop()
  const both = [await aUser({ service }), await aUser({ service })] as const
  const [user] = both
  const [left, before] = [await stock(), await sales()]
  // Each form asks for all the pieces left, and both are complete before either is saved; each
  // sale alone would be possible, both together are not.
  for (const each of both) await writesSale(each, left)
  await Promise.all(both.map(each => each.taps('保存并出库')))
  // Which phone loses is open. Promise.any is content when one of them sees the refusal and fails
  // when neither does.
  await Promise.any(both.map(each => each.sees('库存不足，无法开单！')))
  await expect.poll(sales).toBe(before + 1)
  expect(await stock()).toBe(0)

  // Who looks again finds the shelf empty, and is stopped before anything is sent.
  await user.page.goto(service.address)
  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.picks(wok)
  await user.taps('已选')
  await user.taps('结算')
  await user.sees('若继续，请开启负库存配置。')
  expect(await sales()).toBe(before + 1)
})

test('a save whose reply is lost keeps the form; pressed again, it is one sale', async () => {
  const { service, main, stock, sales } = await shop()
  await main('AppParam/Save', { paramCode: 'SalePaid', paramStatus: 0 })
  const [left, before] = [await stock(), await sales()]
  const user = await aUser({ service })
  await writesSale(user, 2)
  await losesAnswer(user.page, /Sale\/Save/)
  await user.taps('保存并出库')
  // The sale is in the books already, although the form has heard nothing of it and still offers
  // its button.
  await expect.poll(sales).toBe(before + 1)
  // Even two quick taps must lead to the sale that exists: the count stays at before + 1, and
  // stock falls by 2 and not by 4 or 6.
  await user.tapsTwice('保存并出库')
  await user.noLongerSees('保存并出库')
  expect(await sales()).toBe(before + 1)
  expect(await stock()).toBe(left - 2)
})

test('a sale that was begun while the service was out of reach has its customer and warehouse once it is back', async () => {
  const user = await aUser()
  const asked = /\/api\/.*(PageQuery|Billno)/
  const opensForm = async () => {
    await user.taps('销售')
    // The calls are cut off just before the new form is opened, so it is the form's own questions
    // for customer, warehouse and number that fail.
    await user.page.route(asked, call => call.abort())
    await user.taps('新增')
    await user.sees('选择客户', /失败/)
    await user.page.unroute(asked)
  }
  // The first round lets the form recover while the seller simply goes on working.
  await opensForm()
  await user.taps('选择商品')
  await user.picks(wok)
  await user.taps('已选')
  await user.taps('结算')
  await user.sees('散客', '江湾一号仓')
  await user.goesBack()
  await user.confirms('继续退出')

  await opensForm()
  // The second round touches nothing in the form: going offline and online again makes the browser
  // fire its online event, and that must be enough to fill the fields.
  await user.page.context().setOffline(true)
  await user.page.context().setOffline(false)
  await user.sees('散客', '江湾一号仓')
})

test('a customer who owes as much as he may gets nothing more until he pays', async () => {
  const { service, main, sales } = await shop()
  await main('AppParam/Save', {
    paramCode: 'setSaleBillSeting',
    paramValue: '0,0,0,0,0,0,0,1',
    paramStatus: 0,
  })
  const [custom] = (await main<List<{ customId: string }>>('Custom/PageQuery', { searchKey: '江湾妈妈群' }))
    .list
  // He owes 60 where 50 is the most, so he is over the limit before this sale adds anything.
  await main('Custom/Update', { ...custom, initAmt: 60, accPeriodType: 0, maxArrears: 50 })
  const before = await sales()
  const user = await aUser({ service })
  await writesSale(user, 1)
  await user.looksUp('客户', '江湾妈妈群')
  await user.answers('[江湾妈妈群]当前欠款超出最大欠款额度，无法开单！', '知道了')
  await user.taps('保存并出库')
  await user.answers('超出【账期】最大欠款额度', '知道了')
  expect(await sales()).toBe(before)

  const [account] = (await main<List<{ accountId: string }>>('Account/PageQuery')).list
  const { customId } = custom!
  // Paying 20 brings the debt from 60 down to 40, below the limit of 50.
  await main('CustomReceive/Save', { customId, accountId: account!.accountId, receiveAmt: 20 })
  await user.looksUp('客户', '江湾妈妈群')
  // What was paid was said before anybody knew his prices.
  await user.taps('保存并出库')
  await user.sees('单价已更新，请核对后再保存')
  await user.saves('保存并出库')
  expect(await sales()).toBe(before + 1)
})

test('a seller who may change neither prices nor dates is told so wherever she tries', async () => {
  const { service, main } = await shop()
  const { list } = await main<List<{ userId: string; loginName: string }>>('User/PageQuery', { pageSize: 50 })
  const seller = list.find(({ loginName }) => loginName === '13800000002')!
  await main('User/Update', { ...seller, pricePerm: '000000101' })
  // She signs in after the change, so her session begins with the new permissions.
  const user = await aUser({ as: seller.loginName, service })
  await writesSale(user, 1)
  await user.taps('业务日期')
  await user.sees('无此操作权限！')
  await user.taps('编辑已选商品')
  await user.taps('切换价格')
  await user.sees('无修改价格权限！')
  await user.taps(wok)
  expect(await user.mayType('填单价')).toBe(false)
  expect(await user.mayType('填出售单价')).toBe(false)
  // The quantity stays open to her, and the sale can still be saved at the given price.
  await user.types('出售量', 2)
  await user.confirms()
  await user.taps('结算')
  await user.saves('保存并出库')

  await user.page.goto(service.address)
  await user.opens('应用', '会员价')
  await user.taps('更多：金卡会员')
  await user.confirms('作废')
  await user.sees('无修改价格权限！')
})
