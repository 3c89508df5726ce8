import { ACCESS_TOKEN, store } from '@/platform/store'
import { settings } from './settings'

/** A message that the back end pushes: "user" about the person's own tasks and messages, "topic" for everybody. */
export interface Message {
  cmd: string
}

let handler: ((message: Message) => void) | undefined
let socket: WebSocket | undefined
let channelName = ''
let timer = 0
let failures = 0

/** The channel's one handler. */
export const acceptMessage = (run: (message: Message) => void) => (handler = run)

/** Opens the back end's channel for whoever is signed in, and opens it again whenever it breaks. */
export function init(name: string) {
  closeSocket()
  channelName = name
  connect(false)
}

export function closeSocket() {
  channelName = ''
  clearTimeout(timer)
  const closing = socket
  socket = undefined
  closing?.close()
}

function connect(again: boolean) {
  clearTimeout(timer)
  const token = store.get(ACCESS_TOKEN)
  if (!channelName || !token) return
  const opened = openSocket(token)
  if (!opened) return reconnectLater()
  socket = opened
  opened.addEventListener('open', () => {
    failures = 0
    // messages sent while it was closed are lost, so everything may have changed
    if (again) handler?.({ cmd: 'user' })
  })
  opened.addEventListener('message', ({ data }) => {
    const message = read(data)
    if (message) handler?.(message)
  })
  opened.addEventListener('close', () => socket === opened && reconnectLater())
}

/** Nothing where the browser refuses outright: a plain connection from a secure page, a token that it cannot send. */
function openSocket(token: string): WebSocket | undefined {
  try {
    const address = new URL(`${settings.apiUrl}/${channelName}`, location.href)
    address.protocol = address.protocol === 'https:' ? 'wss:' : 'ws:'
    return new WebSocket(address, token)
  } catch {
    return undefined
  }
}

function reconnectLater() {
  socket = undefined
  timer = window.setTimeout(connect, Math.min(60_000, 1000 * 2 ** failures++), true)
}

function read(data: unknown): Message | undefined {
  try {
    return JSON.parse(String(data))
  } catch {
    return undefined // a heartbeat
  }
}

/**
 * When the phone is looked at again, or the network is back, nobody wants to wait for the next attempt. A connection
 * that seems open may have died while the phone slept.
 */
function reconnectNow() {
  if (!channelName || document.visibilityState === 'hidden' || socket?.readyState === WebSocket.CONNECTING) return
  const old = socket
  failures = 0
  connect(true)
  old?.close()
}

addEventListener('online', reconnectNow)
document.addEventListener('visibilitychange', reconnectNow)
addEventListener('offline', () => {
  // a connection without a network takes minutes to notice
  const dead = socket
  if (!dead) return
  reconnectLater()
  dead.close()
})
