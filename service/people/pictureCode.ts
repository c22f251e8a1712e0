/*
 * Draws digits as tilted, wavy strokes in shades of grey and packs the result as a PNG. pictureOf
 * scales the pen strokes of each digit to picture coordinates, draw darkens the points near each
 * line in one shared byte array, and png wraps that array in chunks. The layout is fixed and suits
 * the four digits that register.ts asks for.
 */
import { randomInt } from 'node:crypto'
import { crc32, deflateSync } from 'node:zlib'

/** Digits as pen strokes on a field of 4 × 6; ";" lifts the pen. */
const strokes = [
  '1,0 3,0 4,1 4,5 3,6 1,6 0,5 0,1 1,0',
  '0.8,1.4 2,0 2,6;0.8,6 3.2,6',
  '0,1 1,0 3,0 4,1 4,2 0,6 4,6',
  '0,1 1,0 3,0 4,1 4,2 3,3 1.5,3;3,3 4,4 4,5 3,6 1,6 0,5',
  '3,6 3,0 0,4 4,4',
  '4,0 0,0 0,3 3,2.5 4,3.5 4,5 3,6 1,6 0,5',
  '4,1 3,0 1,0 0,1 0,5 1,6 3,6 4,5 4,4 3,3 1,3 0,4',
  '0,0 4,0 1.5,6;1,3 3.8,3',
  '1,3 0,2 0,1 1,0 3,0 4,1 4,2 3,3 1,3 0,4 0,5 1,6 3,6 4,5 4,4 3,3',
  '4,2 3,3 1,3 0,2 0,1 1,0 3,0 4,1 4,5 3,6 1,6 0,5',
]

const width = 240
const height = 88

type Point = [x: number, y: number]
type Line = [from: Point, to: Point]

const between = (least: number, most: number) => least + (randomInt(10_000) / 10_000) * (most - least)

/** A picture of the digits for human eyes: each one leans and stands differently, and a thin stroke runs across all. */
export function pictureOf(digits: string): Buffer {
  const picture = new Uint8Array(width * height).fill(255)
  const [swing, start] = [between(3, 5), between(0, 6)]

  function draw([from, to]: Line, pen: number) {
    // The wave moves a point by at most swing along each axis and ink reaches pen + 0.5, so a
    // smaller box would cut strokes off.
    const edge = pen + swing + 1
    const span = (side: 0 | 1, most: number) => [
      Math.max(Math.floor(Math.min(from[side], to[side]) - edge), 0),
      Math.min(Math.ceil(Math.max(from[side], to[side]) + edge), most),
    ]
    const [[left = 0, right = 0], [top = 0, bottom = 0]] = [span(0, width), span(1, height)]
    for (let y = top; y < bottom; y++) {
      for (let x = left; x < right; x++) {
        const waved: Point = [x + swing * Math.sin(y / 14 + start), y + swing * Math.sin(x / 22 + start)]
        const ink = Math.min(Math.max(pen + 0.5 - distance(waved, from, to), 0), 1)
        // The darker value stays, so the faded rim of one stroke does not lighten another where
        // they cross. Full ink gives 255 − 190 = 65.
        picture[y * width + x] = Math.min(picture[y * width + x]!, 255 - 190 * ink)
      }
    }
  }

  for (const [place, digit] of [...digits].entries()) {
    const lean = between(-0.35, 0.35)
    const size = between(7.5, 9)
    // The fourth digit starts near 22 + 3 × 54 = 184 of 240; a fifth would start near 238 and be
    // cut off.
    const [left, top] = [22 + place * 54 + between(-4, 4), between(12, 22)]
    const put = (point: string): Point => {
      const [x = 0, y = 0] = point.split(',').map(Number)
      // Leans about the middle of the field, (2, 3), which stays in place whatever the lean.
      return [left + (x + (3 - y) * lean) * size, top + (y + (x - 2) * lean) * size]
    }
    for (const stroke of strokes[Number(digit)]!.split(';')) {
      const points = stroke.split(' ').map(put)
      for (const [i, to] of points.slice(1).entries()) draw([points[i]!, to], 3)
    }
  }
  draw(
    [
      [between(4, 30), between(20, 68)],
      [width - between(4, 30), between(20, 68)],
    ],
    1.4,
  )
  return png(picture)
}

function distance([x, y]: Point, [x1, y1]: Point, [x2, y2]: Point): number {
  const [dx, dy] = [x2 - x1, y2 - y1]
  // How far along the line the nearest point lies, held within 0 and 1 below so that the ends come
  // out round. The two ends must differ, or this is 0 / 0.
  const along = ((x - x1) * dx + (y - y1) * dy) / (dx * dx + dy * dy)
  const nearest = Math.min(Math.max(along, 0), 1)
  return Math.hypot(x - x1 - nearest * dx, y - y1 - nearest * dy)
}

/** The file of a grey picture, given by its points from 0 (black) to 255 (white). */
function png(picture: Uint8Array): Buffer {
  const rows = Buffer.alloc(height * (width + 1)) // each row begins with a 0: stored as it is
  for (let y = 0; y < height; y++) {
    rows.set(picture.subarray(y * width, (y + 1) * width), y * (width + 1) + 1)
  }
  const head = Buffer.alloc(13)
  head.writeUInt32BE(width, 0)
  head.writeUInt32BE(height, 4)
  head[8] = 8 // bits a point; the zeros after it: grey, no interlacing
  // latin1 writes \x89 as one byte; UTF-8 would write two and spoil the signature.
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', head),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

function chunk(name: string, content: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(name), content])
  const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)]
  // The length counts the content alone, while the checksum covers the name as well.
  length.writeUInt32BE(content.length)
  check.writeUInt32BE(crc32(body))
  return Buffer.concat([length, body, check])
}
