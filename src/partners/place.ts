import { choicePage } from '@/common/page/choice'

/** A place on the map; `lonlat` is its longitude and latitude, joined by ",". */
export interface Place {
  name: string
  address: string
  phone: string | null
  lonlat: string
}

export const selectPlace = choicePage<Place>('/pages/saleModule/custom/Map')

/** Where no map knows the address, a place is told by its coordinates: they say less than what somebody typed. */
const isCoordinates = (address: string) => /^[东西]经/.test(address)

export function moveTo(
  target: { address: string; loti: string | null; lati: string | null },
  { address, lonlat }: Place,
): void {
  const [loti = null, lati = null] = lonlat.split(',')
  Object.assign(target, { loti, lati })
  if (!target.address || !isCoordinates(address)) target.address = address
}
