import { getProductSkuLocation, type SkuLocation } from '@/common/request/publicRequest'
import type { OpenDocument } from './document'
import type { Line } from './line'

/** Lines nobody has looked up yet learn where their goods lie. */
export async function findLocations(doc: OpenDocument): Promise<void> {
  const { warehouseId } = doc
  const asked = doc.lines.filter(line => !line.locations)
  const places = await getProductSkuLocation(asked, warehouseId)
  if (places.length && warehouseId === doc.warehouseId) for (const line of asked) placeLine(line, places)
}

/** Goods stay where they lay, or were put by hand, if the warehouse has that place; else they begin in its first one. */
export function placeLine(line: Line, places: SkuLocation[]): void {
  line.locations = places.filter(({ skuId }) => skuId === line.skuId)
  const same = line.locations.find(({ locationCode }) => locationCode === line.locationCode)
  const place = same ?? line.locations[0]
  Object.assign(line, {
    locationId: place?.locationId ?? null,
    locationCode: place?.locationCode ?? null,
  })
}
