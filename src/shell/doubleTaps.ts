import { pressBack, shownPage } from './pages'

/** Two taps at one place within this time are one double tap. */
const interval = 350
const finger = 24
const isBackArrow = (target: EventTarget | null) => !!(target as Element).closest('.van-nav-bar__left')

/**
 * The second half of a double tap belongs to the page that the first half has left. It must not press what lies at the
 * same place on the next one, such as the button that saves. On the back arrow each tap goes back one page more, also while
 * the next arrow is still on its way.
 */
export function dropTapsThrough(): void {
  let last = { page: shownPage.value, goesBack: false, timeStamp: 0, clientX: 0, clientY: 0 }

  /** Older iPhones don't say of a click what made it. */
  let isFinger = false
  addEventListener('pointerdown', ({ pointerType }) => (isFinger = pointerType === 'touch'), {
    capture: true,
  })

  function isRepeated({ detail, timeStamp, clientX, clientY }: MouseEvent) {
    if (detail > 1) return true
    const isNear = Math.hypot(clientX - last.clientX, clientY - last.clientY) < finger
    // A mouse counts its clicks, a finger does not.
    return isFinger && isNear && timeStamp - last.timeStamp < interval
  }

  addEventListener(
    'click',
    event => {
      const { timeStamp, clientX, clientY, target } = event
      const now = { page: shownPage.value, goesBack: isBackArrow(target) }
      const { page, goesBack } = isRepeated(event) ? last : now
      last = { page: goesBack ? now.page : page, goesBack, timeStamp, clientX, clientY }
      if (page === now.page) return
      event.stopPropagation()
      event.preventDefault()
      if (goesBack) void pressBack()
    },
    { capture: true },
  )
}
