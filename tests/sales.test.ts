/*
 * Walks through the sales pages: writing a bill, finding it again, stocking out, voiding, copying
 * and selling at the counter. Where a setting or a default has to differ from the sample, the test
 * starts the service itself, changes it directly, and only then opens the app on it. The other
 * tests take what aUser() gives them. Much of the checking concerns the list: which filters it
 * sends, what it shows after each step, and where the way back leads.
 */
import { expect, test } from 'vitest'
import { ask, startService } from './app'
import { aUser } from './user'

test('a sale is written, found where goods wait, stocked out, and made void; the list follows each step', async () => {
  const service = await startService()
  const main = await ask(service)
  await main('AppParam/Save', { paramCode: 'ShowResults', paramStatus: 0 })
  const user = await aUser({ service })

  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.picks('铅笔 HB')
  await user.taps('已选')
  await user.taps('结算')
  await user.taps('代入应收')
  // Big photos take a while to be made smaller, and nobody waits for that.
  await user.page.evaluate(() => {
    // Keeps the browser's own function, so that the replacement can call it after a second without
    // calling itself. Saving then starts while the photos are still in work.
    const open = createImageBitmap
    window.createImageBitmap = async (photo: ImageBitmapSource) => {
      await new Promise(resolve => setTimeout(resolve, 1000))
      return open(photo)
    }
  })
  await user.picksPhotos('添加图片', 3)
  await user.taps('保存')
  await user.taps('下次不在跳转此页面')
  await user.sees('修改成功')
  await user.taps('再来一单')
  await user.sees('选择商品')
  await user.goesBack()

  // Asks for one row, which has to be the sale just saved; its code finds it in the list from here
  // on.
  const [sale] = (await main<{ list: { saleCode: string }[] }>('Sale/PageQuery', { pageSize: 1 })).list
  const code = sale!.saleCode
  await user.chooses('默认', '待出库')
  await user.taps(code)
  // The third photo on the saved bill shows that saving did not lose those still in work.
  await user.page.getByAltText('图片3').filter({ visible: true }).waitFor()
  await user.taps('出库')
  await user.sees('出库成功！')
  await user.noLongerSees(/^出库$/)
  await user.goesBack()
  // Now that the goods have left, the bill no longer fits the filter 待出库, and the list must have
  // noticed on the way back.
  await user.noLongerSees(code)

  await user.chooses('待出库', '默认')
  await user.taps(code)
  await user.taps('作废')
  await user.confirms('作废')
  await user.sees('已作废')
  await user.goesBack()
  await user.noLongerSees(code)
  await user.chooses('默认', '已作废')
  await user.at(code).sees('已作废')
  await user.at(code).noLongerSees('待出库')
  await user.goesBack()
  // One step back from the list reaches the home tab, whatever was opened in between.
  await user.sees('首页')
})

test('a keyword looks through what menus and panel hid, not through other days; a closed calendar changes nothing', async () => {
  const user = await aUser()
  await user.taps('销售[待出]')
  await user.sees('待出库')

  // Holds the body of the latest list query. The polls read it through a function, so they see
  // each newer request.
  let asked: Record<string, unknown> = {}
  user.page.on('request', request => {
    if (request.url().endsWith('Sale/PageQuery')) asked = request.postDataJSON()
  })
  await user.chooses('所有', '本月')
  await expect.poll(() => asked.busiDateStart).toMatch(/-01$/)
  const { busiDateStart } = asked
  await user.chooses('本月', '自定义')
  await user.sees('选择日期')
  // The arrows stay under the thumb, however many weeks a month has.
  const lastMonth = user.page.locator('.van-calendar__header-action:visible').nth(1)
  // A set keeps equal heights once, so a single entry after twelve months means that the arrow
  // never moved.
  const heights = new Set<number>()
  for (let month = 0; month < 12; month++) {
    await lastMonth.click()
    heights.add((await lastMonth.boundingBox())!.y)
  }
  expect(heights.size).toBe(1)
  await user.goesBack()
  // Still the filters from before the calendar was opened: closing it may not alter the query.
  expect(asked).toMatchObject({ busiDateStart, outStatus: 0, searchType: 2 })

  await user.taps('筛选')
  await user.chooses('仓库', '江湾二号仓')
  await user.taps('查询')
  // The panel's query keeps the month and adds the warehouse, but the preset outStatus of 0 is
  // gone.
  await expect
    .poll(() => asked)
    .toMatchObject({ busiDateStart, warehouseId: expect.stringMatching(/./), outStatus: '' })

  await user.searches('没有这样的单据')
  await user.sees('没有找到“没有这样的单据”')
  // A keyword drops the warehouse yet keeps the start of the month. The message above must come
  // first, as it shows that the search has been answered.
  expect(asked).toMatchObject({ searchType: 1, searchKey: '没有这样的单据', busiDateStart })
  expect(asked.warehouseId).toBeFalsy()
})

test('a seller who may not see others’ sales finds her own alone, and cannot make them void', async () => {
  const user = await aUser({ as: '13800000002' })
  // Not awaited here, so that the wait is already running when the tap sends the request.
  const reply = user.page.waitForResponse(/Sale\/PageQuery$/)
  await user.taps('销售')
  const { list } = (await (await reply).json()).returnData as {
    list: { saleCode: string; busiUserName: string }[]
  }
  // The set reduces the sellers to distinct names. An empty list would fail too, so this also
  // proves that she has sales.
  expect(new Set(list.map(sale => sale.busiUserName))).toEqual(new Set(['李晓燕']))
  await user.taps(list[0]!.saleCode)
  await user.taps('作废')
  await user.sees('无此操作权限')
})

test('a copy leaves from the warehouse of the copied bill and is paid into its account, unless that was stopped', async () => {
  const service = await startService()
  const main = await ask(service)
  // New defaults for warehouse and account, so that a copy which took the defaults would differ
  // from the copied bill.
  await main('Warehouse/Save', { warehouseCode: '9', warehouseName: '新仓', isDefault: 1 })
  await main('Account/Save', { accountCode: '9', accountName: '新账户', isDefault: 1 })
  const user = await aUser({ service })
  const copies = async (account: string) => {
    await user.opens('应用', '销售')
    await user.taps('刘姐煎饼')
    await user.taps('复制')
    await user.at('结算账户').sees(account)
    await user.at('出库仓库').sees('江湾一号仓')
  }
  await copies('现金')
  await user.taps('编辑已选商品')
  await user.sees(/库存\s*\d/)
  await user.taps('结算')
  await user.goesBack()
  // Leaves the copy unsaved, so the second call starts from the same bill.
  await user.confirms('继续退出')

  const { list } = await main<{ list: { accountId: string; accountName: string }[] }>('Account/PageQuery')
  const { accountId } = list.find(({ accountName }) => accountName === '现金')!
  // Status 1 stops the account. The copy then asks for one, and does not quietly fall back on the
  // new default.
  await main('Account/Update', { accountId, status: 1 })
  await copies('选择结算账户')
})

test('bill after bill at the counter leaves one list open; the bill after a corrected one has retail prices, too', async () => {
  const user = await aUser()
  const sells = async () => {
    await user.taps('选择商品')
    await user.picks('铅笔 HB')
    await user.taps('已选')
    await user.taps('结算')
    await user.taps('代入应收')
    await user.saves()
  }
  await user.taps('零售开单')
  await sells()
  await user.taps('新增')
  await sells()
  // A single step back after two bills reaches the home tab, so the second did not open another
  // list on top of the first.
  await user.goesBack()
  await user.sees('新手向导')

  await user.taps('零售开单')
  await sells()
  await user.taps('散客')
  await user.taps('作废')
  await user.confirms('作废')
  await user.taps('复制')
  // The customer has gone with the goods: none of its keys leaves them waiting.
  const keys = user.page.getByRole('button', { name: /^保存/ }).filter({ visible: true })
  await expect.poll(() => keys.allInnerTexts()).toEqual(['保存并出库'])
  await user.saves('保存并出库')
  await user.taps('新增')
  await user.sees('零售开单')
})
