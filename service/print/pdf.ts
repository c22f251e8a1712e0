/** A4, in points of 1/72 inch. */
export const paper = { width: 595, height: 842 }

interface Look {
  size: number
  bold?: boolean
  /** Where `x` is: at the text's beginning, its middle or its end. */
  align?: 'left' | 'centre' | 'right'
}

/** Letters and figures are half as wide as Chinese characters: the file tells its reader to space them so. */
export const widthOf = (text: string, size: number) =>
  [...text].reduce((width, character) => width + (isNarrow(character) ? 0.5 : 1), 0) * size
const isNarrow = (character: string) => character >= ' ' && character <= '~'

/** What stays together at the end of a line: words of letters and figures, and marks with what they belong to. */
const parts = /[（【《“]*(?:[!-~]+|[^!-~])[，。；：、！？）】》”]*/gu

/** A text in lines that are no wider than `width`. */
export function wrapped(text: string, width: number, size: number): string[] {
  const lines = ['']
  const isTooLong = (line: string) => widthOf(line, size) > width
  for (const word of text.match(parts) ?? []) {
    for (const part of isTooLong(word) ? word : [word]) {
      if (part === '\n' || isTooLong(lines.at(-1)! + part)) lines.push('')
      if (part !== '\n' && (part !== ' ' || lines.at(-1))) lines[lines.length - 1] += part
    }
  }
  return lines
}

/** The reader's own Chinese font has characters of two bytes; what it lacks becomes an empty box. */
const hex = (text: string) =>
  [...text]
    .map(character => (character.length > 1 ? '□' : character).charCodeAt(0).toString(16).padStart(4, '0'))
    .join('')

/**
 * A PDF document of texts and lines. It holds no font, since every reader has one for Chinese, so a page is a few
 * kilobytes. `y` counts from the top of the page.
 */
export class Pdf {
  readonly #pages: string[][] = []

  newPage(): void {
    this.#pages.push([])
  }

  text(x: number, y: number, text: string, { size, bold, align = 'left' }: Look): void {
    const from = x - widthOf(text, size) * { left: 0, centre: 0.5, right: 1 }[align]
    // A thin outline makes letters bold.
    this.#draw(
      `BT ${bold ? '2 Tr 0.3 w' : '0 Tr'} /F ${size} Tf ${from.toFixed(1)} ${(paper.height - y).toFixed(1)} Td <${hex(text)}> Tj ET`,
    )
  }

  line(fromX: number, toX: number, y: number): void {
    const at = (paper.height - y).toFixed(1)
    this.#draw(`0.4 w ${fromX} ${at} m ${toX} ${at} l S`)
  }

  /** Runs `draw` on every page again, once their number is known. */
  onEveryPage(draw: (page: number, pages: number) => void): void {
    const pages = this.#pages.splice(0)
    for (const [i, page] of pages.entries()) {
      this.#pages.push(page)
      draw(i + 1, pages.length)
    }
  }

  toBytes(title: string): Uint8Array<ArrayBuffer> {
    const first = 7
    const kids = this.#pages.map((_, i) => `${first + i * 2} 0 R`)
    const objects = [
      '<</Type/Catalog/Pages 2 0 R/Lang(zh-CN)>>',
      `<</Type/Pages/Kids[${kids.join(' ')}]/Count ${kids.length}/MediaBox[0 0 ${paper.width} ${paper.height}]/Resources<</Font<</F 3 0 R>>>>>>`,
      '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UCS2-H/DescendantFonts[4 0 R]>>',
      '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/DW 1000/W[1 95 500]/FontDescriptor 5 0 R/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>>>',
      '<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[-25 -254 1000 880]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>',
      `<</Title<feff${hex(title)}>>>`,
      ...this.#pages.flatMap((page, i) => {
        const content = page.join('\n')
        return [
          `<</Type/Page/Parent 2 0 R/Contents ${first + i * 2 + 1} 0 R>>`,
          `<</Length ${content.length}>>stream\n${content}\nendstream`,
        ]
      }),
    ]
    let file = '%PDF-1.4\n'
    const starts = objects.map((object, i) => {
      const start = file.length
      file += `${i + 1} 0 obj\n${object}\nendobj\n`
      return `${String(start).padStart(10, '0')} 00000 n \n`
    })
    file += `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${starts.join('')}trailer\n<</Size ${objects.length + 1}/Root 1 0 R/Info 6 0 R>>\nstartxref\n${file.length}\n%%EOF\n`
    return new TextEncoder().encode(file)
  }

  #draw(command: string): void {
    this.#pages.at(-1)!.push(command)
  }
}
