import { platform } from './system'

export interface Position {
  latitude: number
  longitude: number
}

/** Phones know their place in WGS-84; maps in China are drawn in GCJ-02, which lies some hundred metres beside it. */
export type CoordinateSystem = 'wgs84' | 'gcj02'

export const getCoordinateSystem = (): CoordinateSystem =>
  platform === 'ios' || (platform === 'web' && /iphone|ipad|ipod|ios/i.test(navigator.userAgent)) ? 'wgs84' : 'gcj02'

/** Where the phone is now. Fails where the user or the phone doesn't tell. */
export async function getPosition(system: CoordinateSystem): Promise<Position> {
  const { Geolocation } = await import('@capacitor/geolocation')
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 15_000 })
  return system === 'gcj02' ? toGcj02(coords) : { latitude: coords.latitude, longitude: coords.longitude }
}

/** The published approximation of the shift, in degrees. Outside China there is none. */
export function toGcj02({ latitude, longitude }: Position): Position {
  if (longitude < 72 || longitude > 137.9 || latitude < 0.8 || latitude > 55.9) return { latitude, longitude }
  const { sin, cos, sqrt, abs, PI } = Math
  const x = longitude - 105
  const y = latitude - 35
  const wave = (size: number, at: number) => (size * 2 * sin(at * PI)) / 3
  const fast = wave(20, 6 * x) + wave(20, 2 * x)
  const slow = (at: number, far: number) =>
    wave(20, at) + wave(40, at / 3) + wave(far, at / 12) + wave(2 * far, at / 30)
  const north = -100 + 2 * x + 3 * y + 0.2 * y * y + 0.1 * x * y + 0.2 * sqrt(abs(x)) + fast + slow(y, 160)
  const east = 300 + x + 2 * y + 0.1 * x * x + 0.1 * x * y + 0.1 * sqrt(abs(x)) + fast + slow(x, 150)
  // metres to degrees on the earth's ellipsoid
  const radius = 6_378_245
  const flat = 0.006693421622965943
  const angle = (latitude / 180) * PI
  const bend = 1 - flat * sin(angle) ** 2
  return {
    latitude: latitude + (north * 180 * bend * sqrt(bend)) / (radius * (1 - flat) * PI),
    longitude: longitude + (east * 180 * sqrt(bend)) / (radius * cos(angle) * PI),
  }
}

/** Opens the phone's own screen where the user can switch the location on. A browser has none. */
export async function openLocationSettings() {
  if (platform === 'web') return
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  await NativeSettings.open({ optionAndroid: AndroidSettings.Location, optionIOS: IOSSettings.App })
}
