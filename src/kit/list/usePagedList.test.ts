import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { HttpFailure, type Query } from '@/service/http'
import { useTicks } from './ticks'
import { usePagedList } from './usePagedList'

interface Thing {
  id: string | null
}

declare module '@/service/api' {
  interface Api {
    'GET /test/things': Paged<Thing>
  }
}

let show: () => void
vi.mock('@/host/page', () => ({ onShow: (run: () => void) => (show = run)() }))

/** Every request waits here until the test answers it. */
let asked: {
  query: Query
  answer(ids: (string | null)[], pages?: number | null): Promise<void>
  fail(): Promise<void>
}[] = []

vi.mock('@/service/http', async (original) => ({
  ...(await original<typeof import('@/service/http')>()),
  http: {
    get: (_path: string, query: Query) =>
      new Promise((resolve, reject) => {
        const settled = () => new Promise<void>((done) => setTimeout(done))
        asked.push({
          query,
          answer(ids, pages = 3) {
            resolve({ success: true, result: { records: ids.map((id) => ({ id })), total: 30, pages } })
            return settled()
          },
          fail() {
            reject(new HttpFailure())
            return settled()
          },
        })
      }),
  },
}))

const last = () => asked[asked.length - 1]!
const ids = (list: { rows: Thing[] }) => list.rows.map(({ id }) => id).join('')

beforeEach(() => void (asked = []))

function start() {
  return usePagedList({
    path: '/test/things',
    search: '*keyWord*',
    filters: [{ title: '状态', key: 'status', options: [['1', '待处理']] }],
  })
}

test('an answer to an outdated request changes nothing', async () => {
  const list = start()
  const first = last()
  list.typed = 'b'
  void list.restart()
  await last().answer(['b'], 1)
  await first.answer(['a'])
  expect(ids(list)).toBe('b')
  expect(list.state).toBe('end')
})

test('starts again with what the screen shows, whichever way it starts', async () => {
  const list = start()
  await last().answer(['a'])
  list.typed = '泵'
  list.menus[0]!.chosen = '1'
  await nextTick()
  const shown = { keyWord: '*泵*', status: '1', pageNo: 1, pageSize: 10 }
  expect(last().query).toEqual(shown)
  expect(list.rows).toEqual([])
  await last().answer(['a'])
  void list.refresh()
  expect(last().query).toEqual(shown)
  expect(ids(list), 'the rows stay until the new ones come').toBe('a')
  await last().answer(['b'])
  void list.more()
  expect(last().query).toEqual({ ...shown, pageNo: 2 })
})

test('starts again, once, when it would ask for something else', async () => {
  const firstPage = { pageNo: 1, pageSize: 10 }
  const mode = ref('a')
  const tile = ref('')
  const list = usePagedList({
    path: '/test/things',
    query: () => ({ tile: tile.value || null }),
    search: 'keyWord',
    filters: [
      { title: '环节', key: 'step', options: [['1', '上锁']], show: () => mode.value === 'a' },
      { title: '状态', key: 'state', options: [['2', '试机']], show: () => mode.value === 'b' },
    ],
  })
  const sent = async () => {
    await nextTick()
    return asked.splice(0).map(({ query }) => query)
  }
  await sent()
  list.typed = '泵'
  expect(await sent(), 'typing alone asks for nothing').toEqual([])
  list.menus[0]!.chosen = '1'
  tile.value = 'x'
  expect(await sent()).toEqual([{ tile: 'x', keyWord: '泵', step: '1', ...firstPage }])
  list.menus[1]!.chosen = '2'
  expect(await sent(), 'a filter that is not shown').toEqual([])
  mode.value = 'b'
  expect(await sent()).toEqual([{ tile: 'x', keyWord: '泵', state: '2', ...firstPage }])
})

test('a failure keeps the rows, and the next try asks for what did not come', async () => {
  const list = start()
  await last().fail()
  expect([list.state, list.failure]).toEqual(['failed', '网络请求失败，请稍后重试'])
  void list.restart()
  await last().answer(['a'])
  void list.more()
  await last().fail()
  expect([ids(list), list.state]).toEqual(['a', 'failed'])
  void list.more()
  expect(last().query.pageNo).toBe(2)
  await last().answer(['b'], 2)
  void list.refresh()
  await last().fail()
  expect([ids(list), list.state], 'a refresh that failed changes nothing').toEqual(['ab', 'end'])
})

test('a row that a new record has pushed to the next page is shown once', async () => {
  const list = start()
  await last().answer(['a', 'b'])
  void list.more()
  await last().answer(['b', 'c'])
  expect(ids(list)).toBe('abc')
})

test('the next rows belong to the search that was sent, whatever was typed since', async () => {
  const list = start()
  list.typed = '皮带'
  void list.restart()
  await last().answer(['a'])
  list.typed = '高炉'
  void list.more()
  expect(last().query).toMatchObject({ keyWord: '*皮带*', pageNo: 2 })
  await last().answer(['b'])

  // a pull-down that fails leaves the rows, and so the search that found them
  void list.refresh()
  expect(last().query).toMatchObject({ keyWord: '*高炉*', pageNo: 1 })
  await last().fail()
  void list.more()
  expect(last().query).toMatchObject({ keyWord: '*皮带*', pageNo: 3 })
})

test('whoever comes back finds as many pages as he left, all new at once', async () => {
  const list = usePagedList({ path: '/test/things', reload: 'show' })
  await last().answer(['a', 'b'])
  void list.more()
  await last().answer(['c', 'd'])
  show()
  const [first, second] = asked.slice(-2)
  await second!.answer(['d', 'e'])
  expect(ids(list)).toBe('abcd')
  await first!.answer(['a', 'c'])
  expect(ids(list)).toBe('acde')
  void list.more()
  expect(asked.slice(-3).map(({ query }) => query.pageNo)).toEqual([1, 2, 3])
})

test.each([
  ['rows without an id are all different', undefined, [null, 'a'], [null, 'a', null], 4],
  ['a list says what tells its rows apart', ({ id }: Thing) => id?.[0], ['a1', 'b1'], ['b2', 'c1'], 3],
])('%s, on later pages and for ticks', async (_, rowKey, first, second, count) => {
  const list = usePagedList({ path: '/test/things', size: 2, rowKey })
  await last().answer(first, null)
  expect(list.state, 'a full page without a count of pages').toBe('more')
  void list.more()
  await last().answer(second, null)
  expect(list.rows).toHaveLength(count)
  const ticks = useTicks(list.keyOf)
  list.rows.forEach(ticks.tap)
  expect(ticks.chosen).toHaveLength(count)
})

test('a reload keeps to the search that was sent, and its rows are stale from a failure until a success', async () => {
  const list = usePagedList({ path: '/test/things', search: 'keyWord', reload: 'show' })
  await last().answer(['a'])
  list.typed = '高炉'
  show()
  expect(last().query.keyWord).toBe('')
  await last().fail()
  void list.more()
  await last().answer(['b'])
  expect([ids(list), list.stale]).toEqual(['ab', true])

  const failing = list.read().catch(() => 'failed')
  await last().fail()
  expect(await failing).toBe('failed')
  const reading = list.read()
  await Promise.all(asked.slice(-2).map(({ answer }, at) => answer([`${at}`])))
  expect([await reading, list.stale]).toEqual([[{ id: '0' }, { id: '1' }], false])
})

test('a list that ends by size goes on after a full answer, whatever its count of pages', async () => {
  const list = usePagedList({ path: '/test/things', size: 2, endsBy: 'size' })
  await asked[0]!.answer(['1', '2'], 0)
  expect(list.state).toBe('more')
  void list.more()
  await asked[1]!.answer(['3'], 9)
  expect(list.state).toBe('end')
})

test.each<[string, row: string, now: string[], pages: number, gone: boolean | undefined]>([
  ['is still there', 'b', ['a', 'b', 'c'], 3, false],
  ['is gone, and those below it have moved up', 'b', ['a', 'c', 'd'], 3, true],
  ['was the last of the whole list', 'c', ['a', 'b'], 1, true],
  ['may have been moved on to the next page by a new one', 'c', ['new', 'a', 'b'], 3, undefined],
])('a list that is read anew tells of a row that %s', async (_, id, now, pages, gone) => {
  const list = usePagedList({ path: '/test/things' })
  await last().answer(['a', 'b', 'c'])
  const looked = list.lacks({ id })
  await last().answer(now, pages)
  expect(await looked).toBe(gone)
})
