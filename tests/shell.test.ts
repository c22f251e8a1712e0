import type { Locator } from 'playwright-core'
import { expect, test, vi } from 'vitest'
import { openApp, signIn } from './app'
import { holdBeforeCamera } from './camera'
import { onAndroid } from './phone'
import { putFinger } from './touch'
import { aUser } from './user'

test('back closes what lies on top, then the page, and on a tab the phone leaves the app', async () => {
  const { page, service } = await openApp()
  const { asked, pressBackKey } = await onAndroid(page)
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
  await messages.click()
  await messages.waitFor({ state: 'hidden' })
  await page.goBack()
  await messages.waitFor()
  await page.goBack()
  await page.waitForURL('about:blank')
})

test('pages that do not arrive are told, and open by themselves', async () => {
  const { page, service } = await openApp()
  await page.route(/assets\/routes/, call => call.abort())
  await page.reload()
  const home = signIn(page, service.account)
  await page.getByText('页面打不开，正在重试，请检查网络').waitFor()
  await page.unroute(/assets\/routes/)
  await home
})

test('the camera looks up the goods held before it, and a code can be typed instead', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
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
  void user.page.evaluate(() => location.reload())
  const question = await asked
  expect(question.type()).toBe('beforeunload')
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
    const seen = () =>
      hosts.evaluateAll(all => all.map(host => [host.getBoundingClientRect().left, host.textContent]))
    await expect.poll(seen).toEqual([[0, expect.stringContaining(title)]])
  }

  await user.taps('3.销售')
  await rests('销售单')
  await user.taps('客户')
  await rests('选择客户')

  const hesitant = await putFinger(page, 4, 500)
  await hesitant.goes(60, 200, 300)
  await expect.poll(async () => (await hosts.last().boundingBox())!.x).toBeGreaterThan(250)
  expect(await hosts.count()).toBe(2)
  await hesitant.goes(200, 60, 20)
  await hesitant.lifts()
  await rests('选择客户')
  const sure = await putFinger(page, 4, 500)
  await sure.goes(60, 200, 300)
  await sure.lifts()
  await rests('销售单')

  await user.tapsTwice('客户')
  await user.sees('选择客户') // on its way in
  await user.goesBack()
  await rests('销售单')
})

test('each tap on the back arrow goes back a page, however quickly they come', async () => {
  const user = await aUser({ moves: true })
  await user.taps('3.销售')
  await user.taps('客户')
  await user.page.getByRole('button', { name: '新增' }).filter({ visible: true }).click()
  await user.sees('新增客户')
  await user.page.waitForTimeout(400) // until the page lies still
  for (let taps = 0; taps < 3; taps++) {
    await user.page.touchscreen.tap(20, 22)
    await user.page.waitForTimeout(100)
  }
  await user.sees('新手向导')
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
  await user.sees('零售开单', '总数1件')
})

test('wherever a thumb touches a row of a form, it reaches the field of that row', async () => {
  const { page, ...user } = await aUser()
  await user.opens('应用', '客户')
  await user.taps('新增')
  const names = page.getByPlaceholder(/^填写/).filter({ visible: true })
  await names.first().waitFor()
  const missed: string[] = []
  for (const field of await names.all()) {
    const row = field.locator('xpath=ancestor::*[contains(@class, "van-cell ")][1]')
    await row.scrollIntoViewIfNeeded()
    const { x, y, width, height } = (await row.boundingBox())!
    const places = { top: [0.8, 0.08], bottom: [0.8, 0.92], caption: [0.05, 0.5], end: [0.98, 0.5] }
    for (const [place, [across, down]] of Object.entries(places)) {
      await page.evaluate(() => (document.activeElement as HTMLElement).blur())
      await page.waitForTimeout(400) // or it would be a double tap
      const thumb = await putFinger(page, x + width * across!, y + height * down!)
      await thumb.lifts()
      const isReached = () => field.evaluate(node => node === document.activeElement)
      await vi.waitUntil(isReached, { timeout: 2000 }).catch(async () => {
        missed.push(`${await field.getAttribute('placeholder')}: ${place}`)
      })
    }
  }
  expect(missed).toEqual([])
})

test('a first tap selects what was looked for, a second one sets the cursor; words outlive the tap beside their sheet', async () => {
  const user = await aUser()
  const taps = async (...place: [number, number]) => {
    await user.page.touchscreen.tap(...place)
    await user.page.waitForTimeout(400) // or it would be a double tap
  }
  await user.opens('我的', '角色权限', '新增角色')
  const name = user.page.getByPlaceholder('角色名称')
  await name.fill('夜班')
  await taps(200, 100)
  expect(await name.inputValue()).toBe('夜班')
  await taps(200, 100)
  await name.waitFor({ state: 'hidden' })
  await user.goesBack()

  await user.opens('应用', '客户')
  await user.searches('138')
  const search = user.page.getByRole('searchbox').filter({ visible: true })
  const { x, y, height } = (await search.boundingBox())!
  const selected = () =>
    search.evaluate((field: HTMLInputElement) => [field.selectionStart, field.selectionEnd])
  await taps(x + 2, y + height / 2)
  expect(await selected()).toEqual([0, 3])
  await taps(x + 2, y + height / 2)
  expect(await selected()).toEqual([0, 0])
  // The × comes up under a thumb at the right end.
  await search.blur()
  await taps(x + (await search.boundingBox())!.width - 10, y + height / 2)
  expect(await selected()).toEqual([0, 3])

  // A mouse that slips marks no single digit, wherever between them it is pressed.
  const { mouse } = user.page
  for (const start of [2, 5, 8, 11]) {
    await search.blur()
    await mouse.move(x + start, y + height / 2)
    await mouse.down()
    await mouse.move(x + start + 3, y + height / 2)
    await mouse.up()
    expect(await selected()).toEqual([0, 3])
  }
})

test('quick thumbs that go by the captions have each price as they typed it last', async () => {
  const { page, ...user } = await aUser()
  await user.opens('商品', '添加商品')
  const price = (name: string) => page.getByPlaceholder(`输入${name}`)
  await price('零售价').waitFor()
  for (const [name, figure] of [
    ['零售价', '13.5'],
    ['批发价', '12.5'],
    ['零售价', '14.5'],
    ['批发价', '11.55'],
  ] as const) {
    await page.getByText(name, { exact: true }).tap()
    await page.keyboard.type(figure, { delay: 90 })
  }
  await page.getByText('零售价', { exact: true }).tap()
  expect([await price('零售价').inputValue(), await price('批发价').inputValue()]).toEqual(['14.50', '11.55'])
})

test('a figure is meant as it was typed, by mouse and with a Chinese keyboard; a text keeps the blank before its next word', async () => {
  const { page, ...user } = await aUser()
  const { keyboard } = page
  const inputMethod = await page.context().newCDPSession(page)
  await user.opens('商品', '添加商品')
  const price = page.getByPlaceholder('输入零售价')
  const marked = () =>
    price.evaluate(({ value, selectionStart, selectionEnd }: HTMLInputElement) =>
      value.slice(selectionStart!, selectionEnd!),
    )
  const place = { x: 20, y: 10 }
  await price.click({ position: place })
  await keyboard.type('125', { delay: 60 })
  await price.click({ position: place, button: 'right' })
  expect(await marked()).toBe('125')
  for (const button of ['left', 'right', 'left'] as const) {
    await page.mouse.click(195, 25) // beside all fields
    await price.click({ position: place, button })
    expect(await marked()).toBe('125.00')
  }

  await price.pressSequentially('125', { delay: 60 })
  await keyboard.press('ArrowLeft')
  await inputMethod.send('Input.imeSetComposition', { text: '。', selectionStart: 1, selectionEnd: 1 })
  await inputMethod.send('Input.insertText', { text: '。' })
  await inputMethod.send('Input.insertText', { text: '７' })
  await price.blur()
  expect(await price.inputValue()).toBe('12.75')

  // As the app itself shows a count, or as a contact of an iPhone has its number; and what may not be guessed.
  const left = async (field: Locator, pasted: string) => {
    await field.selectText()
    await keyboard.insertText(pasted)
    await field.blur()
    return field.inputValue()
  }
  expect(await left(price, ' 1,234,567.5')).toBe('1234567.50')
  expect(await left(price, '12,5')).toBe('12,5')
  await price.selectText()
  await keyboard.type('12 50', { delay: 60 })
  await keyboard.press('Tab')
  expect(await price.inputValue()).toBe('12 50')
  const code = page.getByPlaceholder(/条形码/).first()
  expect(await left(code, '\u202d LOT 2026A \u202c')).toBe('LOT 2026A')

  const name = page.getByPlaceholder('输入名称')
  await name.pressSequentially('iPhone 15')
  for (const key of ['Backspace', 'Backspace', '1', '6']) {
    await keyboard.press(key)
    await page.waitForTimeout(250) // while he looks at it
  }
  expect(await name.inputValue()).toBe('iPhone 16')
})

test('a list stays where it was left for a record, also when that was changed, and begins at its top once it is narrowed', async () => {
  const user = await aUser()
  const list = user.page.locator('.page-main:visible').last()
  const place = () => list.evaluate(({ scrollTop }) => scrollTop)
  /** Down to rows that come with a further page. */
  const scrolls = (far = 2000) =>
    expect
      .poll(async () => {
        await list.evaluate(element => element.scrollTo(0, element.scrollHeight))
        return place()
      })
      .toBeGreaterThan(far)

  await user.opens('应用', '销售')
  await scrolls(5000)
  const left = await place()
  await user.page.touchscreen.tap(200, 400)
  await user.sees('销售单详情')
  await user.goesBack()
  await user.sees('销售历史')
  expect(await place()).toBe(left)
  await user.page.touchscreen.tap(200, 400)
  const bill = await user.reads('单号')
  await user.taps('修改')
  await user.types('整单备注', '周五再送')
  await user.saves()
  const answer = user.page.waitForResponse(/Sale\/PageQuery/)
  await user.page.route(/Sale\/PageQuery/, call => setTimeout(() => call.continue(), 500), { times: 2 })
  await user.goesBack()
  await answer
  await user.page.touchscreen.tap(200, 400)
  expect(await user.reads('单号')).toBe(bill)
  await user.goesBack()
  await user.chooses('所有', '近7天')
  await expect.poll(place).toBe(0)

  await user.taps('新增')
  await user.taps('选择商品')
  await user.sees('全部商品')
  await scrolls()
  await user.taps('休闲食品')
  await expect.poll(place).toBe(0)
})
