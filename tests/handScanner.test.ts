/*
 * Plays a barcode scanner by sending raw key events to the page, then checks what reaches bills,
 * counts, text fields and serial number lists. `scans` resolves once the keys are delivered, while
 * the lookup of the code may still be running, so the expectations after it poll or wait.
 * `withGoods` takes goods that a started service already has, and `teaShop` builds a shop with
 * known codes. Routes on SmartMatchSku delay or abort lookups, so that taps, searches and saves
 * fall in between.
 */
import { expect, test } from 'vitest'
import { ask, startService } from './app'
import { newOwner } from './newShop'
import { aUser, type User } from './user'

interface Goods {
  productName: string
  productCode: string
  barCode: string
  avalidCount: number
}

/**
 * A hand scanner is a keyboard, and a quick one; over Bluetooth it takes its time, and many end with two Enters. What
 * fingers `typed` came `before` it, in milliseconds.
 */
async function scans({ page }: User, code: string, { pace = 3, enters = 1, typed = '', before = 0 } = {}) {
  // Playwright's own keyboard takes no timestamps, whereas events sent over the DevTools protocol
  // carry them, and so the page sees the pace that is asked for.
  const keyboard = await page.context().newCDPSession(page)
  const keys = [...typed, ...code, ...Array<string>(enters).fill('Enter')]
  // Laid back so that no key is stamped in the future: 13 digits and an Enter at 3 ms begin 42 ms
  // ago, and the last is stamped 3 ms ago.
  const began = Date.now() - keys.length * pace
  // All events go out without waiting for one another, in order over one session; the stamps, not
  // the round trips, tell how fast the keys came.
  await Promise.all(
    keys.flatMap((key, i) => {
      // For digits, capitals, space and Enter the character code is also the virtual key code:
      // '\r' gives 13, and 'f' is raised to 'F', 70.
      const text = key === 'Enter' ? '\r' : key
      const pressed = { key, windowsVirtualKeyCode: text.toUpperCase().charCodeAt(0) }
      // The protocol counts in seconds. Only the typed keys are moved back: with '24' and a
      // `before` of 250, the 4 comes 253 ms ahead of the first digit of the code, not 3.
      const timestamp = (began + i * pace - (i < typed.length ? before : 0)) / 1000
      return [
        keyboard.send('Input.dispatchKeyEvent', { ...pressed, type: 'keyDown', text, timestamp }),
        keyboard.send('Input.dispatchKeyEvent', { ...pressed, type: 'keyUp', timestamp }),
      ]
    }),
  )
  await keyboard.detach()
}

/**
 * Gives at most eleven goods, each with more than 30 available, which stays above the highest
 * count that a test here reaches, 25.
 */
async function withGoods(searchKey = '水') {
  const service = await startService()
  const run = await ask(service)
  const { list } = await run<{ list: Goods[] }>('Product/PageQuerySKU', { pageSize: 200, searchKey })
  return { service, run, goods: list.filter(({ avalidCount }) => avalidCount > 30).slice(0, 11) }
}

/**
 * Returns an unfinished assertion: the caller adds the matcher and awaits it, and it is retried
 * until the lookup has put the goods on the page.
 */
const pieces = (user: User, { productName }: Goods) => expect.poll(() => user.at(productName).countsPieces())

test.each([
  ['a sale', '销售', '已选'],
  ['a count', '盘点', '确定'],
])('ten goods on %s, with + and a figure typed in between, are one piece a scan', async (_, menu, wayOn) => {
  const { service, goods } = await withGoods()
  // Taken out of the array, so the loops below leave it alone and it is still unscanned at the
  // end.
  const last = goods.pop()!
  const user = await aUser({ service })
  await user.opens('应用', menu)
  await user.taps('新增')
  await user.taps('扫码录入')
  await user.sees('没有选择任何商品!')
  // The index modulo 3 decides what lies between two scans. After 0 the plus is tapped; after 1
  // the count field is tapped, so the '24' typed ahead of the next scan belongs to the goods
  // before it; after 2 nothing happens. The gap between figure and code grows from 300 ms at index
  // 2 to 450 ms at index 8.
  for (const [i, each] of goods.entries()) {
    // Somebody types a count, and has the next goods at hand at once.
    await scans(user, each.barCode, i % 3 === 2 ? { typed: '24', before: 250 + 25 * i } : {})
    await pieces(user, each).toBe(1)
    // The next scan finds the plus, or the figure with its cursor, where the finger left them.
    if (i % 3 === 0) await user.at(each.productName).adds()
    if (i % 3 === 1) await user.page.getByRole('spinbutton').filter({ visible: true }).last().tap()
  }
  await scans(user, goods[1]!.barCode)
  // One scan and a plus make 2, the typed figure makes 24, a scan alone 1. Index 1 was scanned
  // once more after its 24, hence 25.
  for (const [i, each] of goods.entries()) await pieces(user, each).toBe(i === 1 ? 25 : [2, 24, 1][i % 3])

  // Whoever goes on at once waits for the last one.
  await user.page.route(/SmartMatchSku/, call => setTimeout(() => call.continue(), 500))
  await scans(user, last.barCode)
  // The lookup is held for half a second, so this tap comes before the goods are known.
  await user.taps(wayOn)
  // Until the camera picture is gone, the name could still be found on the scanning page instead
  // of the one after it.
  await user.page.locator('video').waitFor({ state: 'hidden' })
  await user.sees(new RegExp(last.productName))
})

test('a scan answers no question, takes the place of what a list looked for, and of a barcode', async () => {
  const { service, goods } = await withGoods()
  const [water, other] = goods as [Goods, Goods]
  const user = await aUser({ service })
  await user.taps('零售开单')
  await user.taps('选择商品')
  // Leaves only pans in the list, so the scanned goods can come into sight only if the scan
  // replaces this search.
  await user.searches('不粘炒锅')
  await user.sees(/炒锅/)
  for (const each of [water, other]) {
    await scans(user, each.barCode)
    await pieces(user, each).toBe(1)
  }
  await user.taps('已选')
  await user.taps('结算')
  await user.sees('总数2件')

  await user.types('填写实际收的金额', 4)
  // The cursor is still in the amount field; the code must count a third piece and leave the 4 as
  // it was.
  await scans(user, water.barCode)
  await user.sees(`${water.productName} 2瓶`, '总数3件')
  expect(await user.reads('填写实际收的金额')).toBe('4')

  await user.goesBack()
  await user.sees(/继续退出？/)
  // The question is open and the scan ends with Enter, which must not press one of its buttons.
  // The piece is counted all the same, as the total of 4 shows.
  await scans(user, water.barCode)
  await user.answers(/继续退出？/, '取消')
  await user.sees('总数4件')
  await user.goesBack()
  await user.answers(/继续退出？/, '继续退出')

  await user.opens('商品', '添加商品')
  const name = user.page.getByPlaceholder('输入名称')
  await name.tap()
  // Short words at 120 ms a key, with pauses, are a person's typing and have to stay in the name
  // field.
  for (const word of ['USB ', 'C ', '2m']) {
    await user.page.keyboard.type(word, { delay: 120 })
    await user.page.waitForTimeout(300) // while he looks at the next one
  }
  await scans(user, '6900')
  await user.page.keyboard.type(' red', { delay: 120 })
  await user.page.waitForTimeout(300)
  // Replaces the first reading: the field holds 6900 afterwards, not 69006900, and the name gains
  // no digits.
  await scans(user, '6900') // the same label once more
  expect(await user.reads('请输入/扫描条形码')).toBe('6900')
  expect(await name.inputValue()).toBe('USB C 2m red')
  await user.types('请输入/扫描条形码', 'A-')
  // What was typed by hand gives way as well: 6901, not A-6901.
  await scans(user, '6901')
  await user.sees('新增商品')
  expect(await user.reads('请输入/扫描条形码')).toBe('6901')
})

test('goods that nobody knew are entered with the code that was read, and are in sight on the way back', async () => {
  const user = await aUser()
  const barcode = () => expect.poll(() => user.reads('请输入/扫描条形码'))
  await user.opens('应用', '进货')
  await user.taps('新增')
  await user.looksUp('供应商', '匠心五金制品厂')
  await user.taps('选择商品')
  await user.taps('名称')
  await scans(user, '6900000000007')
  await user.sees('没有此商品')
  await user.taps('新增商品')
  await barcode().toBe('6900000000007')
  await user.goesBack()
  await user.sees('选择进货商品')

  // The form was left without saving, yet the list still has the code to hand over a second time.
  await user.taps('新增商品')
  await barcode().toBe('6900000000007')
  await user.page.getByPlaceholder('输入名称').tap()
  await user.page.keyboard.type('海盐汽水', { delay: 100 })
  await user.choosesClassAndUnit('瓶')
  await user.saves()
  await user.at('海盐汽水').adds()
  await user.taps(/^已选/)
  await user.taps('结算')
  await user.sees(/总数：1件/)
})

test('a label that fits several goods asks which; one of goods with several units counts the main one', async () => {
  const { service, run } = await withGoods()
  const { classId } = await run<{ classId: string }>('ProductClass/RootQuery')
  const { list } = await run<{ list: { unitId: string; unitName: string }[] }>('Unit/PageQuery', {
    pageSize: 2,
  })
  const [piece, box] = list
  // The codes overlap on purpose: 7001 is found in SP7001 alone, while 100 is found in both S100
  // and 100. Different prices show which goods were taken.
  for (const [productCode, salePrice] of [
    ['S100', 88],
    ['100', 8],
    ['SP7001', 5],
  ] as const)
    await run('Product/Save', {
      productCode,
      productName: `茶${productCode}`,
      classId,
      unitList: [
        { unitId: piece!.unitId, isMain: 1, ratio: 1, salePrice },
        { unitId: box!.unitId, ratio: 12, salePrice: 12 * salePrice },
      ],
      skuList: [{ skuId: productCode, upStatus: 1 }],
    })
  const user = await aUser({ service })
  await user.taps('零售开单')
  await user.taps('扫码录入')
  await user.sees('没有选择任何商品!')
  await scans(user, '7001')
  // The price tells the unit, too: a box of twelve would stand here with 60.00.
  await user.at('茶SP7001').sees(`5.00 * 1${piece!.unitName}`)
  await scans(user, '100')
  await user.sees('100是哪个商品？')
  await user.confirms('茶S100 S100')
  await user.at('茶S100').sees('88.00 * 1')
})

test('nine cookers are nine serial numbers, whatever is touched in between; leaving, each is ticked by its whole number', async () => {
  const user = await aUser()
  const cooker = '晴川电饭煲 3L'
  const main = await ask(user.service)
  const { list } = await main<{ list: [Goods] }>('Product/PageQuerySKU', { searchKey: cooker })
  await user.opens('应用', '进货')
  await user.taps('新增')
  await user.sees('供应商')
  // No supplier is chosen yet, so the piece has to be kept until one is; the total of 1 further
  // down shows that it was.
  await scans(user, list[0].barCode)
  await user.sees('请选择供应商，扫过的商品会自动录入')
  await user.goesBack()
  await user.answers(/未保存，继续退出？/, '取消')
  await user.looksUp('供应商', '匠心五金制品厂')
  await user.sees('总数：1件')
  await user.taps(cooker)
  await user.at(cooker).taps(/^[选录]?SN/)
  await user.sees('还没有录入序列号')
  for (let i = 1; i <= 9; i++) {
    // Odd numbers end with two Enters, even ones come at 65 ms a key; either way one scan has to
    // add exactly one number.
    await scans(user, `FH 10${i}`, i % 2 ? { enters: 2 } : { pace: 65 })
    await user.sees(`已录入${i}/个`)
    if (i === 3) await user.page.locator('.van-field:visible input').nth(1).tap()
    // With the focus on a delete button, the Enter of the next scan would remove FH 101 if it
    // reached the button.
    if (i === 6) await user.page.getByRole('button', { name: '删除FH 101' }).focus()
  }
  await user.taps('手动录入')
  await user.types(/^多SN用逗号/, 'FH 10')
  // FH 10 is typed but not yet added. The scan must neither mix with it nor drop it: nine, the
  // scanned one and the typed one make 11.
  await scans(user, 'FH 11')
  await user.taps('添加')
  await user.sees('已录入11/个')
  await user.taps('确定')
  expect(await user.at(cooker).countsPieces()).toBe(11)
  await user.taps('结算')
  await user.saves('保存并入库')

  await user.goesBack()
  await user.opens('应用', '销售')
  await user.taps('新增')
  await user.taps('选择商品')
  await user.picks(cooker, 2)
  await user.taps(/^已选/)
  await user.at(cooker).taps(/^[选录]?SN/)
  await user.sees('FH 109')
  // FH 10 comes twice and must stay ticked. FH 1 begins all eleven numbers but equals none, so it
  // is reported as unknown and two remain chosen.
  for (const code of ['FH 10', 'FH 105', 'FH 10', list[0].barCode, 'FH 1']) await scans(user, code)
  await user.sees('没有序列号FH 1', '已选2/个序列号')
  await user.taps('选好了')
  expect(await user.at(cooker).countsPieces()).toBe(2)
  // The barcode stands on the same box.
  await user.taps('结算')
  await user.answers('1件扫了没有录入', '返回')
})

/** A new shop that sells fourteen teas, and a hoodie in two sizes. */
async function teaShop() {
  const { owner, main } = await newOwner()
  const one = async (path: string) => (await main<{ list: Record<string, string>[] }>(path)).list[0]!
  const { warehouseId } = await one('Warehouse/PageQuery')
  const { unitId } = await one('Unit/PageQuery')
  const { classId } = await main<{ classId: string }>('ProductClass/RootQuery')
  const addsGoods = (productName: string, barCode: string, sizes: string[] = []) => {
    const specs = sizes.map(size => ({ specId: 'size', specValId: size, specValName: size, skuId: size }))
    const skuIds = sizes.length ? sizes : [barCode]
    // Goods without sizes get one SKU whose id is the barcode. For them `sizes.length` is 0, and
    // spreading 0 adds no fields.
    return main('Product/Save', {
      productName,
      productCode: barCode,
      classId,
      unitList: [{ unitId, isMain: 1, ratio: 1, barCode, salePrice: 10 }],
      skuList: skuIds.map(skuId => ({ skuId, upStatus: 1, salePrice: 10 })),
      initStockList: skuIds.map(skuId => ({ skuId, warehouseId, initStock: 5, initPrice: 1 })),
      ...(sizes.length && {
        skuOpen: 1,
        specList: [{ specId: 'size', specName: '尺码' }],
        specValList: specs,
        skuSepcValList: specs,
      }),
    })
  }
  // Thirteen digits each, ending in 10 to 23. The same number is in the name, so the code of 茶13
  // is at index 3; the queue test relies on that.
  const codes = Array.from({ length: 14 }, (_, i) => `69012345678${10 + i}`)
  for (const [i, code] of codes.entries()) await addsGoods(`茶${i + 10}`, code)
  const hoodie = '6909999999999'
  // Both sizes share one barcode, so a scan alone cannot tell which is meant.
  await addsGoods('连帽卫衣', hoodie, ['S', 'M'])
  return { owner, main, codes, hoodie }
}

test('twenty pieces at the till, and nobody looks at the phone: each is on the bill, or asked about on the way there', async () => {
  const { owner, codes, hoodie } = await teaShop()
  await owner.taps('零售开单')
  await owner.taps('扫码录入')
  await owner.sees('没有选择任何商品!')
  const [first, second, third, edited, ...others] = codes as [string, string, string, string, ...string[]]
  await scans(owner, first, { enters: 2 })
  await scans(owner, '6900000000007')
  await owner.sees('6900000000007')
  // The next two lookups fail; the teas scanned here still have to be among the 18 pieces counted
  // below.
  await owner.page.route(/SmartMatchSku/, call => call.abort(), { times: 2 })
  for (const code of [second, third]) await scans(owner, code, { pace: 65 })

  // Goods whose size has to be chosen, and whatever comes after them.
  for (const code of [hoodie, others[0]!, hoodie]) await scans(owner, code)
  // Counts the hoodie's scans only; the tea between them is not one of the two.
  await owner.sees('选择销售规格', '￥10.00/零售价', '已扫2件')
  for (const code of [hoodie, ...others.slice(1)]) await scans(owner, code, { enters: 2 })
  await owner.sees('已扫3件')
  // Two of three scanned hoodies get a size, so one stays open.
  await owner.at(/^M$/).adds(2)
  await owner.taps('选好了')
  await owner.sees('没有选择规格')

  // The cursor stands in the remark of a line.
  await owner.taps('茶10')
  await owner.types('输入备注', '送货')
  for (const code of [first, edited]) await scans(owner, code)
  await owner.sees('茶13 1个')
  expect(await owner.reads('输入备注')).toBe('送货')
  await owner.taps('确定')
  // A beep too many is put right there.
  await owner.taps('茶10')
  await scans(owner, first)
  await expect.poll(() => owner.countsPieces()).toBe(3)
  await owner.sets('出售数量', 2)
  await owner.taps('确定')

  await owner.taps('结算')
  // Open are the unknown code and the hoodie without a size.
  await owner.answers('2件扫了没有录入', '返回')
  await scans(owner, hoodie)
  await owner.at(/^S$/).adds()
  await owner.taps('选好了')
  await owner.page.getByRole('button', { name: '不录入6900000000007' }).click()
  await owner.noLongerSees('扫了没有录入')
  await owner.taps('结算')
  // Two of 茶10, one each of the other thirteen teas, two hoodies in M and one in S: 2 + 13 + 3.
  await owner.sees('总数18件')

  // So is each over the goods list; on a page of specifications after those that were counted there.
  await owner.taps('继续选择')
  await owner.searches('连帽卫衣')
  await owner.taps('选规格')
  await owner.at(/^M$/).adds()
  await scans(owner, first)
  await expect.poll(() => owner.at('茶10').countsPieces()).toBe(3)
  // The 18 from before, one more hoodie and one more 茶10.
  await owner.sees('总数：20')
  // The list stays with what was looked for or counted meanwhile.
  await owner.page.route(/SmartMatchSku/, call => setTimeout(() => call.continue(), 1000))
  await scans(owner, '6900000000007')
  await owner.searches('茶15')
  await owner.sees('没有此商品')
  expect(await owner.reads('名称/编号')).toBe('茶15')
  // Set up before the scan so that the answer cannot slip by; the piece is added while the lookup
  // is still held back.
  const answer = owner.page.waitForResponse(/SmartMatchSku/)
  await scans(owner, '6900000000008')
  await owner.at('茶15').adds()
  await answer
  await owner.sees('没有此商品', '总数：21')
  expect(await owner.reads('名称/编号')).toBe('茶15')
})

test('a queue at the till, and a bad network: what each customer has in his bag is on his bill, once', async () => {
  const { owner, main, codes } = await teaShop()
  let answers = 0
  await owner.page.route(/SmartMatchSku/, async call => {
    // Lookups 3, 6, 9 and so on are lost, and only after the same three seconds as the others
    // take.
    const isLost = ++answers % 3 === 0
    await new Promise(resolve => setTimeout(resolve, 3000))
    await (isLost ? call.abort() : call.continue())
  })
  await owner.page.route(/Sale\/Save|CheckBarCodeRepeat/, call => setTimeout(() => call.continue(), 1000))
  // Each bag holds three pieces, which the total before saving relies on.
  const bags = [
    { 茶10: 2, 茶11: 1 },
    { 茶12: 1, 茶10: 1, 茶13: 1 },
  ]
  for (const bag of bags) {
    // Whoever begins before the bill is open looks for stock, but not over the bill.
    await scans(owner, codes[0]!)
    await owner.taps('零售开单')
    await owner.sees('散客')
    for (const [name, count] of Object.entries(bag))
      for (let i = 0; i < count; i++) await scans(owner, codes[Number(name.slice(1)) - 10]!)
    // Who saves before all of it was found is asked.
    await owner.taps('保存')
    await owner.answers('1件扫了没有录入', '返回')
    await owner.sees('总数3件')
    await owner.taps('代入应收')
    await owner.taps('保存')
    // The next customer lays down his goods.
    await scans(owner, codes[5]!)
    // Saving is held for a second, so this scan falls into it; the piece must not get onto the
    // bill being saved.
    await owner.answers('1件扫了没有录入', '知道了')
    await owner.goesBack()
  }
  const { list } = await main<{ list: { saleId: string }[] }>('Sale/PageQuery')
  const billed = list.map(async ({ saleId }) => {
    const { sysSaleDetailList: lines } = await main<{
      sysSaleDetailList: { productName: string; saleCount: number }[]
    }>('Sale/Detail', { saleId })
    // Should a tea stand on two lines, the later one would overwrite the earlier and the count
    // would come out too low, so the comparison also demands one line per tea.
    return Object.fromEntries(lines.map(({ productName, saleCount }) => [productName, saleCount]))
  })
  // The sales are listed newest first, the bags in the order they were served. A bill saved twice
  // would make the lists differ in length.
  expect((await Promise.all(billed)).reverse()).toEqual(bags)
})
