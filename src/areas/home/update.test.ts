/*
 * Pins how the change text of a version is split and numbered, and which package paths resolve to
 * an address below the file server's base.
 */
import { expect, test } from 'vitest'
import { settings } from '@/service/settings'
import { changesOf, packageAddress } from './update'

const version = (content: string | null, url = '') => ({ content, url, ver: 1 })

test.each([
  ['修复问题', '修复问题'],
  [null, ''],
  ['A,B,C', 'A\n1、B\n2、C'],
])('tells the changes %s', (content, told) => {
  expect(changesOf(version(content))).toBe(told)
})

// The URL parser reads `%2e%2e` as `..` and a backslash as a slash, so `/a/%2e%2e/%2e%2e/app.apk`
// climbs to `/app.apk`, outside `/store/`, and gives undefined.
test.each([
  ['/group1/app.apk', 'https://files.example/store/group1/app.apk'],
  ['app.apk', 'https://files.example/store/app.apk'],
  ['https://bad.example/app.apk', 'https://files.example/store/https://bad.example/app.apk'],
  ['../other/app.apk', undefined],
  ['/a/%2e%2e/%2e%2e/app.apk', undefined],
  ['..\\..\\app.apk', undefined],
])('a package at %s', (url, address) => {
  settings.fileUrl = 'https://files.example/store/'
  expect(packageAddress(version('', url))).toBe(address)
})
