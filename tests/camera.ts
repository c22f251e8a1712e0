import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import bwip from 'bwip-js/node'
import { afterAll } from 'vitest'

const folder = mkdtempSync(join(tmpdir(), 'karvo-camera-'))
const film = join(folder, 'film.y4m')
afterAll(() => rmSync(folder, { recursive: true }))

const width = 640
const height = 480
const [black, white, grey] = [16, 235, 128]

/** Lets the browser's camera see the film, whatever it shows at the moment. */
export const cameraSwitches = [
  '--use-fake-ui-for-media-stream',
  '--use-fake-device-for-media-stream',
  `--use-file-for-fake-video-capture=${film}`,
]

/** Holds goods with this code before the camera; without one, an empty table. */
export function holdBeforeCamera(code?: string, kind = 'ean13'): void {
  const line = Buffer.alloc(width, white)
  if (code) {
    const [{ sbs: widths }] = bwip.raw({ bcid: kind, text: code }) as unknown as [{ sbs: number[] }]
    const bar = Math.floor((width - 80) / widths.reduce((sum, each) => sum + each))
    let x = 40
    widths.forEach((bars, i) => {
      if (i % 2 === 0) line.fill(black, x, x + bars * bar)
      x += bars * bar
    })
  }
  const picture = Buffer.concat(Array<Buffer>(height).fill(line))
  const colours = Buffer.alloc((width * height) / 2, grey)
  const frame = Buffer.concat([Buffer.from('FRAME\n'), picture, colours])
  const header = Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1\n`)
  // Written over the former one: a film that was empty for a moment would end for good.
  writeFileSync(film, Buffer.concat([header, frame, frame]), { flag: existsSync(film) ? 'r+' : 'w' })
}

holdBeforeCamera()
