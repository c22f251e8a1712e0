/*
 * Books goods that come back from customers, goods that go back to suppliers, and exchanges. The
 * two kinds of return share one loop, since they differ in path, partner and the field for the
 * stock movement; exchanges have their own, as they carry one line each way and settle the
 * difference. Amounts pass through cents before they are sent. Records marked void are saved in
 * full first and then written back by the returned id.
 */
import { now } from '../time.ts'
import { dayAgo, lineOf, worthOf, type Arrival } from './arrivals.ts'
import type { Act } from './act.ts'

/** Saved at once as it should be, waiting for the goods to move, or void again. */
type State = 'done' | 'waits' | 'void'

interface Return {
  daysAgo: number
  partner: string
  goods: Arrival[]
  /** How much of it was paid at once; the rest is taken off what is owed. */
  paid: number
  /** Somebody pays for the way back. */
  fee?: number
  /**
   * Left out, it has the same effect as done.
   */
  state?: State
  remark?: string
}

const fromCustomers: Return[] = [
  { daysAgo: 52, partner: '青青校园超市', goods: [['作业本 拼音', 20]], paid: 1, remark: '印刷有误' },
  { daysAgo: 23, partner: '春风里便利店', goods: [['七号电池', 10]], paid: 1 },
  {
    daysAgo: 16,
    partner: '福满楼大酒店',
    paid: 0.5,
    fee: 6,
    remark: '按成交的九折价退，来回运费我方承担',
    goods: [
      ['不粘炒锅 28cm', 1, 94.3],
      ['橡胶手套 大号', 5, 6],
    ],
  },
  { daysAgo: 8, partner: '实验小学食堂', goods: [['垃圾袋 60×80cm', 10]], paid: 1, state: 'void' },
  { daysAgo: 5, partner: '好街坊便利店', goods: [['垃圾袋 45×50cm', 12]], paid: 0, remark: '冲减欠款' },
  { daysAgo: 1, partner: '绿荫物业管理处', goods: [['LED灯泡 5W', 6]], paid: 0, state: 'waits' },
]

const toSuppliers: Return[] = [
  {
    daysAgo: 28,
    partner: '启明文具批发',
    paid: 0,
    remark: '胶体干结，供应商同意退货',
    goods: [['固体胶', 24, 1.7]],
  },
  { daysAgo: 10, partner: '匠心五金制品厂', goods: [['一字螺丝刀', 5, 4.5]], paid: 1, state: 'void' },
  {
    daysAgo: 1,
    partner: '柔云纸业有限公司',
    paid: 0,
    state: 'waits',
    remark: '等司机来取',
    goods: [['柔棉卷纸', 10, 1.6]],
  },
]

/**
 * One line goes each way, so the list of goods gives way to back and instead. Here paid is the
 * settled share of the price difference, not of the goods' whole worth.
 */
interface Exchange extends Omit<Return, 'goods' | 'fee'> {
  back: Arrival
  instead: Arrival
}

const exchanges: Exchange[] = [
  {
    daysAgo: 37,
    partner: '春风里便利店',
    paid: 1,
    back: ['五号电池', 20],
    instead: ['LED灯泡 5W', 12],
    remark: '补差价',
  },
  { daysAgo: 11, partner: '贝贝乐母婴', back: ['礼品袋 小号', 20], instead: ['礼品袋 大号', 20], paid: 1 },
  { daysAgo: 6, partner: '青青校园超市', back: ['气球 100只装', 10], instead: ['铅笔 2B', 30], paid: 0.5 },
  {
    daysAgo: 4,
    partner: '好街坊便利店',
    paid: 1,
    state: 'void',
    back: ['作业本 数学', 10],
    instead: ['作业本 田字格', 20],
  },
  {
    daysAgo: 1,
    partner: '福满楼大酒店',
    paid: 0,
    state: 'waits',
    back: ['橡胶手套 中号', 10],
    instead: ['橡胶手套 大号', 20],
    remark: '下次送货时换',
  },
]

/**
 * Float sums and products can miss the exact cent: 0.1 + 0.2 becomes 0.3 again here.
 */
const cents = (amount: number) => Math.round(amount * 100) / 100

/** Goods that customers bring back or change for others, and goods that go back to suppliers. */
export function returnsChapter(act: Act): void {
  const { warehouseId } = act<{ list: { warehouseId: string }[] }>('Warehouse/PageQuery').list[0]!
  const { accountId } = act<{ list: { accountId: string }[] }>('Account/PageQuery').list[0]!
  // Unlike a spread of the whole partner, this passes on just the id, under the field name that
  // fits the table. It throws when nobody matches the name.
  const partnerOf = (table: 'Custom' | 'Supplier', searchKey: string) => {
    const id = table === 'Custom' ? 'customId' : 'supplierId'
    return { [id]: act<{ list: Record<string, string>[] }>(`${table}/PageQuery`, { searchKey }).list[0]![id] }
  }

  // The constant assertion keeps the table names as literals, which partnerOf asks for. Goods from
  // customers move in and goods to suppliers move out, hence the two status fields.
  for (const [name, table, stocked, returns] of [
    ['SaleReturn', 'Custom', 'inStatus', fromCustomers],
    ['BuyReturn', 'Supplier', 'outStatus', toSuppliers],
  ] as const)
    for (const { daysAgo, partner, goods, paid, fee = 0, state, remark } of returns) {
      const names = { count: 'returnCount', price: 'returnPrice', amt: 'returnAmt' }
      const lines = goods.map(line => lineOf(act, line, names))
      // The fee is added to what the goods are worth: lines of 94.3 and 30 with a fee of 6 make
      // 130.3, and a paid share of 0.5 sends 65.15.
      const due = cents(worthOf(lines) + fee)
      // A waiting return is saved with status 0. One that will be voided is saved with 1 like a
      // finished one.
      const returnIds = act<string>(`${name}/Save`, {
        ...partnerOf(table, partner),
        warehouseId,
        accountId,
        remark,
        returnDate: now(dayAgo(daysAgo)),
        otherFee: fee,
        realReturnAmt: cents(due * paid),
        [stocked]: state === 'waits' ? 0 : 1,
        [`sys${name}DetailList`]: lines,
      })
      if (state === 'void') act(`${name}/WriteBack`, { returnIds })
    }

  for (const { daysAgo, partner, back, instead, paid, state, remark } of exchanges) {
    // The order of the pair matters: the goods handed back come first and the replacement second.
    const [returned, issued] = [back, instead].map(line =>
      lineOf(act, line, { count: 'exchaCount', price: 'price' }),
    )
    // Positive when the replacement is worth more, so that the customer pays the difference.
    const due = cents(issued!.realAmt - returned!.realAmt)
    // Goods issued for 60 against 45 returned give a receiveAmt of 15. Issued for 30 against 42
    // they give a payAmt of 12, of which a share of 0.5 pays 6. The sign is turned so that the
    // amount sent is not negative; an even exchange takes the second branch. Both directions use
    // the same warehouse, and exchaType tells the returned line, 0, from the issued one, 1.
    const exchaIds = act<string>('Excha/Save', {
      ...partnerOf('Custom', partner),
      accountId,
      remark,
      exchaDate: now(dayAgo(daysAgo)),
      outWarehouseId: warehouseId,
      inWarehouseId: warehouseId,
      status: state === 'waits' ? 0 : 1,
      ...(due > 0
        ? { receiveAmt: due, realReceiveAmt: cents(due * paid) }
        : { payAmt: -due, realPayAmt: cents(-due * paid) }),
      sysExchaDetailList: [
        { ...returned, exchaType: 0 },
        { ...issued, exchaType: 1 },
      ],
    })
    if (state === 'void') act('Excha/WriteBack', { exchaIds })
  }
}
