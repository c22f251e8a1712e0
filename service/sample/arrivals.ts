import { today } from '../time.ts'
import type { Act } from './act.ts'

interface Sku {
  productId: string
  productName: string
  skuId: string
  isSerial: number
  isExpiry: number
  validDayNum: number
  buyPrice: number
  sysProductUnitList: { unitId: string; pfPrice: number; salePrice: number }[]
}

/** The first goods that a keyword finds. */
export const skuOf = (act: Act, searchKey: string): Sku =>
  act<{ list: Sku[] }>('Product/PageQuerySKU', { searchKey, isDel: 0 }).list[0]!

/** A keyword that finds the goods, how many there are and what one costs. */
export type Arrival = [name: string, count: number, price?: number]

export const dayAgo = (days: number) => new Date(Date.now() - days * 86_400_000)

/** Goods on their way out or back, at the wholesale price unless told, under the names that a kind has for a line's figures. */
export function lineOf(
  act: Act,
  [searchKey, count, given]: Arrival,
  names: { count: string; price?: string; amt?: string },
) {
  const { productId, productName, skuId, sysProductUnitList } = skuOf(act, searchKey)
  const { unitId, pfPrice } = sysProductUnitList[0]!
  const price = given ?? pfPrice
  const amt = Math.round(price * count * 100) / 100
  return {
    productId,
    productName,
    skuId,
    productUnitId: unitId,
    [names.count]: count,
    realAmt: amt,
    ...(names.price && { [names.price]: price }),
    ...(names.amt && { [names.amt]: amt }),
  }
}

export const worthOf = (lines: { realAmt: number }[]) =>
  Math.round(lines.reduce((sum, { realAmt }) => sum + realAmt, 0) * 100) / 100

/**
 * Goods that came in on a day, with batches made three weeks before and new serial numbers. Each kind of document calls
 * count, price and amount otherwise: "in" makes `inCount`, `inPrice` and `inAmt`.
 */
export function arrivals(act: Act, as: 'in' | 'buy', daysAgo: number, goods: Arrival[], numbers: string) {
  const lines = goods.map(([searchKey, count, given], detailId) => {
    const { productId, productName, skuId, isSerial, isExpiry, validDayNum, buyPrice, sysProductUnitList } =
      skuOf(act, searchKey)
    const price = given ?? buyPrice
    const amt = Math.round(price * count * 100) / 100
    const productDate = today(dayAgo(daysAgo + 20))
    return {
      line: {
        productId,
        productName,
        skuId,
        detailId,
        productUnitId: sysProductUnitList[0]!.unitId,
        [`${as}Count`]: count,
        [`${as}Price`]: price,
        [`${as}Amt`]: amt,
        serialNoArray: isSerial ? Array.from({ length: count }, (_, i) => `${numbers}0${i + 1}`) : [],
      },
      batch: isExpiry && {
        detailId,
        productDate,
        validDayNum,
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
