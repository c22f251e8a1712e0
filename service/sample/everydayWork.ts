/*
 * Fills the sample company with transfers between two warehouses, goods given out, an assembly,
 * stock counts and customer visits. Documents go through act, and db is used directly only to move
 * recorded times to earlier days. Ids are looked up by name or taken from the first row of a list,
 * so the warehouses, account, customers and goods must exist before this runs. An entry that is to
 * be void is saved like the others and then written back by the id that Save returned.
 */
import type { Database } from '../database.ts'
import { sql } from '../sql.ts'
import { now } from '../time.ts'
import { dayAgo, lineOf, skuOf, type Arrival } from './arrivals.ts'
import type { Act } from './act.ts'

interface Warehouse {
  warehouseId: string
  warehouseName: string
}

/** What a shop does besides buying and selling: goods move, are given away, put together and counted. */
export function everydayChapter(act: Act, { db }: { db: Database }): void {
  const warehouses = act<{ list: Warehouse[] }>('Warehouse/PageQuery', { pageSize: 50 }).list
  // The assertion checks nothing at run time: a name missing from these first 50 warehouses makes
  // the property read throw.
  const place = (name: string) => warehouses.find(({ warehouseName }) => warehouseName === name)!.warehouseId
  const [shop, second] = [place('江湾一号仓'), place('江湾二号仓')]
  const { accountId } = act<{ list: { accountId: string }[] }>('Account/PageQuery').list[0]!
  const customer = (searchKey: string) =>
    act<{ list: { customId: string }[] }>('Custom/PageQuery', { searchKey }).list[0]!
  const date = (daysAgo: number) => now(dayAgo(daysAgo))

  for (const [daysAgo, outStatus, goods, isVoid] of [
    [31, 1, ['电工胶布', 100]],
    [19, 1, ['电工胶布', 100], true],
    [2, 0, ['LED灯泡 5W', 40]],
  ] as [number, number, Arrival, true?][]) {
    const transIds = act<string>('Trans/Save', {
      transDate: date(daysAgo),
      outWarehouseId: shop,
      inWarehouseId: second,
      accountId,
      outStatus,
      sysTransDetailList: [lineOf(act, goods, { count: 'transCount' })],
    })
    if (isVoid) act('Trans/WriteBack', { transIds })
  }

  act('StorageType/Save', { typeName: '样品领用', storageType: 2 })
  // The id comes from listing the types, not from the Save above, so the new type has to be on
  // this single page of 200.
  const types = act<{ list: { typeId: string; typeName: string }[] }>('StorageType/PageQuery', {
    storageType: 2,
    pageSize: 200,
  }).list
  const { typeId } = types.find(({ typeName }) => typeName === '样品领用')!
  for (const [daysAgo, goods, remark, isVoid] of [
    [36, ['中性笔 0.5mm 红色', 12], '给学校的样品'],
    [8, ['礼品袋 小号', 5], '橱窗陈列'],
    [8, ['礼品袋 小号', 5], '重复登记', true],
  ] as [number, Arrival, string, true?][]) {
    const outstorageIds = act<string>('Outstorage/Save', {
      outstorageDate: date(daysAgo),
      warehouseId: shop,
      typeId,
      remark,
      sysOutstorageDetailList: [lineOf(act, goods, { count: 'outCount' })],
    })
    if (isVoid) act('Outstorage/WriteBack', { outstorageIds })
  }

  const parts = [
    lineOf(act, ['铅笔 2B', 40], { count: 'productCount' }),
    lineOf(act, ['固体胶', 20], { count: 'productCount' }),
  ]
  // Each document turns 40 pencils (detailType 0) and 20 glue sticks (also 0) into 20 folders (1),
  // two pencils and one stick apiece. The destructuring skips the first id, so only the second
  // document is written back.
  const [, assemblyIds] = ['开学文具包', '重复登记'].map(remark =>
    act<string>('Assembly/Save', {
      assemblyDate: date(15),
      oriWarehouseId: shop,
      newWarehouseId: shop,
      remark,
      sysAssemblyDetailList: [
        ...parts.map(line => ({ ...line, detailType: 0 })),
        { ...lineOf(act, ['文件夹 A4', 20, 3.6], { count: 'productCount', price: 'price' }), detailType: 1 },
      ],
    }),
  )
  act('Assembly/WriteBack', { assemblyIds })

  // Shelves were counted: one wrongly and then anew, the other is still being counted.
  for (const [daysAgo, editStatus, ...goods] of [
    [14, 1, ['铅笔 HB', -30]],
    [13, 1, ['铅笔 HB', -3], ['自攻螺丝 3×16', 2], ['生料带', 0]],
    [0, 0, ['一字螺丝刀', -1], ['电工胶布', 0]],
  ] as [number, number, ...[string, number][]][]) {
    const invtakIds = act<string>('Invtak/Save', {
      invtakDate: date(daysAgo),
      warehouseId: shop,
      editStatus,
      sysInvtakDetailList: goods.map(([name, difference]) => {
        const { skuId } = skuOf(act, name)
        // The search goes by name as well, so rows are narrowed to the exact skuId before the
        // first is taken.
        const [stock] = act<{ list: { skuId: string; realCount: number }[] }>('Stock/PageQuery', {
          skuIdArray: [skuId],
          warehouseId: shop,
          searchKey: name,
        }).list.filter(row => row.skuId === skuId)
        const currentCount = stock!.realCount
        // The table holds differences, not counts: with 500 on record, -3 sends 497 as realCount
        // beside a currentCount of 500, and 0 sends two equal figures.
        return { ...lineOf(act, [name, currentCount + difference], { count: 'realCount' }), currentCount }
      }),
    })
    // Lines without a countedAt keep their null; only times already recorded are moved.
    db.run(
      sql`UPDATE DocLine SET countedAt = ${date(daysAgo)} WHERE docId = ${invtakIds} AND countedAt IS NOT NULL`,
    )
    db.run(sql`UPDATE StockMove SET movedAt = ${date(daysAgo)} WHERE docId = ${invtakIds}`)
    // The day doubles as the mark of the wrong count, so 14 must change here and in the table
    // together. Writing back within the loop means the next count reads its stock afterwards.
    if (daysAgo === 14) act('Invtak/WriteBack', { invtakIds })
  }

  // A visit begins and ends when the phone says so; these were made on other days.
  for (const [daysAgo, name, minutes, remark] of [
    [6, '聚贤阁饭店', 35, '试用新款啤酒，下周答复'],
    [3, '鲜多多生鲜超市', 20, '货架已补齐'],
    [1, '大家欢生活超市', 50, '谈好端午陈列'],
    [0.1, '好街坊便利店', 25, '缺货清单已拍照'],
  ] as [number, string, number, string][]) {
    const { customId } = customer(name)
    act('CustomVisit/SignIn', { customId, signInAddr: '江湾镇' })
    // The result of SignIn is not used, so the visit is taken as the first row listed for this
    // customer.
    const [visit] = act<{ list: { visitId: string }[] }>('CustomVisit/PageQuery', { customId }).list
    const { visitId } = visit!
    act('CustomVisit/SignOut', { visitId, signOutAddr: '江湾镇', remark })
    const begin = dayAgo(daysAgo)
    // The end follows from the beginning: 35 minutes add 2,100,000 ms. Both times are stored last,
    // once the two calls are done.
    const end = new Date(begin.getTime() + minutes * 60_000)
    db.update('CustomVisit', { signInTime: now(begin), signOutTime: now(end) }, { visitId })
  }
}
