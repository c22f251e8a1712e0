// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { storage } from '@/shell/storage'
import type { OpenDocument } from '../document'
import type { Line } from '../line'
import { applyLastPrices } from './lastPrices'
import { findLocations } from './locations'
import { testLine } from '../testLine'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))
beforeEach(() => storage.clear())

const docWith = (...lines: Line[]) =>
  ({ kind: { cart: {} }, lines, warehouseId: 'w', partner: null }) as unknown as OpenDocument
const answer = (returnData: object[]) => ({ invStaus: true, returnData })
const last = (lastSalePrice: number) => ({ skuId: 's', unitId: 'u', lastSalePrice, updateTime: '2026-05-01' })

test('new lines take over the last price; gifts, other units and what was typed meanwhile keep theirs', async () => {
  const doc = docWith(
    testLine({ price: 10 }),
    testLine({ price: 10 }),
    testLine({ price: 10, unitId: 'box' }),
    testLine({ giftFlag: 1, price: 0 }),
  )
  vi.mocked(post).mockImplementationOnce(async () => {
    doc.lines[1]!.price = 11
    return answer([last(8)]) as never
  })
  await applyLastPrices(doc)
  expect(doc.lines.map(({ price }) => price)).toEqual([8, 11, 10, 0])
  expect(doc.lines.map(({ priceFrom }) => priceFrom)).toEqual(['lastPrice', null, null, null])

  doc.lines.push(testLine({ price: 10 }))
  vi.mocked(post).mockResolvedValueOnce(answer([last(7)]) as never)
  await applyLastPrices(doc)
  expect(doc.lines.map(({ price }) => price)).toEqual([8, 11, 10, 0, 7])
})

test('a line begins in the first place of its goods, and stays where the user put it', async () => {
  storage.set('setParasList', [{ paramCode: 'setExamine', paramValue: '0,0,1', paramStatus: 0 }])
  const places = ['A', 'B'].map(code => ({ skuId: 's', locationId: code, locationCode: code }))
  const doc = docWith(testLine({ price: 10 }), testLine({ skuId: 'other' }))
  vi.mocked(post).mockResolvedValue(answer(places) as never)
  await findLocations(doc)
  expect(doc.lines.map(({ locationCode }) => locationCode)).toEqual(['A', null])

  doc.lines[0]!.locationCode = 'B'
  doc.lines.push(testLine({ price: 10 }))
  await findLocations(doc)
  expect(doc.lines.map(({ locationCode }) => locationCode)).toEqual(['B', null, 'A'])
})
