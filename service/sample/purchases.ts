/*
 * Books a list of deliveries as purchases and voids the one that was entered twice. For each
 * delivery the supplier is looked up, arrivals prepares the lines together with their worth and
 * any further fields, and all of it goes out in one Buy/Save. Suppliers, goods, a warehouse and an
 * account must be there first.
 */
import { now } from '../time.ts'
import { arrivals, dayAgo, type Arrival } from './arrivals.ts'
import type { Act } from './act.ts'

interface Delivery {
  daysAgo: number
  supplier: string
  goods: Arrival[]
  /** How much of it was paid at once; the rest is owed. */
  paid?: number
  /** A discount on all of it. */
  discountAmt?: number
  /** Ordered and on its way. */
  waits?: true
  /**
   * Saved like the others and then voided. The row it belongs to repeats the goods and the day of
   * the one before it.
   */
  isVoid?: true
  remark?: string
}

const deliveries: Delivery[] = [
  {
    daysAgo: 82,
    supplier: '清泉饮料有限公司',
    goods: [
      ['清岚饮用天然水 350ml', 240],
      ['溪口矿泉水 380ml', 240],
    ],
    paid: 1,
  },
  { daysAgo: 70, supplier: '柔云纸业有限公司', goods: [['柔棉卷纸', 120]], paid: 1 },
  { daysAgo: 58, supplier: '匠心五金制品厂', goods: [['晴川电饭煲 3L', 4]], paid: 0.5, remark: '月底结清' },
  {
    daysAgo: 44,
    supplier: '清泉饮料有限公司',
    goods: [
      ['清岚饮用天然水 550ml', 240, 1.25],
      ['青柚无糖气泡水 480ml 白桃味', 90],
    ],
    paid: 1,
    discountAmt: 6,
    remark: '满500减6',
  },
  { daysAgo: 30, supplier: '启明文具批发', goods: [['固体胶', 240, 1.7]], paid: 0 },
  { daysAgo: 30, supplier: '启明文具批发', goods: [['固体胶', 240, 1.7]], remark: '重复登记', isVoid: true },
  { daysAgo: 17, supplier: '牧歌乳业华东经销处', goods: [['晨牧高原牧场全脂纯牛奶', 240]], paid: 1 },
  { daysAgo: 6, supplier: '匠心五金制品厂', goods: [['不锈钢汤锅 20cm', 10]], paid: 0, remark: '送货上门' },
  { daysAgo: 1, supplier: '清泉饮料有限公司', goods: [['溪口矿泉水 500ml', 480]], paid: 0, waits: true },
]

/** Three months of deliveries: most of them paid, some owed, the last one still on its way. */
export function purchaseChapter(act: Act): void {
  const { warehouseId } = act<{ list: { warehouseId: string }[] }>('Warehouse/PageQuery').list[0]!
  // The last account, where the first would do elsewhere: purchases are paid from another one than
  // sales returns are.
  const { accountId } = act<{ list: { accountId: string }[] }>('Account/PageQuery').list.at(-1)!
  deliveries.forEach((delivery, number) => {
    const { daysAgo, supplier, goods, paid = 0, discountAmt = 0, waits, isVoid, remark } = delivery
    // A supplier who is not found spreads nothing into the purchase and raises no error here, so
    // the names must match.
    const [partner] = act<{ list: object[] }>('Supplier/PageQuery', { searchKey: supplier }).list
    // The number makes the last argument differ between deliveries: SNJ1, SNJ2 and so on. Whatever
    // arrivals returns besides lines and amt is passed on to the save as it is.
    const { lines, amt, ...batches } = arrivals(act, 'buy', daysAgo, goods, `SNJ${number + 1}`)
    // The discount comes off before the paid share is taken.
    const due = amt - discountAmt
    // With goods worth 600 and 6 off, 594 is due and the rate is 99; a paid share of 0.5 then
    // sends 297. Without paid the share is 0 and the whole is owed. The worth must not be 0,
    // because the rate divides by it.
    const buyIds = act<string>('Buy/Save', {
      ...partner,
      warehouseId,
      accountId,
      remark,
      inStatus: waits ? 0 : 1,
      buyDate: now(dayAgo(daysAgo)),
      discountAmt,
      discountRate: Math.round((due / amt) * 10000) / 100,
      payAmt: Math.round(due * paid * 100) / 100,
      sysBuyDetailList: lines,
      ...batches,
    })
    // Needs the id that the save has just returned.
    if (isVoid) act('Buy/WriteBack', { buyIds })
  })
}
