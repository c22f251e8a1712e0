import { shownPage } from './pages'

/** Two taps at one place within this time are one double tap. */
const interval = 350
const finger = 24

/**
 * The second half of a double tap belongs to the page that the first half has left. It must not press what lies at the
 * same place on the next one, such as the button that saves.
 */
export function dropTapsThrough(): void {
  let last = { page: shownPage.value, timeStamp: 0, clientX: 0, clientY: 0 }

  function isRepeated({ detail, pointerType, timeStamp, clientX, clientY }: PointerEvent) {
    if (detail > 1) return true
    const isNear = Math.hypot(clientX - last.clientX, clientY - last.clientY) < finger
    // A mouse counts its clicks, a finger does not.
    return pointerType === 'touch' && isNear && timeStamp - last.timeStamp < interval
  }

  addEventListener(
    'click',
    event => {
      const { timeStamp, clientX, clientY } = event
      const page = isRepeated(event as PointerEvent) ? last.page : shownPage.value
      last = { page, timeStamp, clientX, clientY }
      if (page === shownPage.value) return
      event.stopPropagation()
      event.preventDefault()
    },
    { capture: true },
  )
}
