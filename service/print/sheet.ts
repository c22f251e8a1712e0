/*
 * Lays out one document on A4 pages and returns the bytes of the PDF. `sheetOf` works downwards:
 * company name, title, facts, goods, sums, remark, and last the feet of the pages. Its inner
 * functions share `pdf` and `y`, the height of the next text, so the order of the calls is the
 * order on paper. Goods, sums and remark ask `needs` for room before they draw, and it turns the
 * page where there is too little.
 */
import type { Database } from '../database.ts'
import { money } from '../figures.ts'
import type { Paper, PaperLine } from '../documents/paper.ts'
import { sql } from '../sql.ts'
import { paper as a4, Pdf, widthOf, wrapped } from './pdf.ts'

interface Column {
  title: string
  /** The goods take what the others leave. */
  width?: number
  /**
   * Text begins at the left edge of its column; figures, which lack this, end at the right edge.
   */
  isText?: true
  of: (line: PaperLine, position: number) => string
}

/**
 * `goods` finds the tax column by its title, so the two have to change together.
 */
const columns: Column[] = [
  { title: '#', width: 28, isText: true, of: (_, position) => String(position) },
  { title: '商品', isText: true, of: goodsOf },
  { title: '数量', width: 80, of: ({ count }) => count },
  { title: '单价', width: 80, of: ({ price }) => money(price) },
  { title: '税额', width: 70, of: ({ tax }) => money(tax) },
  { title: '金额', width: 105, of: ({ amt }) => money(amt) },
]

function goodsOf({ name, specification, isGift, serials }: PaperLine): string {
  // Without serials this is 0, which the filter below drops like an empty specification, so no
  // blank line is left.
  const numbers = serials.length && `SN: ${serials.join(' ')}`
  return [`${isGift ? '[赠] ' : ''}${name}`, specification, numbers].filter(Boolean).join('\n')
}

/**
 * The text runs from 40 to 555 across and ends at 778, which leaves the feet at 806 clear.
 */
const [left, right, bottom] = [40, a4.width - 40, a4.height - 64]
const size = 12
const leading = 17

/** A document on A4 paper. Its goods go on over as many pages as they need, each with the heads of the columns. */
export function sheetOf(db: Database, companyId: string, doc: Paper): Uint8Array<ArrayBuffer> {
  const company = db.one(sql`SELECT * FROM Company WHERE companyId = ${companyId}`)!
  const pdf = new Pdf()
  let y = 0

  const turn = () => {
    pdf.newPage()
    y = 60
  }
  /** Goes on upon the next page where so much has no room on this one. */
  const needs = (height: number, onNext?: () => void) => {
    if (y + height <= bottom) return
    turn()
    onNext?.()
  }

  // There has to be a page before anything is drawn, since `Pdf` adds each command to its last
  // one.
  turn()
  for (const line of wrapped(company.companyName, right - left, 20)) {
    pdf.text(a4.width / 2, y, line, { size: 20, bold: true, align: 'centre' })
    y += 24
  }
  pdf.text(a4.width / 2, y, `${doc.title}${doc.isVoid ? '（已作废）' : ''}`, { size: 16, align: 'centre' })
  y += 28
  facts()
  if (doc.lines.length) goods()
  y += leading
  for (const [caption, amount] of [...doc.sums, ...doc.figures]) {
    needs(leading)
    pdf.text(right - 110, y, caption, { size, align: 'right' })
    pdf.text(right, y, money(amount), { size, bold: true, align: 'right' })
    y += leading + 2
  }
  if (doc.remark) remark()
  // This comes after all other drawing, because a page added later would have no foot and the
  // total would be too low.
  pdf.onEveryPage((page, pages) => {
    pdf.text(left, a4.height - 36, `${company.companyPhone}  ${company.companyAddress}`.trim(), { size: 10 })
    pdf.text(right, a4.height - 36, `${page}/${pages}`, { size: 10, align: 'right' })
  })
  // The title of the file takes the value of the first fact, so a document needs at least one:
  // with none this throws.
  return pdf.toBytes(`${doc.title} ${doc.facts[0]![1]}`)

  /** Three abreast; a long one takes the place of its neighbours. */
  function facts(): void {
    const third = (right - left) / 3
    let place = 0
    for (const [caption, value] of [doc.partner, ...doc.facts]) {
      const text = `${caption}：${value}`
      // A third is about 171.7 points and 8 are kept as a gap, so a text of 170 takes two places.
      // Only a text with all three can wrap, so no neighbour is moved down.
      const places = Math.min(Math.ceil((widthOf(text, size) + 8) / third), 3)
      if (place + places > 3) {
        place = 0
        y += leading + 2
      }
      for (const [i, line] of wrapped(text, right - left, size).entries()) {
        if (i) y += leading
        pdf.text(left + place * third, y, line, { size })
      }
      place += places
    }
    y += leading
  }

  function goods(): void {
    // The tax column appears only if some line has tax. The goods get 152 points beside it and 222
    // without it.
    const hasTax = doc.lines.some(({ tax }) => tax)
    const shown = columns.filter(({ title }) => hasTax || title !== '税额')
    const others = shown.reduce((sum, { width = 0 }) => sum + width, 0)
    const widths = shown.map(({ width }) => width ?? right - left - others)

    /** A row that is longer than a page goes on upon the next one. */
    const row = (texts: string[], bold = false) => {
      const cells = texts.map((text, i) => wrapped(text, widths[i]! - 4, size))
      const height = Math.max(...cells.map(({ length }) => length))
      // A row of up to ten lines moves to the next page whole: three lines ask for 51 points. A
      // longer one asks for 170 and is then split line by line below. The heads skip both checks,
      // as they are themselves what `needs` draws on a new page.
      if (!bold) needs(Math.min(height, 10) * leading, heads)
      for (let at = 0; at < height; at++) {
        if (!bold) needs(leading, heads)
        let x = left
        for (const [i, { isText }] of shown.entries()) {
          const text = cells[i]![at]
          if (text)
            pdf.text(isText ? x : x + widths[i]!, y, text, { size, bold, align: isText ? 'left' : 'right' })
          x += widths[i]!
        }
        y += leading
      }
      // `y` is already one line further. With the last text at 100 it is 117, the rule is drawn at
      // 106 and the next row stands at 123.
      pdf.line(left, right, y - leading + 6)
      y += 6
    }
    const heads = () => {
      pdf.line(left, right, y)
      y += leading + 1
      row(
        shown.map(({ title }) => title),
        true,
      )
    }

    heads()
    doc.lines.forEach((line, i) => row(shown.map(column => column.of(line, i + 1))))
  }

  function remark(): void {
    y += 6
    for (const line of wrapped(`备注：${doc.remark}`, right - left, size)) {
      needs(leading)
      pdf.text(left, y, line, { size })
      y += leading
    }
  }
}
