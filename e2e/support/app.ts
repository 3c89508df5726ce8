import { test as base, type Browser, type Page } from '@playwright/test'
import { poseAsPhone, type Plugins } from './phone'
import { startServer, type Sandbox } from './server'

export { expect, type Page } from '@playwright/test'

interface Visit {
  /** Poses as the app on a phone. */
  phone?: 'android' | 'ios'
  /** What the phone's plugins answer beside the usual. */
  plugins?: Plugins
  /** Whether the first-run guide is still to come. */
  first?: boolean
  userAgent?: string
  /** A web view without the Navigation API, as older phones have it. */
  oldWebView?: boolean
}

/** Puts a phone's clock ahead. Playwright's own clock would replace the timers too, and stop the camera. */
function setAhead(ahead: number) {
  const Real = Date
  window.Date = class extends Real {
    constructor(...given: []) {
      super(...((given.length ? given : [Real.now() + ahead]) as []))
    }
    static now = () => Real.now() + ahead
  } as DateConstructor
}

/** The app on people's phones, with one back end behind them. */
export class App {
  /** What went wrong in the browser, in words; a journey must leave it empty. */
  readonly errors: string[] = []

  constructor(
    private readonly browser: Browser,
    readonly sandbox: Sandbox,
    readonly origin: string,
    /** Where the report server and the e-learning site stand. */
    readonly siteOrigin: string,
    /** By how many milliseconds all clocks are ahead of the real one. */
    private readonly ahead: number,
  ) {}

  /** A phone of its own, signed in as somebody or as nobody. */
  async visit(username?: string, { phone, plugins, first = false, userAgent, oldWebView }: Visit = {}): Promise<Page> {
    const kept: Record<string, unknown> = first ? {} : { launchFlag: true }
    if (username) {
      const { token, userInfo } = this.sandbox.signIn(this.sandbox.who(username))
      Object.assign(kept, { 'Access-Token': token, login_user_info: userInfo })
    }
    const localStorage = Object.entries(kept).map(([name, value]) => ({ name, value: JSON.stringify(value) }))
    const context = await this.browser.newContext({
      viewport: { width: 390, height: 844 },
      hasTouch: true,
      isMobile: true,
      locale: 'zh-CN',
      timezoneId: 'Asia/Shanghai',
      permissions: ['camera', 'clipboard-read', 'clipboard-write'],
      userAgent,
      storageState: { cookies: [], origins: [{ origin: this.origin, localStorage }] },
    })
    if (this.ahead) await context.addInitScript(setAhead, this.ahead)
    const page = await context.newPage()
    page.on('pageerror', (error) => this.errors.push(error.message))
    page.on('console', (message) => {
      // the browser's own line for an answer that a journey ordered to fail
      if (message.type() === 'error' && !/Failed to load resource/.test(message.text()))
        this.errors.push(message.text())
    })
    if (phone) await page.addInitScript(poseAsPhone(phone, plugins))
    if (oldWebView) await page.addInitScript('delete window.navigation')
    return page
  }

  /** Opens a page by its address as somebody. */
  async open(address: string, username?: string, visit?: Visit): Promise<Page> {
    const page = await this.visit(username, visit)
    await page.goto(`${this.origin}/#${address}`)
    return page
  }
}

interface Options {
  /** The hour at which a journey begins, where midnight must not strike during it. */
  hour: number | undefined
}

export const test = base.extend<Options & { app: App }, { server: Awaited<ReturnType<typeof startServer>> }>({
  server: [
    // eslint-disable-next-line no-empty-pattern
    async ({}, use) => {
      const server = await startServer()
      await use(server)
      server.stop()
    },
    { scope: 'worker' },
  ],
  hour: [undefined, { option: true }],
  app: async ({ browser, server, hour }, use) => {
    const ahead = hour === undefined ? 0 : new Date().setHours(hour, 0) - Date.now()
    server.sandbox.restart(new Date(Date.now() + ahead))
    const app = new App(browser, server.sandbox, server.origin, server.siteOrigin, ahead)
    await use(app)
    for (const context of browser.contexts()) {
      // an answer that is still being changed comes too late
      for (const page of context.pages()) await page.unrouteAll({ behavior: 'ignoreErrors' })
      await context.close()
    }
    const wrong = [...app.errors, ...server.sandbox.unknown.map((line) => `Nobody answers ${line}`)]
    if (wrong.length) throw new Error(wrong.join('\n'))
  },
})

/** The page on top: those below stay in the document, hidden. */
export const top = (page: Page) => page.locator('[data-page]:visible')

/** Lets the back end answer with another result than it has, made of the real one. */
export const changeResult = (page: Page, address: RegExp, change: (result: any) => unknown) =>
  page.route(address, async (route) => {
    const answer = await (await route.fetch()).json()
    await route.fulfill({ json: { ...answer, result: change(answer.result) } })
  })

/** Gives a phone other settings than the deployment has, from its next load on. */
export const changeSettings = (page: Page, change: object) =>
  page.route('**/settings.json', async (route) => {
    const settings = await (await route.fetch()).json()
    await route.fulfill({ json: { ...settings, ...change } })
  })

/** Waits for the next request to an address, and returns its body. */
export const bodyTo = (page: Page, end: string) =>
  page.waitForRequest((request) => request.url().endsWith(end)).then((request) => request.postDataJSON())

/** The bodies of all requests that a phone sends to an address from now on; the list grows as they leave. */
export function watchSent(page: Page, address: string): any[] {
  const bodies: any[] = []
  page.on('request', (request) => {
    if (!new URL(request.url()).pathname.endsWith(address)) return
    // the browser keeps no body of an upload
    bodies.push(request.headers()['content-type']?.includes('multipart') ? undefined : request.postDataJSON())
  })
  return bodies
}
