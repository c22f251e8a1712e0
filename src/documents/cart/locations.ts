import { getProductSkuLocation, type SkuLocation } from '@/common/request/publicRequest'
import type { OpenDocument } from '../document'
import type { Line } from '../line'

/** Lines nobody has looked up yet learn where their goods lie, and begin with the first place unless one was chosen before. */
export async function findLocations({ lines, warehouseId }: OpenDocument): Promise<void> {
  const asked = lines.filter(line => !line.locations)
  const places = await getProductSkuLocation(asked, warehouseId)
  if (places.length) for (const line of asked) place(line, places)
}

function place(line: Line, places: SkuLocation[]) {
  line.locations = places.filter(({ skuId }) => skuId === line.skuId)
  const [first] = line.locations
  if (first && !line.locationId)
    Object.assign(line, { locationId: first.locationId, locationCode: first.locationCode })
}
