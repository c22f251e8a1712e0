import { settingValue } from '@/common/session/settings'
import type { Style } from './paper'

export type PaperSize = '58mm' | '80mm' | '110mm'
/** The paper in the company's printers. */
export const paperSize = () => (settingValue('receiptSize') ?? '80mm') as PaperSize

/** Where the columns of the goods begin. */
interface Columns {
  price: number
  count: number
  /** The counts themselves, if they do not stand under their head. */
  counted?: number
  /** Without a column of its own the unit stands behind the count. */
  unit?: number
  tax?: number
  amt: number
}

type Head = 'partner' | 'handler' | 'date' | 'code' | 'warehouse'

/** How a receipt is set on a strip of paper. All measures are dots. */
export interface Sheet {
  width: number
  header: Style
  title: Style
  footer: Style
  /** Whom, who, when: what shares a line, and where the second one begins. */
  heads: Head[][]
  second: number
  handler: '经手' | '经手人'
  headStyle?: Style
  taxed: Columns
  untaxed: Columns
  /** Where the second value of a settlement line begins; without it each has a line, and its amount a sign. */
  beside?: number
  /** Lines that part the heads, the goods and their sum from what follows. */
  rules: { heads: string; goods: string; sum?: string; footer?: string }
  /** Blank lines. */
  blank: { header?: number; footer: number; codes?: number; end: number }
  /** Dots of a QR code's squares. */
  module: number
}
export type Sheets = Record<PaperSize, Sheet>

const centred = true
const bold = true
const tall = 'tall'
const double = 'double'

const column58 = { price: 90, count: 185, amt: 275 }
const narrow: Sheet = {
  width: 384,
  header: { centred, bold, size: tall },
  title: { centred, bold },
  footer: { centred },
  heads: [['partner'], ['handler'], ['date'], ['code'], ['warehouse']],
  second: 0,
  handler: '经手人',
  taxed: column58,
  untaxed: column58,
  rules: { heads: '-'.repeat(32), goods: '='.repeat(32), sum: '-'.repeat(32), footer: '-'.repeat(32) },
  blank: { footer: 0, end: 3 },
  module: 3,
}

const wide: Sheet = {
  width: 576,
  header: { centred, bold, size: tall },
  title: { centred, bold, size: tall },
  footer: { centred },
  heads: [['partner'], ['handler', 'date'], ['code'], ['warehouse']],
  second: 240,
  handler: '经手人',
  taxed: { price: 120, count: 220, unit: 300, tax: 380, amt: 450 },
  untaxed: { price: 140, count: 240, counted: 260, unit: 360, amt: 450 },
  beside: 300,
  rules: { heads: '='.repeat(48), goods: '='.repeat(48) },
  blank: { footer: 1, end: 3 },
  module: 3,
}

/** Most documents: the widest paper is set like the middle one. */
export const usual: Sheets = { '58mm': narrow, '80mm': wide, '110mm': { ...wide, width: 832 } }

/** The same with other lines on the narrow paper. */
export const ruled = (rules: Partial<Sheet['rules']>): Sheets => ({
  ...usual,
  '58mm': { ...narrow, rules: { ...narrow.rules, ...rules } },
})

const column110 = { price: 240, count: 340, unit: 440, amt: 670 }
/** Sales: the shop's name in large letters, and what a customer looks for first in bold ones. */
export const ofSales: Sheets = {
  '58mm': {
    ...narrow,
    header: { centred, bold, size: double },
    handler: '经手',
    headStyle: { bold },
    blank: { footer: 1, end: 3 },
  },
  '80mm': {
    ...wide,
    header: { centred, bold, size: double },
    footer: { centred, size: tall },
    heads: [['partner'], ['handler'], ['date', 'code'], ['warehouse']],
    second: 300,
    headStyle: { bold },
    rules: { heads: '='.repeat(48), goods: '='.repeat(48), sum: '='.repeat(48), footer: '='.repeat(48) },
  },
  '110mm': {
    ...wide,
    width: 832,
    header: { centred, size: double },
    footer: { centred, size: tall },
    heads: [['code'], ['partner'], ['handler', 'date'], ['warehouse']],
    second: 362,
    handler: '经手',
    taxed: { ...column110, tax: 540 },
    untaxed: column110,
    beside: 362,
    rules: { heads: '='.repeat(62), goods: '='.repeat(67), sum: '='.repeat(67), footer: '='.repeat(68) },
    blank: { header: 1, footer: 1, codes: 1, end: 6 },
    module: 7,
  },
}
