/*
 * Tests what surrounds the single pages: the back key and the browser's history, loading of pages,
 * the camera with its permission, the warning before a reload, and the movement between pages.
 * Some tests run in a plain browser, others put a simulated Android beneath the page, which
 * records the native calls and can press the back key. Several wait for an event or request that
 * is set up before the tap that causes it.
 */
import { expect, test, vi } from 'vitest'
import { openApp, signIn } from './app'
import { holdBeforeCamera } from './camera'
import { onAndroid } from './phone'
import { putFinger } from './touch'
import { aUser, userOf } from './user'

test('back closes what lies on top, then the page, and on a tab the phone leaves the app', async () => {
  const { page, service } = await openApp()
  const { asked, pressBackKey } = await onAndroid(page)
  // Counts how often the app has asked the phone to put it in the background; it must stay 0 as
  // long as back still has something to close.
  const leavings = () => asked.filter(call => call === 'App.minimizeApp').length

  await page.getByText('手动注册').click()
  await page.getByText('已有账号返回').waitFor()
  await pressBackKey()
  await page.getByText('找回密码').waitFor()
  expect(leavings()).toBe(0)

  await signIn(page, service.account)
  await page.getByRole('tab', { name: '我的' }).click()
  await page.getByText('系统重置').click()
  await page.getByPlaceholder('填写登录密码').waitFor()
  await pressBackKey()
  await page.getByPlaceholder('填写登录密码').waitFor({ state: 'hidden' })
  expect(leavings()).toBe(0)
  // The popup is gone and a tab has no page beneath it, so this second press is the one that
  // leaves.
  await pressBackKey()
  await expect.poll(leavings).toBe(1)
})

test('in a browser back closes a popup over a tab, and after a reload leads to no page that is gone', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
  const aboutReset = page.getByPlaceholder('填写登录密码')
  await page.getByRole('tab', { name: '我的' }).click()
  await page.getByText('系统重置').click()
  await aboutReset.waitFor()
  await page.goBack()
  await aboutReset.waitFor({ state: 'hidden' })

  const messages = page.getByRole('button', { name: '消息' })
  await page.getByRole('tab', { name: '首页' }).click()
  await messages.click()
  await messages.waitFor({ state: 'hidden' })
  await page.reload()
  // The history goes back to the tab a moment after the page, faster than anybody taps.
  await page.waitForFunction(() => history.state?.depth === 1)
  await messages.click()
  await messages.waitFor({ state: 'hidden' })
  await userOf(page, service).goesBack()
  await messages.waitFor()
  // One step further must already leave the app for the blank page the browser began with; an
  // entry left over from before the reload would hold it here.
  await page.goBack()
  await page.waitForURL('about:blank')
})

test('pages that do not arrive are told, and open by themselves', async () => {
  const { page, service } = await openApp()
  await page.route(/assets\/routes/, call => call.abort())
  await page.reload()
  // Signing in is not awaited yet, since it cannot finish while the pages are missing. It is
  // awaited at the end, without another tap, which shows that the app tried again by itself.
  const home = signIn(page, service.account)
  await page.getByText('页面打不开，正在重试，请检查网络').waitFor()
  await page.unroute(/assets\/routes/)
  await home
})

test('the camera looks up the goods held before it, and a code can be typed instead', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
  // Catches only requests sent after it is called. It is therefore called before the tap, and its
  // promise is awaited afterwards.
  const lookedUp = async () =>
    (await page.waitForRequest(/CheckBarCodeRepeat/)).postDataJSON() as { barCode: string }

  holdBeforeCamera('6901234567892')
  const scanned = lookedUp()
  await page.getByLabel('扫码').click()
  expect(await scanned).toMatchObject({ barCode: '6901234567892' })

  holdBeforeCamera()
  const typed = lookedUp()
  await page.getByLabel('扫码').click()
  await page.getByPlaceholder('手动输入条码').fill('A-17')
  await page.getByRole('button', { name: '确定' }).click()
  expect(await typed).toMatchObject({ barCode: 'A-17' })

  // As the shop's own label has it, and with the keyboard's own key.
  await page.getByLabel('扫码').click()
  await page.getByPlaceholder('手动输入条码').tap()
  await page.keyboard.type('0011', { delay: 150 }) // no hand scanner is as slow
  await page.keyboard.press('Enter')
  await page.getByText('SP0011', { exact: true }).waitFor()
})

test('Android users read why the camera is needed while they are asked, and where to change a final no', async () => {
  const { page, service } = await openApp()
  // Each request for the camera leaves here the function that answers it, so the test decides when
  // and how the phone replies.
  const questions: ((state: string) => void)[] = []
  await onAndroid(page, {
    'Camera.checkPermissions': () => ({ camera: 'prompt' }),
    'Camera.requestPermissions': () => new Promise(resolve => questions.push(camera => resolve({ camera }))),
  })
  await signIn(page, service.account)
  const explanation = page.getByText('摄像头权限使用说明')
  const askedToScan = async () => {
    await page.getByLabel('扫码').click()
    await explanation.waitFor()
    // The explanation was seen before the answer is fetched, so it is on the screen while the
    // question is still open. An empty list pops undefined, and waitUntil goes on trying until the
    // request has arrived.
    return vi.waitUntil(() => questions.pop())
  }

  const refuse = await askedToScan()
  refuse('denied')
  await page.getByRole('button', { name: '知道了' }).click()
  await explanation.waitFor({ state: 'hidden' })
  expect(await page.getByPlaceholder('手动输入条码').count()).toBe(0)

  const allow = await askedToScan()
  allow('granted')
  await page.getByPlaceholder('手动输入条码').waitFor()
  expect(await explanation.count()).toBe(0)
})

test('a reload asks before it drops goods that were picked', async () => {
  const user = await aUser()
  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.picks('铅笔 HB')
  const asked = user.page.waitForEvent('dialog')
  // The reload is held up by the browser's question, so waiting for this call here would block the
  // test before it could answer.
  void user.page.evaluate(() => location.reload())
  const question = await asked
  expect(question.type()).toBe('beforeunload')
  // Dismissing means staying, and the picked goods must still be there.
  await question.dismiss()
  await user.taps('已选')
  await user.sees('铅笔 HB')
})

test('pages that move end where they belong, however hastily one goes on, back or half-way back', async () => {
  const user = await aUser({ moves: true })
  const { page } = user
  const hosts = page.locator('.page-host:visible')
  /** One page alone is on the screen, and lies straight. */
  const rests = async (title: string) => {
    await hosts.getByText(title, { exact: true }).first().waitFor()
    // Gives left edge and text of each visible page. Comparing with a list of one entry at 0 fails
    // while two pages are visible or one is still shifted, and polling waits out the movement.
    const seen = () =>
      hosts.evaluateAll(all => all.map(host => [host.getBoundingClientRect().left, host.textContent]))
    await expect.poll(seen).toEqual([[0, expect.stringContaining(title)]])
  }

  await user.taps('3.销售')
  await rests('销售单')
  await user.taps('客户')
  await rests('选择客户')

  // The finger starts at the left edge, pulls the page beyond 250 so that the one beneath shows,
  // then returns to 20 before lifting: the page must fall back into place.
  const hesitant = await putFinger(page, 4, 500)
  await hesitant.goes(60, 200, 300)
  await expect.poll(async () => (await hosts.last().boundingBox())!.x).toBeGreaterThan(250)
  expect(await hosts.count()).toBe(2)
  await hesitant.goes(200, 60, 20)
  await hesitant.lifts()
  await rests('选择客户')
  // Lifted at 300, the same pull goes back to the sale.
  const sure = await putFinger(page, 4, 500)
  await sure.goes(60, 200, 300)
  await sure.lifts()
  await rests('销售单')

  // Two quick taps may open the customers just once, since a single step back, made during the
  // movement, has to end at the sale.
  await user.tapsTwice('客户')
  await user.sees('选择客户') // on its way in
  await user.goesBack()
  await rests('销售单')
})

test('back on a question closes it and takes neither way', async () => {
  const user = await aUser()
  await user.taps('零售开单')
  await user.taps('选择商品')
  await user.picks('清岚饮用天然水 350ml', { 瓶: 1 })
  await user.taps('已选')
  await user.taps('结算')
  await user.taps('代入应收')
  await user.taps('保存')
  await user.sees(/^部分商品未选批次/)
  await user.goesBack()
  await user.noLongerSees(/^部分商品未选批次/)
  // The form is still open with its one piece: it was neither saved nor left.
  await user.sees('零售开单', '总数1件')
})
