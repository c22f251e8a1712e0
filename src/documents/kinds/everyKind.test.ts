// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import type { AnyPartner } from '@/common/trade/partners'
import { openDocument } from '@/common/trade/businessType'
import { getCurrentPages, reLaunch } from '@/shell/pages'
import { modal } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { copyOf, setAmt, setPrice } from '../cart/edits'
import { newDocument } from '../document'
import { lineOfSku } from '../goods/goods'
import type { GoodsUnit, SkuRow } from '../goods/rows'
import type { DocumentKind } from '../kind'
import { newLine, type Line } from '../line'
import { mayBeSaved } from '../mayBeSaved'
import { linesBegun } from '../newLines'
import { testLine } from '../testLine'

// Answers each question with no, so a document that was asked about is not saved and the test can
// read the question from the mock. The rest of the feedback module stays real.
vi.mock(import('@/shell/feedback'), async load => ({ ...(await load()), modal: vi.fn(async () => false) }))

/**
 * Without eager this maps paths to loaders. The test looks up the paths and never calls a loader,
 * so no page is loaded from here.
 */
const files = import.meta.glob('../../pages/**/*.vue')
/**
 * The exports are needed at once to build the list of kinds, hence eager. Test files are left out,
 * as importing them would register their tests here too.
 */
const modules = import.meta.glob<object>(['./*/*.ts', '../../shop/turned.ts', '!./*/*.test.ts'], {
  eager: true,
})
/**
 * Both fields are asked for, because other exports have a busiType as well: the two daily flows
 * have one but no routes, and are passed over.
 */
const isKind = (value: unknown): value is DocumentKind =>
  typeof value === 'object' && value !== null && 'routes' in value && 'busiType' in value
/**
 * The Set keeps a kind that several modules export from being tested twice.
 */
const kinds = [...new Set(Object.values(modules).flatMap(module => Object.values(module).filter(isKind)))]

beforeEach(() => storage.set('isAdmin', 1))

/** A page that is missing would open nothing, and nobody would see why. */
test('every kind of document has the pages that it names, and one that opens it out of its list', async () => {
  // A route may carry a query, while the files are named by path alone: "/pages/a/After?x=1" is
  // looked up as "../../pages/a/After.vue".
  const routes = kinds.flatMap(kind => Object.values(kind.routes))
  expect(routes.filter(route => !files[`../..${route.split('?')[0]}.vue`])).toEqual([])
  for (const { busiType, title } of kinds) {
    // Leaves a single page on the stack, so that a length of 2 proves that openDocument opened one
    // for this kind.
    await reLaunch('/pages/home/my/my')
    openDocument(busiType, 'x')
    await expect.poll(() => getCurrentPages().length, { message: title }).toBe(2)
  }
})

test('nothing that has a price is bought, sold, ordered, given back or made for 0 without a question', async () => {
  const priced = kinds.filter(({ names }) => names.price)
  // A lower bound, since the loop would pass without checking anything if the filter found no
  // kinds.
  expect(priced.length).toBeGreaterThan(12)
  for (const kind of priced) {
    // The kind's own asksFirst and checks are taken out, so that they cannot stop the document
    // before the question about the price of 0 is put.
    const doc = Object.assign(newDocument({ ...kind, asksFirst: undefined, checks: undefined }), {
      warehouseId: 'w',
      accountId: 'a',
      typeId: 't',
      paid: '0',
      lines: [testLine({ count: 1, avalidCount: 1, price: 0, isPriced: true })],
    })
    // Forgets the calls for the kind before, whose question would otherwise pass for this one's if
    // nothing were asked.
    vi.mocked(modal).mockClear()
    expect(await mayBeSaved(doc), kind.title).toBe(false)
    expect(vi.mocked(modal).mock.lastCall?.[0].title, kind.title).toBe('部分商品单价为0，是否继续保存？')
  }
})
const prices = { salePrice: 12, pfPrice: 10, lowerPrice: 9, buyPrice: 6 }
const goods = { productId: 'p', productName: '矿泉水', skuId: 's', unitId: 'u', unitName: '瓶', ...prices }
const unit = { ...goods, ratio: 1, isDecimal: 1, barCode: null } as unknown as GoodsUnit
const sku = { ...goods, avalidCount: 9, sysProductUnitList: [unit] } as unknown as SkuRow

/** What each customer paid last, and his share of list prices as a member. */
const customers = { 早餐店: { paid: 8, percent: 90 }, 面馆: { paid: 7, percent: 50 } }
/**
 * One object serves as customer and as supplier, with the same id for both. The percentage stands
 * in both fields for it, so the result does not hang on which of them a kind reads.
 */
const customer = (customId: keyof typeof customers) => {
  const { percent } = customers[customId]
  return {
    customId,
    supplierId: customId,
    gradeStatus: 0,
    pfPrecent: percent,
    precent: percent,
  } as AnyPartner
}

/** Where the lines of a document come from, and what their user does to them. */
const own: Record<string, (line: Line) => Line | void> = {
  // An edit may change the line in place and return nothing, or return another line that takes its
  // place. Both are handled where the line is pushed.
  typed: line => setPrice(line, 5),
  'typed as list price': line => setPrice(line, 10),
  'typed amount': line => setAmt(line, 5),
  'retail price, by name': line => void (line.decided = { name: 'salePrice' }),
  gift: line => copyOf(line, 'gift'),
  'in a combo': line =>
    Object.assign(line, { decided: { agreed: 4 }, combo: { comboId: 'c', name: '夏', giftId: null } }),
  // Ignores the line that it is given and makes a new one, whose price of 3 was agreed.
  agreed: () => newLine({ ...goods, decided: { agreed: 3 } }),
}

test.each([
  ['whoever writes it', '000000000', Object.keys(own)],
  ['also where its writer may not change prices', '000000001', ['in a combo']],
])(
  'who is chosen after the goods gets his own price on every kind of document, %s',
  async (_, pricePerm, edits) => {
    // Undoes what beforeEach set, so that the test runs as a user who is not an administrator,
    // with the pricePerm of its case.
    storage.set('isAdmin', 0)
    storage.set('pricePerm', pricePerm)
    // Answers with the last price of whoever is asked about: 8 for the first customer, 7 for the
    // second, null for an id that is not among them.
    vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
      // Of suppliers only the tax is told.
      const lastSalePrice = customers[JSON.parse(body).customId as keyof typeof customers]?.paid ?? null
      return Response.json({ invStaus: true, returnData: [{ skuId: 's', unitId: 'u', lastSalePrice }] })
    })
    const priced = kinds.filter(({ partner, names }) => partner && names.price)
    expect(priced.length).toBeGreaterThan(9)
    for (const kind of priced) {
      const doc = Object.assign(newDocument(kind), { partner: customer('早餐店') })
      // push returns the new length, so length - 1 is the line just added. It is read back from
      // the document, so that the test watches the line that the document holds.
      const pick = (edit?: (line: Line) => Line | void) => {
        const line = lineOfSku(sku, unit, doc)
        return doc.lines[doc.lines.push(edit?.(line) ?? line) - 1]!
      }
      const [picked, member] = [pick(), pick()]
      const owned = edits.map(name => pick(own[name]))
      await linesBegun(doc)
      // Chosen by name and not as a figure, so this line has to be worked out again when the
      // customer changes. It is therefore kept apart from the owned lines, whose prices must stay.
      member.decided = { name: 'vipPfPrice' }
      const told = () => owned.map(({ price }, i) => [edits[i], Number(price)])
      const before = told()

      doc.partner = customer('面馆')
      await linesBegun(doc)
      // A line picked after the change serves as the measure: the one picked for the first
      // customer has to end with the same price and the same priceFrom.
      const now = pick()
      await linesBegun(doc)
      expect(picked, kind.title).toMatchObject({ price: now.price, priceFrom: now.priceFrom })
      // Half of the pfPrice of 10, as the second customer's share is 50 percent. The first
      // customer's 90 percent would have left 9.
      expect(member.price, kind.title).toBe(5)
      expect(told(), kind.title).toEqual(before)
    }
    vi.unstubAllGlobals()
  },
)
