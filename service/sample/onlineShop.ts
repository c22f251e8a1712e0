/*
 * Sets up an online shop, its users and a run of orders, and carries some of those orders on to a
 * sale. The pictures, prices and customers come from searches, so products and customers with
 * these names must exist first. For each order, place saves what the shopper sent and returns the
 * order's id with the customer's; deliver takes both, moves the status and, where goods were
 * delivered, saves the sale. Shoppers are referred to by their position in the list, which ties
 * the two tables together.
 */
import { now, today } from '../time.ts'
import { dayAgo } from './arrivals.ts'
import type { Act } from './act.ts'

interface Sku {
  skuId: string
  productId: string
  productName: string
  relativePath: string
  salePrice: number
  sysProductUnitList: { unitId: string; salePrice: number }[]
}

/** Who signed in to the shop, with the customers that he buys for. */
const shoppers: { name?: string; phone?: string; customs?: string[] }[] = [
  { name: '李梅', phone: '13651820036', customs: ['团长李梅'] },
  { name: '小燕子', phone: '13916570128', customs: ['团长周小燕', '江湾妈妈群'] },
  { name: '实验小学-王老师', phone: '13524410977', customs: ['实验小学食堂'] },
  { name: '学友文具-老许', phone: '15821093364', customs: ['学友文具便利'] },
  { name: '晚风', phone: '18930275516' },
  {},
]

interface Order {
  daysAgo: number
  /** Who placed it, by his place above. */
  by: number
  /** 1 on delivery, 2 outside of the shop, 3 by phone. */
  pays: 1 | 2 | 3
  /**
   * Settled in advance: the order is saved as PAID, and a sale made from it counts as received in
   * full.
   */
  isPaid?: true
  /** A keyword that finds the goods, and how many; a price of 0 makes them a gift. */
  goods: [name: string, count: number, price?: 0][]
  remark?: string
  /** How it went on: cancelled, accepted, then so many of each line delivered, and done. */
  ends?: 'cancelled' | 'accepted' | 'done'
  /**
   * One count per entry of goods, in the same order. Its presence is what makes a sale, and a
   * count may be lower than ordered: [10, 2] against 10 and 6 leaves four of the second line open.
   */
  delivered?: number[]
}

/**
 * The position in this list gives the order its code and its time of day, so inserting a row
 * shifts both for others.
 */
const orders: Order[] = [
  { daysAgo: 12, by: 0, pays: 1, goods: [['密封保鲜盒 1L', 12]], delivered: [12], ends: 'done' },
  { daysAgo: 10, by: 1, pays: 3, isPaid: true, goods: [['毛绒小熊 30cm', 2]], delivered: [2], ends: 'done' },
  { daysAgo: 8, by: 3, pays: 2, goods: [['文件夹 A4', 24]], remark: '下错单了', ends: 'cancelled' },
  {
    daysAgo: 6,
    by: 2,
    pays: 2,
    goods: [
      ['水彩笔 12色', 10],
      ['拼图 100片', 6],
    ],
    remark: '六一前送到',
    delivered: [10, 2],
  },
  { daysAgo: 5, by: 0, pays: 3, isPaid: true, goods: [['保温杯 500ml 墨绿', 2]], delivered: [2] },
  { daysAgo: 4, by: 1, pays: 1, goods: [['厨房用纸', 8]], ends: 'accepted' },
  {
    daysAgo: 3,
    by: 3,
    pays: 3,
    isPaid: true,
    goods: [
      ['中性笔 0.5mm 黑色', 48],
      ['文件夹 A4', 12],
      ['铅笔 HB', 12, 0],
    ],
    ends: 'accepted',
  },
  { daysAgo: 2, by: 5, pays: 1, goods: [['衣架 10支装', 2]] },
  {
    daysAgo: 1,
    by: 2,
    pays: 1,
    goods: [
      ['晨牧高原牧场全脂纯牛奶', 48],
      ['柔棉湿巾', 10],
    ],
    remark: '周三上午送，联系门卫',
  },
  { daysAgo: 1, by: 4, pays: 3, goods: [['塑料收纳箱 45L', 1]] },
  { daysAgo: 0, by: 1, pays: 3, goods: [['毛绒小熊 50cm', 1]] },
  {
    daysAgo: 0,
    by: 0,
    pays: 3,
    isPaid: true,
    goods: [
      ['柔棉抽纸 130抽', 24],
      ['垃圾袋 45', 10],
    ],
  },
]

/** The company's online shop, who buys there, and orders in every state and way to pay. */
export function onlineShopChapter(act: Act): void {
  // Takes the first hit. A search without hits gives undefined in spite of the type, and reading a
  // field of it throws, so the keywords must match something.
  const first = <Row>(path: string, body: object) => act<{ list: Row[] }>(path, body).list[0]!
  const sku = (searchKey: string) => first<Sku>('Product/PageQuerySKU', { searchKey, isDel: 0 })
  const storeId = act<string>('StoreInfo/Save', {
    storeName: '江湾百货网上店',
    storePhone: '021-55550126',
    storeAddress: '江湾镇江湾路126号',
    storeImage: sku('礼品袋 大号').relativePath,
    shareImage: sku('保温杯 500ml 藏青').relativePath,
    storeInfo:
      '<p><b>江湾镇内当天送货。</b></p><p>下午三点前下单，当天送到；满 199 元免运费。</p><ul><li>办公文具、日用百货</li><li>团购、单位采购可开发票</li></ul>',
  })

  // Keeps the order of shoppers, so that the same index finds a shopper here and there.
  const people = shoppers.map(({ name, phone, customs = [] }) => {
    const userId = act<string>('StoreStoreUser/Save', { storeId, userNickName: name, userPhone: phone })
    const bound = customs.map(
      searchKey => first<{ customId: string }>('Custom/PageQuery', { searchKey }).customId,
    )
    // A shopper may buy for several customers and is linked to each, but his orders are booked to
    // the first. Without any, customId stays undefined; the orders of such shoppers have nothing
    // delivered, so no sale lacks a customer.
    for (const customId of bound) act('StoreUserCustom/SaveOrUpdate', { userId, customId, isDel: 0 })
    return { userId, customId: bound[0] }
  })

  // The order has to be saved before it can be moved on, as deliver needs its id. The function
  // place is hoisted but reads people and sku, so this line must stay below them.
  orders.forEach((order, number) => deliver(act, order, place(order, number)))

  /** What the shop itself tells of an order. */
  function place({ daysAgo, by, pays, isPaid, goods, remark }: Order, number: number) {
    // One in three quarters of an hour, the last one just now.
    const time = new Date(dayAgo(daysAgo).getTime() - (orders.length - 1 - number) * 2_700_000)
    // A shopper with neither name nor phone is allowed: the sender's fields are then left out of
    // the order altogether.
    const { name, phone } = shoppers[by]!
    const { userId, customId } = people[by]!
    const storeOrderDetailList = goods.map(([searchKey, orderCount, price]) => {
      const { productId, productName, skuId, salePrice, sysProductUnitList } = sku(searchKey)
      // Goods are ordered in the first unit listed, so there must be at least one.
      const [unit] = sysProductUnitList
      // The two operators differ on purpose: ?? keeps a price of 0, so a gift stays free, while ||
      // passes over a unit price of 0 and falls back to the price of the SKU.
      const orderPrice = price ?? (unit!.salePrice || salePrice)
      return { productId, productName, skuId, productUnitId: unit!.unitId, orderCount, orderPrice }
    })
    // The code is the order's day without dashes plus its place in four digits, so the first one
    // ends in 0001. The day comes from the shifted time, not straight from daysAgo.
    const orderId = act<string>('StoreOrder/Save', {
      userId,
      storeOrderDetailList,
      remark,
      payType: pays,
      payOrderStatus: isPaid ? 'PAID' : pays === 3 ? 'NOTPAY' : '',
      orderDate: now(time),
      orderCode: `${today(time).replaceAll('-', '')}${String(number + 1).padStart(4, '0')}`,
      ...(phone && { sendName: name, sendLinkPhone: phone, sendAddress: `江湾镇学府路${by * 26 + 8}号` }),
      sendDate: today(dayAgo(daysAgo - 1)),
    })
    return { orderId, customId }
  }
}

/** What the company has done with an order since. */
function deliver(
  act: Act,
  { daysAgo, isPaid, delivered, ends }: Order,
  { orderId, customId }: { orderId: string; customId?: string },
): void {
  // The statuses sent here are 1 for cancelled, 2 for accepted and 4 for done.
  const move = (orderStatus: number) => act('StoreOrder/UpdateOrderStatus', { orderId, orderStatus })
  // Delivered goods imply acceptance even when ends is not given. An order with neither field is
  // left as it was placed.
  if (ends === 'cancelled') move(1)
  else if (ends || delivered) move(2)
  if (!delivered) return
  const { warehouseId } = act<{ list: { warehouseId: string }[] }>('Warehouse/PageQuery').list[0]!
  const { accountId } = act<{ list: { accountId: string }[] }>('Account/PageQuery').list[0]!
  // The sale lines must point to the order's detail ids, which are known only by reading the saved
  // order back.
  const { storeOrderDetailList } = act<{
    storeOrderDetailList: ({ detailId: string; orderPrice: number } & Record<string, unknown>)[]
  }>('StoreOrder/Detail', { orderId })
  // The counts are matched by index, so the detail must list its lines in the order they were
  // sent. The id and price are taken out and put back under the names a sale uses; the other
  // fields pass through unchanged.
  const lines = storeOrderDetailList.map(({ detailId, orderPrice, ...goods }, i) => {
    const saleAmt = Math.round(orderPrice * delivered[i]! * 100) / 100
    return {
      ...goods,
      orderDetailId: detailId,
      salePrice: orderPrice,
      saleCount: delivered[i],
      saleAmt,
      realAmt: saleAmt,
    }
  })
  // The lines are already in cents, but adding them as floats can drift, so the sum is rounded
  // again.
  const saleAmt = Math.round(lines.reduce((sum, line) => sum + line.saleAmt, 0) * 100) / 100
  // Dated one day after the order: one placed 12 days ago is sold 11 days ago. An unpaid order
  // receives 0, which leaves the whole sum owed.
  act('Sale/Save', {
    orderId,
    customId,
    warehouseId,
    accountId,
    saleType: 0,
    outStatus: 1,
    saleDate: now(dayAgo(daysAgo - 1)),
    saleAmt,
    handleAmt: saleAmt,
    receiveAmt: isPaid ? saleAmt : 0,
    sysSaleDetailList: lines,
  })
  // Comes after the sale; an order with delivered goods but no ends stays at 2.
  if (ends === 'done') move(4)
}
