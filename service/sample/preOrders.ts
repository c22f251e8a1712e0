/*
 * Saves offers to customers and from suppliers, decides on them and turns some into bills. Both
 * sides run through the same loop: a small record for each side holds the words from which paths
 * and field names are put together. An offer is saved first, then voided or audited under the id
 * it got, and where turned is set a sale or purchase follows that refers back to the offer and its
 * lines. Partners, goods, a warehouse and an account have to exist before.
 */
import { now } from '../time.ts'
import { dayAgo, lineOf, worthOf, type Arrival } from './arrivals.ts'
import type { Act } from './act.ts'

interface Order {
  daysAgo: number
  partner: string
  /**
   * An entry without a price leaves that to lineOf; the suppliers' orders state theirs.
   */
  goods: Arrival[]
  /**
   * Paid ahead, and set against the bill once there is one.
   */
  deposit?: number
  /** Taken off the whole of it. */
  discountAmt?: number
  remark?: string
  /** What became of it; an order that nobody has decided on waits. */
  state?: '通过' | '拒绝' | '作废'
  /** So much of each line has been turned into a bill. */
  turned?: number
}

/**
 * In both lists turned goes with 通过 alone, so no bill is made from an order that was refused or
 * voided.
 */
const fromCustomers: Order[] = [
  {
    daysAgo: 40,
    partner: '青青校园超市',
    deposit: 200,
    state: '通过',
    turned: 1,
    goods: [
      ['铅笔 HB', 200],
      ['作业本 田字格', 100],
    ],
  },
  {
    daysAgo: 26,
    partner: '绿荫物业管理处',
    goods: [['LED灯泡 5W', 60]],
    state: '拒绝',
    remark: '要求月底付款',
  },
  { daysAgo: 18, partner: '东方印刷厂工会', goods: [['礼品袋 大号', 80]], state: '作废' },
  {
    daysAgo: 9,
    partner: '实验小学食堂',
    deposit: 300,
    state: '通过',
    turned: 0.5,
    remark: '分两次送，先送一半',
    goods: [
      ['橡胶手套 大号', 40],
      ['柔棉抽纸 100抽', 60],
    ],
  },
  {
    daysAgo: 4,
    partner: '福满楼大酒店',
    deposit: 100,
    discountAmt: 20,
    state: '通过',
    goods: [['麦岸啤酒 330ml', 96]],
  },
  { daysAgo: 1, partner: '江湾镇社区卫生服务中心', goods: [['柔棉抽纸 130抽', 48]] },
]

const fromSuppliers: Order[] = [
  { daysAgo: 24, partner: '启明文具批发', goods: [['文件夹 A4', 100, 3.2]], state: '通过', turned: 1 },
  {
    daysAgo: 12,
    partner: '匠心五金制品厂',
    goods: [['一字螺丝刀', 50, 4.5]],
    state: '拒绝',
    remark: '报价高于上次',
  },
  {
    daysAgo: 7,
    partner: '竹韵纸品厂',
    deposit: 200,
    state: '通过',
    turned: 0.5,
    goods: [['柔棉卷纸', 200, 1.6]],
  },
  { daysAgo: 5, partner: '柔云纸业有限公司', goods: [['柔棉抽纸 100抽', 120, 1.9]], state: '通过' },
  { daysAgo: 3, partner: '启明文具批发', goods: [['中性笔 0.5mm 红色', 30, 0.8]], state: '作废' },
  { daysAgo: 2, partner: '启明文具批发', goods: [['中性笔 0.5mm 红色', 300, 0.8]] },
]

/** Goods agreed on ahead with customers and suppliers, in every state that such an order can be in. */
export function preOrderChapter(act: Act): void {
  const { warehouseId } = act<{ list: { warehouseId: string }[] }>('Warehouse/PageQuery').list[0]!
  const { accountId } = act<{ list: { accountId: string }[] }>('Account/PageQuery').list[0]!

  // The field names follow from these words: as gives saleAmt or buyAmt, offer gives
  // sysSaleOfferDetailList or sysBuyOfferDetailList. A changed word changes what is sent without a
  // type error.
  for (const side of [
    {
      offer: 'SaleOffer',
      partner: 'Custom',
      bill: 'Sale',
      as: 'sale',
      stocked: 'outStatus',
      orders: fromCustomers,
    },
    {
      offer: 'BuyOffer',
      partner: 'Supplier',
      bill: 'Buy',
      as: 'buy',
      stocked: 'inStatus',
      orders: fromSuppliers,
    },
  ]) {
    for (const order of side.orders) {
      const { daysAgo, partner, goods, deposit = 0, discountAmt = 0, remark, state, turned } = order
      // The first match is spread whole into the offer and the bill. No match spreads nothing and
      // raises no error here, so a misspelt partner shows only as missing fields.
      const [found] = act<{ list: object[] }>(`${side.partner}/PageQuery`, { searchKey: partner }).list
      const lines = goods.map(line =>
        lineOf(act, line, { count: 'offerCount', price: 'offerPrice', amt: 'offerAmt' }),
      )
      const amt = worthOf(lines)
      // The rate is a percentage with two decimals: 20 off 500 gives 96, and no discount gives
      // 100. The worth must not be 0, as 0 / 0 is not a number. The spread comes first, so that
      // the fields set here win over those of the partner.
      const offerId = act<string>(`${side.offer}/Save`, {
        ...found,
        accountId,
        remark,
        discountAmt,
        depositAmt: deposit,
        discountRate: Math.round((1 - discountAmt / amt) * 10_000) / 100,
        offerDate: now(dayAgo(daysAgo)),
        [`${side.as}Amt`]: amt,
        [`sys${side.offer}DetailList`]: lines,
      })
      // Voiding takes the place of an audit. Without a state neither call is made and the offer
      // stays open.
      if (state === '作废') act(`${side.offer}/WriteBack`, { offerIds: offerId })
      else if (state)
        act(`${side.offer}/Audit`, {
          offerIds: offerId,
          auditStatus: state === '通过' ? 1 : 2,
          auditDesc: remark,
        })
      // Approved orders without turned end here, as agreed but not yet delivered.
      if (!turned) continue

      // Read back for the ids of the saved lines, which the bill's lines must name.
      const ordered = act<Record<string, { detailId: string }[]>>(`${side.offer}/Detail`, { offerId })
      // The lines are built anew with the reduced count: 40 and 60 at 0.5 become 20 and 30. The
      // detail id is matched by index, so the offer must return its lines in the order of goods.
      const sent = goods.map(([name, count, price], index) => ({
        ...lineOf(act, [name, count * turned, price], {
          count: `${side.as}Count`,
          price: `${side.as}Price`,
          amt: `${side.as}Amt`,
        }),
        offerDetailId: ordered[`sys${side.offer}DetailList`]![index]!.detailId,
      }))
      const due = worthOf(sent)
      // No more of the deposit is used than the bill comes to: 200 paid ahead on a bill of 160
      // uses 160 and leaves 0 to pay, not minus 40.
      const used = Math.min(deposit, due)
      // One body serves both kinds of bill, so receiveAmt and payAmt are sent together with the
      // same amount. The goods move at once, and the date is a day after the offer's.
      act(`${side.bill}/Save`, {
        ...found,
        offerId,
        warehouseId,
        accountId,
        discountRate: 100,
        depositAmt: used,
        saleType: 0,
        [`${side.as}Date`]: now(dayAgo(daysAgo - 1)),
        [`${side.as}Amt`]: due,
        receiveAmt: due - used,
        payAmt: due - used,
        [side.stocked]: 1,
        [`sys${side.bill}DetailList`]: sent,
      })
    }
  }
}
