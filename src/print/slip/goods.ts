/*
 * Writes the goods part of a receipt onto the paper: heads, then for each line its title and a row
 * of figures, then the sum. The sheet's places, picked by whether tax is shown, decide which
 * columns exist. Heads and lines both go through `columns`, so they gain and lose the same ones.
 */
import { goodsTitle } from '@/common/trade/specifications'
import { year } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import { amountText, figure, type Choices, type SlipKind } from './kind'
import type { Cell, Paper } from './paper'
import type { Sheet } from './sheets'

/**
 * Count and price are absent here because their names differ by kind; `figure` reads them through
 * `names`.
 */
interface SlipLine {
  productName: string
  specification: string | null
  unitName: string
  barCode: string | null
  productDate: string | null
  validDayNum: number | null
  taxRate: Numeric
  /** With its tax, as in the sum. */
  realAmt: Numeric
}

/** The goods under their heads, two lines each, and their sum. */
export function writeGoods<Doc>(
  on: Paper,
  kind: SlipKind<Doc>,
  doc: Doc,
  sheet: Sheet,
  shows: Choices['shows'],
) {
  const { names, tax, goodsFields } = kind
  const isTaxed = tax === 'always' || (tax === 'chosen' && shows.taxRate)
  const at = isTaxed ? sheet.taxed : sheet.untaxed
  // This flag works the other way round: `shows.price` true hides the amounts, the sum's too.
  const price = (amount: Numeric) => (goodsFields && shows.price ? '--' : amountText(amount))
  const count = (value: Numeric) => `${toNumber(value)}`

  // A column without a place is dropped with its text, so texts must come in the order price,
  // count, unit, tax, amount.
  const columns = (counted: number, texts: string[]): Cell[] =>
    [at.price, counted, at.unit, at.tax, at.amt].flatMap((place, i) => (place ? [[place, texts[i]!]] : []))
  const heads = columns(at.count, ['单价', '数量', '单位', '税率', '金额'])
  on.row([[0, '#'], [30, '商品'], ...heads], { bold: true })

  /** What a customer may want to know of the goods before their name. */
  function marks({ productDate, validDayNum, barCode }: SlipLine): string {
    if (!goodsFields) return ''
    // Twelve days read "12/天" when taxed or without a unit column, else "12天"; null or 0 gives no
    // mark.
    const days = validDayNum && `${validDayNum}${isTaxed || !at.unit ? '/天' : '天'}`
    const made = shows.madeData && productDate ? [year(productDate), days] : []
    return [...made, shows.barCode && barCode].map(mark => (mark ? `[${mark}]` : '')).join('')
  }

  const lines = (doc as Record<string, unknown>)[names.lines!] as SlipLine[]
  lines.forEach((line, i) => {
    const { unitName, taxRate } = line
    const counted = count(figure(line, names.count))
    on.item(i + 1, marks(line) + goodsTitle(line), 30)
    // Without a unit column the unit joins the count, as in "3/瓶".
    on.row(
      columns(at.counted ?? at.count, [
        price(figure(line, names.price)),
        at.unit ? counted : `${counted}/${unitName}`,
        unitName,
        `${toNumber(taxRate)}%`,
        price(line.realAmt),
      ]),
    )
  })
  on.write(sheet.rules.goods)

  // The sum keeps its place whether or not the tax is shown.
  const usual = tax === 'always' ? sheet.taxed : sheet.untaxed
  const total = price(figure(doc as object, names.goodsAmt))
  // Where tax is optional, the count stays at its untaxed place, while the amount follows the
  // column of the lines.
  on.row([
    [0, '合计'],
    [usual.counted ?? usual.count, count(figure(doc as object, 'productCount'))],
    [at.amt, total],
  ])
  if (sheet.rules.sum) on.write(sheet.rules.sum)
}
