/*
 * Saves nine stock entries through `act`, from the oldest to today's. The types are saved first
 * and then listed, because an entry needs the `typeId` that the service gave. `arrivals` turns the
 * goods of an entry into detail lines, and whatever else it returns is spread into the same save.
 */
import { now } from '../time.ts'
import { arrivals, dayAgo, type Arrival } from './arrivals.ts'
import type { Act } from './act.ts'

/**
 * 其他入库 is used below but not saved here, so the service must know it already; otherwise `find`
 * gives undefined and reading `typeId` throws.
 */
const types = ['供应商赠品', '客户退还样品', '盘点找回']

interface StockIn {
  daysAgo: number
  type: string
  remark?: string
  goods: Arrival[]
  isVoid?: true
}

const stockIns: StockIn[] = [
  { daysAgo: 75, type: '供应商赠品', remark: '满100箱送5箱', goods: [['清岚饮用天然水 350ml', 120, 0]] },
  { daysAgo: 61, type: '盘点找回', goods: [['法兰绒衬衫', 2]] },
  { daysAgo: 48, type: '客户退还样品', remark: '展会用过，已检验', goods: [['晴川电饭煲 3L', 2, 180]] },
  {
    daysAgo: 33,
    type: '其他入库',
    remark: '总部调拨，随车到货',
    goods: [
      ['午后柠檬红茶 500ml', 60],
      ['山间冷泡茶 500ml 乌龙', 45],
      ['晨牧高原牧场全脂纯牛奶', 48],
    ],
  },
  { daysAgo: 20, type: '供应商赠品', goods: [['街角速溶咖啡 拿铁', 12, 0]] },
  { daysAgo: 9, type: '盘点找回', remark: '货架后面找到的', goods: [['晴川吹风机', 1]] },
  {
    daysAgo: 2,
    type: '其他入库',
    goods: [
      ['清岚饮用天然水 550ml', 48],
      ['溪口矿泉水 500ml', 48],
    ],
  },
  { daysAgo: 1, type: '供应商赠品', remark: '重复登记', goods: [['柔棉卷纸', 24, 0]], isVoid: true },
  { daysAgo: 0, type: '客户退还样品', goods: [['晴川落地扇', 2, 110]] },
]

/** Goods that came in without a purchase: gifts, samples and what was found again. */
export function stockInChapter(act: Act): void {
  for (const typeName of types) act('StorageType/Save', { typeName, storageType: 1 })
  const known = act<{ list: { typeId: string; typeName: string }[] }>('StorageType/PageQuery', {
    storageType: 1,
    pageSize: 200,
  }).list
  const { warehouseId } = act<{ list: { warehouseId: string }[] }>('Warehouse/PageQuery').list[0]!

  stockIns.forEach(({ daysAgo, type, remark, goods, isVoid }, number) => {
    // The place in the list makes the label: YP1 for 75 days ago, YP9 for today.
    const { lines, ...batches } = arrivals(act, 'in', daysAgo, goods, `YP${number + 1}`)
    const instorageIds = act<string>('Instorage/Save', {
      instorageDate: now(dayAgo(daysAgo)),
      typeId: known.find(({ typeName }) => typeName === type)!.typeId,
      warehouseId,
      remark,
      sysInstorageDetailList: lines,
      ...batches,
    })
    // Voiding takes the id of a saved entry, so this one is saved like the others first.
    if (isVoid) act('Instorage/WriteBack', { instorageIds })
  })
}
