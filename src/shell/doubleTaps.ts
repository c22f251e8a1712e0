import { topmost } from './back'
import { questionsAsked } from './feedback'
import { pressBack, shownPage } from './pages'

/** Two taps at one place within this time are one double tap. */
const interval = 380
const finger = 40
/** Just below the back arrow lie a search or the first row of a form. */
const fingerOnArrow = 24

/**
 * The second half of a double tap belongs to what lay on top at the first: a page, or a sheet, menu or question over it. It
 * must not press what lies at the same place by now, such as the button that saves, or shut what has just opened.
 * On the back arrow each tap goes back one page more, also while the next arrow is still on its way.
 */
export function dropTapsThrough(): void {
  let heard = { place: {} as unknown, question: 0, goesBack: false, timeStamp: 0, clientX: 0, clientY: 0 }
  /** The last tap of all, also one that was dropped. */
  let last: Pick<MouseEvent, 'timeStamp' | 'clientX' | 'clientY'> = heard

  /** Older iPhones don't say of a click what made it. */
  let isFinger = false
  addEventListener('pointerdown', ({ pointerType }) => (isFinger = pointerType === 'touch'), {
    capture: true,
  })

  function isSecondHalf({ detail, timeStamp, clientX, clientY, target }: MouseEvent) {
    // A key at the foot or in a question may save what nobody has seen yet: a thumb that taps on must rest before it is
    // heard there.
    const first = (target as Element).closest('.foot-bar, .van-dialog') ? last : heard
    if (timeStamp - first.timeStamp > interval) return false
    // A mouse counts its clicks, a finger does not.
    if (!isFinger) return detail > 1
    const reach = heard.goesBack ? fingerOnArrow : finger
    return Math.hypot(clientX - first.clientX, clientY - first.clientY) < reach
  }

  /** The next question is drawn in the place of the last one. */
  const onTop = () => ({ place: topmost() ?? shownPage.value, question: questionsAsked() })
  const comesThrough = (event: MouseEvent, { place, question } = onTop()) =>
    (place !== heard.place || question !== heard.question) && isSecondHalf(event)

  // Its press would set the cursor amid a figure, or take it out of the search that has just opened.
  addEventListener('mousedown', event => comesThrough(event) && event.preventDefault(), { capture: true })
  addEventListener(
    'click',
    event => {
      // By a key, or by the app itself.
      if (!event.detail || !event.isTrusted) return
      const { timeStamp, clientX, clientY, target } = event
      const top = onTop()
      const isDropped = comesThrough(event, top)
      last = event
      if (isDropped) {
        event.stopImmediatePropagation()
        event.preventDefault()
        // Elsewhere whoever taps on is heard soon: what is dropped begins no double tap of its own.
        if (!heard.goesBack) return
        void pressBack()
      }
      const goesBack = isDropped || !!(target as Element).closest('.page-head .van-nav-bar__left')
      heard = { ...top, goesBack, timeStamp, clientX, clientY }
    },
    { capture: true },
  )
}
