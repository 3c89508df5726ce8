import { beforeEach, expect, test, vi } from 'vitest'
import { http, HttpFailure } from '@/service/http'
import { forgetUnlinked, isUnlinked, startProcess } from './processes'

vi.mock('@/service/http', async (original) => ({
  ...(await original<typeof import('@/service/http')>()),
  http: { post: vi.fn(), get: vi.fn() },
}))

const ok = (result: unknown = null) => ({ success: true, message: '操作成功', code: 200, result }) as never
const no = (message: string) => ({ success: false, message, code: 500, result: null }) as never
const type = { start: { flowCode: 'code', formUrl: 'a', formUrlMobile: 'b' }, link: 'table' }
const row = { id: 'R' }

const start = vi.mocked(http.post)
const link = vi.fn<(query: unknown) => Promise<never>>()
/** The list of the processes that the user has started. */
const launched = vi.fn<() => Promise<never>>()
const listing = (endTime = '') => ok({ records: [{ businessKey: 'R', processInstanceId: 'P1', endTime }], pages: 1 })

beforeEach(() => {
  forgetUnlinked(row.id)
  start.mockReset().mockResolvedValue(ok('P1'))
  link.mockReset().mockResolvedValue(ok())
  launched.mockReset().mockResolvedValue(listing())
  vi.mocked(http.get).mockImplementation((path, query) => (path.endsWith('ProcInsId') ? link(query) : launched()))
})

test('a refused start is told in the server’s words', async () => {
  start.mockResolvedValue(no('该数据已在流程中'))
  expect(await startProcess(type, row)).toMatchObject({ success: false, message: '该数据已在流程中' })
  expect(http.get).not.toHaveBeenCalled()
  expect(isUnlinked(row)).toBe(false)
})

test.each<[string, () => unknown, unknown[]]>([
  ['its link gets no answer', () => link.mockRejectedValueOnce(new HttpFailure()), ['unlinked']],
  [
    'its link is refused twice',
    () => link.mockResolvedValueOnce(no('忙')).mockResolvedValueOnce(no('忙')),
    ['unlinked', 'unlinked'],
  ],
  ['its start gets no answer', () => start.mockRejectedValueOnce(new HttpFailure()), []],
  [
    'its start gets no answer, and the look-up fails and is refused',
    () => {
      start.mockRejectedValueOnce(new HttpFailure())
      launched.mockRejectedValueOnce(new HttpFailure()).mockResolvedValueOnce(no('忙'))
    },
    ['unknown', 'unknown'],
  ],
  ['a list still offers it after a success', () => startProcess(type, row), []],
])('a record gets one process when %s', async (_, arrange, states) => {
  await arrange()
  for (const result of states) expect(await startProcess(type, row)).toMatchObject({ success: false, result })
  expect(await startProcess(type, row)).toMatchObject({ success: true })
  expect(start).toHaveBeenCalledTimes(1)
  expect(link).toHaveBeenLastCalledWith({ tableName: 'table', mainId: 'R', procInsId: 'P1' })
  expect(isUnlinked(row)).toBe(false)
})

test('a tap while a start is under way joins that start', async () => {
  launched.mockResolvedValue(ok({ records: [] }))
  await Promise.all([startProcess(type, row), startProcess(type, row)])
  expect(start).toHaveBeenCalledTimes(1)
})

test('a process that has ended is let go, and the record can be started anew', async () => {
  link.mockResolvedValueOnce(no('流程不存在'))
  await startProcess(type, row)
  launched.mockResolvedValue(listing('2026-01-01 08:00:00'))
  expect(await startProcess(type, row)).toMatchObject({ success: false, result: 'unstarted' })
  expect(await startProcess(type, row)).toMatchObject({ success: true })
  expect(start).toHaveBeenCalledTimes(2)
})
