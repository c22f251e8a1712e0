/*
 * Checks what a line costs, which of its prices that is and how it is taxed. Each case changes a
 * few fields of one ordinary shirt and of the terms of a bill, and compares what lineCost returns.
 * The first table looks at single lines; the second prices both sides of an exchange, where what
 * comes back depends on what goes out. The two tests between and after them follow the tax rate.
 */
import { expect, test } from 'vitest'
import { lineCost, type KnownLine, type Terms } from './lineCost'

/**
 * The list prices all differ, so that a wrong choice among them shows in the figure. The given
 * fields come last and replace the defaults; a lastPrice of null means that nobody knows one,
 * unlike 0, which is a gift's price.
 */
const line = (given: Partial<KnownLine> = {}): KnownLine => ({
  productId: 'shirt',
  skuId: 'M',
  unitId: '件',
  count: 1,
  salePrice: 12,
  pfPrice: 10,
  lowerPrice: 9,
  buyPrice: 6,
  lastPrice: null,
  decided: null,
  decidedTax: null,
  discount: null,
  giftFlag: 0,
  combo: null,
  ...given,
})
const sold: Terms = { begins: 'pfPrice', takesLast: true, taxRate: 13, hasDiscounts: true }
const atRetail: Terms = { ...sold, begins: 'salePrice' }
/**
 * Grade status 0 is one in use. The two percentages differ, so that mixing them up shows: half of
 * wholesale 10 is 5, while 90 % of retail 12 would be 10.80.
 */
const member = { gradeStatus: 0, precent: 90, pfPrecent: 50 }
const byRate = (value: number | '') => ({ discount: { by: 'rate' as const, value } })

// A last price with a lastDiscount is put together again before a typed rate applies: 9 + 1 = 10,
// and 90 % of that is 9, not 8.10. With a rate of 100 the full 10 is due. Without a lastDiscount
// the rate works on the last price itself: 95 % of 6 is 5.70. An amount of 11 off 10 would leave
// -1, which is held at 0.
test.each<[string, Terms, Partial<KnownLine>, price: number | string, name: string | null]>([
  // How it begins
  ['a line begins at wholesale', sold, {}, 10, 'pfPrice'],
  ['or at retail', atRetail, {}, 12, 'salePrice'],
  ['where there is no wholesale price, that is the retail price', sold, { pfPrice: 0 }, 12, 'salePrice'],
  ['and the other way round', atRetail, { salePrice: '' }, 10, 'pfPrice'],
  [
    'it takes over what the customer paid last, also more than today',
    sold,
    { lastPrice: 11 },
    11,
    'lastPrice',
  ],
  ['unless the company keeps list prices', { ...sold, takesLast: false }, { lastPrice: 8 }, 10, 'pfPrice'],
  ['goods are bought at what they cost', { begins: 'buyPrice' }, {}, 6, 'buyPrice'],
  ['what nobody prices is worth nothing', {}, {}, 0, null],

  // For a member
  ['a member pays his part of a wholesale price', { ...sold, customer: member }, {}, 5, 'vipPfPrice'],
  ['or of a retail price', { ...atRetail, customer: member }, { salePrice: 139 }, 125.1, 'vipSalePrice'],
  ['half a cent goes up', { ...atRetail, customer: member }, { salePrice: 0.05 }, 0.05, 'vipSalePrice'],
  [
    'his last price counts where it is lower',
    { ...sold, customer: member },
    { lastPrice: 4 },
    4,
    'lastPrice',
  ],
  ['and only there', { ...sold, customer: member }, { lastPrice: 8 }, 5, 'vipPfPrice'],
  ['a stopped grade gives nothing', { ...sold, customer: { ...member, gradeStatus: 1 } }, {}, 10, 'pfPrice'],
  ['nor does 九折 typed as 9', { ...sold, customer: { ...member, pfPrecent: 9 } }, {}, 10, 'pfPrice'],

  // What goes back
  ['goods go back at what was paid', { ...sold, goesBack: true }, { lastPrice: 9 }, 9, 'lastPrice'],
  ['which is nothing for a gift', { ...sold, goesBack: true }, { lastPrice: 0 }, 0, 'lastPrice'],
  [
    'and at list price where nobody knows, for members too',
    { ...sold, goesBack: true, customer: member },
    {},
    10,
    'pfPrice',
  ],

  // What was decided
  ['a typed price holds', { ...sold, customer: member }, { decided: { typed: 7 }, lastPrice: 8 }, 7, null],
  [
    'it has a name only where all prices are the same',
    sold,
    { decided: { typed: 7 }, salePrice: 7, pfPrice: 7, lowerPrice: 7, lastPrice: 7 },
    7,
    'lastPrice',
  ],
  ['an emptied field stays empty', sold, { decided: { typed: '' } }, '', null],
  ['a price has a name', sold, { decided: { name: 'lowerPrice' } }, 9, 'lowerPrice'],
  ['who has none of that name gets what he would', sold, { decided: { name: 'vipPfPrice' } }, 10, 'pfPrice'],
  ['what was agreed on holds', sold, { decided: { agreed: 3 }, lastPrice: 8 }, 3, null],
  [
    'but not for another customer',
    { ...sold, isForAnother: true },
    { decided: { agreed: 3 }, lastPrice: 8 },
    8,
    'lastPrice',
  ],
  [
    'a combo costs anybody the same',
    { ...sold, isForAnother: true },
    { decided: { agreed: 3 }, combo: {} },
    3,
    null,
  ],
  ['a gift costs nothing', sold, { giftFlag: 1, decided: { typed: 7 } }, 0, null],

  // A discount of its own
  ['the last price holds the discount that it had', sold, { lastPrice: 9, lastDiscount: 1 }, 9, 'lastPrice'],
  [
    'the same one typed again changes nothing',
    sold,
    { lastPrice: 9, lastDiscount: 1, ...byRate(90) },
    9,
    'lastPrice',
  ],
  [
    'nor does it with a list price that rose',
    sold,
    { pfPrice: 11, lastPrice: 9, lastDiscount: 1, ...byRate(90) },
    9,
    'lastPrice',
  ],
  [
    'without any, all of it is paid',
    sold,
    { lastPrice: 9, lastDiscount: 1, ...byRate(100) },
    10,
    'lastPrice',
  ],
  ['what was agreed on gets cheaper by a typed one', sold, { lastPrice: 6, ...byRate(95) }, 5.7, 'lastPrice'],
  ['also for a member', { ...sold, customer: member }, { lastPrice: 4, ...byRate(90) }, 3.6, 'lastPrice'],
  [
    'where lines have none, what was taken off is a part of the price',
    { ...sold, hasDiscounts: false },
    { pfPrice: 10, decided: { agreed: 9, takenOff: 1 } },
    9,
    null,
  ],
  ['a typed price has none', sold, { lastPrice: 9, lastDiscount: 1, decided: { typed: 8 } }, 8, null],
  [
    'a list price is not raised by it',
    sold,
    { lastPrice: 9, lastDiscount: 1, decided: { name: 'pfPrice' }, ...byRate(90) },
    9,
    'pfPrice',
  ],
  [
    'goods go back at their part of what was paid',
    { ...sold, goesBack: true },
    { lastPrice: 8, ...byRate(50) },
    4,
    'lastPrice',
  ],
  ['an amount, too, and never more than all', sold, { discount: { by: 'amount', value: 11 } }, 0, 'pfPrice'],
  ['a rate above 100 is no surcharge', sold, { lastPrice: 8, ...byRate(132) }, 8, 'lastPrice'],
  ['without one, no price is rounded', sold, { lastPrice: 5.8843, ...byRate(100) }, 5.8843, 'lastPrice'],
  ['an emptied one takes nothing off', sold, byRate(''), 10, 'pfPrice'],
])('%s', (_, terms, given, price, priceFrom) => {
  // Compares only these two fields; fullPrice and taxRate may be anything here.
  expect(lineCost(line(given), terms)).toMatchObject({ price, priceFrom })
})

test('goods go back with the tax with which they came, until somebody types another one', () => {
  // Only null or undefined passes the question on to the next source. So the first line takes 13
  // from the terms, the second keeps its 0, and the third keeps the emptied field rather than
  // falling back to either.
  const taxes = [{}, { lastTaxRate: 0 }, { lastTaxRate: 0, decidedTax: '' }].map(
    given => lineCost(line(given), sold).taxRate,
  )
  expect(taxes).toEqual([13, 0, ''])
})

/** What one unit costs on each side, and what the customer pays with tax. */
test.each<[string, back: Partial<KnownLine>[], out: Partial<KnownLine>[], costs: number[][], due: number]>([
  ['a used kettle for a new one', [{ decided: { typed: 30 } }], [{ pfPrice: 76.2 }], [[30], [76.2]], 46.2],
  ['one for ten, at his price', [{ lastPrice: 11 }], [{ count: 10, lastPrice: 18 }], [[18], [18]], 162],
  [
    'another size, which he never had',
    [{ count: 3, lastPrice: 90 }],
    [{ count: 3, lastPrice: 100 }],
    [[100], [100]],
    0,
  ],
  [
    'sizes that go out at several prices come back at their average',
    [{ count: 3 }],
    [{ lastPrice: 9 }, { count: 2 }],
    [[9.6667], [9, 10]],
    0,
  ],
  ['more than go out, as on a return', [{ count: 3, lastPrice: 9 }], [{ count: 2 }], [[9], [10]], -7],
  ['more on two lines, also', [{ lastPrice: 9 }, { lastPrice: 9 }], [{}], [[9, 9], [10]], -8],
  ['a size that costs more', [{ lastPrice: 9 }], [{ skuId: 'XL', pfPrice: 11 }], [[9], [11]], 2],
  ['a box for bottles', [{ lastPrice: 9 }], [{ unitId: '箱' }], [[9], [10]], 1],
  ['a gift is none of them', [{ lastPrice: 9 }], [{ giftFlag: 1 }], [[9], [0]], -9],
  ['what is typed on one side counts there alone', [{}], [{ decided: { typed: 7 } }], [[10], [7]], -3],
  ['so does a discount', [{}], [byRate(50)], [[10], [5]], -5],
  ['a price that is chosen by name is followed', [{}], [{ decided: { name: 'salePrice' } }], [[12], [12]], 0],
])('%s', (_, back, out, costs, due) => {
  const sides = { back: back.map(line), out: out.map(line) }
  // Without tax the balance is plain count times price.
  const untaxed = { ...sold, taxRate: 0 }
  // Only the returning side knows of the swap. The terms inside it are those of the outgoing goods
  // and hold no swap themselves; otherwise pricing the outgoing lines would look for their
  // counterparts again, without end.
  const returned = { ...untaxed, goesBack: true, swap: { ...sides, terms: untaxed } }
  const told = [sides.back.map(one => lineCost(one, returned)), sides.out.map(one => lineCost(one, untaxed))]
  expect(told.map(side => side.map(({ price }) => price))).toEqual(costs)
  // The side picks the prices in told, 0 for back and 1 for out; they stand in the order of the
  // lines.
  const worth = (lines: KnownLine[], side: number) =>
    lines.reduce((sum, { count }, i) => sum + Number(count) * Number(told[side]![i]!.price), 0)
  // Below zero the customer gets money back: two out at 10 and three back at 9 make 20 - 27 = -7.
  // Two decimals are enough, because an average is rounded: (9 + 2 × 10) / 3 becomes 9.6667, and
  // three of these make 29.0001 against 29.
  expect(worth(sides.out, 1) - worth(sides.back, 0)).toBeCloseTo(due, 2)
})

test('goods that were sold without tax come back with that at which the same ones go out now', () => {
  const back = line({ lastTaxRate: 0 })
  // Five go out for one that comes back, so the swap sets price and tax. The typed 6 must not
  // reach the other side.
  const out = line({ count: 5, decidedTax: 6 })
  const swap = { back: [back], out: [out], terms: sold }
  // The outgoing line is priced anew without its typed tax, which leaves the 13 of the terms. That
  // comes before the returning line's own lastTaxRate of 0, which would win if no like goods went
  // out.
  expect(lineCost(back, { ...sold, goesBack: true, swap }).taxRate).toBe(13)
})
