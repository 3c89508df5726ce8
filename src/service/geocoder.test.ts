import { afterEach, expect, test, vi } from 'vitest'
import { posToCity } from './geocoder'
import { settings } from './settings'

afterEach(() => vi.unstubAllGlobals())

function answer(body: string) {
  const fetch = vi.fn(async (_url: string) => new Response(body))
  vi.stubGlobal('fetch', fetch)
  Object.assign(settings, { tiandituUrl: 'https://map.example/geocoder', tiandituKey: 'k&1' })
  return fetch
}

test.each([
  [{ status: '0', result: { formatted_address: '湖北省武汉市青山区' } }, '湖北省武汉市青山区'],
  [{ status: '0', result: { addressComponent: { city: '武汉市', street: '工人大道' } } }, '武汉市工人大道'],
])('%o is an address', async (found, address) => {
  const fetch = answer(JSON.stringify(found))
  expect(await posToCity({ longitude: 114.4, latitude: 30.6 })).toBe(address)
  const asked = new URL(fetch.mock.calls[0]![0])
  expect(Object.fromEntries(asked.searchParams)).toEqual({
    postStr: '{"lon":114.4,"lat":30.6,"ver":1}',
    type: 'geocode',
    tk: 'k&1',
  })
})

test.each([
  ['{"status":"0","result":{}}', '无法解析地址信息'],
  ['{"status":"1","message":"配额已用完"}', '配额已用完'],
  ['{"status":"1"}', '天地图接口请求失败'],
  ['<html>', '地址解析失败: '],
])('%s is none', async (body, words) => {
  answer(body)
  await expect(posToCity({ longitude: 1, latitude: 1 })).rejects.toThrow(words)
})
