import type { Request } from '@playwright/test'
import { expect, top, type App, type Page } from './app'

// a load whose handler throws is told as a network failure
const WRONG = /.{0,12}(null|undefined|NaN|页面显示出错|无法显示|网络请求失败).{0,12}/g

declare global {
  interface Window {
    /** How many answers have arrived that the app is still reading. */
    unread: number
  }
}

/** Runs in the browser before the app. */
function countUnread() {
  window.unread = 0
  function count(owner: any, name: string) {
    const read = owner[name]
    owner[name] = function () {
      window.unread++
      return read.call(this).finally(() => window.unread--)
    }
  }
  count(Response.prototype, 'blob')
  count(Response.prototype, 'json')
  count(Blob.prototype, 'text')
}

/** Runs in the browser: waits for two pictures, and returns all that can be read then. */
async function readScreen(scripts: string[]) {
  // a script that has arrived may not have run yet; importing it again waits for that
  await Promise.all(scripts.map((url) => import(url)))
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))
  const all = <T extends Element>(selector: string) => Array.from(document.querySelectorAll<T>(selector))
  const onTop = all('[data-page]').pop()
  return {
    path: onTop?.getAttribute('data-page') ?? '',
    isLoading: !onTop?.childElementCount || window.unread > 0,
    asks: all('[role=alertdialog]').length > 0,
    kept: Object.keys(sessionStorage).filter((key) => key.startsWith('unsent ') && !key.includes(' note ')),
    words: [
      document.body.innerText,
      ...all<HTMLInputElement>('input, textarea').flatMap(({ value, placeholder }) => [value, placeholder]),
      ...all('[aria-label]').map((one) => one.getAttribute('aria-label')),
    ].join('\n'),
  }
}

/** Runs in the browser: closes all pages and opens one, as going back to the lowest page does. */
function openAlone(address: string) {
  // first in place of the page on top, which may otherwise take the step for its back key
  for (const position of [history.state.position, 0]) {
    history.replaceState({ position }, '', `#${address}`)
    dispatchEvent(new PopStateEvent('popstate'))
  }
}

/** Runs in the browser. */
function tapOnTop({ selector, nth }: { selector: string; nth: number }) {
  const onTop = Array.from(document.querySelectorAll('[data-page]')).pop()!
  const target = Array.from(onTop.querySelectorAll<HTMLElement>(selector)).filter((one) => one.checkVisibility())[nth]
  target?.click()
  return !!target
}

/** One phone that goes from page to page without loading the app anew, and notes what is wrong on them. */
export class Tour {
  /** What `look` has found, each with its place. */
  readonly found: string[] = []
  /** The page that was on top when it last settled. */
  path = ''
  /** The input that it kept: none of its visitor's, who types nothing. */
  kept: string[] = []
  private readonly pending = new Set<Request>()
  /** The addresses of the scripts that were requested since the screen was last read. */
  private readonly scripts: string[] = []
  private requestCount = 0
  private visits = 0
  private needsLoad = true

  constructor(
    private readonly app: App,
    readonly page: Page,
  ) {
    page.on('request', (request) => {
      const inMainFrame = request.frame() === page.mainFrame()
      if (inMainFrame && request.isNavigationRequest()) this.pending.clear()
      if (inMainFrame && request.resourceType() === 'script') this.scripts.push(request.url())
      // a player keeps its request open
      if (request.resourceType() !== 'media') this.pending.add(request)
      this.requestCount++
    })
    page.on('requestfinished', (request) => this.pending.delete(request))
    page.on('requestfailed', (request) => this.pending.delete(request))
    page.on('framedetached', (frame) =>
      this.pending.forEach((one) => one.frame() === frame && this.pending.delete(one)),
    )
  }

  /** The next `go` loads the app anew, so that it forgets the answers that it keeps. */
  restart() {
    this.needsLoad = true
  }

  /** Opens a page as the only one, and waits until it has settled. */
  async go(address: string) {
    // an address of its own, so that neither the page nor its input is taken over from the last visit
    const unique = `${address}${address.includes('?') ? '&' : '?'}${++this.visits}`
    if (this.needsLoad) await this.page.goto(`${this.app.origin}/?${this.visits}#${unique}`)
    else await this.page.evaluate(openAlone, unique)
    return this.settled(address)
  }

  /** Waits until no request is pending and all that came is drawn. Returns the words on the screen. */
  async settled(where: string) {
    for (const end = Date.now() + 30_000; Date.now() < end;) {
      // asking the browser meanwhile would only keep it from its work
      const pendingUrls = () => [...this.pending].map((one) => one.url())
      if (this.pending.size) await expect.poll(pendingUrls, { intervals: [5], message: where }).toEqual([])
      const before = this.requestCount
      const { path, isLoading, asks, kept, words } = await this.page.evaluate(readScreen, this.scripts.splice(0))
      if (isLoading || before !== this.requestCount) continue
      this.path = path
      this.kept = kept
      this.needsLoad = asks // a question outlasts its page, and would cover the next
      return words
    }
    throw new Error(`${where} does not settle`)
  }

  /** Notes a page that broke, or that draws as a word what is no value. */
  note(where: string, words: string) {
    const wrong = new Set([...(words.match(WRONG) ?? []), ...this.app.errors.splice(0)])
    for (const one of wrong) this.found.push(`${where}: ${one.split('\n', 2).join()}`)
    for (const key of this.kept) this.found.push(`${where} keeps what nobody has typed: ${key}`)
  }

  async look(where: string) {
    this.note(where, await this.settled(where))
  }

  /** Taps one of these on the page on top, wherever it stands. Returns whether it is there. */
  tapNth = (selector: string, nth: number) => this.page.evaluate(tapOnTop, { selector, nth })

  /** Opens the page behind a row of the list on top: the row by its position, or by words that it shows. */
  async openRow(row: string | number) {
    if (typeof row === 'number') await this.tapNth('.row', row)
    else await top(this.page).getByText(row).first().click()
  }

  /** Looks at the tabs behind the first. */
  async lookAtTabs(where: string) {
    for (let nth = 1; await this.tapNth('[role=tab]', nth); nth++) await this.look(`${where}, tab ${nth + 1}`)
  }

  /** What the page on top says in place of a record or of rows; nothing if it has them. */
  lacks = () =>
    top(this.page).locator('.none, .missing, .wait.link, .state.link').filter({ visible: true }).allInnerTexts()
}

export async function startTour(app: App, ...visit: Parameters<App['visit']>) {
  const page = await app.visit(...visit)
  await page.addInitScript(countUnread)
  return new Tour(app, page)
}

export const TO_DO = '/pages/activity/myWaitProcess'

/** Answers in which the to-do list holds this row alone, wherever it would stand in the real one. */
export const withOnlyTask = (row: object) => (result: unknown, path: string) =>
  path === '/activity/myToDoList' ? { records: [row], total: 1, pages: 1 } : result
