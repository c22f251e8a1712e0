/*
 * Checks long and short lists under touch: the place they keep, pulling to refresh, loading of
 * further rows and recovery after failed requests. Requests are watched, delayed or aborted
 * through routes, and scroll offsets and row counts show what the list made of them.
 */
import { expect, test } from 'vitest'
import { putFinger } from './touch'
import { aUser } from './user'

test('a list stays where it was left for a record, also when that was changed, and begins at its top once it is narrowed', async () => {
  const user = await aUser()
  const list = user.page.locator('.page-main:visible').last()
  const place = () => list.evaluate(({ scrollTop }) => scrollTop)
  /** Down to rows that come with a further page. */
  const scrolls = (far = 2000) =>
    expect
      .poll(async () => {
        // Each poll goes to the bottom of that moment, which moves down as rows arrive, until the
        // offset has passed `far`.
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
  // Tapping the same point again opens the same bill only if the list has not moved, so the bill
  // number serves as the check after the change.
  await user.page.touchscreen.tap(200, 400)
  const bill = await user.reads('单号')
  await user.taps('修改')
  await user.types('整单备注', '周五再送')
  await user.saves()
  const answer = user.page.waitForResponse(/Sale\/PageQuery/)
  // Holds the reload for half a second, so the list is on show for a while before its new rows
  // arrive.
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

test('a list with one row is pulled down by its empty half, too; on a tall screen one goes on until it is full', async () => {
  const user = await aUser()
  await user.opens('应用', '客户')
  await user.searches('江湾妈妈群')
  await user.sees(/客户总数：1$/)
  const answer = user.page.waitForResponse(/Custom\/PageQuery/)
  // Begins well below the single row, where only the empty part of the list is touched; the new
  // request proves the pull worked.
  const finger = await putFinger(user.page, 200, 600)
  await finger.goesDown(620, 660, 720, 780)
  await finger.lifts()
  await answer

  await user.page.setViewportSize({ width: 1280, height: 1300 })
  await user.searches('')
  const rows = user.page.getByText(/^电话 1/)
  // Bringing the last row into view makes the list load more, and the count is polled until
  // several pages are there.
  const goesOn = async () => {
    await rows.last().scrollIntoViewIfNeeded()
    return rows.count()
  }
  await expect.poll(goesOn).toBeGreaterThan(45)
  await user.searches('135')
  await user.sees(/客户总数：1[6-9]$/)
  // Nothing scrolls here: the tall screen has to fill by itself until more than 15 of the 16 to 19
  // matches are shown.
  await expect.poll(() => rows.count()).toBeGreaterThan(15)
})

test('a short list that lost its network leaves it at a few tries; once it is back, 重新加载 brings the sums, too', async () => {
  const user = await aUser()
  const { page } = user
  const asked = /PageQuer|TotalSum|ReportFor/
  let tries = 0
  // Counts each request before aborting it, so `tries` includes the list's own repeats.
  const breaks = () => page.route(asked, call => (tries++, call.abort()))
  await user.opens('应用', '客户')
  await user.searches('江湾妈妈群')
  await user.sees(/客户总数：1$/)
  await breaks()
  const finger = await putFinger(page, 200, 600)
  await finger.goesDown(620, 660, 720, 780)
  await finger.lifts()
  await user.sees('加载失败，点这里重试')
  // Gives a list that keeps on retrying time to show itself before the tries are counted.
  await page.waitForTimeout(500)
  expect(tries).toBeLessThan(5)
  await page.unroute(asked)
  await user.goesBack()

  for (const [tab, name, figure] of [
    ['应用', '应收', '总计欠款'],
    ['报表', '按商品', '实际销量'],
  ] as const) {
    await user.opens(tab)
    // Set after the tab has opened, so the failures hit the first requests of the page that is
    // tapped next.
    await breaks()
    await user.taps(name)
    await user.sees('重新加载')
    await page.unroute(asked)
    await user.taps('重新加载')
    // The sum comes from a request that was cut off as well, so a digit here means that the button
    // repeated more than the rows.
    await expect.poll(() => user.reads(figure)).toMatch(/\d/)
    await user.goesBack()
  }
})
