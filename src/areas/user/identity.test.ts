/*
 * Checks how an id is taken from a public address, how a card's reading fills a form, and which
 * kind a card gets without a tree.
 */
import { expect, test } from 'vitest'
import { fieldsFrom, firstKind, userIdIn } from './identity'

// The query must stand before '/#/'. The key doesn't matter, and the value ends at a second '=',
// so 'id=7=8' gives 7.
test.each([
  ['https://a.example/?userId=1600000000000000001/#/pages/user/userDetail', '1600000000000000001'],
  ['https://a.example/app/?id=7=8/#/pages/user/userDetail?0.5', '7'],
  ['https://a.example/#/pages/user/userDetail?userId=7', ''],
  ['https://a.example/?userId=7#/pages/user/userDetail', ''],
  ['https://a.example/?userId=/#/pages/user/userDetail', ''],
  ['https://a.example/?7/#/pages/user/userDetail', ''],
])('%s is about "%s"', (address, id) => expect(userIdIn(address)).toBe(id))

test('what could not be read off a card changes nothing', () => {
  const half = { name: '杨帆', idCard: '', savePath: '/new.jpg' }
  expect(fieldsFrom(half, 'savePath')).toEqual({ name: '杨帆' })
  expect(fieldsFrom(half, 'frontPic')).toEqual({ name: '杨帆', frontPic: '/new.jpg' })
  expect(fieldsFrom({ ...half, name: '', idCard: '42' }, 'savePath')).toEqual({ idCard: '42', savePath: '/new.jpg' })
})

// toEqual ignores undefined properties, so the work type and item left undefined don't count here.
test('a card can be sent where the server knows no kinds of certificates', () => {
  expect(firstKind(null)).toEqual({ type: '1' })
})
