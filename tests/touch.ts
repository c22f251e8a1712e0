import type { Locator, Page } from 'playwright-core'

/** A finger that goes from place to place, and is lifted where it was told no more; `timestamp` is in seconds. */
export async function putFinger(page: Page, x: number, y: number, timestamp?: number) {
  const touch = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    touch.send('Input.dispatchTouchEvent', {
      type,
      timestamp,
      // As broad as its tip: browsers look for what it may have meant.
      touchPoints: touchPoints.map(place => ({ ...place, radiusX: 8, radiusY: 8 })),
    })
  await send('touchStart', { x, y })
  return {
    async goes(...places: number[]) {
      for (const x of places) await send('touchMove', { x, y })
    },
    async goesDown(...places: number[]) {
      for (const y of places) await send('touchMove', { x, y })
    },
    lifts: () => send('touchEnd'),
  }
}

/**
 * A quarter of a second apart, by the clock that the page reads, however busy this machine is. A thumb that `strays` lands
 * so far beside the last place, and back there.
 */
export async function tapQuickly(page: Page, taps: number, x: number, y: number, strays = 0) {
  const first = Date.now() / 1000
  for (let tap = 0; tap < taps; tap++) {
    const finger = await putFinger(page, x + (tap % 2) * strays, y, first + tap / 4)
    await finger.lifts()
    await page.waitForTimeout(250)
  }
}

/** Waits until nothing lies over it. A page that opens covers what was found a moment before: then it is looked for again. */
export async function canBeTapped(found: Locator) {
  const tried = () => found.click({ trial: true, timeout: 5000 })
  await tried().catch(tried).catch(tried)
}

/** Draws a line aside by its right half, so that its actions show. */
export async function swipe(page: Page, line: Locator) {
  await canBeTapped(line)
  const { x, y, width } = (await line.boundingBox())!
  const right = x + width
  const finger = await putFinger(page, right - 20, y + 30)
  await finger.goes(right - 60, right - 120, right - 180)
  // Lifted while it moves, it would throw the line, and the next tap may only be a halt to that.
  await page.waitForTimeout(100)
  await finger.lifts()
}

/** Thumbs land near the edge of a field. What stands there is selected by that, and gives way to what is typed. */
export async function tapField(field: Locator) {
  await field.waitFor()
  const { width, height } = (await field.boundingBox())!
  await field.tap({ position: { x: width - 8, y: height / 2 } })
}

/** A figure, key by key; after each the page has heard of it, as after a pause. */
export async function typeFigure(field: Locator, figure: string) {
  await tapField(field)
  const { keyboard } = field.page()
  for (const key of figure || ['Backspace']) {
    await keyboard.press(key)
    await keyboard.press('Control')
  }
}
