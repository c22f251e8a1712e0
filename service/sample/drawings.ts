/*
 * Draws PNG files from simple geometry, with no image library. A shape is a list of parts, each a
 * tone and a distance function, painted in order into a buffer of palette indices. Colour enters
 * through the palette alone, so the packed pixels of a shape are kept and reused for every colour.
 * The order of the tones, the index formula and the order of the palette entries have to agree.
 */
import { crc32, deflateSync } from 'node:zlib'

/** Pictures of the sample goods: a few packages, drawn once each and coloured by their palette. */
const size = 240

/**
 * In pixels from the top left corner, with y growing downwards.
 */
type Point = [x: number, y: number]
/** What a part is painted in: the lighter and the darker tone of a palette, its accent, or paper white. */
const tones = ['ground', 'main', 'deep', 'accent', 'paper'] as const
type Tone = (typeof tones)[number]
/** Distance to the edge of a part, negative inside. */
type Part = [Tone, (x: number, y: number) => number]

/**
 * Measures from a box shrunk by `round` and then takes `round` off again. For box(84, 84, 156,
 * 212, 12) the point (158, 148) has dx 14 and dy -52, so it lies 14 - 12 = 2 outside.
 */
const box =
  (left: number, top: number, right: number, bottom: number, round = 0) =>
  (x: number, y: number) => {
    const dx = Math.abs(x - (left + right) / 2) - (right - left) / 2 + round
    const dy = Math.abs(y - (top + bottom) / 2) - (bottom - top) / 2 + round
    // Only the corners are round.
    return (dx > 0 && dy > 0 ? Math.sqrt(dx * dx + dy * dy) : Math.max(dx, dy)) - round
  }

const disc = (cx: number, cy: number, radius: number) => (x: number, y: number) =>
  Math.sqrt((x - cx) ** 2 + (y - cy) ** 2) - radius

/** A convex outline, its corners clockwise. */
const outline = (...corners: Point[]) => {
  // Each edge is kept as its outward unit normal and its position along it. A top edge running
  // from left to right gets (0, -1), which points up; corners in the other order would turn the
  // normals inwards. Two equal neighbouring corners would divide by zero.
  const edges = corners.map(([x1, y1], i) => {
    const [x2, y2] = corners[(i + 1) % corners.length]!
    const length = Math.hypot(x2 - x1, y2 - y1)
    const [nx, ny] = [(y2 - y1) / length, (x1 - x2) / length]
    return { nx, ny, shift: x1 * nx + y1 * ny }
  })
  return (x: number, y: number) => {
    // The edge that the point lies farthest beyond decides. Past a corner this is less than the
    // true distance, which `drawn` can bear, as it then just skips fewer pixels.
    let distance = -Infinity
    for (const { nx, ny, shift } of edges) distance = Math.max(distance, x * nx + y * ny - shift)
    return distance
  }
}

/**
 * A paper panel with two lines of mock text and a dot. Shapes spread it last so that it lies on
 * top of the body.
 */
const label = (top: number, bottom: number, left = 84, right = 156): Part[] => [
  ['paper', box(left, top, right, bottom)],
  ['deep', box(left + 10, top + 10, right - 26, top + 16, 3)],
  ['main', box(left + 10, top + 22, right - 38, top + 27, 2)],
  ['accent', disc(right - 16, bottom - 15, 8)],
]

/**
 * Later parts cover earlier ones, so the order matters: the neck of the shirt is a disc of
 * `ground` painted over its body.
 */
const shapes: Record<string, Part[]> = {
  bottle: [
    ['deep', box(106, 30, 134, 50, 4)],
    ['main', outline([108, 48], [132, 48], [156, 92], [84, 92])],
    ['main', box(84, 84, 156, 212, 12)],
    ...label(118, 172),
  ],
  wine: [
    ['accent', box(109, 28, 131, 62, 3)],
    ['deep', box(110, 58, 130, 100)],
    ['deep', box(90, 88, 150, 212, 14)],
    ...label(128, 182, 90, 150),
  ],
  sauce: [
    ['accent', box(102, 44, 138, 66, 4)],
    ['deep', box(108, 62, 132, 90)],
    ['deep', box(84, 82, 156, 208, 16)],
    ...label(116, 176),
  ],
  carton: [
    ['deep', outline([80, 68], [100, 40], [140, 40], [160, 68])],
    ['main', box(80, 66, 160, 208, 3)],
    ['paper', outline([80, 160], [160, 136], [160, 208], [80, 208])],
    ['deep', box(92, 88, 134, 96, 3)],
    ['deep', box(92, 104, 118, 110, 3)],
    ['accent', disc(134, 168, 16)],
  ],
  jar: [['deep', box(82, 52, 158, 78, 6)], ['main', box(76, 74, 164, 204, 16)], ...label(104, 170, 76, 164)],
  bag: [
    ['main', outline([74, 46], [166, 46], [174, 206], [66, 206])],
    ['deep', box(72, 44, 168, 62, 3)],
    ['paper', disc(120, 136, 36)],
    ['accent', disc(120, 136, 22)],
  ],
  pouch: [
    ['main', box(72, 42, 168, 208, 10)],
    ['deep', box(72, 42, 168, 58, 4)],
    ['deep', box(72, 194, 168, 208, 4)],
    ['paper', outline([72, 92], [168, 76], [168, 126], [72, 142])],
    ['deep', box(88, 104, 138, 112, 3)],
    ['accent', disc(134, 164, 18)],
  ],
  cup: [
    ['main', outline([66, 82], [174, 82], [158, 206], [82, 206])],
    ['paper', outline([70, 112], [170, 112], [164, 156], [76, 156])],
    ['accent', disc(144, 134, 12)],
    ['deep', box(86, 126, 124, 134, 3)],
    ['deep', box(60, 68, 180, 86, 6)],
  ],
  pump: [
    ['deep', box(96, 36, 144, 46, 4)],
    ['deep', box(114, 40, 126, 72)],
    ['deep', box(100, 66, 140, 82, 4)],
    ['main', box(78, 80, 162, 210, 18)],
    ...label(112, 172, 78, 162),
  ],
  tube: [
    ['main', outline([96, 34], [144, 34], [138, 178], [102, 178])],
    ['deep', box(102, 176, 138, 208, 4)],
    ['paper', box(106, 66, 134, 136, 4)],
    ['accent', disc(120, 116, 8)],
    ['deep', box(112, 76, 128, 82, 3)],
  ],
  pot: [
    ['deep', box(146, 108, 216, 122, 7)],
    ['main', outline([36, 104], [164, 104], [146, 166], [54, 166])],
    ['deep', box(30, 98, 170, 112, 6)],
    ['accent', disc(100, 90, 8)],
  ],
  gift: [
    ['main', box(60, 94, 180, 204, 4)],
    ['deep', box(52, 72, 188, 98, 4)],
    ['accent', box(110, 72, 130, 204)],
    ['accent', outline([120, 72], [80, 66], [88, 44])],
    ['accent', outline([120, 72], [152, 44], [160, 66])],
  ],
  bulb: [
    ['main', disc(120, 98, 50)],
    ['main', outline([92, 130], [148, 130], [138, 164], [102, 164])],
    ['deep', box(102, 162, 138, 200, 6)],
    ['paper', disc(104, 82, 12)],
  ],
  tool: [
    ['deep', box(114, 36, 126, 136, 3)],
    ['main', box(100, 126, 140, 206, 14)],
    ['accent', box(100, 146, 140, 154)],
    ['accent', box(100, 164, 140, 172)],
  ],
  device: [
    ['main', box(58, 64, 182, 196, 22)],
    ['deep', box(70, 188, 170, 204, 6)],
    ['paper', box(78, 84, 162, 132, 8)],
    ['deep', box(90, 100, 128, 108, 3)],
    ['accent', disc(120, 160, 14)],
  ],
  phone: [
    ['deep', box(78, 34, 162, 206, 14)],
    ['main', box(85, 42, 155, 198, 8)],
    ['paper', box(96, 62, 144, 94, 6)],
    ['accent', disc(120, 178, 8)],
  ],
  shirt: [
    ['deep', outline([84, 56], [98, 108], [62, 128], [42, 92])],
    ['deep', outline([156, 56], [198, 92], [178, 128], [142, 108])],
    ['main', box(80, 54, 160, 202, 6)],
    ['ground', disc(120, 50, 20)],
    ['accent', box(132, 98, 148, 116, 2)],
  ],
  shoe: [
    ['main', outline([52, 96], [104, 96], [128, 128], [128, 176], [52, 176])],
    ['main', outline([112, 112], [192, 146], [200, 176], [112, 176])],
    ['paper', box(46, 172, 204, 190, 7)],
    ['accent', outline([96, 150], [146, 140], [150, 148], [100, 162])],
  ],
}

/**
 * Only three tones differ by colour; `ground` and `paper` are the same for all.
 */
const colours: Record<string, [main: number, deep: number, accent: number]> = {
  蓝色: [0x6ea8f5, 0x2f6fd6, 0xf6b73c],
  绿色: [0x86cfa0, 0x2f9a5f, 0xf59e5b],
  红色: [0xf08c8c, 0xcf4545, 0xf8d36a],
  黄色: [0xf7d06b, 0xdf9a20, 0xe2685a],
  橙色: [0xf9b27a, 0xe0742c, 0x4d9fd8],
  粉色: [0xf6b3cb, 0xdf6f98, 0x8fb8f0],
  紫色: [0xbda8ee, 0x7b5cc9, 0xf6c04f],
  灰色: [0xb9c1cd, 0x7c8798, 0x5b93e6],
  黑色: [0x4a5261, 0x272c36, 0xe8785a],
  白色: [0xfdfdfe, 0xccd3de, 0x6d9ef0],
}

export const colourNames = Object.keys(colours)

/**
 * Five tones and 25 pairs with 6 steps each make 5 + 150 = 155 palette entries. An index has to
 * fit in one byte, which allows at most 11 here.
 */
const steps = 7
/** Each pixel is a tone, or a tone laid thinly over another one, which keeps the edges smooth. */
const mixed = (over: number, under: number, step: number) =>
  tones.length + (over * tones.length + under) * (steps - 1) + step - 1

/**
 * Packed pixels by shape; they hold indices, not colours.
 */
const outlines = new Map<string, Buffer>()

function drawn(shape: string): Buffer {
  const known = outlines.get(shape)
  if (known) return known
  const width = size + 1 // each row begins with the number of its filter, 0
  // Zeros serve twice: as the filter byte of each row and as the index of `ground`, the
  // background.
  const pixels = Buffer.alloc(width * size)
  // The plain tone at each pixel, without blends, so that the edge of a later part knows what it
  // is laid over.
  const under = Buffer.alloc(width * size)
  for (const [tone, distance] of shapes[shape]!) {
    const over = tones.indexOf(tone)
    for (let y = 0; y < size; y++) {
      for (let x = 0; x < size;) {
        const at = y * width + x + 1
        // Measured at the centre of the pixel.
        const edge = distance(x + 0.5, y + 0.5)
        // No edge is nearer than this, so that many pixels are alike.
        const run = Math.min(Math.max(Math.floor(Math.abs(edge)), 1), size - x)
        // Cover of the pixel in sevenths: half a pixel inside the edge gives 7, on the edge 4,
        // half a pixel outside 0.
        const step = Math.round((0.5 - edge) * steps)
        if (step >= steps) {
          // The whole run is covered too. At an edge of -5.3 it is 5 pixels long, and the last is
          // still at least 1.3 inside.
          pixels.fill(over, at, at + run)
          under.fill(over, at, at + run)
        } else if (step > 0 && under[at] !== over) {
          // Tone 1 over tone 0 at step 3 gives 5 + 5 * 6 + 2 = 37, the entry that `palette` puts
          // there.
          pixels[at] = mixed(over, under[at]!, step)
          // From step 4 on the new tone prevails, and later parts blend with it.
          if (step * 2 >= steps) under[at] = over
        }
        x += run
      }
    }
  }
  const packed = deflateSync(pixels)
  outlines.set(shape, packed)
  return packed
}

function palette(colour: string): Buffer {
  const [main, deep, accent] = colours[colour]!
  // In the order of `tones`, since a plain pixel holds the index of its tone.
  const solid = [0xf2f4f8, main, deep, accent, 0xffffff].map(rgb => [rgb >> 16, (rgb >> 8) & 255, rgb & 255])
  const entries = [...solid]
  // The nesting mirrors `mixed`: over outermost, step innermost. Pairs of a tone with itself are
  // kept, though never drawn, because the formula counts them.
  for (const over of solid)
    for (const under of solid)
      for (let step = 1; step < steps; step++)
        entries.push(over.map((part, i) => Math.round(under[i]! + ((part - under[i]!) * step) / steps)))
  return Buffer.from(entries.flat())
}

/**
 * A PNG chunk is length, type, content and checksum. The length counts the content alone, while
 * the checksum covers the type as well.
 */
function chunk(type: string, content: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), content])
  const frame = Buffer.alloc(8 + body.length)
  frame.writeUInt32BE(content.length)
  body.copy(frame, 4)
  frame.writeUInt32BE(crc32(body), 4 + body.length)
  return frame
}

/** The package in its colour, as a PNG file. */
export function drawing(shape: string, colour: string): Buffer {
  const header = Buffer.alloc(13)
  header.writeUInt32BE(size, 0)
  header.writeUInt32BE(size, 4)
  // Eight bits per pixel, each an index into the palette. The last three bytes stay 0: standard
  // compression and filtering, no interlacing.
  header.set([8, 3], 8)
  // The palette has to come before the pixels that refer to it.
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('PLTE', palette(colour)),
    chunk('IDAT', drawn(shape)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}
