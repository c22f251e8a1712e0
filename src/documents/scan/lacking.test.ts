// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { beginNext, newDocument } from '../document'
import { addPieces, countSku, lineOfSku } from '../goods/goods'
import type { GoodsUnit, SkuRow } from '../goods/rows'
import { sale } from '../kinds/sale'
import { stocktaking } from '../kinds/stocktaking'
import { apart, lacking, note } from './lacking'

/**
 * The cast lets a unit carry just the three fields that these cases need.
 */
const unit = (unitId: string, ratio: number, barCode: string) => ({ unitId, ratio, barCode }) as GoodsUnit
const bottle = unit('瓶', 1, '69')
/**
 * M and L differ in skuId alone, so countPieces adds up the pieces of both under the one barcode
 * 69.
 */
const sku = (skuId: string) =>
  ({ skuId, productCode: 'S100', skuSwitch: 1, sysProductUnitList: [bottle] }) as SkuRow

test('what was read in vain lacks until as many pieces of its goods have come, and again once they are taken back', () => {
  const doc = newDocument(sale)
  const lacks = () => lacking(doc).map(({ code }) => code)
  const pick = (skuId: string, count: number) => countSku(sku(skuId), bottle, doc, count)
  pick('M', 1)
  // Each note of 69 has `had` 1, as one bottle is on the bill by then, so two more pieces answer
  // two of the three.
  for (const code of ['69', '70', '69', '69']) note(code, doc, '没有此商品')

  pick('M', 3)
  expect(lacks()).toEqual(['70', '69'])
  pick('M', 2)
  expect(lacks()).toEqual(['70', '69', '69'])
  pick('L', 1)
  expect(lacks()).toEqual(['70', '69'])
  // Just the last count matters, as lacking compares the lines as they are now: 3 of M and 1 of L
  // are 3 more than `had`, enough for all three notes.
  for (const typed of [9, 1, 3]) pick('M', typed)
  expect(lacks()).toEqual(['70'])

  // So it is on the page of sizes.
  const choose = (count: number) =>
    apart(doc, () => addPieces(lineOfSku(sku('M'), bottle, doc, count), doc), 0)
  // With `most` 0, apart leaves `had` at 1, so a piece taken back here lacks again as if it were
  // done by hand.
  choose(-1)
  expect(lacks()).toEqual(['70', '69'])
  choose(1)

  // A further code, and the next bill, begin with what lacks by then.
  note('69', doc, '没有此商品')
  expect(lacks()).toEqual(['70', '69'])
  beginNext(doc, null)
  expect(lacks()).toEqual(['70', '69'])
  // One piece is enough only if `had` starts anew with the next bill; against the 4 of the former
  // bill it would still lack.
  pick('M', 1)
  expect(lacks()).toEqual(['70'])
})

test('pieces that a beep counts are none of those that lack, nor is a box that becomes its bottles in a count', () => {
  const doc = newDocument(stocktaking)
  for (const code of ['69', '69']) note(code, doc, '没有此商品')
  apart(doc, () => addPieces(lineOfSku(sku('M'), unit('箱', 12, '70'), doc), doc))
  apart(doc, () => addPieces(lineOfSku(sku('M'), bottle, doc), doc))
  expect(doc.lines).toMatchObject([{ count: 13 }])
  expect(lacking(doc)).toHaveLength(2)
  // apart raised `had` from 0 to 13 for both notes, so a count of 14 brings one piece and answers
  // one of them.
  countSku(sku('M'), bottle, doc, 14)
  expect(lacking(doc)).toHaveLength(1)
})
