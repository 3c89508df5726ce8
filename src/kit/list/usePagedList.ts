import { markRaw, reactive, shallowReactive, watch } from 'vue'
import { onShow } from '@/host/page'
import type { Address, Envelope, Paged, RowOf } from '@/service/api'
import { dictionary } from '@/service/dictionary'
import { failureText, failureWith, http, type Query } from '@/service/http'
import { rowsOf } from '@/service/paging'
import type { Input } from '@/kit/form/useForm'
import type { Action, Option } from '@/kit/types'

interface AnyFilter {
  title: string
  /** Where it doesn't fit what the list shows now, it is neither offered nor sent. */
  show?: () => boolean
}

interface OptionFilter extends AnyFilter {
  /** The query's key, or the part of the query that a choice stands for. */
  key: string | ((chosen: any) => Query)
  /** What can be chosen, or the code of a dictionary, which "不限" follows. */
  options: Option[] | string
  /** What "不限" of a dictionary sends; null leaves the key out. */
  any?: '' | 0 | '-1' | null
  /** "不限" stands before the entries of the dictionary. */
  anyFirst?: true
  start?: Option[0]
}

/** A filter of several fields, which count once the user confirms them. */
interface PanelFilter extends AnyFilter {
  panel: Input<any>[]
  /** What the fields hold at first. */
  start: object
  /** What they send, if not themselves. */
  key?: (chosen: any) => Query
}

export type Filter = OptionFilter | PanelFilter

export type RowKey<T> = (keyof T & string) | ((row: T) => string | number | null | undefined)

/** A row's key as text, or undefined for a row without one. */
export function keyOfRow<T>(row: T, rowKey: RowKey<T> = 'id' as RowKey<T>): string | undefined {
  const key = typeof rowKey === 'function' ? rowKey(row) : row[rowKey]
  return key === null || key === undefined || key === '' ? undefined : String(key)
}

export interface ListOf<P extends string, T> {
  /** If a function: the list restarts whenever it, the query or a filter changes. */
  path: P | (() => P)
  query?: Query | (() => Query)
  /** What is typed counts once it is sent. The key of the search text: 'keyWord' sends it as typed, '*keyWord*' with stars around it. */
  search?: string | ((typed: string) => Query)
  filters?: Filter[]
  /** Rows a page; 0 for a list that comes in one piece. */
  size?: number
  /** The list goes on while an answer is full, whatever count of pages comes with it. */
  endsBy?: 'size'
  /** Keeps only the rows that pass this test. */
  only?: (row: T) => boolean
  /** What tells its rows apart, if not `id`. Rows for which it is null are all different. */
  rowKey?: RowKey<T>
  /** Loads again each time the page comes back on top: always, or when this says so. */
  reload?: 'show' | (() => boolean)
}

export interface Menu {
  title: string
  show?: () => boolean
  options: Option[]
  panel?: Input<any>[]
  /** The chosen value; of a panel, what its fields hold. */
  chosen: any
  start: unknown
}

export interface PagedList<T> {
  rows: T[]
  /** As the server counts them; of an answer without a count, its own rows. */
  total: number
  state: 'loading' | 'more' | 'end' | 'failed'
  /** Why the last load failed. */
  failure: string
  /** A reload failed, and none has succeeded since: the rows may be out of date. */
  stale: boolean
  typed: string
  menus: Menu[]
  searchable: boolean
  /** What tells a row from the others; `useTicks(list.keyOf)` ticks by it. */
  keyOf(this: void, row: T): string | undefined
  /** Counts the restarts: each begins at the top. */
  starts: number
  /** Starts again with what the screen shows now, from an empty list. */
  restart(): Promise<void>
  /** Starts again, and keeps the rows until the new ones have come. */
  refresh(): Promise<void>
  /** Asks for the next rows, or again for those that did not come. */
  more(): Promise<void>
  /** Loads as many pages again as are shown, so that the user keeps their place. */
  reload(): Promise<void>
  /** The same for a look-up: returns the rows as they are now, and throws if they did not load. */
  read(): Promise<T[]>
  /** Loads again and tells whether a row is gone: `hasArrived` of its deletion. Undefined where that cannot be told. */
  lacks(this: void, row: T): Promise<boolean | undefined>
}

/** What can be done to a row now. */
export const offered = <T>(actions: Action<T>[], row: T) =>
  actions.filter(([, , may]) => !may || may(row)).map(([text, run]) => ({ text, run: () => run(row) }))

const answered = <T>(read: T | (() => T)): T => (typeof read === 'function' ? (read as () => T)() : read)

function searchQuery(search: ListOf<string, unknown>['search'], typed: string): Query {
  if (!search) return {}
  if (typeof search === 'function') return search(typed)
  return search.startsWith('*') ? { [search.slice(1, -1)]: `*${typed}*` } : { [search]: typed }
}

/** A list that loads page by page, with its search and its filters. */
export function usePagedList<P extends Address<'GET'>>(of: ListOf<P, RowOf<P>>): PagedList<RowOf<P>> {
  type T = RowOf<P>
  const size = of.size ?? 10
  const filters = of.filters ?? []
  let page = 0
  let asked = 0
  /** The search that found the present rows. Later pages use it too, whatever was typed since. */
  let searched: Query = {}
  /** How the list ended before the load under way. */
  let ended: 'more' | 'end' = 'more'

  const chosen = (): Query[] =>
    filters.map(({ key, show }, at) => (!show || show() ? chosenQuery(key, list.menus[at]!.chosen) : {}))

  const query = (next: number, search: Query): Query => ({
    ...answered(of.query ?? {}),
    ...search,
    ...Object.assign({}, ...chosen()),
    ...(size && { pageNo: next, pageSize: size }),
  })

  /** One odd record is no reason to lose the others. */
  function belongs(row: T) {
    try {
      return !!row && (!of.only || of.only(row))
    } catch (error) {
      console.error(error)
      return false
    }
  }

  const keyOf = (row: T) => keyOfRow(row, of.rowKey)

  /** Where a record was added meanwhile, the next page begins with a row that is there already. */
  function append(rows: T[], next: T[]): T[] {
    const known = new Set(rows.map(keyOf))
    known.delete(undefined)
    return [...rows, ...next.filter((row) => !known.has(keyOf(row)))]
  }

  const ask = (next: number, search: Query) =>
    http.get(answered(of.path), query(next, search)) as Promise<unknown> as Promise<Envelope<Paged<T> | T[]>>

  /** Loads a page, or all from it to the `last`, and shows them at once. */
  async function load(next: number, keep = false, last = next, isNewSearch = next === 1) {
    const mine = ++asked
    if (!keep && next === 1) [list.rows, page, list.stale] = [[], 0, false]
    list.state = 'loading'
    try {
      const search = isNewSearch ? searchQuery(of.search, list.typed) : searched
      const answers = await Promise.all(Array.from({ length: last - next + 1 }, (_, at) => ask(next + at, search)))
      if (mine !== asked) return // a newer request has replaced this one
      const refused = answers.find(({ success }) => !success)
      if (refused) return fail(refused.message || '获取数据失败', keep)
      const shown = answers.map(({ result }) => rowsOf(result).filter(belongs))
      page = last
      searched = search
      if (next === 1) list.stale = false
      list.rows = next === 1 ? shown.reduce(append) : shown.reduce(append, list.rows)
      const { result } = answers.pop()!
      const { total, pages }: Partial<Paged<T>> = Array.isArray(result) ? {} : (result ?? {})
      list.total = Number(total ?? shown.flat().length)
      const count = rowsOf(result).length
      const goesOn = of.endsBy ? count >= size : pages ? last < pages : count === size
      list.state = ended = size && goesOn ? 'more' : 'end'
    } catch (failure) {
      if (mine === asked) fail(failureText(failure, '网络请求失败，请稍后重试'), keep)
    }
  }

  function fail(message: string, keep: boolean) {
    list.failure = message || '网络请求失败，请稍后重试'
    if (keep && list.rows.length) {
      list.stale = true
      list.state = ended
    } else list.state = 'failed'
  }

  const list: PagedList<T> = shallowReactive({
    rows: [] as T[],
    total: 0,
    state: 'loading',
    failure: '',
    stale: false,
    typed: '',
    menus: reactive(filters.map(toMenu)),
    searchable: !!of.search,
    keyOf,
    starts: 0,
    restart() {
      list.starts++
      return load(1)
    },
    refresh: () => load(1, true),
    more: () => load(page + 1),
    reload: () => load(1, true, Math.max(page, 1), !page),
    async read() {
      const mine = asked + 1
      await list.reload()
      if (mine !== asked || list.stale || list.state === 'failed') throw failureWith(list.failure)
      return list.rows
    },
    async lacks(row) {
      const key = keyOf(row)
      const before = list.rows.map(keyOf)
      const below = new Set(before.slice(before.indexOf(key) + 1))
      const now = (await list.read()).map(keyOf)
      if (now.includes(key)) return false
      // new rows above may have moved it on to the next page, but never past those below it
      return list.state === 'end' || now.some((one) => below.has(one)) || undefined
    },
  })

  watch(
    () => JSON.stringify([answered(of.path), answered(of.query), chosen()]),
    () => void list.restart(),
    { flush: 'post' }, // the page's own watchers may change more of it
  )
  let first = true
  onShow(() => {
    if (first) void load(1)
    else if (of.reload === 'show' || (typeof of.reload === 'function' && of.reload())) void list.reload()
    first = false
  })
  return list
}

function chosenQuery(key: Filter['key'], chosen: any): Query {
  if (chosen === undefined) return {}
  if (typeof key === 'function') return key(chosen)
  return key ? { [key]: chosen } : chosen
}

function toMenu(filter: Filter): Menu {
  const { title, show, start } = filter
  if ('panel' in filter) return { title, show, options: [], panel: markRaw(filter.panel), chosen: start, start }
  const { options, any = '', anyFirst } = filter
  const menu = reactive<Menu>({
    title,
    show,
    options: typeof options === 'string' ? [] : options,
    chosen: start,
    start,
  })
  if (typeof options === 'string') {
    dictionary(options)
      .then((items) => {
        const entries = items.map(({ value, text }): Option => [value, text])
        const all: Option = [any, '不限']
        if (items.length) menu.options = anyFirst ? [all, ...entries] : [...entries, all]
      })
      .catch(() => undefined) // a filter that cannot be built is not offered
  }
  return menu
}
