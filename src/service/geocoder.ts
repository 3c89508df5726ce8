import type { Position } from '@/platform/location'
import { settings } from './settings'

interface Found {
  /** "0" where a place was found. */
  status: string
  message?: string
  result?: {
    formatted_address?: string
    addressComponent?: Partial<Record<'province' | 'city' | 'district' | 'street' | 'streetNumber', string>>
  }
}

function read({ status, message, result }: Found): string {
  if (status !== '0') throw new Error(message || '天地图接口请求失败')
  if (result?.formatted_address) return result.formatted_address
  if (!result?.addressComponent) throw new Error('无法解析地址信息')
  const { province = '', city = '', district = '', street = '', streetNumber = '' } = result.addressComponent
  return province + city + district + street + streetNumber
}

/** The address of a position. It is asked of the map service itself, which learns nothing of the session. */
export async function posToCity({ longitude, latitude }: Position): Promise<string> {
  const query = new URLSearchParams({
    postStr: JSON.stringify({ lon: longitude, lat: latitude, ver: 1 }),
    type: 'geocode',
    tk: settings.tiandituKey,
  })
  const answer = await fetch(`${settings.tiandituUrl}?${query}`)
  const found: Found = await answer.json().catch((error: Error) => {
    throw new Error(`地址解析失败: ${error.message}`)
  })
  return read(found)
}
