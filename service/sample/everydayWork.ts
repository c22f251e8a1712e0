import type { Database } from '../database.ts'
import { now } from '../time.ts'
import { dayAgo, lineOf, skuOf, type Arrival } from './arrivals.ts'
import type { Act } from './company.ts'

interface Warehouse {
  warehouseId: string
  warehouseName: string
}

const returned = { count: 'returnCount', price: 'returnPrice', amt: 'returnAmt' }

/** What a shop does besides buying and selling: goods come back, move, break, are put together and counted. */
export function everydayChapter(act: Act, { db }: { db: Database }): void {
  const warehouses = act<{ list: Warehouse[] }>('Warehouse/PageQuery', { pageSize: 50 }).list
  const place = (name: string) => warehouses.find(({ warehouseName }) => warehouseName === name)!.warehouseId
  const [shop, second] = [place('江湾一号仓'), place('江湾二号仓')]
  const { accountId } = act<{ list: { accountId: string }[] }>('Account/PageQuery').list[0]!
  const customer = (searchKey: string) =>
    act<{ list: { customId: string }[] }>('Custom/PageQuery', { searchKey }).list[0]!
  const supplier = (searchKey: string) =>
    act<{ list: { supplierId: string }[] }>('Supplier/PageQuery', { searchKey }).list[0]!
  const date = (daysAgo: number) => now(dayAgo(daysAgo))

  // Customers bring goods back; most get their money, one has it taken off what he owes.
  const saleReturns: [daysAgo: number, custom: string, goods: Arrival, isPaid: boolean, remark?: string][] = [
    [52, '青青校园超市', ['作业本 拼音', 20], true, '印刷有误'],
    [23, '春风里便利店', ['七号电池', 10], true],
    [5, '好街坊便利店', ['垃圾袋 45×50cm', 12], false, '冲减欠款'],
  ]
  for (const [daysAgo, name, goods, isPaid, remark] of saleReturns) {
    const line = lineOf(act, goods, returned)
    act('SaleReturn/Save', {
      ...{ ...customer(name), warehouseId: shop, accountId, remark, inStatus: 1, returnDate: date(daysAgo) },
      ...{ returnAmt: line.realAmt, retireAmt: line.realAmt, realReturnAmt: isPaid ? line.realAmt : 0 },
      sysSaleReturnDetailList: [line],
    })
  }

  const backToSupplier = lineOf(act, ['固体胶', 24, 1.7], returned)
  act('BuyReturn/Save', {
    ...{ ...supplier('启明文具批发'), warehouseId: shop, accountId, outStatus: 1, returnDate: date(28) },
    ...{ returnAmt: backToSupplier.realAmt, retireAmt: backToSupplier.realAmt, realReturnAmt: 0 },
    ...{ remark: '胶体干结，供应商同意退货', sysBuyReturnDetailList: [backToSupplier] },
  })

  const exchanged = [
    { ...lineOf(act, ['礼品袋 小号', 20], { count: 'exchaCount', price: 'price' }), exchaType: 0 },
    { ...lineOf(act, ['礼品袋 大号', 20], { count: 'exchaCount', price: 'price' }), exchaType: 1 },
  ]
  const difference = Math.round((exchanged[1]!.realAmt - exchanged[0]!.realAmt) * 100) / 100
  act('Excha/Save', {
    ...{ ...customer('贝贝乐母婴'), accountId, outWarehouseId: shop, inWarehouseId: shop, status: 1 },
    ...{ exchaDate: date(11), sysExchaDetailList: exchanged },
    ...(difference > 0
      ? { receiveAmt: difference, realReceiveAmt: difference }
      : { payAmt: -difference, realPayAmt: -difference }),
  })

  for (const [daysAgo, outStatus, goods] of [
    [31, 1, ['电工胶布', 100]],
    [2, 0, ['LED灯泡 5W', 40]],
  ] as [number, number, Arrival][])
    act('Trans/Save', {
      ...{ transDate: date(daysAgo), outWarehouseId: shop, inWarehouseId: second, accountId, outStatus },
      sysTransDetailList: [lineOf(act, goods, { count: 'transCount' })],
    })

  act('StorageType/Save', { typeName: '样品领用', storageType: 2 })
  const types = act<{ list: { typeId: string; typeName: string }[] }>('StorageType/PageQuery', {
    ...{ storageType: 2, pageSize: 200 },
  }).list
  const { typeId } = types.find(({ typeName }) => typeName === '样品领用')!
  for (const [daysAgo, goods, remark] of [
    [36, ['中性笔 0.5mm 红色', 12], '给学校的样品'],
    [8, ['礼品袋 小号', 5], '橱窗陈列'],
  ] as [number, Arrival, string][])
    act('Outstorage/Save', {
      ...{ outstorageDate: date(daysAgo), warehouseId: shop, typeId, remark },
      sysOutstorageDetailList: [lineOf(act, goods, { count: 'outCount' })],
    })

  const parts = [
    lineOf(act, ['铅笔 2B', 40], { count: 'productCount' }),
    lineOf(act, ['固体胶', 20], { count: 'productCount' }),
  ]
  act('Assembly/Save', {
    ...{ assemblyDate: date(15), oriWarehouseId: shop, newWarehouseId: shop, remark: '开学文具包' },
    sysAssemblyDetailList: [
      ...parts.map(line => ({ ...line, detailType: 0 })),
      { ...lineOf(act, ['文件夹 A4', 20, 3.6], { count: 'productCount', price: 'price' }), detailType: 1 },
    ],
  })

  // Two shelves were counted: one is in the books, the other still being counted.
  for (const [daysAgo, editStatus, ...goods] of [
    [13, 1, ['铅笔 HB', -3], ['自攻螺丝 3×16', 2], ['生料带', 0]],
    [0, 0, ['一字螺丝刀', -1], ['电工胶布', 0]],
  ] as [number, number, ...[string, number][]][])
    act('Invtak/Save', {
      ...{ invtakDate: date(daysAgo), warehouseId: shop, editStatus },
      sysInvtakDetailList: goods.map(([name, difference]) => {
        const { skuId } = skuOf(act, name)
        const [stock] = act<{ list: { skuId: string; realCount: number }[] }>('Stock/PageQuery', {
          ...{ skuIdArray: [skuId], warehouseId: shop, searchKey: name },
        }).list.filter(row => row.skuId === skuId)
        const currentCount = stock!.realCount
        return { ...lineOf(act, [name, currentCount + difference], { count: 'realCount' }), currentCount }
      }),
    })

  // A visit begins and ends when the phone says so; these were made on other days.
  for (const [daysAgo, name, minutes, remark] of [
    [6, '聚贤阁饭店', 35, '试用新款啤酒，下周答复'],
    [3, '鲜多多生鲜超市', 20, '货架已补齐'],
    [1, '大家欢生活超市', 50, '谈好端午陈列'],
    [0.1, '好街坊便利店', 25, '缺货清单已拍照'],
  ] as [number, string, number, string][]) {
    const { customId } = customer(name)
    act('CustomVisit/SignIn', { customId, signInAddr: '江湾镇' })
    const [visit] = act<{ list: { visitId: string }[] }>('CustomVisit/PageQuery', { customId }).list
    const { visitId } = visit!
    act('CustomVisit/SignOut', { visitId, signOutAddr: '江湾镇', remark })
    const begin = dayAgo(daysAgo)
    const end = new Date(begin.getTime() + minutes * 60_000)
    db.update('CustomVisit', { signInTime: now(begin), signOutTime: now(end) }, { visitId })
  }
}
