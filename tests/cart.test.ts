/*
 * Works the cart of a sale as a cashier would: prices, gifts, serial numbers and batches, quick
 * taps and slow swipes, and discounts that carry over from bill to bill. Goods and settings are
 * prepared through `ask`, while the figures are mostly read from the screen. Steps that a finger
 * does quickly or slowly are timed by hand, since the page tells a tap, a double tap and a drag
 * apart by them.
 */
import { expect, test } from 'vitest'
import { ask } from './app'
import { putFinger, tapQuickly, typeFigure } from './touch'
import { aUser } from './user'

test('a customer gets tracked goods, one piece as a gift; next time his price is at hand', async () => {
  const user = await aUser()
  const [cooker, water] = ['晴川电饭煲 3L', '清岚饮用天然水 350ml']

  // Starts on the home page and ends in the open cart; it runs again for the second sale, where
  // the customer's last price is looked up.
  async function picks(...goods: string[]) {
    await user.taps('3.销售')
    await user.looksUp('客户', '江湾妈妈群')
    await user.taps('选择商品')
    for (const each of goods) await user.picks(each)
    await user.opensCart()
  }

  await picks(cooker, water)
  await user.taps(cooker)
  // A slip of the decimal point, a tenth of the price meant, brings the warning; 199.5 then
  // replaces it.
  await user.types('填单价', 19.95)
  await user.confirms()
  await user.at(cooker).sees('低于最低售价')
  await user.taps(cooker)
  await user.types('填单价', 199.5)
  await user.confirms()
  // The same cooker now stands on two lines, one sold and one given away, and each needs a serial
  // number of its own before 结算 goes on.
  await user.swipes(cooker, '复制赠品')
  await user.taps('结算')
  await user.sees('请录入部分商品序列号')
  await user.choosesSerials(cooker, 1)
  await user.choosesSerials(cooker, 1, 1)
  await user.taps('结算')
  await user.taps('代入应收')
  await user.taps('保存并出库')
  // A missing batch, unlike a missing serial number, is merely asked about at saving.
  await user.answers('部分商品未选批次，是否继续保存？', '去选批次')
  await user.choosesBatch(water)
  await user.taps('结算')
  await user.saves('保存并出库')

  const main = await ask(user.service)
  const { saleId } = (await main<{ list: { saleId: string }[] }>('Sale/PageQuery')).list[0]!
  const sold = await main<{ sysSaleDetailList: object[] }>('Sale/Detail', { saleId })
  const serialNoString = expect.stringMatching(/^SN/) as string
  const expiryNo = expect.any(String) as string
  // Three lines in the order of the cart: the cooker, its gift at price 0, and the water with a
  // batch.
  expect(sold.sysSaleDetailList).toMatchObject([
    { salePrice: 199.5, giftFlag: 0, serialNoString },
    { salePrice: 0, giftFlag: 1, serialNoString },
    { saleCount: 1, expiryNo },
  ])

  await user.goesBack()
  await picks(cooker)
  // The price paid is remembered, not the 0 of the gift.
  await user.at('上次售价').sees('199.50')
})

test('three quick taps count three on the smallest phone, whatever a box costs, and a figure takes their place', async () => {
  const user = await aUser()
  // Narrower than the 390 that `openApp` gives, so that long prices such as 12345 leave little
  // room for the count.
  await user.page.setViewportSize({ width: 360, height: 740 })
  const main = await ask(user.service)
  const { classId } = await main<{ classId: string }>('ProductClass/RootQuery')
  const units = (await main<{ list: { unitId: string; unitName: string }[] }>('Unit/PageQuery')).list
  await main('Product/Save', {
    productCode: 'JIU',
    productName: '陈年老酒',
    classId,
    isExpiry: 1,
    unitList: [
      { unitId: units[0]!.unitId, isMain: 1, ratio: 1, pfPrice: 1028.75 },
      { unitId: units[1]!.unitId, isMain: 0, ratio: 12, pfPrice: 12345 },
    ],
    skuList: [{ skuId: 'jiu', upStatus: 1 }],
  })
  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.at('陈年老酒').adds(3)
  await user.sees('总数：3')
  await user.picks('陈年老酒', { [units[1]!.unitName]: 1 })

  // On second thoughts, before he leaves the field.
  await user.opensCart()
  // The first field counts the single pieces, the second the boxes.
  const counts = user.page.getByRole('spinbutton').filter({ visible: true })
  for (const thought of ['45', '20']) {
    await typeFigure(counts.first(), thought)
    await user.page.waitForTimeout(400) // or it would be a double tap
  }
  // At a counter's computer Tab leads to the next one.
  await user.page.keyboard.press('Tab')
  // Goes to whichever field has the focus, so the 6 lands on the box line only if Tab led there.
  await user.page.keyboard.type('6')
  const typed = () => Promise.all([0, 1].map(line => counts.nth(line).inputValue()))
  await expect.poll(typed).toEqual(['20', '6'])

  // A line that is slowly drawn aside by its key keeps its count, and its sheet stays where it is tapped twice.
  const { x, y } = (await user.page.getByLabel('增加').filter({ visible: true }).first().boundingBox())!
  // The finger comes down on the key for more and moves left from there, 160 in all.
  const finger = await putFinger(user.page, x + 20, y + 20)
  await finger.goes(x - 20, x - 80, x - 140)
  // Held for a second, long enough for a key that still felt pressed to count on; the figures
  // below must be the old ones.
  await user.page.waitForTimeout(1000)
  await finger.lifts()
  await user.sees('复制赠品')
  expect(await typed()).toEqual(['20', '6'])
  // The first tap puts the line back, a double tap opens it.
  await tapQuickly(user.page, 1, 100, y - 60)
  // Keeps the single tap apart from the two that follow.
  await user.page.waitForTimeout(500)
  await tapQuickly(user.page, 2, 100, y - 60)
  await user.page.waitForTimeout(500)
  expect(await user.page.getByText('编辑商品').isVisible()).toBe(true)
})

test('a regular gets 九折 of 100 on bill after bill, typed or not, and a look at 折扣额 changes nothing', async () => {
  const user = await aUser()
  const main = await ask(user.service)
  const { classId } = await main<{ classId: string }>('ProductClass/RootQuery')
  const { unitId } = (await main<{ list: { unitId: string }[] }>('Unit/PageQuery')).list[0]!
  await main('Product/Save', {
    productCode: 'CS',
    productName: '长袖衬衫',
    classId,
    unitList: [{ unitId, isMain: 1, ratio: 1, pfPrice: 100 }],
    skuList: [{ skuId: 'shirt', upStatus: 1 }],
  })
  await main('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  await main('AppParam/Save', {
    paramCode: 'setSaleBillSeting',
    paramValue: '0,0,0,0,0,0,0,0,0,1',
    paramStatus: 0,
  })
  // The settings were saved beside the app, so it is loaded again to take them up.
  await user.page.reload()

  // Original price, discount and discounted price; the middle one is a percentage or an amount, as
  // the line is switched.
  const shows = async () => [
    await user.counts('原价'),
    await user.counts('填写折扣'),
    await user.counts('折后单价'),
  ]
  // Sells one shirt. `begins` is what the sheet shows at first, and `change` may do what it likes
  // as long as 100, 90, 90 stands there in the end.
  async function sells(begins: number[], change: () => Promise<void>) {
    await user.opens('应用', '销售', '新增')
    await user.looksUp('客户', '团长周小燕')
    await user.taps('选择商品')
    await user.picks('长袖衬衫')
    await user.opensCart()
    await user.taps('长袖衬衫')
    await expect.poll(shows).toEqual(begins)
    // A price of 90 at the start can only come from an earlier bill, so the sheet must name it as
    // the last one; otherwise it names the list price.
    await user.sees(begins[2] === 90 ? /上次售价 ￥90\.00/ : /批发价 ￥100\.00/)
    await change()
    await expect.poll(shows).toEqual([100, 90, 90])
    await user.confirms()
    await user.taps('结算')
    await user.taps('代入应收')
    await user.saves('保存并出库')
    await user.goesBack()
  }
  await sells([100, 100, 100], () => user.types('填写折扣', 90))
  // Nothing is typed: 90 percent of 100 is 10 off, and switching back must give 90 again.
  await sells([100, 90, 90], async () => {
    await user.taps('折扣额')
    await expect.poll(shows).toEqual([100, 10, 90])
    await user.taps('折扣率')
  })
  await sells([100, 90, 90], async () => {
    // Who has just typed 10 meant as many yuan.
    await user.types('填写折扣', 10)
    // As a percentage the 10 would leave a price of 10. Switched to an amount it stays 10, now
    // taken off, which leaves 90; switched back it reads as 90 percent.
    await user.taps('折扣额')
    await expect.poll(shows).toEqual([100, 10, 90])
    await user.types('填备注', '送货')
    await user.taps('折扣率')
  })
})
