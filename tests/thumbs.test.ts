/*
 * Covers touches that come too often, the Enter key after a touch, and lists that are pulled or
 * scrolled. Requests are watched on the page itself, to prove that one was sent or that none was.
 * A watcher is set up before the step that should set off its request, since it hears only what
 * comes after it.
 */
import { expect, test } from 'vitest'
import { putFinger, tapQuickly } from './touch'
import { aUser } from './user'

const wok = '不粘炒锅 28cm'

test('thumbs that tap three times open the form of a bill, and save nothing that nobody has seen', async () => {
  const user = await aUser()
  const saved: string[] = []
  user.page.on('request', call => /Outstorage\/Save/.test(call.url()) && saved.push(call.url()))
  await user.opens('应用', '其他出库')
  await user.taps('新增')
  await user.taps('选择商品')
  await user.picks(wok)
  await user.tapsThrice('选好了')
  // By now the two spare taps have gone to the form that just opened; seeing its total shows that
  // they did not lead away from it.
  await user.sees('出库总数')
  await user.taps('业务日期')
  await user.tapsThrice('确定')
  await user.page.waitForTimeout(500)
  expect(saved).toEqual([])
  await user.saves()
  expect(saved).toHaveLength(1)
})

test('who takes the last piece out and taps once more has no line opened', async () => {
  const user = await aUser()
  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.picks(wok, 2)
  await user.opensCart()
  const { x, y } = (await user.page.getByLabel('减少').filter({ visible: true }).boundingBox())!
  // Four taps against two pieces, at the middle of a button taken to be 44 wide and high.
  await tapQuickly(user.page, 4, x + 22, y + 22)
  await user.page.waitForTimeout(500)
  expect(await user.page.getByText('编辑商品').isVisible()).toBe(false)
})

test('Enter sends what was typed, whatever a finger touched before', async () => {
  const user = await aUser()
  const { page } = user
  await user.opens('应用', '客户')
  await user.taps('筛选')
  await page.getByPlaceholder('请输入地址').tap()
  await page.keyboard.insertText('菜场')
  // Not awaited yet: the promise has to listen before Enter is pressed.
  const asked = page.waitForRequest(/Custom\/PageQuery/)
  await page.keyboard.press('Enter')
  expect((await asked).postData()).toContain('菜场')

  await user.taps('新增')
  await page.getByRole('switch').first().tap()
  // Moves the focus without a touch, so the switch is still the last thing a finger was on.
  await page.getByRole('button', { name: '保存' }).focus()
  await page.keyboard.press('Enter')
  // This complaint about the empty name shows that Enter did send the form.
  await user.sees('请填写客户名称')
})

test('a list with one row is pulled down by its empty half, too; on a tall screen one goes on until it is full', async () => {
  const user = await aUser()
  await user.opens('应用', '客户')
  await user.searches('江湾妈妈群')
  // The colon and the end anchor admit a total of 1 only, not 11 or 21.
  await user.sees(/客户总数：1$/)
  // Begun after the search has shown its result, so that the answer awaited is the one to the
  // pull.
  const answer = user.page.waitForResponse(/Custom\/PageQuery/)
  // Starts at 600, well below the single row, and goes down 180 in four steps.
  const finger = await putFinger(user.page, 200, 600)
  await finger.goesDown(620, 660, 720, 780)
  await finger.lifts()
  await answer

  await user.page.setViewportSize({ width: 1280, height: 1300 })
  await user.searches('')
  const rows = user.page.getByText(/^电话 1/)
  // Each round brings the last row into view, which makes the list fetch more, until over 45 rows
  // are there.
  const goesOn = async () => {
    await rows.last().scrollIntoViewIfNeeded()
    return rows.count()
  }
  await expect.poll(goesOn).toBeGreaterThan(45)
  await user.searches('135')
  await user.sees(/客户总数：1[6-9]$/)
  // Nothing scrolls here: on a screen this tall the list must go on loading by itself until more
  // than 15 rows stand there.
  await expect.poll(() => rows.count()).toBeGreaterThan(15)
})
