/*
 * Runs two local HTTP servers for browser tests: one answers from the sandbox with the built files
 * behind it, the other plays the outside sites. Both must be listening before their handlers are
 * attached, because each handler hands the sandbox the port of the other server.
 */
import { readFile } from 'node:fs/promises'
import { createServer, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join, normalize } from 'node:path'
import { pathToFileURL } from 'node:url'

export type Sandbox = typeof import('../../sandbox/index')

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
}

/** The built app's files, as any web server would give them. */
async function sendBuilt(path: string, response: ServerResponse) {
  const file = normalize(path === '/' ? '/index.html' : path)
  try {
    // A missing file fails here, before any header has left, so the catch can still answer 404.
    const content = await readFile(join('dist', file))
    response.writeHead(200, { 'content-type': types[extname(file)] ?? 'application/octet-stream' }).end(content)
  } catch {
    response.writeHead(404).end()
  }
}

/**
 * Port 0 lets the system pick a free port, which is known only once the server listens.
 */
const listen = (server: Server) =>
  new Promise<number>((resolve) => server.listen(0, () => resolve((server.address() as AddressInfo).port)))

/** The built app with a local back end of its own on a free port, and the outside sites on another. */
export async function startServer() {
  // Loaded at run time from the working directory, so the sandbox must be built first.
  const sandbox: Sandbox = await import(pathToFileURL('dist-sandbox/index.js').href)
  const [server, sites] = [createServer(), createServer()]
  const [port, sitePort] = [await listen(server), await listen(sites)]
  // What the sandbox does not take falls through to the built files, without its query.
  server.on('request', (request, response) => {
    if (!sandbox.handle(request, response, sitePort)) void sendBuilt(request.url!.split('?')[0]!, response)
  })
  server.on('upgrade', (request, socket, head) => sandbox.upgrade(request, socket, head))
  sites.on('request', (request, response) => sandbox.handleSite(request, response, port))
  return {
    sandbox,
    origin: `http://localhost:${port}`,
    siteOrigin: `http://localhost:${sitePort}`,
    stop: () => [server, sites].forEach((each) => each.close()),
  }
}
