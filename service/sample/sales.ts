/*
 * Fills the books with sales over 91 days by calling the service's own actions through `act`. It
 * first reads the customers, staff, account, warehouse and stock, which must already be there,
 * then walks from the oldest day to today and saves one sale at a time. All choices come from one
 * seeded sequence, so a further draw shifts those that follow. Stock is read once and then counted
 * down in `goods` alone.
 */
import { now } from '../time.ts'
import type { Act } from './act.ts'

interface Listed<Row> {
  list: Row[]
}
interface Unit {
  unitId: string
  pfPrice: number
  salePrice: number
}
interface Goods {
  productId: string
  productName: string
  skuId: string
  skuSwitch: number
  isSerial: number
  isExpiry: number
  realCount: number
  pfPrice: number
  salePrice: number
  sysProductUnitList: Unit[]
}

const days = 90
const roundedOff = '老客户，抹零已扣'

/** The same numbers at every start: the shop looks alike on every machine. */
function numbers(seed: number): (below: number) => number {
  // Each call moves `seed` on and gives a whole number from 0 to `below` - 1. The product stays
  // under 2^53 and so is exact. From 20260618 the first step gives 895232093: `next(5)` is 3, and
  // the oldest day gets 4 + 3 = 7 sales.
  return below => {
    seed = (seed * 48271) % 2147483647
    return seed % below
  }
}

/** Three months of wholesale and retail sales: most of them settled, some owed, waiting or void. */
export function salesChapter(act: Act): void {
  const next = numbers(20260618)
  const pick = <T>(list: T[]) => list[next(list.length)]!
  const customs = act<Listed<{ customId: string }>>('Custom/PageQuery', { pageSize: 60, status: 0 }).list
  const staff = act<Listed<{ userId: string; userType: number }>>('User/PageQuery', { pageSize: 50 }).list
  const [account] = act<Listed<{ accountId: string }>>('Account/PageQuery').list
  const [warehouse] = act<Listed<{ warehouseId: string }>>('Warehouse/PageQuery', { pageSize: 50 }).list
  const { warehouseId } = warehouse!
  const goods = act<Listed<Goods>>('Product/PageQuerySKU', {
    pageSize: 1000,
    status: 0,
    isDel: 0,
    stockQueryWarehouseId: warehouseId,
  }).list.filter(({ isSerial, isExpiry, realCount }) => !isSerial && !isExpiry && realCount >= 50)
  /** A shop sells what it has: the last pieces stay for the next purchase. */
  const take = (count: number) => {
    // Six pieces need a SKU with at least 13. If none has enough, `next(0)` is NaN, `pick` finds
    // nothing and the next line throws.
    const sku = pick(goods.filter(({ realCount }) => realCount > 2 * count))
    sku.realCount -= count
    return sku
  }

  for (let back = days; back >= 0; back--) {
    for (let left = 4 + next(5); left > 0; left--) {
      // One sale an hour, the last one just now.
      const saleDate = now(
        new Date(Date.now() - back * 86_400_000 - (left - 1) * 3_600_000 - next(1800) * 1000),
      )
      const saleType = next(3) ? 0 : 1
      const lines = Array.from({ length: 1 + next(5) }, () => {
        const saleCount = 1 + next(saleType ? 2 : 6)
        const { productId, productName, skuId, skuSwitch, ...sku } = take(saleCount)
        const [unit] = sku.sysProductUnitList
        const { pfPrice, salePrice } = skuSwitch ? sku : unit!
        const price = saleType ? salePrice : pfPrice
        // Floating point makes 3 × 0.1 into 0.30000000000000004; rounding in cents brings back
        // 0.3.
        const saleAmt = Math.round(price * saleCount * 100) / 100
        return {
          productId,
          productName,
          skuId,
          productUnitId: unit!.unitId,
          salePrice: price,
          saleCount,
          saleAmt,
          realAmt: saleAmt,
        }
      })
      const saleAmt = Math.round(lines.reduce((sum, line) => sum + line.saleAmt, 0) * 100) / 100
      const isOwed = !saleType && next(6) === 0
      const [{ customId }, { userId: busiUserId }] = [pick(customs), pick(staff)]
      const outStatus = back < 3 && next(4) === 0 ? 0 : 1
      const remark = next(12) ? '' : pick(['下午到货后一起送', '送后门，先打电话', roundedOff])
      // A sum of 128.5 is 3.5 over a multiple of 5, so 125 remains to be paid and `discountRate`
      // becomes 97.28.
      const discountAmt = remark === roundedOff ? Math.round((saleAmt % 5) * 100) / 100 : 0
      const handleAmt = Math.round((saleAmt - discountAmt) * 100) / 100
      const saleId = act<string>('Sale/Save', {
        saleDate,
        customId,
        busiUserId,
        accountId: account!.accountId,
        warehouseId,
        saleType,
        saleAmt,
        discountAmt,
        discountRate: Math.round((handleAmt / saleAmt) * 10_000) / 100,
        handleAmt,
        receiveAmt: isOwed ? 0 : handleAmt,
        outStatus,
        remark,
        isInvoice: !saleType && left === 2 ? 1 : 0,
        sysSaleDetailList: lines,
      })
      if (next(40) === 0) act('Sale/WriteBack', { saleIds: saleId })
    }
  }
}
