/** Where a finger or the mouse was pressed last. */
let pressedAt = NaN

/** It has moved since by more than a hand slips, and draws something along. */
export const isDrawing = ({ clientX }: MouseEvent) => Math.abs(clientX - pressedAt) > 16

/** What a finger expects and a web page does not do by itself. */
export function answerTouches(): void {
  // iPhones show what is pressed only where somebody listens for touches.
  addEventListener('touchstart', () => {}, { passive: true })
  addEventListener('pointerdown', ({ clientX }) => (pressedAt = clientX), { capture: true })
  tapWhereTheFingerIs()
}

/**
 * Phones give a tap at the edge of a row to its neighbour where that seems easier to hit. The row under the finger takes
 * it all the same.
 */
function tapWhereTheFingerIs(): void {
  let touched: Element | null
  const rowOf = (part: Element | null) => part?.closest('.van-cell')
  /** A click without a count was made by Enter or another key, wherever a finger was before. */
  const isStray = ({ isTrusted, detail, target }: MouseEvent) =>
    isTrusted &&
    detail &&
    touched?.isConnected &&
    rowOf(touched) &&
    rowOf(touched) !== rowOf(target as Element)

  addEventListener(
    'pointerdown',
    ({ pointerType, clientX, clientY }) => {
      touched = pointerType === 'touch' ? document.elementFromPoint(clientX, clientY) : null
    },
    { capture: true },
  )
  // The neighbour would take the cursor.
  addEventListener('mousedown', event => isStray(event) && event.preventDefault(), { capture: true })
  addEventListener(
    'click',
    event => {
      if (!isStray(event)) return
      event.stopImmediatePropagation()
      event.preventDefault()
      touched!.dispatchEvent(new PointerEvent('click', event))
      // Only a click of the browser's own brings the cursor along.
      touched!.closest<HTMLElement>('input, textarea')?.focus()
    },
    { capture: true },
  )
}
