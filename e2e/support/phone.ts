import type { Page } from '@playwright/test'

/** What a journey lets the phone's plugins answer: by plugin and method, as functions that run in the page. */
export type Plugins = Record<string, Record<string, (options: any) => unknown>>

declare global {
  interface Window {
    /** The phone's side, for a journey to play it. */
    phone: { fire(plugin: string, event: string, data?: unknown): void; calls: [string, unknown][] }
  }
}

/** What every phone has: an app with a version, a store, and a user who wants no notifications. */
const usual: Plugins = {
  App: { getInfo: () => ({ version: '1.0.0' }), exitApp: () => undefined },
  SplashScreen: { hide: () => undefined },
  PushNotifications: { requestPermissions: () => ({ receive: 'denied' }) },
  Badge: { set: () => undefined },
  Preferences: {
    keys: () => ({ keys: Object.keys(localStorage) }),
    get: ({ key }) => ({ value: localStorage.getItem(key) }),
    set: ({ key, value }) => localStorage.setItem(key, value),
    remove: ({ key }) => localStorage.removeItem(key),
  },
}

/**
 * A script that makes the page take itself for the app on a phone. `window.phone.fire('App', 'backButton')` is an event
 * of a plugin, which waits for its first listener; `window.phone.calls` lists what the app asked of them.
 */
export function poseAsPhone(name: 'android' | 'ios', plugins: Plugins = {}): string {
  const all = { ...usual }
  for (const [plugin, methods] of Object.entries(plugins)) all[plugin] = { ...all[plugin], ...methods }
  const source = Object.entries(all).map(
    ([plugin, methods]) => `${plugin}: {${Object.entries(methods).map(([key, run]) => `${key}: ${run}`)}}`,
  )
  return `{
    const plugins = {${source}}
    const listeners = {}
    const unheard = {}
    window.phone = {
      calls: [],
      fire: (plugin, event, data) => {
        const name = plugin + '.' + event
        if (listeners[name]) listeners[name].forEach((run) => run(data))
        else unheard[name] = data
      },
    }
    window.CapacitorCustomPlatform = { name: '${name}' }
    window.Capacitor = {
      PluginHeaders: Object.entries(plugins).map(([name, methods]) => ({
        name,
        methods: [
          ...Object.keys(methods).map((name) => ({ name, rtype: 'promise' })),
          { name: 'addListener', rtype: 'callback' },
          { name: 'removeListener', rtype: 'callback' },
          { name: 'removeAllListeners', rtype: 'promise' },
        ],
      })),
      nativePromise: async (plugin, method, options) => {
        window.phone.calls.push([plugin + '.' + method, options])
        return plugins[plugin][method]?.(options)
      },
      nativeCallback: (plugin, method, { eventName }, run) => {
        const name = plugin + '.' + eventName
        if (method === 'addListener') {
          (listeners[name] ??= []).push(run)
          if (name in unheard) run(unheard[name])
          delete unheard[name]
        }
        return Promise.resolve(eventName)
      },
    }
  }`
}

const notify = () => window.phone.fire('PushNotifications', 'pushNotificationActionPerformed')

/** The user taps a notification. */
export const tapNotification = (page: Page) => page.evaluate(notify)

interface Closing {
  /** What still happens while the app is hidden. */
  meanwhile?: () => Promise<unknown>
  /** A tapped notification starts it anew. */
  tapped?: boolean
}

/** An Android phone closes the app while its camera is in front, and starts it anew with what the phone has kept. */
export async function closeBehindCamera(page: Page, { meanwhile, tapped }: Closing = {}): Promise<Page> {
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
    // unlike a browser's tab, an app that is closed hears nothing of it
    addEventListener('visibilitychange', (event) => event.stopImmediatePropagation(), true)
  })
  await meanwhile?.()
  const { origin } = new URL(page.url())
  const again = await page.context().newPage()
  await page.close()
  await again.addInitScript(poseAsPhone('android') + (tapped ? `;(${notify})()` : ''))
  await again.goto(origin)
  return again
}

/** The app comes back to the foreground: after the camera, a call, or an hour in the pocket. */
export const toForeground = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
