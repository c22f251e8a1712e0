import { toNumber } from '@/common/values/numbers'
import type { Label, LabelSettings } from './labels'
import { broken } from './slip/paper'

/** What stands on a label; places and sizes in the printer's dots, 8 to a millimetre. */
export type LabelPart =
  | { x: number; y: number; text: string }
  | { x: number; y: number; code: string; kind: 'EAN13' | 'EAN128'; height: number; bar: number }

export const dots = 8
/** From one row of text to the next. */
const row = 30
/** Where a text needs more than one row, they stand closer. */
const closeRow = 24
/** Letters of receipts, by which texts are broken, are wider than those of labels. */
const [receiptLetter, labelLetter] = [24, 20]
/** A scanner finds a code by the white beside it: as wide as so many of its narrow bars, or at the very least as these. */
const [quiet, leastQuiet] = [10, 5]

/** Where a size of label has its texts, and its code with the widest bars that it may have. */
interface Layout {
  x: number
  y: number
  code: { y: number; height: number; EAN128: number; EAN13: number }
}
const tall: Layout = { x: 0, y: 60, code: { y: 170, height: 220, EAN128: 2, EAN13: 3 } }
const layouts: Record<string, Layout> = {
  '60*40': { x: 20, y: 50, code: { y: 150, height: 100, EAN128: 3, EAN13: 4 } },
  '40*30': { x: 20, y: 20, code: { y: 120, height: 70, EAN128: 2, EAN13: 3 } },
  '40*60': tall,
  '40*70': tall,
}
const small: Layout = { x: 0, y: 30, code: { y: 150, height: 100, EAN128: 2, EAN13: 2 } }

/** A label as it is printed. What is left out leaves its row empty; a code that no scanner could read is left out, too. */
export function layLabel(label: Label, settings: LabelSettings): LabelPart[] {
  const { x, y, code } = layouts[`${settings.width}*${settings.height}`] ?? small
  const price = [label.salePrice, label.pfPrice][settings.price]
  const texts = [
    settings.productName === 0 && `名称:${label.productName}`,
    settings.specification === 0 && `规格:${label.specification ?? '-----'}`,
    !!toNumber(price) && `售价:￥${price}`,
  ]
  const written = texts.filter(text => text !== false)
  const lines = inRows(written, settings.width * dots - x, Math.floor((code.y - y) / closeRow))
  const parts: LabelPart[] =
    lines.length > written.length
      ? lines.map((text, i) => ({ x, y: y + i * closeRow, text }))
      : texts.flatMap((text, i) => (text ? { x, y: y + i * row, text: lines[written.indexOf(text)]! } : []))

  const content = (settings.barCode === 0 ? label.labelCode : label.barCode) ?? ''
  const kind = settings.barCode === 1 && isEan13(content) ? 'EAN13' : 'EAN128'
  const modules = kind === 'EAN13' ? 95 : modulesOf(content)
  const width = settings.width * dots
  const bar = Math.min(code[kind], Math.floor(width / (modules + 2 * leastQuiet)))
  if (!/^[!#-~]+$/.test(content) || !bar) return parts
  const white = Math.min(quiet * bar, Math.floor((width - modules * bar) / 2))
  const at = { x: Math.max(x, white), y: code.y, height: code.height }
  return [...parts, { ...at, code: content, kind, bar }]
}

/** Long texts take the rows that are free, the first ones before the others; what still has no room ends in "…". */
function inRows(texts: string[], room: number, rows: number): string[] {
  let free = rows - texts.length
  return texts.flatMap(text => {
    const lines = broken(text, (room * receiptLetter) / labelLetter)
    const shown = lines.slice(0, 1 + free)
    free -= shown.length - 1
    return shown.length < lines.length ? [...shown.slice(0, -1), `${shown.at(-1)!.slice(0, -2)}…`] : shown
  })
}

/** Thirteen digits of which the last one proves the others. */
function isEan13(code: string): boolean {
  if (!/^\d{13}$/.test(code)) return false
  const sum = [...code].reduce((sum, digit, i) => sum + Number(digit) * (i % 2 ? 3 : 1), 0)
  return sum % 10 === 0
}

/** How many narrow bars wide a code of letters and digits is, at most: digits go in pairs where four stand together. */
function modulesOf(code: string): number {
  const signs = code.split(/(\d{4,})/).reduce((signs, part, i) => {
    const switches = part === code ? part.length % 2 : 2
    return signs + (i % 2 ? Math.ceil(part.length / 2) + switches : part.length)
  }, 0)
  // A sign has 11 bars. One begins, one tells the kind, one proves the others; the last one is wider.
  return 11 * (signs + 3) + 13
}
