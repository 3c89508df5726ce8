import type { Page } from './app'

/** The bodies of the requests that a phone sends to an address from now on; the list grows as they leave. */
export function watchSent(page: Page, address: string): unknown[] {
  const bodies: unknown[] = []
  page.on('request', (request) => {
    if (new URL(request.url()).pathname.endsWith(address)) bodies.push(request.postDataJSON())
  })
  return bodies
}
