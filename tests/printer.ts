/*
 * Plays a receipt printer from the Bluetooth connection to the paper. Bytes written by the app
 * pile up until they are taken, then a decoder walks through the commands and rebuilds lines,
 * feeds and codes, which can be laid out as plain text for a test to match. The decoder throws on
 * a command it does not know, so a wrong one fails the test.
 */
import { widthOf, type Cell, type Printed, type Style } from '@/print/slip/paper'

/** What a receipt printer makes of its bytes: the same lines that the app laid out, if all went well. */
export function printedOf(bytes: Uint8Array): Printed[] {
  const printed: Printed[] = []
  const text = new TextDecoder('gbk')
  const sizes: Record<number, Style['size']> = { 0x01: 'tall', 0x11: 'double' }
  let cells: Cell[] = []
  let style: Style = {}
  let code = ''
  let module = 0
  let place = 0
  let at = 0
  // The start is read before `at` moves on, so this returns the bytes just passed over.
  const take = (count: number) => bytes.subarray(at, (at += count))
  const one = () => take(1)[0]!
  /** Printers heed a style only before the first sign of a line. */
  const restyle = (name: keyof Style, value: unknown) => {
    if (cells.length) throw new Error(`${name} in the middle of a line`)
    // A style switched off is left out rather than kept as false.
    const { [name]: _, ...rest } = style
    style = value ? { ...rest, [name]: value } : rest
  }

  const commands: Record<number, () => unknown> = {
    // Keys join the two bytes of a command: 0x1b and 0x40 give 0x1b40.
    0x1b40: () => (style = {}),
    0x1b61: () => restyle('centred', one() === 1),
    0x1b45: () => restyle('bold', one() % 2 === 1),
    0x1d21: () => restyle('size', sizes[one()]),
    // Low byte first: 44 and 1 mean 44 + 256 = 300 dots from the left.
    0x1b24: () => (place = one() + one() * 256),
    0x1b64: () => printed.push({ feed: one() }),
    0x1d28() {
      // Two bytes give the length of what follows. Functions not named below are read over, so the
      // next command starts at the right byte.
      const [, low, high] = take(3)
      const [, name, ...takes] = take(low! + high! * 256)
      if (name === 0x43) module = takes[0]!
      if (name === 0x50) code = new TextDecoder().decode(Uint8Array.from(takes.slice(1)))
      if (name === 0x51) printed.push({ code, module })
    },
  }
  while (at < bytes.length) {
    const first = one()
    if (first === 0x1b || first === 0x1d) {
      const command = commands[first * 256 + one()]
      if (!command) throw new Error(`unknown command at ${at}`)
      command()
    } else if (first === 0x0a) {
      // The line feed right after a code ends the code and is no blank line of its own.
      if (cells.length || !('code' in (printed.at(-1) ?? {}))) printed.push({ cells, ...style })
      cells = []
      place = 0
    } else {
      // The first byte is already taken and belongs to the text, so step back. A byte above 0x80
      // opens a sign of two bytes.
      const start = --at
      while (bytes[at]! >= 0x20) at += bytes[at]! > 0x80 ? 2 : 1
      cells.push([place, text.decode(bytes.subarray(start, at))])
    }
  }
  return printed
}

/** A receipt to read: every sign at its place, one blank half as wide as a Chinese character. */
export const textOf = (printed: Printed[], width: number) =>
  printed
    .map(part => {
      // One less, because joining the parts adds the last line break.
      if ('feed' in part) return '\n'.repeat(part.feed - 1)
      if ('code' in part) return `[${part.code}]`
      const own = widthOf(part.cells[0]?.[1] ?? '') * (part.size === 'double' ? 2 : 1)
      // On paper of 384 dots, three Chinese characters take 72: (384 - 72) / 2 = 156 dots, or 13
      // blanks.
      const start = part.centred ? (width - own) / 2 : 0
      return part.cells.reduce(
        (line, [at, text]) =>
          line + ' '.repeat(Math.max(0, Math.round((start + at - widthOf(line)) / 12))) + text,
        '',
      )
    })
    .join('\n')

const uuid = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`
/**
 * One service can merely notify and the other can be written to, so the app has to look for the
 * right characteristic.
 */
const properties = { write: false, writeWithoutResponse: false, notify: false, read: false }

/**
 * A printer near the fake phone: `onAndroid(page, printer.answers)`. It keeps what it is told; `holds` is how many bytes
 * it takes before it is lost.
 */
export function aPrinter() {
  const device = { deviceId: 'AA:BB:CC:00:11:22', name: '小票机-58' }
  const printer = {
    device,
    bytes: [] as number[],
    holds: Infinity,
    // Taking empties the store, so the next receipt starts from nothing.
    takes: () => printedOf(Uint8Array.from(printer.bytes.splice(0))),
    answers: {
      'Geolocation.checkPermissions': () => ({ coarseLocation: 'granted' }),
      'BluetoothLe.isEnabled': () => ({ value: true }),
      'BluetoothLe.getServices': () => ({
        services: [
          {
            uuid: uuid('1801'),
            characteristics: [
              { uuid: uuid('2a05'), descriptors: [], properties: { ...properties, notify: true } },
            ],
          },
          {
            uuid: uuid('18f0'),
            characteristics: [
              { uuid: uuid('2af1'), descriptors: [], properties: { ...properties, write: true } },
            ],
          },
        ],
      }),
      'BluetoothLe.write'({ value }: Record<string, unknown> = {}) {
        // Checked before a write, which is then kept whole. In pieces of 20 bytes, a limit of 100
        // takes five and fails the sixth.
        if (printer.bytes.length >= printer.holds) throw new Error('Write timeout.')
        printer.bytes.push(...Buffer.from(String(value), 'hex'))
      },
    },
  }
  return printer
}

export type Printer = ReturnType<typeof aPrinter>
