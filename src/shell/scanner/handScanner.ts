import { onScopeDispose } from 'vue'
import { toast } from '../feedback'
import { shownPage, thisPage, type Page } from '../pages'

/** A hand scanner is a keyboard that types a code in some 40 ms and presses Enter. Fingers take longer for each key. */
const quickest = 50
/** A key that comes later belongs to something else; the phone may be busy between two keys of one code. */
const longest = 150

type Field = HTMLInputElement | HTMLTextAreaElement

/** Where somebody can type now. */
const fieldWithCursor = () => document.activeElement?.closest<Field>(':is(input, textarea):read-write')
const isSearch = ({ type }: Field) => type === 'search'
const isFigure = ({ type, inputMode }: Field) =>
  ['number', 'tel'].includes(type) || ['numeric', 'decimal', 'tel'].includes(inputMode)

/** Keeps the codes of hand scanners from fields and buttons, and brings them to where codes are read. */
export function hearHandScanners(): void {
  let code = ''
  let firstKey = 0
  let lastKey = -Infinity
  /** A figure or keyword as it was before the first of these keys; the page has not heard yet that it changed. */
  let before: { field: Field; value: string; start: number | null; end: number | null } | undefined
  let isChanged = false
  let timer: ReturnType<typeof setTimeout> | undefined

  /** It was typed by hand. */
  function tell() {
    clearTimeout(timer)
    const field = before?.field
    before = undefined
    if (field && isChanged) field.dispatchEvent(new Event('input', { bubbles: true }))
    isChanged = false
  }

  function putBack() {
    clearTimeout(timer)
    if (!before) return
    const { field, value, start, end } = before
    field.value = value
    if (start !== null) field.setSelectionRange(start, end)
    before = undefined
    isChanged = false
  }

  addEventListener(
    'keydown',
    event => {
      const { key, timeStamp, ctrlKey, metaKey, altKey } = event
      if (key === 'Shift') return
      const follows = timeStamp - lastKey < longest
      lastKey = timeStamp
      const field = fieldWithCursor()

      if (key.length === 1 && !ctrlKey && !metaKey && !altKey) {
        if (!follows || !code) {
          tell()
          code = ''
          firstKey = timeStamp
        }
        code += key
        if (!before && field && (isSearch(field) || isFigure(field)))
          before = { field, value: field.value, start: field.selectionStart, end: field.selectionEnd }
        clearTimeout(timer)
        timer = setTimeout(tell, longest)
        return
      }
      const isScan = key === 'Enter' && follows && timeStamp - firstKey < quickest * code.length
      const read = code
      code = ''
      // One or two digits where a count is written are a count, and nobody scans a password.
      const isTyped = field && (isFigure(field) ? read.length < 3 : field.type === 'password')
      if (!isScan || isTyped) return tell()
      // Where several codes are written down, each ends its line.
      if (field instanceof HTMLTextAreaElement) return
      event.preventDefault()
      event.stopImmediatePropagation()
      putBack()
      if (!field || isSearch(field) || isFigure(field) || hasDialog()) take(read)
    },
    { capture: true },
  )
  addEventListener(
    'input',
    event => {
      if (!before || event.target !== before.field || !event.isTrusted) return
      isChanged = true
      event.stopImmediatePropagation()
    },
    { capture: true },
  )
  addEventListener('blur', tell, { capture: true })
}

/** Who reads codes: pages, and dialogs that lie over all of them. */
const readers: { page: Page | undefined; read: (code: string) => unknown }[] = []

/** A dialog that reads codes is open for nothing else. */
const hasDialog = () => readers.some(({ page }) => !page)

/** What a page or dialog does with each code that a hand scanner reads while it is shown. */
export function onHandScan(read: (code: string) => unknown): void {
  const reader = { page: thisPage() as Page | undefined, read }
  readers.push(reader)
  onScopeDispose(() => readers.splice(readers.indexOf(reader), 1))
}

/** A page without a way of its own looks for the code in its list, in place of what it looked for before. */
function take(code: string): void {
  const page = shownPage.value
  const reader = readers.findLast(reader => !reader.page || reader.page === page)
  if (reader) return void reader.read(code)
  const fields = document.querySelectorAll<HTMLInputElement>(
    `#page-${page?.id} input[type=search]:not([readonly])`,
  )
  const search = [...fields].find(field => field.getClientRects().length)
  if (!search || isFigure(search)) return toast('这里不能扫码')
  search.value = code
  search.dispatchEvent(new Event('input', { bubbles: true }))
}
