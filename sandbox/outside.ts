import type { IncomingMessage, ServerResponse } from 'node:http'
import { PASSWORD } from './core/accounts'
import { people } from './core/plant'
import { codeOf } from './areas/login/session'

/** The servers of others that the client's pages lead to. */
export const OUTSIDE = '/outside'

export const escape = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

export function page(response: ServerResponse, title: string, body: string, status = 200) {
  response.writeHead(status, { 'content-type': 'text/html; charset=utf-8' })
  response.end(
    `<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width"><title>${escape(title)}</title>` +
      `<style>body{font:17px/1.6 sans-serif;margin:24px;color:#17202c}a{display:block;padding:12px 0}img,iframe{max-width:100%}</style>` +
      `<h1>${escape(title)}</h1>${body}`,
  )
}

type Server = (url: URL, response: ServerResponse) => void

const servers: Record<string, Server> = {
  /** Hands out an authorisation code for whoever is chosen. */
  '/oauth2/auth': (url, response) => {
    const back = url.searchParams.get('redirect_uri') ?? '/'
    const state = url.searchParams.get('state') ?? ''
    const links = people.rows.map(({ username, realname }) => {
      const address = new URL(back, url)
      address.searchParams.set('code', codeOf(username))
      address.searchParams.set('state', state)
      return `<a href="${escape(address.href)}">${realname} ${username}</a>`
    })
    page(response, '授权登录', links.join(''))
  },

  '/geocoder': (url, response) => {
    const { lon, lat } = JSON.parse(url.searchParams.get('postStr') ?? '{}')
    response.writeHead(200, { 'content-type': 'application/json', 'access-control-allow-origin': '*' })
    response.end(
      JSON.stringify({
        status: '0',
        result: { formatted_address: '湖北省武汉市青山区厂前街道工人大道', location: { lon, lat } },
      }),
    )
  },

  '/preview/onlinePreview': (url, response) => {
    const file = url.searchParams.get('url') ?? ''
    page(response, '文件预览', `<p>${escape(file.split('/').pop() ?? '')}</p><img src="${escape(file)}" alt="">`)
  },

  '/privacy': (_url, response) => page(response, '隐私条款', '<p>本地演示服务只保存虚构人员的数据，停止后即清空。</p>'),
  '/iam': (_url, response) => page(response, '重置密码', `<p>演示账号的密码固定为 ${PASSWORD}</p>`),
}

/** Lets an area play a server of its own. */
export const playServer = (path: string, server: Server) => (servers[path] = server)

/** `appOrigin` is where the client and its back end stand, as the same phone reaches them. */
type Site = (url: URL, response: ServerResponse, from: { request: IncomingMessage; appOrigin: string }) => unknown

const sites = new Map<string, Site>()

/**
 * Lets an area play a site at another origin, which the client can neither read nor script: the same host on a second
 * port. The site answers every address under `root`.
 */
export const playSite = (root: string, site: Site) => void sites.set(root, site)

export async function answerSite(url: URL, response: ServerResponse, from: Parameters<Site>[2]) {
  const site = [...sites].find(([root]) => `${url.pathname}/`.startsWith(`${root}/`))?.[1]
  if (!site) return void response.writeHead(404).end()
  try {
    await site(url, response, from)
  } catch (error) {
    console.error(url.pathname, error)
    if (!response.headersSent) response.writeHead(500)
    response.end()
  }
}

export function answerOutside(url: URL, response: ServerResponse) {
  const server = servers[url.pathname.slice(OUTSIDE.length)]
  if (server) server(url, response)
  else response.writeHead(404).end()
}
