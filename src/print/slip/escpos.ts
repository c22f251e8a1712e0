import { encode } from './gbk'
import type { Printed, Style } from './paper'

const [escape, group] = [0x1b, 0x1d]
const lineEnd = 0x0a
const sizes = { normal: 0x00, tall: 0x01, double: 0x11 }

/** The commands that make a receipt printer print it. */
export function bytesOf(printed: Printed[]): Uint8Array {
  const bytes = [escape, 0x40]
  const now = { a: 0, E: 0, size: 0 }

  /** Printers take a style only at the beginning of a line, and keep it until it changes. */
  function style({ centred, bold, size = 'normal' as never }: Style) {
    const next = { a: Number(!!centred), E: Number(!!bold), size: sizes[size] }
    if (next.a !== now.a) bytes.push(escape, 0x61, next.a)
    if (next.E !== now.E) bytes.push(escape, 0x45, next.E)
    if (next.size !== now.size) bytes.push(group, 0x21, next.size)
    Object.assign(now, next)
  }
  /** Functions of the QR code: number, then what it takes. */
  const code = (number: number, ...takes: number[]) => {
    const length = takes.length + 2
    bytes.push(group, 0x28, 0x6b, length & 0xff, length >> 8, 0x31, number, ...takes)
  }

  for (const part of printed) {
    if ('feed' in part) bytes.push(escape, 0x64, part.feed)
    else if ('code' in part) {
      style({ centred: true })
      code(0x45, 0x31) // may be a seventh part illegible
      code(0x43, part.module)
      code(0x50, 0x30, ...new TextEncoder().encode(part.code))
      code(0x51, 0x30)
      bytes.push(lineEnd)
    } else {
      style(part)
      for (const [at, text] of part.cells) {
        if (at) bytes.push(escape, 0x24, at & 0xff, at >> 8)
        encode(text, bytes)
      }
      bytes.push(lineEnd)
    }
  }
  return Uint8Array.from(bytes)
}
