// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { addDays } from '@/common/values/dates'
import { chooseAction, modal, toast } from '@/shell/feedback'
import { navigateTo } from '@/shell/pages'
import { storage } from '@/shell/storage'
import {
  creditAllows,
  discountIsMeant,
  figuresStand,
  hasPaid,
  paidIsMeant,
  pricesAreMeant,
  serialsFit,
  stockMaySuffice,
  stockSuffices,
  trackingIsMeant,
} from './checks'
import { figures, newDocument, type ReadCode } from './document'
import type { DocumentKind } from './kind'
import { turnedPurchase } from './kinds/purchasePreOrder/turned'
import { sale } from './kinds/sale'
import { retail } from './kinds/sale/retail'
import { turnedSale } from './kinds/salePreOrder/turned'
import { saleReturn } from './kinds/saleReturn'
import { stockIn } from './kinds/stockIn'
import { noteAnswer, noteTry } from './lastTry'
import type { Line } from './line'
import { cartFits, mayBeSaved } from './mayBeSaved'
import { testLine } from './testLine'

// Without a reply of its own a test gets a failed request. A reply set with mockResolvedValue
// stays in place for the tests after it, until another one is set.
vi.mock('@/common/request/request', () => ({ post: vi.fn(async () => ({ invStaus: false })) }))
// The user says no to a question unless a test queues a yes, so a check that asks is false by
// default. Tests tell by that whether something was asked about.
vi.mock('@/shell/feedback', () => ({
  toast: vi.fn(),
  modal: vi.fn(async () => false),
  chooseAction: vi.fn(),
  showLoading: vi.fn(),
  hideLoading: vi.fn(),
}))
vi.mock('@/shell/pages', async pages => ({ ...(await pages<object>()), navigateTo: vi.fn() }))

/**
 * A sale with one line and a warehouse, so that neither is what a check stumbles over. What is
 * given is laid over it last and may replace both, as the test without a warehouse does.
 */
const saleOf = (line: Partial<Line>, given = {}) =>
  Object.assign(newDocument(sale), { warehouseId: 'w', lines: [testLine(line)], ...given })

test.each([
  ['a payment below nothing', {}, { paid: '-500' }, '实收金额不能为负数'],
  ['a fee below nothing', {}, { otherFee: '-1' }, '其他费用不能为负数'],
  ['nothing odd', { count: 99 }, { paid: '500', otherFee: '' }, undefined],
])('a bill is refused for %s', async (_, line, money, text) => {
  // Earlier rows leave their calls behind; without this, the row that expects no text would find
  // the one of the row before.
  vi.mocked(toast).mockClear()
  expect(await figuresStand(saleOf(line, money))).toBe(!text)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe(text)
})

test.each([
  ['a regular customer may pay old debts with it', 0, /是否继续保存/, '100'],
  ['the walk-in customer gets his change', 1, /找零￥94.00/, '6.00'],
])('more than is due is asked about: %s', async (_, isWalkIn, title, booked) => {
  // Both owe 6 and hand over 100. The regular customer is booked with all of it, the walk-in one
  // with 6.00, as 94.00 goes back to him. The first no refuses the bill, and the yes to the same
  // question lets it pass.
  const partner = { isWalkIn, isDefault: 1 - isWalkIn }
  const doc = saleOf({ price: 6 }, { partner, paid: '100' })
  expect(await paidIsMeant(doc)).toBe(false)
  expect(vi.mocked(modal).mock.lastCall?.[0].title).toMatch(title)
  vi.mocked(modal).mockResolvedValueOnce(true)
  expect(await paidIsMeant(doc)).toBe(true)
  expect(figures(doc).paid).toBe(booked)
})

test.each([
  ['the deposit covers it', { depositAmt: '100' }, true],
  ['some of it is left to pay', { depositAmt: '60' }, false],
  ['a discount takes all of it', { discountAmt: '100' }, false],
])('a bill without a payment is refused, unless a deposit covers it: %s', async (_, money, passes) => {
  // The payment is left empty in all three rows. A deposit of 100 leaves nothing to pay and
  // passes, one of 60 leaves 40. A discount of 100 also leaves nothing due, but it is no payment,
  // so the bill is refused.
  const doc = { ...saleOf({ price: 100 }, { paid: '', ...money }), kind: turnedSale }
  expect(await hasPaid(doc)).toBe(passes)
})

test('the rest of a deposit goes back, typed with its minus or without; any other figure is asked about', async () => {
  // Goods for 4.60 against a deposit of 20 leave 15.40 to give back. Typed without its minus, that
  // figure is still understood and booked as -15.40.
  const doc = saleOf({ price: 4.6 }, { depositAmt: 20, paid: '15.40' })
  vi.mocked(modal).mockResolvedValueOnce(true)
  expect(await paidIsMeant(doc)).toBe(true)
  expect(vi.mocked(modal).mock.lastCall?.[0]).toMatchObject({
    title: '应退还￥15.40',
    confirmText: '退还并保存',
  })
  expect(figures(doc).paid).toBe('-15.40')
  // 15 is not what is left of the deposit, so the general question comes instead, and the
  // unanswered modal means no.
  expect(await paidIsMeant(Object.assign(doc, { paid: '15' }))).toBe(false)
  expect(vi.mocked(modal).mock.lastCall?.[0].title).toMatch(/是否继续保存/)
})

test.each([
  [sale, '应收￥2.00变为￥13.50，请核对后再保存'],
  [stockIn, undefined],
])(
  'a last piece comes while somebody saves: on a bill, what is due then may not be what was paid',
  async (kind, text) => {
    // For stock that comes in, no question is expected, and lastCall must then be undefined.
    vi.mocked(modal).mockClear()
    const doc = Object.assign(newDocument(kind), {
      warehouseId: 'w',
      accountId: 'cash',
      typeId: 't',
      lines: [testLine({ price: 2, avalidCount: 9, locations: [] })],
      uncounted: [{ code: '69' } as ReadCode],
      paid: '0',
    })
    // Runs once mayBeSaved has begun and given way: the code that was still open is settled, and
    // its goods become a second line. On the sale, 2.00 has become 2.00 + 11.50 = 13.50 by then.
    setTimeout(() => {
      doc.uncounted.pop()!.found = []
      doc.lines.push(testLine({ skuId: 'last', price: 11.5, avalidCount: 9, locations: [] }))
    })
    // The way back, which is no answer, saves nothing either.
    expect(await mayBeSaved(doc)).toBe(!text)
    expect(vi.mocked(modal).mock.lastCall?.[0].title).toBe(text)
    // Nothing changes during the second attempt, so what is due is what the user has seen, and the
    // sale passes as well.
    expect(await mayBeSaved(doc)).toBe(true)
  },
)

test('who saves while a customer’s credit is still looked up waits for it, and does not sell to him', async () => {
  const lock = { title: '', onSave: '此客户欠款已被锁定，禁止开单！' }
  // The lock is a promise that is still open when the check begins. A check that did not wait for
  // it would find no lock and let the sale pass.
  const found = new Promise(resolve => setTimeout(() => resolve(lock)))
  expect(await creditAllows(saleOf({}, { lock: found }))).toBe(false)
  expect(vi.mocked(modal).mock.lastCall?.[0].title).toBe(lock.onSave)
})

test.each([
  ['lets him off', { paid: '170' }, '记为优惠', true, { discountAmt: 9, due: 170 }],
  ['knows him', { paid: '170' }, '记为欠款', true, { discountAmt: 0, due: 179 }],
  ['goes back', { paid: '170' }, undefined, false, { discountAmt: 0, due: 179, paid: '170' }],
  [
    'lets him off after a discount',
    { paid: '150', typed: 'discountRate' as const, discountRate: 90 },
    '记为优惠',
    true,
    { discountAmt: 29, due: 150 },
  ],
])('the walk-in customer pays a part, and his seller %s', async (_, given, answer, passes, sums) => {
  vi.mocked(chooseAction).mockResolvedValueOnce(answer)
  // 170 of 179 leaves 9: let off, it is a discount and 170 is due; as a debt, 179 stays due.
  // Closing the choice changes nothing and saves nothing. With a rate of 90, 17.90 is off already
  // and 161.10 is due; paying 150 adds 11.10, which makes a discount of 29.
  const doc = saleOf({ price: 179 }, { partner: { isWalkIn: 1 }, ...given })
  expect(await paidIsMeant(doc)).toBe(passes)
  expect(figures(doc)).toMatchObject(sums)
})

test.each([
  ['who is known by name', { isWalkIn: 0 }, '170', ''],
  ['who pays nothing now', { isWalkIn: 1 }, '0', ''],
  ['whose shop gives no such discounts', { isWalkIn: 1 }, '170', '0,0,1'],
])('nobody is asked about the rest of a customer %s', async (_, partner, paid, paramValue) => {
  // The rows must show that there was no question, so calls from the tests before are forgotten
  // first.
  vi.mocked(chooseAction).mockClear()
  storage.set('setParasList', [{ paramCode: 'Sale', paramStatus: 0, paramValue }])
  expect(await paidIsMeant(saleOf({ price: 179 }, { partner, paid }))).toBe(true)
  expect(chooseAction).not.toHaveBeenCalled()
  // Settings outlive a test in this file, as nothing clears the storage between tests; left in
  // place, they would decide the checks further down.
  storage.set('setParasList', [])
})

test('a regular customer’s rest is asked about where the form does not show it', async () => {
  vi.mocked(chooseAction).mockResolvedValueOnce('记为欠款')
  const partner = { isWalkIn: 0, customName: '王阿姨' }
  // 60 of 62.10 leaves 2.10. On a retail bill the question comes for a customer known by name too,
  // and names him, while on a sale the same kind of customer is not asked about.
  const doc = Object.assign(newDocument(retail), { lines: [testLine({ price: 62.1 })], partner, paid: '60' })
  expect(await paidIsMeant(doc)).toBe(true)
  expect(vi.mocked(chooseAction).mock.lastCall?.[1]).toBe('王阿姨少付￥2.10')
})

test('goods that come back without their batch lead to its choice', async () => {
  storage.set('setParasList', [{ paramCode: 'Batch', paramStatus: 0, paramValue: '' }])
  const doc = Object.assign(newDocument(saleReturn), { lines: [testLine({ isExpiry: 1 })] })
  // The modal answers no, so the goods are not taken back without a batch; the key for that answer
  // is the one that leads to the choice.
  expect(await trackingIsMeant(doc)).toBe(false)
  expect(vi.mocked(modal).mock.lastCall?.[0].cancelText).toBe('去选批次')
  storage.set('setParasList', [])
})

test('a discount above the goods is asked about: it would make the bill free', async () => {
  // A barcode that landed in the discount field is the case in mind. The limit is the goods
  // themselves: 6 off 6 passes, anything above is asked about.
  const free = saleOf({ price: 6 }, { discountAmt: '690123' })
  expect(await discountIsMeant(free)).toBe(false)
  expect(vi.mocked(modal).mock.lastCall?.[0].title).toBe('优惠￥690,123.00大于商品金额，是否继续保存？')
  expect(await discountIsMeant(saleOf({ price: 6 }, { discountAmt: '6' }))).toBe(true)
})

test('九折 typed as 9 is asked about, on the whole bill and on a line', async () => {
  const asked = (line: Partial<Line>, bill = {}) => discountIsMeant(saleOf({ price: 100, ...line }, bill))
  // The rate is the percentage that is left to pay: 90 takes a tenth off, 9 would take off 91
  // percent. A small rate on a line is asked about under the name of its goods, and 8.8 for the
  // whole bill likewise. A gift with a rate of 0 passes, as it costs nothing anyway.
  const rate = (value: number) => ({ discount: { value, by: 'rate' as const } })
  expect(await asked(rate(9))).toBe(false)
  expect(vi.mocked(modal).mock.lastCall?.[0]).toMatchObject({
    title: '折扣率是百分比，九折请填90',
    content: '矿泉水',
  })
  expect(await asked({}, { typed: 'discountRate', discountRate: '8.8' })).toBe(false)
  expect(await Promise.all([asked(rate(90)), asked({ giftFlag: 1, ...rate(0) })])).toEqual([true, true])
})

test.each([
  ['count', '商品数量过大'],
  ['price', '商品单价过大'],
])('a barcode in the place of a %s is refused, and the cart opens at its line', async (field, text) => {
  // The same figure goes into the count or the price, as the row says. The check refuses either
  // one without a question and hands the cart the line and the text to show there.
  const doc = saleOf({ [field]: 69012345 })
  expect(await figuresStand(doc)).toBe(false)
  const shown = { lineId: doc.lines[0]!.id, text: `矿泉水：${text}，请核对` }
  expect(navigateTo).toHaveBeenLastCalledWith(sale.routes.cart, shown)
})

/** So many pieces lie there by now. */
function holds(avalidCount: number, countedAt: string | null = null, mayHaveLeft = false) {
  // The goods are offered by the piece alone, so a line sold by the box finds its unit gone. The
  // reply stays in place after the test that set it.
  const unit = { unitId: 'u', unitName: '个', ratio: 1, isMain: 1 }
  const sku = { skuId: 's', avalidCount, countedAt, mayHaveLeft, sysProductUnitList: [unit] }
  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData: { list: [sku], total: 1 } } as never)
}

test('a batch gives no more than it holds, however much there is of the goods; the user learns which one lacks', async () => {
  holds(30)
  // The goods have 30 pieces, the batch 2: a count of 2 passes and 3 does not, and the text names
  // the batch with what is left in it.
  const batch = { expiryId: 'b', expiryNo: 'B1', avalidCount: 2 }
  expect(await stockSuffices(saleOf({ count: 2, avalidCount: 30, batch }))).toBe(true)
  expect(await stockSuffices(saleOf({ count: 3, avalidCount: 30, batch }))).toBe(false)
  expect(vi.mocked(modal).mock.lastCall?.[0].content).toContain('矿泉水\n批次B1仅剩2个')
})

test('goods that came in since they were picked can be sold, as many as there are for all lines', async () => {
  holds(5)
  // The line still says 0 from when it was picked; the service says 5 now, and that is what counts
  // for its 3 pieces.
  const doc = saleOf({ count: 3, avalidCount: 0 })
  expect(await stockSuffices(doc)).toBe(true)
  doc.lines.push(testLine({ count: 3, avalidCount: 5, giftFlag: 1 }))
  // Lines of the same goods share one stock, gifts included: 6 and 3 are 9 pieces against 5.
  doc.lines[0]!.count = 6
  expect(await stockSuffices(doc)).toBe(false)
  // They may lack because this very bill took them: nobody heard the answer.
  noteTry(sale.busiType, doc, '')
  // A try without an answer may have been booked, and the missing pieces may be its own. Until
  // that is settled, lacking stock does not hold the bill up.
  noteAnswer(sale.busiType, doc, { invStaus: false, isUnanswered: true })
  expect(await stockSuffices(doc)).toBe(true)
  // Now the bill is known not to be there, and the stock counts again: 2 and 3 are just the 5 that
  // lie there.
  doc.mayBeThere = false
  doc.lines[0]!.count = 2
  expect(await stockSuffices(doc)).toBe(true)
})

test('a box that holds another number by now is looked at again, also where as many pieces cost the same', async () => {
  holds(30)
  // Two boxes of 12 at 12.00 turn into 24 pieces at 1.00, still 24.00 in all. Even so the first
  // attempt is refused, to let the user see the new unit and price; the second passes, as 24 of 30
  // can be had.
  const doc = saleOf({ unitId: 'box', ratio: 12, count: 2, price: 12, avalidCount: 0 })
  expect(await stockSuffices(doc)).toBe(false)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toMatch(/^矿泉水：单价已更新/)
  expect(doc.lines).toMatchObject([{ unitId: 'u', count: 24, price: 1 }])
  expect(await stockSuffices(doc)).toBe(true)
})

test.each([
  ['is sold today', {}, false],
  ['was sold the day before', { pickedDate: '2026-05-01 18:00:00' }, true],
  ['was sold an hour after', { pickedDate: '2026-05-02 10:30:00' }, false],
])('the shelf was empty when it was counted; what %s', async (_, given, passes) => {
  // A count of 0 says nothing about goods that left before it. A bill dated the evening before may
  // therefore hold 5 pieces, while one dated an hour after the count, or without a date, may not.
  holds(0, '2026-05-02T09:30:00.000001')
  expect(await stockSuffices(saleOf({ count: 5, avalidCount: 0 }, given))).toBe(passes)
})

test('what may have left before a count is picked all the same, and tested once its date can be chosen', async () => {
  holds(0, `${addDays(null, -1)}T09:30:00.000001`)
  const doc = saleOf({ count: 5, avalidCount: 0 })
  // The two checks differ on purpose: while goods are picked, an earlier date can still be given
  // to the bill, so the looser one passes. The strict one goes by the date as it is, and refuses.
  expect([await stockMaySuffice(doc), await stockSuffices(doc)]).toEqual([true, false])
})

test('what may have left with a void bill is asked about by the service, however little lies there', async () => {
  // Other than in the rows above, no earlier date is needed: the last argument alone lets 5 pieces
  // pass where 0 lie.
  holds(0, '2026-05-02T09:30:00.000001', true)
  expect(await stockSuffices(saleOf({ count: 5, avalidCount: 0 }))).toBe(true)
})

test('who does not want negative stock is led to the line that lacks; who goes back stays where he is', async () => {
  holds(1)
  vi.mocked(navigateTo).mockClear()
  const doc = saleOf({ count: 3, avalidCount: 1 })
  expect(await stockSuffices(doc)).toBe(false)
  expect(navigateTo).not.toHaveBeenCalled()
  // Plays the user who takes the other way out of the question. The refusal itself must not open
  // the cart, which is why navigateTo is looked at before and after.
  await vi.mocked(modal).mock.lastCall![0].otherWay!()
  expect(navigateTo).toHaveBeenCalledWith(sale.routes.cart, { lineId: doc.lines[0]!.id, text: '库存不足' })
})

test('ordered goods that are not there yet hold up none of the others', async () => {
  const doc = saleOf({ count: 3, avalidCount: 5, most: 3 })
  // A count of 0 needs nothing, so an empty shelf does not matter to it, and the first line passes
  // with 3 of 5.
  doc.lines.push(testLine({ skuId: 'other', count: 0, avalidCount: 0, most: 2 }))
  expect(await stockSuffices(doc)).toBe(true)
})

test('who has no warehouse is asked for one, and not told that goods lack', async () => {
  // The test is about a question that must not come: without a warehouse there is no stock to
  // speak of, so a toast asks for one instead.
  vi.mocked(modal).mockClear()
  expect(await stockSuffices(saleOf({}, { warehouseId: '' }))).toBe(false)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe('请选择出库仓库')
  expect(modal).not.toHaveBeenCalled()
})

test.each([
  ['goods without a price', { price: 0 }, false],
  ['a gift', { price: 0, giftFlag: 1 as const }, true],
  ['priced goods', { price: 0.01 }, true],
])('nobody gives goods away unnoticed: %s', async (_, line, passes) => {
  // An empty price on ordinary goods is asked about, and the default no refuses the bill. A gift
  // is meant to cost nothing, and one cent is a price.
  expect(await pricesAreMeant(saleOf(line))).toBe(passes)
})

test('goods of which nobody could tell the stock are not called lacking', async () => {
  vi.mocked(modal).mockClear()
  // Takes the place of the stock that an earlier test left behind. An unknown stock still refuses
  // the sale, but the user hears of the failed request and not that goods lack.
  vi.mocked(post).mockResolvedValue({ invStaus: false } as never)
  expect(await stockSuffices(saleOf({ avalidCount: null }))).toBe(false)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe('获取商品列表失败！')
  expect(modal).not.toHaveBeenCalled()
})

test.each([
  ['the shop does not use them', 1, ['1', '2'], null, true],
  ['all that have a number are chosen', 0, ['1'], ['1'], true],
  ['nothing came in with a number', 0, [], null, true],
  ['there are more to choose', 0, ['1', '2'], ['1'], false],
  ['there are some, and nobody was asked', 0, ['1'], null, false],
])('the cart is left without all serial numbers: %s', async (_, paramStatus, inStock, serials, passes) => {
  storage.set('setParasList', [{ paramCode: 'Serial', paramStatus, paramValue: '' }])
  const returnData = inStock.map(serialId => ({ serialId, serialNo: serialId }))
  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData } as never)
  // The line has 2 pieces throughout, but what counts is whether more numbers are in stock than
  // chosen: 1 chosen of 1 fits although a piece has none, 1 of 2 does not. With the setting off,
  // numbers are not looked at.
  expect(await serialsFit(saleOf({ isSerial: 1, count: 2, serials }))).toBe(passes)
})

test('an order is turned into a sale before anybody knows which pieces leave; a purchase says which came', async () => {
  storage.set('setParasList', [{ paramCode: 'Serial', paramStatus: 0, paramValue: '' }])
  const returnData = [{ serialId: '1' }, { serialId: '2' }]
  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData } as never)
  const fits = (kind: DocumentKind, serials: string[] | null) => {
    // There are as many pieces in stock as the line needs, so the serial numbers alone decide. A
    // turned sale may have none yet, but 1 number for 2 pieces is a choice begun and not finished;
    // a purchase needs them from the start.
    const lines = [testLine({ isSerial: 1, count: 2, avalidCount: 2, serials })]
    return cartFits(Object.assign(newDocument(kind), { warehouseId: 'w', lines }))
  }
  expect(await fits(turnedSale, null)).toBe(true)
  expect(await fits(turnedSale, ['1'])).toBe(false)
  expect(await fits(turnedPurchase, null)).toBe(false)
})
