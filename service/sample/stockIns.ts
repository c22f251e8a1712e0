import { now, today } from '../time.ts'
import type { Act } from './company.ts'

const types = ['供应商赠品', '客户退还样品', '盘点找回']

interface StockIn {
  daysAgo: number
  type: string
  remark?: string
  /** A keyword that finds the goods, how many came in and what one cost. */
  goods: [name: string, count: number, price?: number][]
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
  { daysAgo: 0, type: '客户退还样品', goods: [['晴川落地扇', 2, 110]] },
]

interface Sku {
  productId: string
  productName: string
  skuId: string
  isSerial: number
  isExpiry: number
  validDayNum: number
  buyPrice: number
  sysProductUnitList: { unitId: string }[]
}

const dayAgo = (days: number) => new Date(Date.now() - days * 86_400_000)

/** Goods that came in without a purchase: gifts, samples and what was found again. */
export function stockInChapter(act: Act): void {
  for (const typeName of types) act('StorageType/Save', { typeName, storageType: 1 })
  const known = act<{ list: { typeId: string; typeName: string }[] }>('StorageType/PageQuery', {
    storageType: 1,
    pageSize: 200,
  }).list
  const { warehouseId } = act<{ list: { warehouseId: string }[] }>('Warehouse/PageQuery').list[0]!

  stockIns.forEach(({ daysAgo, type, remark, goods }, number) => {
    const lines = goods.map(([searchKey, inCount, price], detailId) => {
      const [sku] = act<{ list: Sku[] }>('Product/PageQuerySKU', { searchKey, isDel: 0 }).list
      const { productId, productName, skuId, isSerial, isExpiry, validDayNum, buyPrice, sysProductUnitList } =
        sku!
      const inPrice = price ?? buyPrice
      const productDate = today(dayAgo(daysAgo + 20))
      const batch = {
        detailId,
        inCount,
        expiryNo: productDate.replaceAll('-', ''),
        productDate,
        validDayNum,
        overdueDate: today(dayAgo(daysAgo + 20 - validDayNum)),
      }
      return {
        line: {
          ...{ productId, productName, skuId, detailId, inCount, inPrice, inAmt: inPrice * inCount },
          productUnitId: sysProductUnitList[0]!.unitId,
          serialNoArray: isSerial
            ? Array.from({ length: inCount }, (_, i) => `YP${number + 1}0${i + 1}`)
            : [],
        },
        batches: isExpiry ? [batch] : [],
      }
    })
    act('Instorage/Save', {
      instorageDate: now(dayAgo(daysAgo)),
      typeId: known.find(({ typeName }) => typeName === type)!.typeId,
      warehouseId,
      remark,
      inAmt: lines.reduce((sum, { line }) => sum + line.inAmt, 0),
      sysInstorageDetailList: lines.map(({ line }) => line),
      sysExpiryDetailList: lines.flatMap(({ batches }) => batches),
    })
  })
}
