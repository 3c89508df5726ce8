/*
 * Checks the life of a loaded record: failing, reloading, going stale, coming back null, and
 * waiting for another record. The loads return what a variable holds at that moment, so a test
 * changes the next answer by assigning to it.
 */
import { expect, test, vi } from 'vitest'
import type { Envelope } from '@/service/api'
import { areLoaded } from '@/kit/action/useAct'
import { useLoaded, useLoadedAfter } from './useLoaded'

/**
 * A message makes the answer a refusal; without one it is a success.
 */
const answer = <T>(result: T, message = '') => Promise.resolve({ success: !message, message, result } as Envelope<T>)

test('a load that waits for another record fails with it, is tried again with it and follows it', async () => {
  let permit = answer({ flowId: '' }, '服务器繁忙')
  const first = useLoaded(() => permit)
  const ask = vi.fn<(id: string) => Promise<Envelope<string>>>((id) => answer(`history of ${id}`))
  const second = useLoadedAfter(first, ({ flowId }) => !!flowId && ask(flowId))
  await vi.waitFor(() => expect(second).toMatchObject({ ready: false, failure: '服务器繁忙' }))

  permit = answer({ flowId: '' })
  // The first record is not ready, so this reloads that one, and the second follows through its
  // watcher. The empty `flowId` leaves nothing to request, hence null without a call of `ask`.
  await second.reload()
  await vi.waitFor(() => expect(second).toMatchObject({ ready: true, failure: '', data: null }))

  permit = answer({ flowId: '7' })
  await first.reload()
  await vi.waitFor(() => expect(second.data).toBe('history of 7'))
  expect(ask).toHaveBeenCalledOnce()
})

test('a record whose reload failed is stale until a load succeeds, and a read of it throws', async () => {
  let count = answer(4)
  const loaded = useLoaded(() => count)
  await loaded.reload()

  count = answer(0, '服务器繁忙')
  await expect(loaded.read()).rejects.toThrow('服务器繁忙')
  expect(loaded).toMatchObject({ data: 4, stale: true })

  count = answer(2)
  // Not awaited yet: `read` has run only as far as its request, so `stale` must still stand.
  const reading = loaded.read()
  expect(loaded.stale, 'a retry that is still out proves nothing').toBe(true)
  expect(await reading).toBe(2)
  expect(loaded).toMatchObject({ data: 2, stale: false, failure: '' })
})

test.each([
  ['is missing, and nothing stands on it', undefined],
  ['is an answer where the load says so', true],
] as const)('a null result %s', async (_, nullable) => {
  const onLoaded = vi.fn<(data: unknown) => void>()
  const loaded = useLoaded(() => answer(null), { onLoaded, nullable })
  // A failed read becomes its message, so both cases can be compared as plain values.
  const outcome = await loaded.read().catch((failure: Error) => failure.message)
  expect(outcome).toBe(nullable ? null : '未查询到该数据')
  expect(areLoaded([loaded])).toBe(!!nullable)
  expect(onLoaded).toHaveBeenCalledTimes(nullable ? 1 : 0)
})
