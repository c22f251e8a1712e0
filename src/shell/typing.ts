import { seen } from '../../rules/text'
import { isForFigure, isSearch, isText } from './fields'

/** What somebody who types expects and a web page does not do by itself. */
export function answerTyping(): void {
  typeOver()
  readTexts()
  pressOnce()
  // A list is searched while one types: the keyboard's own key says so and puts the keyboard away.
  addEventListener('focusin', ({ target }) => {
    if (isSearch(target)) target.enterKeyHint = 'search'
  })
  // Not sooner: the field's own page hears this press first.
  addEventListener('keypress', ({ key, target }) => {
    if (key === 'Enter' && isSearch(target)) target.blur()
  })
}

/** Enter held down would answer each question that comes, and save. In a text it begins line after line. */
function pressOnce(): void {
  addEventListener(
    'keydown',
    event => {
      if (event.key !== 'Enter' || !event.repeat || event.target instanceof HTMLTextAreaElement) return
      event.preventDefault()
      event.stopPropagation()
    },
    { capture: true },
  )
}

/** The whole row of a field takes the tap, its name and its edges too. */
function focusFieldOf(tapped: Element): Element {
  const row = tapped.closest('.van-field')
  const key = tapped.closest('a, button, input, textarea, label, [role]')
  const field =
    !(key && row?.contains(key)) &&
    row?.querySelector<HTMLElement>('.van-field__control:not([readonly], [disabled])')
  if (!field) return tapped
  field.focus()
  return field
}

/**
 * What is typed takes the place of the search or the figure that stood there. Once the cursor is there, a first tap still
 * selects it, also after something was typed; a further one sets the cursor. A part that a mouse marks stays marked.
 */
function typeOver(): void {
  /** So far a hand slips while it clicks: less than a digit. */
  const slip = 6
  let pressedAt = 0
  let isPressed = false
  let tapped: Element | null
  const isTypedOver = (field: EventTarget | null): field is HTMLInputElement =>
    (isSearch(field) || isForFigure(field)) && !field.readOnly
  /** By a click, unless a mouse has marked a part of it. */
  function select(field: HTMLInputElement, clientX: number) {
    const isMarked = field.selectionStart !== field.selectionEnd && Math.abs(clientX - pressedAt) > slip
    if (!isMarked) field.select()
  }

  addEventListener('focusin', ({ target }) => {
    // What is selected while a mouse is pressed would be dragged along, into the next field.
    if (isTypedOver(target) && !isPressed) target.select()
  })
  addEventListener('mouseup', () => (isPressed = false), { capture: true })
  addEventListener('mousedown', ({ target, clientX, button, defaultPrevented }) => {
    if (defaultPrevented) return
    // The right button opens a menu for what is marked: all of it, until somebody has set the cursor.
    if (button) {
      if (isTypedOver(target) && target !== tapped && target.selectionStart === target.selectionEnd)
        target.select()
      return
    }
    isPressed = true
    pressedAt = clientX
    if (!isTypedOver(target)) return
    target.focus()
    target.setSelectionRange(0, 0)
  })
  // Rows that are tapped themselves keep the taps on their fields from everybody else.
  addEventListener(
    'click',
    ({ target, clientX }) => {
      if (target !== tapped && isTypedOver(target)) select(target, clientX)
      tapped = target as Element
    },
    { capture: true },
  )
  addEventListener('click', ({ target, clientX }) => {
    const field = focusFieldOf(target as Element)
    // At its right end the × that clears it has come up under the thumb, and has kept the click from the field.
    if (field !== target && isTypedOver(field)) select(field, clientX)
    tapped = field
  })
  for (const change of ['input', 'focusout']) addEventListener(change, () => (tapped = null))
}

/** "1,120瓶" is how the app itself shows a count. */
const figureIn = (text: string) =>
  text
    .trimStart()
    .normalize('NFKC')
    .replaceAll('。', '.')
    .replace(/(\d),(?=\d{3}(?!\d))/g, '$1')

/**
 * Pages hear what was meant, once an input method is done with it: a Chinese keyboard writes １２。５ for 12.5, and what is
 * pasted may have signs that nobody sees. Blanks go from the ends of a text when the cursor leaves, as more words may follow.
 */
function readTexts(): void {
  addEventListener(
    'input',
    event => {
      const { target } = event
      if (!isText(target) || (event as InputEvent).isComposing) return
      const { value, selectionStart } = target
      const meant = (text: string) => (isForFigure(target) ? figureIn(seen(text)) : seen(text))
      const text = meant(value)
      if (text === value) return
      const place = meant(value.slice(0, selectionStart!)).length
      target.value = text
      target.setSelectionRange(place, place)
    },
    { capture: true },
  )
  addEventListener('compositionend', ({ target }) => {
    if (isForFigure(target)) target.dispatchEvent(new Event('input', { bubbles: true }))
  })
  function trim({ target }: Event) {
    // A search would ask for its list once more, and take it from under the finger.
    if (!isText(target) || isSearch(target)) return
    // Where several codes are written down, the next one has a line of its own.
    const text = target.value.replace(/^[^\S\n]+|[^\S\n]+$/g, '')
    if (text === target.value) return
    target.value = text
    target.dispatchEvent(new Event('input', { bubbles: true }))
  }
  // Enter sends a form and leaves the cursor where it is.
  for (const end of ['change', 'focusout']) addEventListener(end, trim, { capture: true })
}
