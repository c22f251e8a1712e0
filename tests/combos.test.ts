/*
 * Takes one presale order with two combos through the app, then reads the saved order from the
 * service and compares its lines and total. The steps share one cart, so each count builds on
 * those before it.
 */
import { expect, test } from 'vitest'
import { ask } from './app'
import { aUser } from './user'

/**
 * `string & number` comes to `never`, which fits any type, so a field can be used without a cast.
 */
type Row = Record<string, string & number>

const shirts = '纯棉圆领T恤'
const water = '清岚饮用天然水 550ml'
const [summer, season] = ['夏日清凉组合', '换季满额赠']
const [bag, notebook, socks] = ['礼品袋 小号', '作业本 田字格', '中筒棉袜']

test(
  'a combo goes into an order with the gifts that it earns, is changed and dropped as a whole, and saved line by line',
  { timeout: 120_000 },
  async () => {
    const user = await aUser()
    const main = await ask(user.service)
    // Saved before the reload so that the app starts with it. The 13 % shows in the amounts below:
    // 2 × 45 × 1.13 = 101.7.
    await main('AppParam/Save', { paramCode: 'SaleTax', paramStatus: 0, paramValue: '13' })
    await user.page.reload()

    await user.opens('应用', '预售')
    await user.taps('新增')
    await user.looksUp('客户', '江湾妈妈群')
    await user.taps('选择商品')
    await user.picks(water, 2)
    await user.searches(shirts)
    await user.at(shirts).taps('选规格')
    await user.at(summer).taps('选套餐')
    await user.sees('起订量:2件')
    await user.at(shirts).taps('选规格')
    await user.sets('白色;M', 2)
    await user.sets('黑色;L', 1)
    await user.confirms()
    await user.sets(water, 9)
    // Twelve pieces reach both tiers, and the second one gives more.
    await user.at(notebook).adds()
    await user.taps('选好了')
    await user.sees('赠品数量未选完')
    await user.at(notebook).adds()
    await user.at(notebook).adds()
    await user.taps('选好了')

    await user.at(shirts).taps('选规格')
    await user.at(season).taps('选套餐')
    await user.sees('起订量:1件')
    await user.at(shirts).taps('选规格')
    await user.sets('白色;M', 5)
    await user.confirms()
    // Two pairs are given, whatever their colours.
    await user.at(socks).taps('选规格')
    await user.at('白色;均码').adds()
    await user.at('黑色;均码').adds()
    // One tap more than the gift allows; the count must stay at 2.
    await user.at('黑色;均码').adds()
    await user.sees('已选2件')
    await user.confirms()
    await user.taps('选好了')
    await user.taps('已选')
    await user.sees('套餐1', '本品12件+赠品3件=15件', '套餐2', '本品5件+赠品2件=7件')
    await user.swipes(season, '删除')
    await user.noLongerSees(season)

    // Changed half-way and left: the order keeps what it had.
    await user.taps(notebook)
    await user.sees('起订量:2件')
    await user.sets(water, 4)
    await user.goesBack()
    await user.answers('赠品未选择！请重新选择套餐！', '知道了')
    await user.sees('本品12件+赠品3件=15件')
    await user.taps(notebook)
    await user.sees('起订量:2件')
    // 2 + 1 + 4 = 7 pieces now earn a single gift, so the three notebooks no longer fit.
    await user.sets(water, 4)
    await user.at(bag).adds()
    await user.taps('选好了')
    await user.sees('本品7件+赠品1件=8件')
    await user.taps('扫码录入')
    await user.at(summer).sees('本品7件+赠品1件=8件')
    await user.goesBack()
    await user.taps('结算')
    await user.saves()

    const [order] = (await main<{ list: Row[] }>('SaleOffer/PageQuery')).list
    const saved = await main<Row & { sysSaleOfferDetailList: Row[] }>('SaleOffer/Detail', {
      offerId: order!.offerId,
    })
    const lines = saved.sysSaleOfferDetailList.map(line => [
      line.productName,
      line.specification,
      line.offerCount,
      line.offerPrice,
      line.realAmt,
      line.giftFlag,
    ])
    // Loose water and the combo's water stay separate lines with their own prices. The total is
    // 4.2 + 101.7 + 50.85 + 11.3 = 168.05.
    expect(lines).toEqual([
      [water, null, 2, 1.86, 4.2, 0],
      [shirts, '白色;M', 2, 45, 101.7, 0],
      [shirts, '黑色;L', 1, 45, 50.85, 0],
      [water, null, 4, 2.5, 11.3, 0],
      [bag, null, 1, 0, 0, 1],
    ])
    expect(saved.saleAmt).toBe(168.05)
  },
)
