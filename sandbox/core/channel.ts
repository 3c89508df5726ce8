import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import { findSession } from './accounts'

/** The open channels, by the person at their other end. */
const channels = new Map<WebSocket, string>()
const server = new WebSocketServer({ noServer: true })

/** Opens a person's channel. The token comes as the protocol's name, since a browser sends no headers here. */
export function openChannel(request: IncomingMessage, socket: Duplex, head: Buffer) {
  const user = findSession(request.headers['sec-websocket-protocol'] ?? '')
  if (!user) return socket.destroy()
  server.handleUpgrade(request, socket, head, (channel) => {
    channels.set(channel, user.username)
    channel.on('close', () => channels.delete(channel))
  })
}

/** Tells people that something of theirs has changed; without names, tells everybody that there is a notice. */
export function tell(usernames?: string[]) {
  const message = JSON.stringify({ cmd: usernames ? 'user' : 'topic' })
  for (const [channel, username] of channels) if (!usernames || usernames.includes(username)) channel.send(message)
}

export const closeChannels = () => channels.forEach((_, channel) => channel.terminate())
