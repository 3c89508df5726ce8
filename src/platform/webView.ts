import { isPhone } from './system'

interface Watch {
  /** Runs for each page that the web view comes to. */
  arrived(address: string): void
  /** The user closed it. */
  closed(): void
}

/** Marks pages in this web view. */
const MARK = ' KorvaneWatches'

/**
 * Whether the app's web edition is running inside that web view, after a sign-in redirect: the outer app takes the
 * code.
 */
export const isWatched = navigator.userAgent.endsWith(MARK)

/**
 * Shows a foreign web page over the app, and tells where it leads. Returns the function that closes it. Only phones
 * have it: a browser tells nobody the address of a foreign page.
 */
export async function watchWebPage(url: string, watch: Watch): Promise<() => Promise<void>> {
  if (!isPhone) throw new Error('No web view in a browser')
  const { DefaultWebViewOptions, InAppBrowser } = await import('@capacitor/inappbrowser')
  await InAppBrowser.addListener('browserPageNavigationCompleted', (page) => page.url && watch.arrived(page.url))
  await InAppBrowser.addListener('browserClosed', watch.closed)
  await InAppBrowser.openInWebView({
    url,
    options: { ...DefaultWebViewOptions, customWebViewUserAgent: navigator.userAgent + MARK },
  })
  return async () => {
    await InAppBrowser.removeAllListeners()
    await InAppBrowser.close().catch(() => undefined) // the user has closed it
  }
}
