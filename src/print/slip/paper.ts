import { printable } from './gbk'

/** What comes out of a receipt printer, line by line. All measures are dots, 8 to a millimetre. */
export type Printed = PrintedLine | { feed: number } | { code: string; module: number }
export interface PrintedLine extends Style {
  cells: Cell[]
}
export type Cell = [at: number, text: string]

export interface Style {
  centred?: true
  bold?: true
  /** Twice as high, or twice as high and wide. */
  size?: 'tall' | 'double'
}

/** Chinese characters and signs are as wide as two others. */
const half = 12
export function widthOf(text: string): number {
  let halves = 0
  for (let at = 0; at < text.length; at++) halves += text.charCodeAt(at) < 0x80 ? 1 : 2
  return halves * half
}
/** The least that keeps two figures apart. */
const gap = 6

/** What stays together at the end of a line: words and figures, and signs with what they belong to. */
const unbroken = /[（【《“]*(?:[!-~]*?\]|[!-~]+|[^])[\]，。！？、；：）】》”]*/g

/** Lines that fit into the room there is. */
export function broken(text: string, room: number): string[] {
  if (widthOf(text) <= room) return [text]
  const lines = ['']
  let left = room
  const add = (part: string) => {
    const width = widthOf(part)
    if (width > left) {
      lines.push('')
      left = room
      if (part === ' ') return
    }
    lines[lines.length - 1] += part
    left -= width
  }
  for (const part of text.match(unbroken) ?? [])
    if (widthOf(part) > room) [...part].forEach(add)
    else add(part)
  return lines
}

/** Writes on a strip of paper so that nothing lies over anything else. */
export function paper(width: number) {
  const printed: Printed[] = []
  const line = (cells: Cell[], style?: Style) => void printed.push({ cells, ...style })

  const linesOf = (text: string, room: number) =>
    text.split('\n').flatMap(part => broken(printable(part), room))

  /** A text that may take several lines. */
  function write(text: string, style?: Style): void {
    const room = style?.size === 'double' ? width / 2 : width
    for (const part of linesOf(text, room)) line([[0, part]], style)
  }

  /** A text behind its number; all its lines begin at the same place. */
  function item(number: number, text: string, place: number): void {
    const at = Math.max(place, widthOf(`${number}`) + gap)
    linesOf(text, width - at).forEach((part, i) =>
      line([...(i ? [] : [[0, `${number}`] as Cell]), [at, part]]),
    )
  }

  /** Figures, each at its place. A long one moves as far as its neighbours let it, or begins a new line. */
  function row(cells: Cell[], style?: Style): void {
    const parts = cells.flatMap(([at, text]) => linesOf(text, width).map((part): Cell => [at, part]))
    for (const placed of inPlace(parts)) line(placed, style)
  }

  function inPlace(cells: Cell[]): Cell[][] {
    const rows: Cell[][] = [[]]
    let free = 0
    cells.forEach(([place, text], i) => {
      const next = cells[i + 1]
      const latest = (next ? next[0] - gap : width) - widthOf(text)
      let at = Math.max(Math.min(place, latest), free)
      if (at > latest && free) {
        rows.push([])
        at = Math.max(Math.min(place, latest), 0)
      }
      rows.at(-1)!.push([at, text])
      free = at + widthOf(text) + gap
    })
    return rows
  }

  /** Two facts side by side while there is room, else one below the other. */
  function beside(facts: string[], second: number, style?: Style): void {
    const rows = inPlace(facts.map((fact, i) => [i * second, printable(fact)]))
    if (facts.length > 1 && rows.length === 1) line(rows[0]!, style)
    else facts.forEach(fact => write(fact, style))
  }

  return {
    printed,
    write,
    item,
    row,
    beside,
    feed: (lines: number) => void (lines && printed.push({ feed: lines })),
    code: (text: string, module: number) => void printed.push({ code: text, module }),
  }
}

export type Paper = ReturnType<typeof paper>
