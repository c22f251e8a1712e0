import { Geolocation } from '@capacitor/geolocation'

export interface Position {
  longitude: number
  latitude: number
  altitude: number | null
}

/** Where the phone is now, as exactly as it can tell, in WGS 84; nothing when it does not say. */
export async function currentPosition(): Promise<Position | undefined> {
  try {
    const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 15_000 })
    return { longitude: coords.longitude, latitude: coords.latitude, altitude: coords.altitude }
  } catch {
    return
  }
}
