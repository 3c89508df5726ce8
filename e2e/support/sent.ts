import type { Page } from './app'

/** The bodies of the requests that a phone sends to an address from now on; the list grows as they leave. */
export function watchSent(page: Page, address: string): any[] {
  const bodies: any[] = []
  page.on('request', (request) => {
    if (!new URL(request.url()).pathname.endsWith(address)) return
    // the browser keeps no body of an upload
    bodies.push(request.headers()['content-type']?.includes('multipart') ? undefined : request.postDataJSON())
  })
  return bodies
}
