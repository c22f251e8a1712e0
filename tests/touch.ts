import type { Locator, Page } from 'playwright-core'

/** Draws a line aside by its right half, so that its actions show. */
export async function swipe(page: Page, line: Locator) {
  const { x, y, width } = (await line.boundingBox())!
  const touch = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', way?: number) =>
    touch.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: way === undefined ? [] : [{ x: x + width - way, y: y + 30 }],
    })
  await send('touchStart', 20)
  for (const way of [60, 120, 180]) await send('touchMove', way)
  await send('touchEnd')
}
