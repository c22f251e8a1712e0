// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { paymentSlip } from '@/documents/kinds/payment/slip'
import { purchaseSlip } from '@/documents/kinds/purchase/slip'
import { purchaseReturnSlip } from '@/documents/kinds/purchaseReturn/slip'
import { receiptSlip } from '@/documents/kinds/receipt/slip'
import { saleSlip } from '@/documents/kinds/sale/slip'
import { salePreOrderSlip } from '@/documents/kinds/salePreOrder/slip'
import { saleReturnSlip } from '@/documents/kinds/saleReturn/slip'
import { printedOf, textOf } from '../../../tests/printer'
import { choicesIn } from './choices'
import { bytesOf } from './escpos'
import type { SlipKind } from './kind'
import { widthOf } from './paper'
import { sampleOf } from './sample'
import type { PaperSize } from './sheets'
import { slipOf } from './slip'

/**
 * Each slip is typed for its own document; the cast lets one table hold them all.
 */
const kinds = [
  saleSlip,
  salePreOrderSlip,
  saleReturnSlip,
  purchaseSlip,
  purchaseReturnSlip,
  receiptSlip,
  paymentSlip,
] as unknown as SlipKind<Record<string, unknown>>[]
const sizes = ['58mm', '80mm', '110mm'] as const
/**
 * The name and the size come first because they fill the two `%s` of the test's title; seven kinds
 * at three sizes make 21 cases.
 */
const all = kinds.flatMap(kind => sizes.map(size => [kind.name, size, kind] as const))

const choose = (values: Record<string, string>) =>
  choicesIn(Object.entries(values).map(([code, value]) => ({ code, value })))
/** What comes out of the printer, line by line. */
const linesOf = <Doc>(kind: SlipKind<Doc>, size: PaperSize, chosen = {}, changed: Partial<Doc> = {}) =>
  textOf(
    printedOf(bytesOf(slipOf(kind, { ...sampleOf(kind), ...changed }, choose(chosen), size))),
    kind.sheets[size].width,
  ).split('\n')

/** Names of 60 characters, amounts of ten digits. */
function longest<Value>(value: Value, name = ''): unknown {
  // Lines have no name of their own; the names that count are found one level deeper, on their
  // fields. A null would fail at `Object.entries`, so the document must hold none.
  if (Array.isArray(value)) return value.map(line => longest(line))
  if (typeof value === 'object')
    return Object.fromEntries(Object.entries(value!).map(([name, value]) => [name, longest(value, name)]))
  // Its 13 characters take 156 dots, but behind the amount column at 275 the narrow paper of 384
  // has 109 left. So `row` has to move figures or begin a new line.
  if (typeof value === 'number') return 1234567890.12
  // Dates and codes keep their form. The addition mixes wide and narrow signs, brackets and a
  // blank, so lines break at each sort; even a unit of one character gives 8 × 9 = 72, enough to
  // cut 60 from.
  return /date|code/i.test(name) ? value : `${value}（Nr. 1）`.repeat(9).slice(0, 60)
}

test.each(all)(
  '%s at %s: long names and amounts lie neither over each other nor beside the paper',
  (_, size, kind) => {
    // The header has 60 wide signs, 1440 dots before any enlargement, so it breaks at each size;
    // the footer brings a line break of its own.
    const chosen = choose({
      header: '江湾百货商行'.repeat(10),
      footer: '谢谢\n惠顾！',
      madeData: '0',
      barCode: '0',
      taxRate: '0',
    })
    const slip = slipOf(kind, longest(sampleOf(kind)) as Record<string, unknown>, chosen, size)
    for (const part of slip) {
      if (!('cells' in part)) continue
      // Double letters are twice as wide, tall ones are just higher.
      const scale = part.size === 'double' ? 2 : 1
      // A blank at the end of a broken line prints nothing, so it may reach beyond the edge.
      const ends = part.cells.map(([at, text]) => at + widthOf(text.trimEnd()) * scale)
      // A cell may reach to where the next one begins, the last to the edge of the paper.
      const nextOnes = [...part.cells.slice(1).map(([at]) => at), kind.sheets[size].width]
      ends.forEach((end, i) => expect(end, JSON.stringify(part.cells)).toBeLessThanOrEqual(nextOnes[i]!))
    }
    // Reading the bytes back must give the same parts, so places, styles, feeds and codes all
    // survive the way to the printer.
    expect(printedOf(bytesOf(slip))).toEqual(slip)
  },
)

test('a sale on the narrow paper', () => {
  // 384 dots are 32 characters of 12. The columns at 90, 185 and 275 come out at characters 8, 15
  // and 23, and the first name is broken before 真空装 because 29 characters are left behind its
  // number. Without `beside` on this sheet each amount has its own line, a ￥ and, where there is
  // one, the shorter caption.
  expect(linesOf(saleSlip, '58mm', { header: '江湾百货', footer: '谢谢惠顾！', deliver: '1' }))
    .toMatchInlineSnapshot(`
    [
      "        江湾百货",
      "--------------------------------",
      "客户:佳和苑生鲜综合超市",
      "经手:周敏",
      "日期:2025-06-18 09:42:17",
      "单号:202506180037",
      "出库仓库:江湾一号仓",
      "================================",
      "#  商品 单价   数量    金额",
      "1  稻禾东北五常稻花香大米/10kg ",
      "   真空装",
      "        58.00  30/袋   1740.00",
      "2  陈窖浓香型白酒/52度 500ml",
      "        168.00 6/瓶    1008.00",
      "3  清岚饮用天然水/550ml×24瓶",
      "        26.50  40/箱   1060.00",
      "================================",
      "合计           76      3808.00",
      "--------------------------------",
      "其他:￥80.00",
      "折扣:98.21%",
      "优惠:￥68.00",
      "应收:￥3320.00",
      "扣除定金:￥500.00",
      "结算账户:微信收款",
      "实收:￥2000.00",
      "累计欠款:￥8500.50",
      "备注:送东门后巷，先打电话",
      "--------------------------------",
      "",
      "           谢谢惠顾！",
      "",
      "",
      "",
    ]
  `)
})

test('a purchase return on the usual paper', () => {
  // 576 dots are 48 characters. The date begins at 240, character 20, and the second amount at
  // 300, character 25. The wide colon stands where `slipOf` uses the kind's colon; partner, code
  // and warehouse have the narrow one at any size.
  expect(linesOf(purchaseReturnSlip, '80mm', { otherAmt: '1' })).toMatchInlineSnapshot(`
    [
      "                   进货退货单",
      "================================================",
      "供应商:江湾粮油批发部",
      "经手人：周敏        日期：2025-06-18 09:42:17",
      "单号:202506180037",
      "出库仓库:江湾一号仓",
      "================================================",
      "#  商品   单价    数量   单位   税率  金额",
      "1  稻禾东北五常稻花香大米/10kg 真空装",
      "          58.00   30     袋     13%   1740.00",
      "2  陈窖浓香型白酒/52度 500ml",
      "          168.00  6      瓶     13%   1008.00",
      "3  清岚饮用天然水/550ml×24瓶",
      "          26.50   40     箱     13%   1060.00",
      "================================================",
      "合计              76                  3808.00",
      "应退：3888.00",
      "结算账户：微信收款       实退：3888.00",
      "备注：送东门后巷，先打电话",
      "",
      "",
      "",
      "",
    ]
  `)
})

// 58.00 and 1740.00 are the first line's price and amount, 3808.00 is the sum. The ￥ is optional
// because the sheets with `beside` print amounts without it.
test.each(sizes)('hidden prices at %s stand nowhere, what was paid does', size => {
  const text = linesOf(saleSlip, size, { price: '0' }).join('\n')
  expect(text).not.toMatch(/58\.00|1740\.00|3808\.00|应收/)
  expect(text).toMatch(/实收:￥?2000\.00/)
})

test('figures explain each other: what was taken off a purchase, what a pick-up took, what is owed to the customer', () => {
  const purchased = linesOf(purchaseSlip, '80mm', { otherAmt: '1' })
  // The order of these lines is not checked, just that they are among the last eight, which
  // include the blank ones at the end.
  expect(purchased.slice(-8)).toEqual(
    expect.arrayContaining(['整单优惠:68.00           扣除定金:500.00', '应付:3320.00']),
  )
  // With neither discount nor deposit their line must go entirely: what is due follows the sum at
  // once, without the blank line that `writeMoney` feeds for an empty pair.
  const untouched = linesOf(purchaseSlip, '80mm', {}, { discountAmt: 0, depositAmt: 0 })
  expect(untouched[untouched.findIndex(line => line.startsWith('合计')) + 1]).toMatch(/^应付/)

  // The minus of a negative balance stands before the ￥, not between it and the figure.
  const pickUp = linesOf(saleSlip, '58mm', {}, { saleType: 3, czAmount: 2.5, totalReceviceAmt: -49.68 })
  expect(pickUp).toEqual(expect.arrayContaining(['本次抵扣:2.5/件', '累计欠款:-￥49.68']))
  expect(pickUp.join()).not.toMatch('应收')
})

test('a void document says so, and amounts that its reader may not see are none', () => {
  // A sale has no title here, so the mark makes up the first line alone; the purchase below has it
  // behind its title.
  expect(linesOf(saleSlip, '58mm', {}, { isWriteBack: 1 })[0]).toMatch(/^ +（已作废）$/)
  // Null amounts stay on the receipt as "--", whereas other facts without a value are left out.
  const unseen = { buyAmt: null, handleAmt: null, payAmt: null, isWriteBack: 1 }
  const text = linesOf(purchaseSlip, '58mm', {}, unseen).join('\n')
  expect(text).toMatch('进货单（已作废）')
  expect(text).toMatch(/合计 +76 +--\n[^]*应付:--\n[^]*实付:--\n/)
})

test('names are no commands, signs that printers lack are told by others, and QR codes follow the footer', () => {
  // The escape sign must go, or the printer would take it and the @ for a command. The line feed
  // begins a new line, and the emoji, two units in a string, becomes a single ？. The footer's
  // codes are split at commas, the empty one dropped and the blank before the last cut off.
  const customName = '\u001b@张三²\r\n😀¥'
  const lines = linesOf(saleSlip, '80mm', { footerImg: 'https://a.cn/江湾,, b' }, { customName })
  expect(lines).toEqual(expect.arrayContaining(['客户:@张三2', '？￥', '[https://a.cn/江湾]', '[b]']))
})
