/*
 * Labels are laid out by `layLabel` and checked in two ways. For codes, `scan` paints the bars as
 * pixels and a real decoder has to read the text back, so place, height and bar width are tested
 * together. The other tests compare rows and texts, or the kind of code. They share one label and
 * the untouched settings, of which a test overrides what it is about.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import bwip from 'bwip-js/node'
import { expect, test } from 'vitest'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import { dots, layLabel, type LabelPart } from './labelLayout'
import { labelSettings, untouchedLabels, type Label } from './labels'

const decoder = readFileSync(createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm'))
prepareZXingModule({ overrides: { wasmBinary: decoder.buffer } })

const label: Label = {
  skuId: 's',
  labelCode: '0174',
  productName: '水',
  specification: null,
  unitName: '瓶',
  barCode: '6901234567892',
  salePrice: '2.50',
  pfPrice: '2.00',
  printCount: 1,
}
/**
 * Overrides go through `labelSettings` as text records, like saved ones; the defaults always bring
 * a `barCode`, so the result is never undefined.
 */
const settings = (chosen: object) =>
  labelSettings(
    Object.entries({ ...untouchedLabels, ...chosen }).map(([code, value]) => ({
      code,
      value: String(value),
    })),
  )!
type Code = Extract<LabelPart, { code: string }>
const codeOn = (parts: LabelPart[]) => parts.find((part): part is Code => 'code' in part)

/** What a scanner reads on a label that sticks on dark goods: white up to its edges, and black beyond. */
async function scan({ width, height }: { width: number; height: number }, code: Code): Promise<string> {
  const edge = 30
  const size = { width: width * dots + 2 * edge, height: height * dots + 2 * edge }
  // All zeros, so whatever `paint` doesn't reach stays black, the edge included.
  const data = new Uint8ClampedArray(size.width * size.height * 4)
  // Ends are exclusive and cut at the label's border: bars that run off it are lost, and the scan
  // fails.
  const paint = (fromX: number, toX: number, fromY: number, toY: number, shade: number) => {
    for (let y = fromY; y < Math.min(toY, height * dots); y++)
      for (let x = fromX; x < Math.min(toX, width * dots); x++)
        data.fill(
          shade,
          ((y + edge) * size.width + x + edge) * 4,
          ((y + edge) * size.width + x + edge) * 4 + 3,
        )
  }
  paint(0, Infinity, 0, Infinity, 255)
  const bcid = code.kind === 'EAN13' ? 'ean13' : 'code128'
  // Widths of bars and spaces in turn, a bar first: even places are painted, odd ones only move
  // `x` on.
  const [{ sbs }] = bwip.raw({ bcid, text: code.code }) as unknown as [{ sbs: number[] }]
  let x = code.x
  for (const [i, bars] of sbs.entries()) {
    if (i % 2 === 0) paint(x, x + bars * code.bar, code.y, code.y + code.height, 0)
    x += bars * code.bar
  }
  const [read] = await readBarcodes({ ...size, data, colorSpace: 'srgb' } as ImageData)
  return read?.text ?? ''
}

test.each(['60*40', '40*60', '40*70', '30*40', '40*30'])(
  'a scanner reads every kind of code from a label of %s mm',
  async size => {
    // The index is the setting: 0 takes the label code, 1 and 2 the same barcode as EAN-13 and as
    // EAN-128.
    for (const [barCode, text] of ['0174', label.barCode!, label.barCode!].entries()) {
      const chosen = settings({ size, barCode })
      expect(await scan(chosen, codeOn(layLabel(label, chosen))!), `code ${barCode}`).toBe(text)
    }
  },
)

test('what is left out leaves its row empty, and moves nothing', () => {
  const texts = (chosen: object) =>
    layLabel(label, settings(chosen)).flatMap(part => ('text' in part ? [[part.y, part.text]] : []))
  expect(texts({})).toEqual([
    [50, '名称:水'],
    [80, '规格:-----'],
    [110, '售价:￥2.50'],
  ])
  expect(texts({ productName: 1, price: 1 })).toEqual([
    [80, '规格:-----'],
    [110, '售价:￥2.00'],
  ])
  // Price 2 lies beyond the two prices, so there is no amount and no row.
  expect(texts({ specification: 1, price: 2 })).toEqual([[50, '名称:水']])
  const free = layLabel({ ...label, salePrice: '0.00' }, settings({}))
  expect(JSON.stringify(free)).not.toMatch('售价')
})

test('a long name goes on in the next row, and nothing runs off the label', () => {
  const texts = (productName: string, size = '40*30') =>
    layLabel({ ...label, productName }, settings({ size })).flatMap(part =>
      'text' in part ? [[part.y, part.text]] : [],
    )
  // Rows from 20 to the code at 120 leave room for floor(100 / 24) = 4; three texts leave one
  // free, which the name takes.
  expect(texts('农家土榨纯正浓香压榨菜籽油')).toEqual([
    [20, '名称:农家土榨纯正浓香压榨菜籽'],
    [44, '油'],
    [68, '规格:-----'],
    [92, '售价:￥2.50'],
  ])
  expect(texts('油'.repeat(50)).map(([, text]) => String(text).length)).toEqual([15, 14, 8, 8])
})

// With the last digit 2 the weighted sum is 130, with 3 it is 131. 200 letters need 2246 bars,
// more than the 480 dots of the label.
test.each([
  ['6901234567892', 'EAN13'],
  ['6901234567893', 'EAN128'], // a digit is wrong: no EAN-13
  ['A-17', 'EAN128'],
  [undefined, undefined],
  ['炒锅', undefined],
  ['X'.repeat(200), undefined], // wider than any label
])('the barcode %s is printed as %s', (barCode, kind) => {
  expect(codeOn(layLabel({ ...label, barCode }, settings({ barCode: 1 })))?.kind).toBe(kind)
})
