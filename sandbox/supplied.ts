import type { ServerResponse } from 'node:http'
import { picture } from './core/files'
import { drawQr } from './core/qr'
import { sendFile } from './core/server'

/** What a deployment puts beside the app. */

export const contacts = [
  { role: '产品经理', phone: '13800009001', name: '顾明' },
  { role: '问题咨询', phone: '13800009002', name: '方圆' },
  { role: '问题咨询', phone: '13800009003', name: '陆青' },
]

const banner = picture('contact', '', ['#0081ff', '#0650bd'])

/** Returns whether the address was one of these pictures. Every download code leads to the app that runs here. */
export function sendSupplied({ pathname, origin }: URL, response: ServerResponse): boolean {
  const edition = pathname.match(/^\/static\/qrcode\/(\w+)\.png$/)?.[1]
  if (edition) response.writeHead(200, { 'content-type': 'image/png' }).end(drawQr(`${origin}/?edition=${edition}`))
  else if (pathname === '/static/img/contact.jpg') sendFile(response, banner)
  else return false
  return true
}
