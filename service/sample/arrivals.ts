import { today } from '../time.ts'
import type { Act } from './company.ts'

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

/** A keyword that finds the goods, how many came in and what one cost. */
export type Arrival = [name: string, count: number, price?: number]

export const dayAgo = (days: number) => new Date(Date.now() - days * 86_400_000)

/**
 * Goods that came in on a day, with batches made three weeks before and new serial numbers. Each kind of document calls
 * count, price and amount otherwise: "in" makes `inCount`, `inPrice` and `inAmt`.
 */
export function arrivals(act: Act, as: 'in' | 'buy', daysAgo: number, goods: Arrival[], numbers: string) {
  const lines = goods.map(([searchKey, count, given], detailId) => {
    const [sku] = act<{ list: Sku[] }>('Product/PageQuerySKU', { searchKey, isDel: 0 }).list
    const { productId, productName, skuId, isSerial, isExpiry, validDayNum, buyPrice, sysProductUnitList } =
      sku!
    const price = given ?? buyPrice
    const amt = Math.round(price * count * 100) / 100
    const productDate = today(dayAgo(daysAgo + 20))
    return {
      line: {
        ...{ productId, productName, skuId, detailId, productUnitId: sysProductUnitList[0]!.unitId },
        ...{ [`${as}Count`]: count, [`${as}Price`]: price, [`${as}Amt`]: amt },
        serialNoArray: isSerial ? Array.from({ length: count }, (_, i) => `${numbers}0${i + 1}`) : [],
      },
      batch: isExpiry && {
        ...{ detailId, productDate, validDayNum },
        expiryNo: productDate.replaceAll('-', ''),
        overdueDate: today(dayAgo(daysAgo + 20 - validDayNum)),
      },
      amt,
    }
  })
  return {
    lines: lines.map(({ line }) => line),
    sysExpiryDetailList: lines.flatMap(({ batch }) => batch || []),
    amt: Math.round(lines.reduce((sum, { amt }) => sum + amt, 0) * 100) / 100,
  }
}
