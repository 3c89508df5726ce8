import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import type { Settings } from '@/service/settings'
import { isolationAreas } from './areas/isolation/equipment'
import { operationDesks } from './areas/lockout/desks'
import { openRadio } from './areas/padlocks/air'
import { phoneSettings } from './areas/padlocks/firmware'
import { endAllSessions, initialPasswords, secrets } from './core/accounts'
import { closeChannels, openChannel } from './core/channel'
import { clock } from './core/clock'
import { forgetFiles } from './core/files'
import { resetRecords } from './core/records'
import { runSeeds } from './core/seeds'
import { answer, clearFaults, ROOT, sendFile, unknown } from './core/server'
import { answerOutside, answerSite, OUTSIDE } from './outside'
import { reportSettings } from './reportServer'
import { contacts, sendSupplied } from './supplied'

import.meta.glob(['./areas/**/*.ts', '!**/*.test.ts'], { eager: true })
runSeeds()

/** The settings of a client that came from `origin`, so that a phone in the same network works too. */
const settings = (origin: string, siteOrigin: string): Omit<Settings, 'staticDomainURL'> => ({
  apiUrl: origin + ROOT,
  fileUrl: `${origin}/files`,
  filePreviewUrl: origin + OUTSIDE,
  webAppUrl: `${origin}/`,
  roncooUrl: `${siteOrigin}/learning/#`,
  ...secrets,
  tiandituUrl: `${origin}${OUTSIDE}/geocoder`,
  tiandituKey: 'local',
  ...reportSettings(siteOrigin),
  dingtalkOauthUrl: `${origin}${OUTSIDE}/oauth2/auth`,
  dingtalkClientId: 'local',
  dingtalkCorpId: 'local',
  iamResetUrl: `${origin}${OUTSIDE}/iam`,
  privacyPolicyUrl: `${origin}${OUTSIDE}/privacy`,
  contacts,
  operationDesks,
  defaultOperationDesk: operationDesks[0],
  isolationAreas,
  userDetailPictureUrl: `${origin}/logo.svg`,
  ...initialPasswords,
  trainingSyncOperator: 'admin',
})

/** The host that a request came to, on another port. */
function atPort(request: IncomingMessage, port: number) {
  const url = new URL(`http://${request.headers.host}`)
  url.port = String(port)
  return url.origin
}

/** Answers a request to the second port, where the sites of `playSite` stand. */
export function handleSite(request: IncomingMessage, response: ServerResponse, appPort: number) {
  const url = new URL(request.url ?? '/', `http://${request.headers.host}`)
  void answerSite(url, response, { request, appOrigin: atPort(request, appPort) })
}

/** Handles a request to the back end or to an outside server. Returns false for the client's own files. */
export function handle(request: IncomingMessage, response: ServerResponse, sitePort: number): boolean {
  const origin = `http://${request.headers.host}`
  const url = new URL(request.url ?? '/', origin)
  if (url.pathname.startsWith(`${ROOT}/`)) {
    void answer(request, response, url)
  } else if (url.pathname.startsWith('/files/')) {
    sendFile(response, decodeURIComponent(url.pathname.slice('/files'.length)))
  } else if (url.pathname.startsWith(OUTSIDE)) {
    answerOutside(url, response)
  } else if (url.pathname === '/settings.json' || url.pathname === '/settings.phone.json') {
    response.writeHead(200, { 'content-type': 'application/json', 'cache-control': 'no-store' })
    response.end(
      JSON.stringify(url.pathname === '/settings.json' ? settings(origin, atPort(request, sitePort)) : phoneSettings),
    )
  } else {
    return sendSupplied(url, response)
  }
  return true
}

/** Accepts the back end's web socket and the phones' radios; returns false for any other. */
export function upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): boolean {
  if (request.url?.startsWith(`${ROOT}/websocket`)) openChannel(request, socket, head)
  else if (request.url === `${OUTSIDE}/padlocks/air`) openRadio(request, socket, head)
  else return false
  return true
}

/** Everything as it was at the start. */
export const reset = () => restart()

/** Everything as a start at another time would have made it. */
export function restart(at?: Date) {
  clock.set(at)
  endAllSessions()
  closeChannels()
  forgetFiles()
  clearFaults()
  resetRecords()
  unknown.length = 0
  runSeeds()
}

export { byHand, isConnected } from './areas/padlocks/air'
export { radioScript } from './areas/padlocks/bench'
export { phoneSettings } from './areas/padlocks/firmware'
export * from './areas/padlocks/store'
export { clock } from './core/clock'
export { sampleTasks } from './sampleTasks'
export { changeResults, injectFault, release, unknown } from './core/server'
export { who } from './core/plant'
export { endAllSessions, signIn } from './core/accounts'
export { sendNotice } from './core/notices'
export { publish } from './core/releases'
export { smsTo } from './areas/user/credentials'
