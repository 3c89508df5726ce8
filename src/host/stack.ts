import { computed, markRaw, nextTick, shallowReactive, shallowRef, type ShallowRef } from 'vue'
import { ACCESS_TOKEN, store, USER_INFO } from '@/platform/store'
import { keptPages } from '@/platform/unsent'
import { fromAddress, IncompleteAddress, readId, readJson, toAddress, type Params } from './address'
import { events } from './events'
import { admits, guard, LOGIN, START } from './guard'
import { isPage, pagePath, routeName, type Route, type RouteName } from './pages'
import { setAside } from './setAside'

/** What the browser keeps for a page, so that it comes back after a reload. */
interface PageState {
  /** The page's own, for as long as its user has not left it: what he has typed is kept under it. */
  key: string
  /** The lowest page stands at 0. */
  position: number
  handed?: unknown
}

interface HistoryEntry extends PageState {
  address: string
}

const currentSession = () => JSON.stringify([store.get(ACCESS_TOKEN), store.get(USER_INFO)])

/** How long the start page is reused. After that it is rebuilt, so that it fetches its notice and checks for updates. */
const FRESH = 15 * 60_000

/** One open page. Pages below the top one stay alive, with their input, scroll position and running requests. */
export class Page {
  readonly address: string
  readonly key: string
  readonly position: number
  readonly path: string
  readonly name: RouteName | ''
  /** What the page was opened with. */
  readonly query: Record<string, string>
  /** The component's instance, through which the page above reaches it. */
  readonly instance: ShallowRef<unknown> = shallowRef()
  /** True while the history is on its way to a page below this one. */
  readonly leaving = shallowRef(false)
  /** Settles once the page has closed. */
  readonly gone: Promise<void>
  private close!: () => void
  private postponed: (() => void)[] = []
  private readonly openedAt = Date.now()
  private readonly owner = currentSession()
  private readonly handed: unknown
  isOpen = true

  constructor({ address, key, position, handed }: HistoryEntry) {
    this.address = address
    this.key = key
    this.position = position
    this.handed = handed
    const { path, query } = fromAddress(address)
    this.path = path
    this.name = routeName(path)
    this.query = query
    this.gone = new Promise((resolve) => (this.close = resolve))
  }

  /** Reads a parameter as an id. */
  id = (key = 'id') => readId(this.query[key])
  /** The same in the setup of a page that is nothing without it: a list asked for with an empty id holds everybody's rows. */
  requiredId = (key = 'id') => {
    const id = this.id(key)
    if (!id) throw new IncompleteAddress()
    return id
  }
  /** The same for the parameter `entity`. Only its id is taken, since anybody can write the rest. */
  entityId = () => {
    const id = this.json<{ id?: unknown } | null>('entity')?.id
    if (!id) throw new IncompleteAddress()
    return String(id)
  }
  /** Reads a parameter as JSON. */
  json = <T>(key: string) => readJson<T>(this.query[key])
  /** The record that the opener handed over beside the address. It outlasts a reload. */
  given = <T>() => this.handed as T | undefined
  /** The same in the setup of a page that is nothing without it. */
  requiredGiven = <T>() => {
    if (!this.handed) throw new IncompleteAddress()
    return this.handed as T
  }

  /**
   * Runs after a delay, to leave a page once its message was read. Never if the page has closed, and only while it is
   * on top.
   */
  later(milliseconds: number, run: () => void) {
    setTimeout(() => {
      if (!this.isOpen) return
      if (this.isOnTop) run()
      else this.postponed.push(run)
    }, milliseconds)
  }

  /** Whether the user sees it. After a wait, a tap opens nothing over another page. */
  get isOnTop() {
    return top.value === this
  }

  /** Whether it was opened recently, and for the user who is signed in now. */
  get fresh() {
    return Date.now() - this.openedAt < FRESH && this.owner === currentSession()
  }

  /** Called when the page is on top again. */
  returned() {
    for (const run of this.postponed.splice(0)) run()
  }

  ended() {
    this.isOpen = false
    this.close()
  }
}

/** The open pages, lowest first. */
export const pages = shallowReactive<Page[]>([])
export const top = computed(() => pages[pages.length - 1])

/** What the page below the top one exposes, for a page that hands it a result directly. */
export const below = <T>() => pages[pages.length - 2]?.instance.value as T | undefined

const stateNow = () => history.state as PageState | null
const current = () => stateNow()?.position ?? 0

const pagesBelow = (position: number) => keptPages.get<HistoryEntry>().filter((page) => page.position < position)

/** The pages up to the top one, lowest first. After a reload, those below it open only once the user comes back to them. */
export const allPages = () => pagesBelow(current() + 1)

export function writeEntry(how: 'pushState' | 'replaceState', { address, ...state }: HistoryEntry) {
  history[how](state, '', `#${address}`)
  keptPages.set([...pagesBelow(state.position), { address, ...state }])
}

/** Brings the pages in line with the browser's address. */
function show() {
  const state = stateNow()!
  for (let at = pages.length - 1; at >= 0 && pages[at]!.position >= state.position; at--) {
    if (pages[at]!.key === state.key) break
    pages.pop()!.ended()
  }
  if (top.value?.key !== state.key) pages.push(markRaw(new Page({ address: location.hash.slice(1), ...state })))
  top.value!.returned()
}

function write(how: 'pushState' | 'replaceState', address: string, position: number, given?: unknown) {
  const handed = given === undefined ? undefined : JSON.parse(JSON.stringify(given))
  // an entry that keeps its address keeps its page
  const former = how === 'replaceState' && location.hash.slice(1) === address ? stateNow()?.key : undefined
  const key = former ?? setAside.reclaim({ address, handed }) ?? Math.random().toString(36).slice(2)
  writeEntry(how, { address, key, position, handed })
  show()
}

/** History moves are asynchronous, so they are queued and run one at a time. */
let moving: Promise<unknown> = Promise.resolve()
let arrived: ((moved: boolean) => void) | undefined

function enqueue<T>(run: () => T | Promise<T>): Promise<T> {
  const turn = moving.then(run)
  moving = turn.catch(() => undefined)
  return turn
}

let hadFrame = false

/** Says that a frame is shown: the steps that a user takes inside it stand in the history between our pages. */
export const expectFrameSteps = () => void (hadFrame = true)

/** Moves through the history. Returns whether it moved: browsers forget the lowest of some fifty pages. */
function travel(steps: number) {
  return new Promise<boolean>((resolve) => {
    arrived = resolve
    const giveUp = (after: number) => setTimeout(() => arrived === resolve && arrive(false), after)
    if (!('navigation' in window)) {
      giveUp(2000) // without the Navigation API no event comes if there is nowhere to go
      if (steps > 0 || !hadFrame) return history.go(steps)
      // going back over a frame's step fires no event either, but leaving an entry of our own always does
      history.pushState(history.state, '')
      return history.go(steps - 1)
    }
    giveUp(20_000) // here the target is known to exist, so a busy phone may take its time
    // the user may be on the way back at this moment, and steps would count from there
    const from = navigation.currentEntry!.index
    const to = navigation.entries()[Math.max(0, from + steps)]!
    if (to.index === from) arrive(false)
    else navigation.traverseTo(to.key).committed?.catch(() => giveUp(2000))
  })
}

function arrive(moved: boolean) {
  arrived?.(moved)
  arrived = undefined
}

/** Goes back to a position of the stack. Returns whether it moved. */
async function goBackTo(position: number) {
  const above = pages.filter((page) => page.position > position)
  for (const page of above) page.leaving.value = true
  if (hadFrame) await nextTick() // frames go first, or they would load each of their former pages again
  const from = current()
  let moved = true
  while (moved && current() > position) moved = await travel(position - current())
  for (const page of above) page.leaving.value = page.position > current()
  return current() < from
}

function resolveTarget(target: Route, params?: Params): string {
  const cut = target.indexOf('?')
  const path = pagePath(cut < 0 ? target : target.slice(0, cut))
  if (!path) throw new Error(`No page "${target.split('?')[0]}"`)
  return guard(toAddress(path + (cut < 0 ? '' : target.slice(cut)), params))
}

/** Opens a page, by route name or address, on top of the current one. A record can be handed over beside the address. */
export function open(target: Route, params?: Params, handed?: unknown): Promise<Page> {
  const address = resolveTarget(target, params)
  return enqueue(() => {
    write('pushState', address, current() + 1, handed)
    return top.value!
  })
}

/** Opens a page in place of the current one. */
export function replace(target: Route, params?: Params, handed?: unknown): Promise<Page> {
  const address = resolveTarget(target, params)
  return enqueue(() => {
    write('replaceState', address, current(), handed)
    return top.value!
  })
}

/**
 * Leaves the page on top for a new one of the kind that opened it. That opener closes too: it would go on offering what
 * has just been done.
 */
export function renew(target: Route, params?: Params, handed?: unknown): Promise<Page> {
  const address = resolveTarget(target, params)
  return enqueue(async () => {
    const opener = pages[pages.length - 2]
    if (opener?.path === fromAddress(address).path) await goBackTo(opener.position)
    while (top.value && top.value.position >= current()) pages.pop()!.ended()
    write('replaceState', address, current(), handed)
    return top.value!
  })
}

/** Puts pages back on top of the current one, as they were. */
export const reopen = (former: Omit<HistoryEntry, 'position'>[]) =>
  enqueue(() => {
    for (const { address, key, handed } of former) {
      writeEntry('pushState', { address, key, handed, position: current() + 1 })
    }
    show()
  })

/** Closes all pages and opens one as the only page. A recent start page is kept, and gets the event "restart". */
export function reset(target: Route, params?: Params): Promise<Page> {
  const address = resolveTarget(target, params)
  return enqueue(async () => {
    await goBackTo(0)
    const [lowest] = pages
    const { path, query } = fromAddress(address)
    const stays = path === START && !Object.keys(query).length && lowest?.path === START && lowest.fresh
    write('replaceState', stays ? lowest.address : address, 0)
    if (stays) events.emit('restart')
    return top.value!
  })
}

/**
 * Leaves the page on top, once however often it is tapped. From the lowest page, where there is nothing to go back to,
 * to the start page.
 */
export function back(steps = 1): Promise<void> {
  const leaving = top.value
  return enqueue(async () => {
    if (leaving && !leaving.isOpen) return
    if (await goBackTo(Math.max(0, current() - steps))) begin(current())
    else if (top.value?.name !== 'index') write('replaceState', resolveTarget('index'), 0)
  })
}

/** Handlers that take the back key in place of going back. The one registered last wins. */
const backKeys: { page: Page; run: () => void }[] = []

export function onBackKey(page: Page, run: () => void): () => void {
  const entry = { page, run }
  backKeys.push(entry)
  return () => void backKeys.splice(backKeys.indexOf(entry), 1)
}

/** Returns whether a handler took the key. */
export function pressBack(): boolean {
  const taker = [...backKeys].reverse().find(({ page }) => page === top.value)
  taker?.run()
  return !!taker
}

/** Opens the page that the address names, or the start page, and follows the browser from then on. */
export function startStack() {
  begin(current())

  addEventListener('popstate', () => {
    if (arrived) return arrive(true)
    const from = top.value?.position ?? 0
    if (history.state === null) return begin(from + 1) // an address typed by hand
    const steps = current() - from
    if (steps < 0 && backKeys.some(({ page }) => page === top.value)) {
      return void enqueue(async () => {
        await travel(-steps)
        pressBack()
      })
    }
    begin(current())
  })
}

/** The browser's address if it names a page that may open; otherwise the start page or the sign-in. */
export function firstAddress(): string {
  const typed = location.hash.slice(1)
  const wanted = isPage(typed.split('?')[0]!) ? typed : pagePath('index')!
  return admits(wanted) ? wanted : LOGIN
}

function begin(position: number) {
  const typed = location.hash.slice(1)
  const address = firstAddress()
  write('replaceState', address, position, address === typed ? stateNow()?.handed : undefined)
}
