import { onScopeDispose } from 'vue'
import { toast } from '../feedback'
import { fieldWithCursor, isForFigure, isSearch, type Field } from '../fields'
import { getCurrentPages, shownPage, thisPage, type Page } from '../pages'

/** A key that comes later belongs to something else; of what is written, the page hears after so long. */
const longest = 200
/** … but the phone may be busy in the midst of a scanner's code. */
const busy = 500

/**
 * Whether so many keys, with the time until the next one, were a hand scanner's: a keyboard that types a code in some
 * 40 ms, or over Bluetooth in up to 100 ms a key. Fingers are as quick with a few digits, so a short figure is a
 * scanner's only where it came at once.
 */
export function isScanned(keys: number, time: number, field?: 'figure' | 'text'): boolean {
  const pace = time / keys
  // One or two keys where somebody writes are his.
  if (field && keys < 3) return false
  return pace <= (field === 'figure' && keys < 6 ? 50 : 100)
}

const isForDigits = (field: Field) => isForFigure(field) || [field.type, field.inputMode].includes('tel')
/** A barcode or a batch: what is scanned there is what stands there. */
const isForCode = (field: Field) => !!field.closest('[data-for-code]')

/** Keeps the codes of hand scanners from fields and buttons, and brings them to where codes are read. */
export function hearHandScanners(): void {
  let code = ''
  let firstKey = 0
  let lastKey = -Infinity
  /** Many scanners press Enter twice. */
  let mayEndTwice = false
  /** A field as it was before the first of these keys. */
  let before: { field: Field; value: string; start: number | null; end: number | null } | undefined
  /** What the page has not heard of yet, and whether it has heard of a part. */
  let isChanged = false
  let isTold = false
  let timer: ReturnType<typeof setTimeout> | undefined

  /** The page hears what stands in the field by now. */
  function tell() {
    clearTimeout(timer)
    timer = undefined
    if (!before || !isChanged) return
    isChanged = false
    isTold = true
    before.field.dispatchEvent(new Event('input', { bubbles: true }))
  }

  /** It was typed by hand, or belongs where it was typed. */
  function leave() {
    tell()
    // Fingers began no code that goes on elsewhere, however soon.
    if (before && !isScanned(code.length, lastKey - firstKey, 'figure')) code = ''
    before = undefined
    isTold = false
  }

  function putBack() {
    if (before) {
      const { field, value, start, end } = before
      field.value = value
      if (start !== null) field.setSelectionRange(start, end)
      isChanged = isTold
    }
    leave()
  }

  function pause() {
    tell()
    // A blank alone is no code: a finger presses a button with it.
    if (code === ' ' && !fieldWithCursor()) (document.activeElement as HTMLElement).click()
  }

  addEventListener(
    'keydown',
    event => {
      const { key, timeStamp, ctrlKey, metaKey, altKey } = event
      if (key === 'Shift') return
      const field = fieldWithCursor()
      const kind = field ? (isForDigits(field) ? 'figure' : 'text') : undefined
      const gap = timeStamp - lastKey
      const follows = gap < (isScanned(code.length - 1, lastKey - firstKey, kind) ? busy : longest)
      lastKey = timeStamp
      const endsAgain = mayEndTwice && gap < longest && key === 'Enter'
      mayEndTwice = false
      if (endsAgain) return drop(event)

      if (key.length === 1 && !ctrlKey && !metaKey && !altKey && !event.isComposing) {
        if (!follows || !code) {
          leave()
          code = ''
          firstKey = timeStamp
        }
        code += key
        if (field)
          before ??= { field, value: field.value, start: field.selectionStart, end: field.selectionEnd }
        else if (key === ' ') event.preventDefault()
        clearTimeout(timer)
        timer = setTimeout(pause, longest)
        return
      }
      const read = code
      code = ''
      const isScan =
        key === 'Enter' &&
        follows &&
        field?.type !== 'password' &&
        isScanned(read.length, timeStamp - firstKey, kind)
      if (!isScan) return leave()

      mayEndTwice = true
      if (field && staysIn(field, read.trim())) {
        leave()
        // Where several codes are written down, each ends its line.
        if (!(field instanceof HTMLTextAreaElement)) drop(event)
        return
      }
      drop(event)
      putBack()
      take(read.trim(), field)
    },
    { capture: true },
  )
  addEventListener(
    'input',
    event => {
      if (!timer || event.target !== before?.field || !event.isTrusted) return
      isChanged = true
      event.stopImmediatePropagation()
    },
    { capture: true },
  )
  // Some fields round what was typed as soon as it has changed, which is told first. So is what a right click marks.
  for (const end of ['mousedown', 'change', 'blur']) addEventListener(end, leave, { capture: true })
}

function drop(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** Who reads codes: pages, and dialogs that lie over all of them. */
const readers: { page: Page | undefined; read: (code: string) => unknown; everywhere?: boolean }[] = []
/** Where codes are kept that nobody could use. */
const keepers: { page: Page; keep: (code: string, why: string) => void }[] = []

function join<Each>(all: Each[], one: Each): void {
  all.push(one)
  onScopeDispose(() => all.splice(all.indexOf(one), 1))
}

/**
 * What a page or dialog does with each code that a hand scanner reads while it is shown. A text field with the cursor
 * keeps the code, unless the page reads codes and nothing else: then it does so `everywhere`, as a dialog does.
 */
export function onHandScan(read: (code: string) => unknown, { everywhere = false } = {}): void {
  const page = thisPage() as Page | undefined
  join(readers, { page, read, everywhere: everywhere || !page })
}

/**
 * Keeps what was read in vain on this page, or on those above it that do not keep it themselves: whoever scans looks at
 * the goods, and hears the scanner beep for each.
 */
export const onReadInVain = (keep: (code: string, why: string) => void) =>
  join(keepers, { page: thisPage(), keep })

/** Nobody could use this code. */
export function readInVain(code: string, why = '这里不能扫码'): void {
  toast(why)
  const page = getCurrentPages().findLast(page => keepers.some(keeper => keeper.page === page))
  keepers.findLast(keeper => keeper.page === page)?.keep(code, why)
}

const readerNow = () => readers.findLast(({ page }) => !page || page === shownPage.value)

const shownFields = (fields: string) =>
  [...document.querySelectorAll<HTMLInputElement>(`#page-${shownPage.value?.id} ${fields}`)].filter(
    field => field.matches(':read-write') && field.getClientRects().length,
  )

/** The one barcode that a form still lacks, or the one that is read once more. */
function barcodeFor(code: string): HTMLInputElement | undefined {
  if (readerNow()) return
  const barcodes = shownFields('[data-for-code] input')
  const [lacking, ...others] = barcodes.filter(({ value }) => !value)
  return barcodes.find(({ value }) => value === code) ?? (others.length ? undefined : lacking)
}

/**
 * Text may hold a code among other words, but not where goods are scanned, or entered without their barcode. Somebody who
 * is quick at his keyboard types a name, and no four digits.
 */
const staysIn = (field: Field, code: string) =>
  !isSearch(field) &&
  !isForDigits(field) &&
  !isForCode(field) &&
  !readerNow()?.everywhere &&
  !keepers.some(({ page }) => page === shownPage.value) &&
  !(/\d{4}/.test(code) && barcodeFor(code))

/**
 * A page without a way of its own looks for the code in its list, in place of what it looked for before; a form takes it
 * for the one barcode that it still lacks, and whoever was typing goes on.
 */
function take(code: string, field?: Field | null): void {
  const reader = readerNow()
  const isDialog = reader && !reader.page
  if (field && isForCode(field) && !isDialog) return write(field, code)
  const barcode = barcodeFor(code)
  if (barcode) return write(barcode, code)
  field?.blur()
  if (reader) return void reader.read(code)
  const [search] = shownFields('input[type=search]')
  if (search && !isForDigits(search)) write(search, code)
  else readInVain(code)
}

function write(field: Field, code: string): void {
  field.value = code
  field.dispatchEvent(new Event('input', { bubbles: true }))
}
