// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { openDocument } from '@/common/trade/businessType'
import { getCurrentPages, reLaunch } from '@/shell/pages'
import { modal } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { newDocument } from '../document'
import type { DocumentKind } from '../kind'
import { mayBeSaved } from '../mayBeSaved'
import { testLine } from '../testLine'

vi.mock(import('@/shell/feedback'), async load => ({ ...(await load()), modal: vi.fn(async () => false) }))

const files = import.meta.glob('../../pages/**/*.vue')
const modules = import.meta.glob<object>(['./*/*.ts', '../../shop/turned.ts', '!**/*.test.ts'], {
  eager: true,
})
const isKind = (value: unknown): value is DocumentKind =>
  typeof value === 'object' && value !== null && 'routes' in value && 'busiType' in value
const kinds = Object.values(modules).flatMap(module => Object.values(module).filter(isKind))

beforeEach(() => storage.set('isAdmin', 1))

/** A page that is missing would open nothing, and nobody would see why. */
test('every kind of document has the pages that it names, and one that opens it out of its list', async () => {
  const routes = kinds.flatMap(kind => Object.values(kind.routes))
  expect(routes.filter(route => !files[`../..${route}.vue`])).toEqual([])
  for (const { busiType, title } of kinds) {
    await reLaunch('/pages/home/my/my')
    openDocument(busiType, 'x')
    await expect.poll(() => getCurrentPages().length, { message: title }).toBe(2)
  }
})

test('nothing that has a price is bought, sold, ordered, given back or made for 0 without a question', async () => {
  const priced = kinds.filter(({ names }) => names.price)
  expect(priced.length).toBeGreaterThan(12)
  for (const kind of priced) {
    const doc = Object.assign(newDocument({ ...kind, asksFirst: undefined, checks: undefined }), {
      warehouseId: 'w',
      accountId: 'a',
      typeId: 't',
      paid: '0',
      lines: [testLine({ count: 1, avalidCount: 1, price: 0, lastPriceAsked: true })],
    })
    vi.mocked(modal).mockClear()
    expect(await mayBeSaved(doc), kind.title).toBe(false)
    expect(vi.mocked(modal).mock.lastCall?.[0].title, kind.title).toBe('部分商品单价为0，是否继续保存？')
  }
})
