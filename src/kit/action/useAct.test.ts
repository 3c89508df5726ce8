/*
 * Runs acts against a stubbed `fetch`, with the real HTTP service, sending and resend guard in
 * between, and with page and messages replaced by mocks. A test queues what its first requests
 * get; requests beyond that succeed by default. The outcome of `run`, the number of requests and
 * the questions asked then show together whether a write in doubt was sent twice.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { http } from '@/service/http'
import { useResendGuard } from './resendGuard'
import { useAct, type Act, type Acting, type Arrival } from './useAct'

const confirm = vi.hoisted(() => vi.fn<(text: string, words?: { title?: string }) => Promise<boolean>>())
const toast = vi.hoisted(() => vi.fn<(text: string) => void>())
// After a reset `confirm` gives undefined, which counts as a no, so a resend that needs consent
// stops there.
vi.mock('./tip', () => ({
  tip: {
    confirm,
    toast,
    tell: toast,
    error() {},
    success() {},
    busy: (_: string, work: unknown) => work,
    untilRead: async () => {},
  },
}))
vi.mock('@/host/page', () => ({ usePage: () => ({ key: 'list', isOpen: true }) }))

const fetched = vi.fn<typeof fetch>()
const answer = (body: object, status = 200) => new Response(JSON.stringify(body), { status })
const post = () => http.post('/sys/logout')

beforeEach(() => {
  vi.resetAllMocks()
  vi.stubGlobal('fetch', fetched)
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  // A new Response for each request, because its body can be read only once.
  fetched.mockImplementation(async () => answer({ success: true }))
})

type Row = { id: string }

/**
 * Mounts a component just to call `useAct` in its setup, and returns the act. With `input` it acts
 * as a form: its writes are kept under one subject, whatever the record's id.
 */
function onPage(act: Act<Row>, input?: Row) {
  let acting!: Acting<Row>
  const setup = () => {
    acting = useAct(act, input && { guard: useResendGuard(undefined, act.keptAs), input: () => input })
    return () => null
  }
  createApp({ setup }).mount(document.createElement('div'))
  return acting
}

const lost = () => Promise.reject(new TypeError('network'))
const taken = async () => answer({ success: true })

// The boolean says whether the next try is questioned. In the second row the count of taken
// requests goes to 1, then 2 and, as the 500 is an answer, back to 1: the write stays in doubt
// although the last request failed for certain.
test.each<[string, Act<Row>, (() => Promise<Response>)[], boolean]>([
  ['a POST without an answer', { send: post }, [lost], true],
  [
    'a POST that was taken before a later step failed',
    { send: () => post().then(post) },
    [taken, async () => answer({ status: 500 }, 500)],
    true,
  ],
  ['a PUT without an answer', { send: () => http.put('/act/task/taskEntrust') }, [lost], true],
  ['a refused POST', { send: post }, [async () => answer({ success: false })], false],
  ['a POST that the server failed at', { send: post }, [async () => answer({ status: 500 }, 500)], false],
  ['a POST that only reads', { send: post, resendWarning: false }, [lost], false],
  ['a GET without an answer', { send: () => http.get('/sys/user/queryById') }, [lost], false],
])('after %s, the user is asked before the next try: %#', async (_, act, answers, asks) => {
  const { run } = onPage(act)
  for (const one of answers) fetched.mockImplementationOnce(one)
  expect(await run({ id: '1' })).toBe(false)
  expect(await run({ id: '2' }), 'another record is in no doubt').toBe(true)
  expect(await run({ id: '1' })).toBe(!asks)
  expect(confirm).toHaveBeenCalledTimes(asks ? 1 : 0)
})

test('what has been taken is done, whatever fails after it', async () => {
  expect(await onPage({ send: post, next: lost }).run({ id: '1' })).toBe(true)
})

test('while one row is sent a second tap on it does nothing, and another row waits its turn', async () => {
  let answerFirst!: (answer: Response) => void
  fetched.mockImplementationOnce(() => new Promise((answered) => (answerFirst = answered)))
  const { run } = onPage({ send: ({ id }) => http.post('/sys/logout', { id } as any) })
  const [first, again, other] = [run({ id: '1' }), run({ id: '1' }), run({ id: '2' })]
  expect(await again).toBe(false)
  // The request leaves only after `run` has awaited the look-up of an earlier write and the
  // question; until then `answerFirst` is not set and could not be called.
  await vi.waitFor(() => expect(fetched).toHaveBeenCalledTimes(1))
  answerFirst(answer({ success: false, message: '不行' }))
  expect([await first, await other]).toEqual([false, true])
  expect(fetched.mock.calls.map(([, options]) => options?.body)).toEqual(['{"id":"1"}', '{"id":"2"}'])
})

test('a page deals with a refusal by its code, and may send again from there', async () => {
  // `run` clears `busy` before it calls the handler; otherwise this inner run of the same row
  // would return false. Its true becomes the outcome of the outer run.
  const acting: Acting<Row> = onPage({ send: post, refusals: { 501: (_, row) => acting.run(row) } })
  fetched.mockResolvedValueOnce(answer({ success: false, code: 501, message: '需要确认' }))
  expect(await acting.run({ id: '1' })).toBe(true)
  fetched.mockResolvedValueOnce(answer({ success: false, code: 500, message: '不行' }))
  expect(await acting.run({ id: '1' })).toBe(false)
  expect(toast.mock.calls).toEqual([['不行']])
})

const fails = () => Promise.reject(new Error('no network'))

// Looks are used up in order: one right after the loss, then one before each further try. With two
// false ones the second run sends again, hence two requests; with two failing ones the second run
// sends nothing, and the third finds that the write arrived.
test.each<[string, (Arrival | typeof fails)[], { runs: boolean[]; sent: number; asked: number }]>([
  ['had arrived', [true], { runs: [true], sent: 1, asked: 0 }],
  ['never arrived', [false, false], { runs: [false, true], sent: 2, asked: 0 }],
  ['arrived after the first look', [false, true], { runs: [false, true], sent: 1, asked: 0 }],
  ['cannot be looked up for a while', [fails, fails, true], { runs: [false, false, true], sent: 1, asked: 0 }],
  ['somebody else was faster than', [{ refused: '已被处理' }], { runs: [false], sent: 1, asked: 0 }],
  ['leaves no trace in the records', [undefined, undefined], { runs: [false, false], sent: 1, asked: 1 }],
])('a write without an answer that %s', async (_, looks, { runs, sent, asked }) => {
  const next = vi.fn<() => void>()
  const hasArrived = async () => {
    const look = looks.shift()
    return typeof look === 'function' ? look() : look
  }
  const { run } = onPage({ send: post, hasArrived, next })
  fetched.mockImplementationOnce(lost)
  for (const succeeds of runs) expect(await run({ id: '1' })).toBe(succeeds)
  expect(fetched).toHaveBeenCalledTimes(sent)
  expect(confirm).toHaveBeenCalledTimes(asked)
  expect(next).toHaveBeenCalledTimes(runs.filter(Boolean).length)
})

test('a write that is kept with its record is looked up from another sheet, which is told that its own input did not go', async () => {
  const hasArrived = vi.fn<NonNullable<Act<Row>['hasArrived']>>().mockImplementationOnce(fails).mockResolvedValue(true)
  const act: Act<Row> = { send: post, keptAs: 'permit 7', remember: ({ id }) => `was ${id}`, hasArrived }
  fetched.mockImplementationOnce(lost)
  expect(await onPage(act, { id: 'first' }).run({ id: 'first' })).toBe(false)
  expect(await onPage(act, { id: 'second' }).run({ id: 'second' })).toBe(true)
  // The record is the second sheet's, but `sent` is what `remember` took when the first one's
  // write left.
  expect(hasArrived).toHaveBeenLastCalledWith({ id: 'second' }, 'was first')
  expect(fetched).toHaveBeenCalledTimes(1)
  expect(toast).toHaveBeenCalledWith(expect.stringContaining('修改没有提交'))
})
