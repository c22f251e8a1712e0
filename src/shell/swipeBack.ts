import { closeTopmost, topmost } from './back'
import { drawAside, isMotionWanted } from './motion'
import { getCurrentPages, holdsUnsaved, pressBack, shownPage } from './pages'

const edge = 24
/** So far a finger goes before it is a swipe. */
const slack = 8

/** A swipe from the left edge goes back. The page follows the finger, unless it may ask first or lead elsewhere. */
export function watchSwipes(): void {
  let start: Touch | undefined
  /** Where the finger was last and when, and once before. */
  let steps: { x: number; time: number }[] = []
  let drawn: ReturnType<typeof drawAside> | undefined
  let page = shownPage.value

  function letGo() {
    start = undefined
    drawn?.letGo()
    drawn = undefined
  }

  addEventListener(
    'touchstart',
    ({ touches, target, timeStamp }) => {
      letGo()
      const [touch] = touches
      if (touches.length > 1 || touch!.clientX >= edge || movesSideways(target as Element)) return
      start = touch
      steps = [{ x: touch!.clientX, time: timeStamp }]
      page = shownPage.value
    },
    { passive: true },
  )
  addEventListener(
    'touchmove',
    ({ touches, timeStamp }) => {
      if (!start) return
      const { clientX, clientY } = touches[0]!
      const across = clientX - start.clientX
      if (steps.length === 1) {
        const down = Math.abs(clientY - start.clientY)
        if (Math.max(across, down) < slack) return
        if (across < 2 * down) return letGo()
        if (canFollow()) drawn = drawAside()
      }
      steps = [steps.at(-1)!, { x: clientX, time: timeStamp }]
      drawn?.to(across / innerWidth)
    },
    { passive: true },
  )
  addEventListener('touchcancel', letGo)
  addEventListener('touchend', async ({ timeStamp }) => {
    const [before, last] = steps
    if (!start || !last) return letGo()
    const speed = (last.x - before!.x) / (timeStamp - before!.time)
    // It comes to rest a little further on.
    const isFarEnough = last.x - start.clientX + speed * 200 > innerWidth / 2
    if (isFarEnough && page === shownPage.value && !closeTopmost()) await pressBack()
    letGo()
  })
}

function canFollow(): boolean {
  const page = shownPage.value!
  const open = getCurrentPages().length
  // From the second page every way back leads to the first one.
  const leadsBelow = open > 1 && (open === 2 || !page.hooks.backPress.length)
  return isMotionWanted() && leadsBelow && !holdsUnsaved(page) && !topmost()
}

/** What lies under the finger may itself go to the right: pictures, charts, a line drawn aside, a row that was scrolled. */
function movesSideways(touched: Element): boolean {
  const taken = touched.closest('.van-swipe, .van-slider, canvas, input[type=range]')
  const line = touched.closest('.van-swipe-cell__wrapper')
  if (taken || (line && new DOMMatrix(getComputedStyle(line).transform).e)) return true
  for (let part: Element | null = touched; part; part = part.parentElement)
    if (part.scrollLeft > 0) return true
  return false
}
