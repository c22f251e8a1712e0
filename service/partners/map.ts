import { signedIn, type Actions } from '../action.ts'
import { refuseIf } from '../refusal.ts'

/** This service has no maps: a place is told by its coordinates, and no place is found by its name. */
const nothing = signedIn(() => ({ pois: null, count: 0 }))

export const map: Actions = {
  'TdMap/Geocoder': signedIn(({ body }) => {
    const degrees = (field: string, [plus, minus]: [string, string]) => {
      const value = body.number(field)
      refuseIf(value === null, '缺少坐标')
      return `${value! < 0 ? minus : plus}${Math.abs(value!).toFixed(5)}°`
    }
    return `${degrees('lon', ['东经', '西经'])} ${degrees('lat', ['北纬', '南纬'])}`
  }),
  'TdMap/NormalSearch': nothing,
  'TdMap/AroundSearch': nothing,
}
