/*
 * Puts quick, repeated and badly aimed touches to the app and checks that none does more, or less,
 * than was meant. Touches come from putFinger and tapQuickly where their place or time matters,
 * and from the user's own methods elsewhere. Where something must not happen, the test waits a
 * while before it looks, as a late effect would otherwise go unnoticed.
 */
import { expect, test, vi } from 'vitest'
import { canBeTapped, putFinger, tapQuickly } from './touch'
import { aUser } from './user'

const wok = '不粘炒锅 28cm'

test('each tap on the back arrow goes back a page, however quickly they come', async () => {
  const user = await aUser({ moves: true })
  await user.taps('3.销售')
  await user.taps('客户')
  await user.page.getByRole('button', { name: '新增' }).filter({ visible: true }).click()
  await user.sees('新增客户')
  await user.page.waitForTimeout(400) // until the page lies still
  // Three pages were opened from the home tab: the sale, the customers and the new customer. Three
  // taps must therefore lead right back to it; one lost tap would leave the sale showing.
  for (let taps = 0; taps < 3; taps++) {
    await user.page.touchscreen.tap(20, 22)
    await user.page.waitForTimeout(100)
  }
  await user.sees('新手向导')
})

test('who goes back and at once taps what lies just below the arrow is heard there', async () => {
  const user = await aUser()
  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.sees('选择销售商品')
  // putFinger takes seconds. The second touch is stamped a quarter of a second after the first,
  // however long the wait for 销售单 really took.
  const now = Date.now() / 1000
  const arrow = await putFinger(user.page, 22, 32, now)
  await arrow.lifts()
  await user.sees('销售单')
  const row = await putFinger(user.page, 40, 62, now + 0.25)
  await row.lifts()
  await user.sees('选择客户')
})

test('thumbs that tap three times open the form of a bill, and save nothing that nobody has seen', async () => {
  const user = await aUser()
  const saved: string[] = []
  // Listens from the start, so that a request set off by a stray tap at any later step is caught.
  user.page.on('request', call => /Outstorage\/Save/.test(call.url()) && saved.push(call.url()))
  await user.opens('应用', '其他出库')
  await user.taps('新增')
  await user.taps('选择商品')
  await user.picks(wok)
  await user.tapsThrice('选好了')
  await user.sees('出库总数')
  await user.taps('业务日期')
  // The first tap closes the date sheet; the other two land on whatever lies beneath and must not
  // save the bill.
  await user.tapsThrice('确定')
  await user.page.waitForTimeout(500)
  expect(saved).toEqual([])
  await user.saves()
  // Exactly one call now also proves that the listener would have caught an earlier one.
  expect(saved).toHaveLength(1)
})

test('a double tap that opens a cart leaves the count that lies below it alone', async () => {
  const user = await aUser()
  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.picks(wok, 10)
  await user.taps('已选')
  await user.taps('结算')
  const key = user.page.getByText('编辑已选商品')
  await canBeTapped(key)
  // Measured only when nothing covers the key, since the taps below go to bare coordinates.
  const { x, y, width } = (await key.boundingBox())!
  const taps = (times: number) => tapQuickly(user.page, times, x + width / 2, y + 10)
  const count = user.page.getByRole('spinbutton').filter({ visible: true })
  // The second of these taps comes when the cart is open and the count lies under the thumb. It
  // must not enter the field, so the 8 typed next changes nothing.
  await taps(2)
  await user.page.keyboard.type('8')
  expect(await count.inputValue()).toBe('10')
  await user.page.waitForTimeout(400) // or it would be a triple tap
  // A single tap does enter the field and selects the 10, so 8 replaces it instead of being added
  // to it.
  await taps(1)
  await user.page.keyboard.type('8')
  expect(await count.inputValue()).toBe('8')
})

test('each question about a bill has an answer of its own, and what is paid is filled in once', async () => {
  const user = await aUser()
  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.picks('清岚饮用天然水 350ml', { 瓶: 1 })
  await user.taps('已选')
  await user.taps('结算')
  await user.tapsThrice('代入应收')
  expect(await user.counts('实收')).toBeGreaterThan(0)
  // Far more than the bill comes to, so that saving asks about the change.
  await user.types('实收', 1000)
  await user.taps('保存')
  // The spare taps must not answer the question about batches that comes next, or it would be gone
  // before it is looked for.
  await user.tapsThrice('找零并保存')
  await user.answers('部分商品未选批次，是否继续保存？', '继续保存')
  await user.sees('保存成功')
})

test('who takes the last piece out and taps once more has no line opened', async () => {
  const user = await aUser()
  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.picks(wok, 2)
  await user.opensCart()
  // Measured once, before tapping: two pieces need two taps, and the other two strike the same
  // spot when the line has gone.
  const { x, y } = (await user.page.getByLabel('减少').filter({ visible: true }).boundingBox())!
  await tapQuickly(user.page, 4, x + 22, y + 22)
  await user.page.waitForTimeout(500)
  expect(await user.page.getByText('编辑商品').isVisible()).toBe(false)
})

test('wherever a thumb touches a row of a form, it reaches the field of that row', async () => {
  const { page, ...user } = await aUser()
  await user.opens('应用', '客户')
  await user.taps('新增')
  const names = page.getByPlaceholder(/^填写/).filter({ visible: true })
  // all() does not wait, so without this the loop could run over no fields and pass.
  await names.first().waitFor()
  const missed: string[] = []
  for (const field of await names.all()) {
    // The blank after van-cell keeps out inner parts such as van-cell__value; [1] takes the
    // nearest ancestor that fits.
    const row = field.locator('xpath=ancestor::*[contains(@class, "van-cell ")][1]')
    await row.scrollIntoViewIfNeeded()
    const { x, y, width, height } = (await row.boundingBox())!
    // Shares of the row's width and height: in a row 300 wide and 50 high, top is 240 across and 4
    // down.
    const places = { top: [0.8, 0.08], bottom: [0.8, 0.92], caption: [0.05, 0.5], end: [0.98, 0.5] }
    for (const [place, [across, down]] of Object.entries(places)) {
      // Takes the focus away, or a field reached from the place before would count as reached
      // again.
      await page.evaluate(() => (document.activeElement as HTMLElement).blur())
      await page.waitForTimeout(400) // or it would be a double tap
      const thumb = await putFinger(page, x + width * across!, y + height * down!)
      await thumb.lifts()
      const isReached = () => field.evaluate(node => node === document.activeElement)
      // A miss is noted, not thrown, so one run names all the places that fail.
      await vi.waitUntil(isReached, { timeout: 2000 }).catch(async () => {
        missed.push(`${await field.getAttribute('placeholder')}: ${place}`)
      })
    }
  }
  expect(missed).toEqual([])
})
