/*
 * Builds one document that fits whichever kind is asked for. Fields that have a fixed name are
 * written out, the others take theirs from the kind's `names`, and the goods above become its
 * lines. The figures agree with each other: lines of 1740, 1008 and 1060 make 3808, and counts of
 * 30, 6 and 40 make 76.
 */
import type { SlipKind } from './kind'

const goods = [
  {
    productName: '稻禾东北五常稻花香大米',
    specification: '10kg 真空装',
    price: 58,
    count: 30,
    unitName: '袋',
    days: 365,
  },
  {
    productName: '陈窖浓香型白酒',
    specification: '52度 500ml',
    price: 168,
    count: 6,
    unitName: '瓶',
    days: 3650,
  },
  {
    productName: '清岚饮用天然水',
    specification: '550ml×24瓶',
    price: 26.5,
    count: 40,
    unitName: '箱',
    days: 540,
  },
]

/** A document as the company might have it, on which its choices for the receipt can be seen. */
export function sampleOf<Doc>({ names }: SlipKind<Doc>): Doc {
  const lines = goods.map(({ price, count, days, ...line }, i) => ({
    ...line,
    barCode: `690123450${i}128`,
    productDate: '2025-05-01',
    validDayNum: days,
    taxRate: 13,
    [names.price ?? '']: price,
    [names.count ?? '']: count,
    realAmt: price * count,
  }))
  // 3808 less 68, plus 80 in fees, is 3820; less the deposit of 500 it is 3320. The kind's own
  // names come last, so they win over a fixed field of the same name.
  return {
    customName: '佳和苑生鲜综合超市',
    supplierName: '江湾粮油批发部',
    busiUserName: '周敏',
    warehouseName: '江湾一号仓',
    accountName: '微信收款',
    remark: '送东门后巷，先打电话',
    sendName: '罗建国',
    sendLinkPhone: '13800004127',
    sendAddress: '江湾大道218号佳和苑二期东门',
    productCount: 76,
    discountRate: 98.21,
    discountAmt: 68,
    otherFee: 80,
    depositAmt: 500,
    // An order takes a deposit, a bill takes it off.
    handleAmt: names.paid === 'depositAmt' ? 3820 : 3320,
    receiveAmt: 2000,
    payAmt: 2000,
    totalReceviceAmt: 8500.5,
    retireAmt: 3888,
    realReturnAmt: 3888,
    [names.goodsAmt ?? '']: 3808,
    [names.date]: '2025-06-18T09:42:17',
    [names.code]: '202506180037',
    [names.lines ?? '']: lines,
  } as Doc
}
