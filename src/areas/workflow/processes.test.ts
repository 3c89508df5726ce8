import { beforeEach, expect, test, vi } from 'vitest'
import { store } from '@/platform/store'
import { http } from '@/service/http'
import { startProcess } from './processes'

const kept = new Map<string, unknown>()
vi.mock('@/platform/store', () => ({
  store: { get: (key: string) => kept.get(key), set: (key: string, value: unknown) => kept.set(key, value) },
}))
vi.mock('@/service/http', () => ({ http: { post: vi.fn(), get: vi.fn() } }))

const ok = (result: unknown = null) => ({ success: true, message: '操作成功', code: 200, result }) as never
const no = (message: string) => ({ success: false, message, code: 500, result: null }) as never
const type = { start: { flowCode: 'code', formUrl: 'a', formUrlMobile: 'b' }, link: 'table' }
const row = { id: 'R' }

beforeEach(() => {
  kept.clear()
  vi.mocked(http.post).mockReset().mockResolvedValue(ok('P1'))
  vi.mocked(http.get).mockReset().mockResolvedValue(ok())
})

test('a refused start is told in the server’s words', async () => {
  vi.mocked(http.post).mockResolvedValue(no('该数据已在流程中'))
  expect(await startProcess(type, row)).toMatchObject({ success: false, message: '该数据已在流程中' })
  expect(http.get).not.toHaveBeenCalled()
})

test('a process that could not be tied to its record is tied by the next start, not started again', async () => {
  vi.mocked(http.get).mockRejectedValueOnce(new Error('no network'))
  expect((await startProcess(type, row)).message).toContain('流程已发起')
  expect(await startProcess(type, row)).toMatchObject({ success: true })
  expect(http.post).toHaveBeenCalledTimes(1)
  expect(http.get).toHaveBeenLastCalledWith('/activity/updateProcInsId', {
    tableName: 'table',
    mainId: 'R',
    procInsId: 'P1',
  })
  await startProcess(type, row)
  expect(http.post).toHaveBeenCalledTimes(2)
})

test('a process that the server refuses again is let go', async () => {
  vi.mocked(http.get).mockResolvedValue(no('流程不存在'))
  await startProcess(type, row)
  await startProcess(type, row)
  expect(http.post).toHaveBeenCalledTimes(1)
  expect(store.get('looseProcesses')).toEqual({})
})
