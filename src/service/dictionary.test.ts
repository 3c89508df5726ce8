import { expect, test, vi } from 'vitest'
import { dictText } from './dictionary'
import { http } from './http'

const levels = { success: true, result: [{ value: '2', text: '特级', title: '特级' }] }

test.each([
  ['refused', async () => ({ success: false, message: '无权限', result: null })],
  ['empty', async () => ({ success: true, result: [] })],
  ['lost', () => Promise.reject(new Error('offline'))],
])('a dictionary that was %s shows no bare code, and the next page asks again', async (code, first) => {
  let answer: () => Promise<object> = first
  vi.spyOn(http, 'get').mockImplementation((() => answer()) as never)
  expect(dictText(code, 2)).toBe('加载中...')
  await vi.waitFor(() => expect(dictText(code, 2)).toBe('名称未加载（代码 2）'))
  answer = async () => levels
  await vi.waitFor(() => expect(dictText(code, 2)).toBe('特级'))
  expect(dictText(code, '2, 9,电焊')).toBe('特级, 未知（代码 9）, 电焊')
  expect(dictText(code, null)).toBe('')
})
