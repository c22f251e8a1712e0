import { $appUrl } from '@/common/request/appUrl'

/** An area of a warehouse, or a place in an area: then it has a code of its own, and `state` 0 while nothing lies there. */
export interface Place {
  areaId: string
  areaCode: string
  warehouseId: string
  warehouseName: string
  locationId?: string
  locationCode?: string
  state?: number
}

/** All that sets areas and places apart. */
export interface PlaceKind {
  noun: '库区' | '库位'
  urls: Record<'query' | 'save' | 'remove', string>
  id: 'areaId' | 'locationId'
  code: 'areaCode' | 'locationCode'
  /** The field in which the codes of new ones are sent. */
  codes: string
  removes: (place: Place) => object
  /** It lies in an area. */
  inArea?: true
}

export const areas: PlaceKind = {
  noun: '库区',
  urls: {
    query: $appUrl.URL_WarehouseArea_PageQuery,
    save: $appUrl.URL_WarehouseArea_Save,
    remove: $appUrl.URL_WarehouseArea_Remove,
  },
  id: 'areaId',
  code: 'areaCode',
  codes: 'areCodeArray',
  removes: ({ areaId }) => ({ areaId }),
}

export const locations: PlaceKind = {
  noun: '库位',
  urls: {
    query: $appUrl.URL_WarehouseLocation_PageQuery,
    save: $appUrl.URL_WarehouseLocation_Save,
    remove: $appUrl.URL_WarehouseLocation_BatchRemove,
  },
  id: 'locationId',
  code: 'locationCode',
  codes: 'locationCodeArray',
  removes: ({ locationId }) => ({ locationIdArray: [locationId] }),
  inArea: true,
}
