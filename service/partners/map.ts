import { signedIn, type Actions } from '../action.ts'
import { Refusal, refuseIf } from '../refusal.ts'

/** This service has no maps: a place is told by its coordinates, and none is found by its name. */
const withoutMaps = signedIn(() => {
  throw new Refusal('没有接入地图，请使用当前定位')
})

export const map: Actions = {
  'TdMap/Geocoder': signedIn(({ body }) => {
    const degrees = (field: string, [plus, minus]: [string, string]) => {
      const value = body.number(field)
      refuseIf(value === null, '缺少坐标')
      return `${value! < 0 ? minus : plus}${Math.abs(value!).toFixed(5)}°`
    }
    return `${degrees('lon', ['东经', '西经'])} ${degrees('lat', ['北纬', '南纬'])}`
  }),
  'TdMap/NormalSearch': withoutMaps,
  'TdMap/AroundSearch': withoutMaps,
}
