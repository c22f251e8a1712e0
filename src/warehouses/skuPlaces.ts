import { $appUrl } from '@/common/request/appUrl'
import { post, type PageResult } from '@/common/request/request'
import { toast } from '@/shell/feedback'

export interface Location {
  locationId: string
  locationCode: string
  /** Told where a place is still to be found. */
  areaCode?: string
}

/** A SKU with the places where it lies, by warehouse; null: it has none. */
export interface SkuPlaces {
  skuId: string
  productName: string
  productCode: string
  specification: string | null
  warehouseLocation: { warehouseId: string; warehouseName: string; locationInfoArray: Location[] }[] | null
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_ProductSkuLocation_PageQuery: PageResult<SkuPlaces>
    URL_WarehouseLocation_PageQuery: PageResult<Location>
  }
}

/** Where one SKU lies now, as the places by warehouse. */
export async function placesOf(skuId: string): Promise<Record<string, Location[]> | undefined> {
  const one = { page: 1, pageSize: 1, skuId }
  const reply = await post($appUrl.URL_ProductSkuLocation_PageQuery, one)
  if (!reply.invStaus) return void toast(reply.invMessage || '获取库位失败！')
  const groups = reply.returnData.list[0]?.warehouseLocation ?? []
  return Object.fromEntries(
    groups.map(({ warehouseId, locationInfoArray }) => [warehouseId, locationInfoArray]),
  )
}

/** All places of a warehouse, however many. */
export async function placesIn(warehouseId: string): Promise<Location[] | undefined> {
  const found: Location[] = []
  for (let page = 1; ; page++) {
    const asked = { page, pageSize: 200, warehouseId }
    const reply = await post($appUrl.URL_WarehouseLocation_PageQuery, asked)
    if (!reply.invStaus) return void toast(reply.invMessage || '获取库位失败！')
    const { list, total } = reply.returnData
    found.push(...list)
    if (!list.length || found.length >= total) return found
  }
}
