import type { OpeningStock, Product } from './product'

export interface Warehouse {
  warehouseId: string
  warehouseName: string
}

export const place = ({ warehouseId, skuId }: Pick<OpeningStock, 'warehouseId' | 'skuId'>) =>
  warehouseId + skuId

/**
 * The opening stock of every SKU in a warehouse, in their order; its rows are made when the warehouse is first looked
 * at.
 */
export function openingRows(product: Product, { warehouseId }: Warehouse): OpeningStock[] {
  const known = new Set(product.openingStock.map(place))
  const missing = product.skus
    .map(({ skuId }) => ({ warehouseId, skuId, initStock: '', initPrice: '', serials: [], batch: null }))
    .filter(row => !known.has(place(row)))
  product.openingStock.push(...missing)
  const rows = new Map(product.openingStock.map(row => [place(row), row]))
  return product.skus.flatMap(({ skuId }) => rows.get(place({ warehouseId, skuId })) ?? [])
}

/** A row that was only looked at holds nothing. */
export const isEntered = ({ initStock, initPrice }: OpeningStock) => !!(initStock || initPrice)

/** The rows of saved goods that are not what they were each time that these were opened or sent. */
export function changedOpening(product: Product, befores: Product[]): OpeningStock[] {
  const former = befores.map(before => new Map(before.openingStock.map(row => [place(row), row])))
  const differs = (row: OpeningStock, old?: OpeningStock) =>
    old ? JSON.stringify(row) !== JSON.stringify(old) : isEntered(row)
  return product.openingStock.filter(row => former.some(rows => differs(row, rows.get(place(row)))))
}

/** Whether some of these rows leave the stock as it was counted. */
export function countStands({ counted }: Product, rows: OpeningStock[]): boolean {
  const known = new Set(counted.map(place))
  return rows.some(row => known.has(place(row)))
}

/** Of numbers entered for one row, those that no other row has. */
export function freshSerials(product: Product, row: OpeningStock, serials: string[]): string[] {
  const others = new Set(product.openingStock.filter(other => other !== row).flatMap(other => other.serials))
  return serials.filter(serial => !others.has(serial))
}

/** A corrected shelf life is that of the batches entered before, too, but for those that were given one of their own. */
export function shelfLifeChanged({ openingStock, validDayNum }: Product, former: string): void {
  for (const { batch } of openingStock) if (batch?.validDayNum === former) batch.validDayNum = validDayNum
}
