/*
 * Follows orders of customers and to suppliers from writing through approval until they have
 * become sales or purchases. Each journey starts on a service cleared of open orders, so the
 * counts on the home tab can be exact. People act on screen, while company settings and balances
 * go through the service. Balances are compared with a first reading, which must be taken before
 * the journey moves any money.
 */
import { expect, test } from 'vitest'
import { today } from '../service/time'
import { ask, startService } from './app'
import { aUser, type User } from './user'

/**
 * No value is both, but the type lets a field pass as a string or as a number without a cast.
 */
type Row = Record<string, string & number>
interface List {
  list: Row[]
}

const woks = '不粘炒锅 28cm'
/**
 * For polls, whose usual limit of one second is too short for a page that loads and then counts.
 */
const patient = { timeout: 10_000 }
/** Each follows several people over days of work. */
const long = { timeout: 120_000 }

/** The home tab counts so much work of a kind, and leads to just those documents. */
async function waits(user: User, caption: string, count: number) {
  // Loading the app anew leaves whatever page was open and fetches fresh counts.
  await user.page.goto(user.service.address)
  const work = user.page.locator('.strip a', { hasText: caption })
  await expect.poll(() => work.locator('b').innerText(), patient).toBe(String(count))
  await work.click()
  // Must come before the rows are counted: with a count of 0, a list not yet open would pass at
  // once.
  await user.sees('筛选')
  await expect.poll(() => user.page.locator('.row:visible').count(), patient).toBe(count)
}

/** A service whose only orders are those that the journey writes. */
async function withoutOrders() {
  const service = await startService()
  const run = await ask(service)
  for (const offer of ['SaleOffer', 'BuyOffer']) {
    const { list } = await run<List>(`${offer}/PageQuery`, { isWriteBack: 0, offerStatus: 3 })
    for (const { offerId } of list) await run(`${offer}/WriteBack`, { offerIds: offerId })
  }
  return service
}

/** In a cart of one line. */
async function setsCount(user: User, count: number) {
  const field = user.page.getByRole('spinbutton').filter({ visible: true }).first()
  await field.waitFor()
  await user.page.waitForTimeout(400) // or it would be a double tap
  await field.tap()
  await user.page.keyboard.type(String(count))
  await user.page.keyboard.press('Enter')
}

/** What a partner and the shop owe each other by now, beside what it was. */
async function debtOf(run: Awaited<ReturnType<typeof ask>>, table: 'Custom' | 'Supplier', searchKey: string) {
  const read = async () => (await run<List>(`${table}/PageQuery`, { searchKey })).list[0]!.totalAmt
  // Read at the time of the call. The function returned takes the whole change since then, not
  // since the last check.
  const before = (await read())!
  return (more: number) => expect.poll(read, patient).toBeCloseTo(before + more)
}

test(
  'an order goes to the approver that its writer names, comes back with a word, and is approved once it is right',
  long,
  async () => {
    const service = await withoutOrders()
    const main = await ask(service)
    const { roleId } = (await main<List>('Role/PageQuery')).list[0]!
    const menuList = ['10001', '10005', '20002'].map(menuId => ({ menuId, menuValue: '1111111111' }))
    await main('RoleMenu/Save', { roleId, menuList })
    const owner = await aUser({ service })
    const seller = await aUser({ service, as: '13800000002' })
    const owes = await debtOf(main, 'Custom', '江湾妈妈群')

    await seller.opens('应用', '预售')
    await seller.taps('新增')
    await seller.looksUp('客户', '江湾妈妈群')
    await seller.taps('选择商品')
    await seller.picks(woks, 10)
    await seller.taps('选好了')
    await seller.types('已收定金', 200)
    // The company decides so while she is writing.
    await main('AppParam/Save', { paramCode: 'setExamine', paramValue: '1,1,0', paramStatus: 0 })
    // The form was opened before approval was switched on, so this first try is turned back and
    // has to name an approver.
    await seller.taps('保存')
    await seller.sees('请选择下一级审核人')
    await seller.chooses('审核人', '陈江湾')
    await seller.saves()
    // The deposit lowers the customer's debt as soon as the order is saved, before anybody
    // approves it.
    await owes(-200)

    await waits(owner, '预售[待审]', 1)
    await owner.taps('江湾妈妈群')
    await owner.taps('拒绝')
    await owner.types('意见', '只有八口')
    await owner.confirms('保存')
    await owner.sees('审核拒绝', '意见：只有八口')
    await waits(owner, '预售[待审]', 0)

    await seller.taps('江湾妈妈群')
    await seller.taps('编辑')
    await seller.taps('编辑已选商品')
    await setsCount(seller, 8)
    await seller.taps('结算')
    await seller.chooses('审核人', '陈江湾')
    await seller.saves()
    await seller.sees('待审核')
    // Still 200 and not 400: saving the order again does not book its deposit a second time.
    await owes(-200)

    await waits(owner, '预售[待审]', 1)
    await owner.taps('江湾妈妈群')
    await owner.taps('审核')
    await owner.confirms('保存')
    await owner.sees('已审核', '通过', /^待转：8/)
    await waits(owner, '待转-预售', 1)
  },
)

test(
  'an order becomes sales that use up its deposit once; two phones do not turn more than was ordered',
  long,
  async () => {
    const service = await withoutOrders()
    const main = await ask(service)
    await main('AppParam/Save', { paramCode: 'SalePaid', paramStatus: 0 })
    const [user, other] = [await aUser({ service }), await aUser({ service })]
    const owes = await debtOf(main, 'Custom', '江湾妈妈群')

    await user.opens('应用', '预售')
    await user.taps('新增')
    await user.looksUp('客户', '江湾妈妈群')
    await user.taps('选择商品')
    await user.picks(woks, 8)
    await user.taps('选好了')
    // Taken from the form before a deposit is typed, so the sums below follow the goods' price
    // instead of a fixed number.
    const price = (await user.counts('应收')) / 8
    await user.types('已收定金', 200)
    await user.datesBackAYear()
    await user.saves('保存')
    // That was a slip: it is of today.
    await user.taps('江湾妈妈群')
    await user.taps('编辑')
    await user.taps('业务日期')
    await user.confirms()
    await user.saves('保存并审核')
    const { offerDate } = (await main<List>('SaleOffer/PageQuery', { customName: '江湾妈妈群' })).list[0]!
    // A date one year back differs in its first four digits, so the year is enough to tell.
    expect(offerDate).toContain(today().slice(0, 4))

    // Five first: they use up the deposit.
    await waits(user, '待转-预售', 1)
    await user.taps('江湾妈妈群')
    await user.taps('转销售')
    await setsCount(user, 5)
    await user.taps('结算')
    await expect.poll(() => user.counts('扣除定金'), patient).toBe(200)
    expect(await user.counts('应收')).toBeCloseTo(price * 5 - 200)
    await user.types('实收', 0)
    await user.saves('保存并出库')
    // The order already took off 200, and the sale adds the price of five. At a price of 100 that
    // makes 500 - 200 = 300 more than at the start.
    await owes(price * 5 - 200)
    await waits(user, '待转-预售', 1)
    await user.taps('江湾妈妈群')
    await user.sees(/^部分转：5\/8/)

    await other.opens('应用', '预售')
    await other.taps('江湾妈妈群')
    // Both phones open the form while three are left, before either saves. The deposit went into
    // the first sale, so none remains.
    for (const each of [user, other]) {
      await each.taps('转销售')
      await each.taps('结算')
      expect(await each.counts('剩余定金')).toBe(0)
      await each.types('实收', 0)
    }
    await Promise.all([user, other].map(each => each.taps('保存并出库')))
    // Either phone may lose the race. `any` is content with the one that is refused and ignores
    // the other, which waits in vain.
    await Promise.any([user, other].map(each => each.sees(/超出未转数量/)))
    // Eight in all, so the refused phone has booked nothing.
    await owes(price * 8 - 200)
    await waits(user, '待转-预售', 0)

    // One of the sales is made void: its woks wait again.
    const [sale] = (await main<List>('Sale/PageQuery', { customName: '江湾妈妈群' })).list
    // This must be the sale of three: 8 - 3 gives the 5/8 below, while without the sale of five it
    // would be 3/8.
    await main('Sale/WriteBack', { saleIds: sale!.saleId })
    await waits(user, '待转-预售', 1)
    await user.taps('江湾妈妈群')
    await user.sees(/^部分转：5\/8/)
  },
)

test('goods ordered from a supplier arrive in two parts, which use up the deposit once', long, async () => {
  const user = await aUser({ service: await withoutOrders() })
  const main = await ask(user.service)
  await main('AppParam/Save', { paramCode: 'BuyPay', paramStatus: 0 })
  const owed = await debtOf(main, 'Supplier', '匠心五金制品厂')
  const wok = async () => (await main<List>('Stock/PageQuery', { searchKey: woks })).list[0]!
  const { realCount: before, barCode } = await wok()

  await user.opens('应用', '预购')
  await user.taps('新增')
  await user.looksUp('供应商', '匠心五金制品厂')
  await user.taps('选择商品')
  await user.picks(woks, 9)
  await user.taps('选好了')
  await user.taps('扫码录入')
  // Nine were picked and the scan adds one to the same goods, which makes ten.
  await user.scans(barCode!, /总数：10$/)
  await user.taps('结算')
  const price = (await user.counts('应付')) / 10
  // Ten are ordered, so a deposit worth eleven is refused and one worth five is taken.
  await user.types('已付定金', price * 11)
  await user.taps('保存')
  await user.sees('定金不能大于单据金额')
  await user.types('已付定金', price * 5)
  await user.saves()
  await owed(-price * 5)

  await waits(user, '预购[待审]', 1)
  await user.taps('匠心五金制品厂')
  await user.taps('审核')
  await user.confirms('保存')
  await user.sees('已审核')

  // Pieces in this delivery, the deposit it uses in units of the price, and the count on the home
  // tab before it. Of a deposit worth 5 the first four pieces use 4, so 1 remains for the other
  // six.
  for (const [count, deposit, left] of [
    [4, 4, 1],
    [6, 1, 0],
  ] as const) {
    await waits(user, '待转-预购', left)
    // In the second round the home tab leads to an empty list, so the order is reached through the
    // menu.
    await user.page.goto(user.service.address)
    await user.opens('应用', '预购')
    await user.taps('匠心五金制品厂')
    await user.taps('转进货')
    await setsCount(user, count)
    await user.taps('结算')
    await expect.poll(() => user.counts('扣除定金'), patient).toBeCloseTo(price * deposit)
    await user.types('实付', 0)
    await user.saves('保存并入库')
  }
  expect((await wok()).realCount).toBe(before! + 10)
  // Goods worth ten prices less the deposit of five; neither delivery was paid for.
  await owed(price * 5)
  await user.page.goto(user.service.address)
  await user.opens('应用', '预购')
  await user.taps('匠心五金制品厂')
  await user.sees(/^已转：10/)
  await user.taps('作废')
  await user.sees('如需作废请先作废关联的进货单！')
})
