/*
 * Serves a page on which the simulated padlocks are worked by hand, together with the pictures and
 * the script that it needs. The page itself is fixed text; its script asks for the rows every half
 * second and draws whatever comes back. A pressed button sends its padlock and act with that same
 * request, so the server acts first and answers with the new rows. The state lives in the padlock
 * and point stores and in the connection that `isConnected` asks about, not in the page.
 */
import type { ServerResponse } from 'node:http'
import { drawQr } from '../../core/qr'
import { escape, OUTSIDE, page, playServer } from '../../outside'
import { isHeld, lockouts, points } from '../lockout/store'
import { byHand, isConnected } from './air'
import desktop from './desktop.browser.js?raw'
import radio from './radio.browser.js?raw'
import { padlockNames, padlocks, qrCodeOf, type Padlock } from './store'

/** The page on which somebody at a desk handles the padlocks, and the script that gives the browser a radio. */

const HERE = `${OUTSIDE}/padlocks`

/**
 * The radio alone, without the padlocks' frame and the camera that the served script adds.
 */
export const radioScript = radio

const send = (response: ServerResponse, type: string, content: string | Uint8Array) =>
  response.writeHead(200, { 'content-type': type, 'cache-control': 'no-store' }).end(content)

/** Where somebody in the plant would find a padlock. */
function placeOf(name: string): string {
  // These names are never looked up among the points; they only say which page tries them.
  if (!padlockNames.includes(name)) return `仅供“${name.startsWith('SG') ? '蓝牙锁控制台' : '蓝牙锁'}”页面试用`
  // A point that still bears the name but is no longer held does not count, so its padlock shows
  // as free.
  const point = points.rows.find((one) => one.bluetoothName === name && isHeld(one))
  return point ? `挂在 ${lockouts.need(point.mainId).equipment} · ${point.energyName}` : '空闲'
}

function row(padlock: Padlock): string {
  const { name, isOn, isOpen, battery } = padlock
  // "holdUp" is no act of `byHand`: the page's script notes the address of the picture and sends
  // "switchOn" in its place.
  const button = (act: keyof typeof byHand | 'holdUp', text: string) =>
    `<button data-name="${name}" data-act="${act}">${text}</button>`
  const hasCode = padlockNames.includes(name)
  // What does not apply becomes false, or 0 for an empty battery, and is filtered out below. A
  // padlock that is off at 0% thus offers "charge" but no "switchOn".
  const parts = [
    isOn ? button('switchOff', '关机') : battery && button('switchOn', '开机'),
    isOpen && button('shut', '用手关锁'),
    hasCode && button('holdUp', '出示二维码'),
    isConnected(padlock) && button('drop', '断开连接'),
    battery ? button('flat', '耗尽电量') : button('charge', '充电'),
  ]
  const code = hasCode && isOn ? `<img src="${HERE}/code?name=${name}" alt="${qrCodeOf(name)}">` : ''
  const power = isConnected(padlock) ? '已连接' : isOn ? '已开机' : '未开机'
  return (
    `<li class="${isOn ? 'on' : ''}" aria-label="${name}">${code}<b>${name}</b><p>${escape(placeOf(name))}</p>` +
    `<p><span class="${isOpen ? 'open' : 'shut'}">${isOpen ? '开' : '关'}</span> ${power} · 电量 ${battery}%</p>` +
    `${parts.filter(Boolean).join(' ')}</li>`
  )
}

/** Those that are on come first, and the connected one before them. */
function rows(): string {
  // Gives 2 for on and connected, 1 for on and 0 for off. The sort is stable, so equals keep the
  // order of the store.
  const rank = (padlock: Padlock) => Number(padlock.isOn) + Number(isConnected(padlock))
  // Sorting works in place, hence the copy.
  return [...padlocks.rows]
    .sort((one, other) => rank(other) - rank(one))
    .map(row)
    .join('')
}

/**
 * Filled in once, when the module loads, so nothing that changes may be written into it. The
 * script replaces the list only when the rows differ, and applies the filter again at each draw
 * because new rows arrive unhidden.
 */
const body = `<style>
  body{margin:16px;font-size:15px}h1{font-size:20px}ul{padding:0;list-style:none}li p{margin:0 0 6px}
  li{overflow:hidden;margin:8px 0;padding:10px;border-radius:10px;background:#f1f4f8}li.on{background:#e8f1fe}
  li img{float:right;width:88px}button{margin:2px 0;padding:6px 8px;font:inherit}input{width:100%;box-sizing:border-box;padding:8px;font:inherit}
  span{padding:1px 8px;border-radius:6px;color:#fff}.open{background:#a15400}.shut{background:#0b7a4b}#held{color:#0650bd}
</style>
<p>开机的锁才能被搜索到。上锁：在应用里连接一把空闲的锁，再在这里用手关锁。解锁：给挂在该能量点的锁开机。</p>
<input placeholder="按锁名或设备筛选，如 0812、皮带机" aria-label="筛选"><p id="held" role="status"></p><ul></ul>
<script>
  const [list, filter] = ['ul', 'input'].map((name) => document.querySelector(name))
  let shown, heldName
  async function draw(query = '') {
    const html = await (await fetch('${HERE}/rows' + query)).text()
    if (html !== shown) list.innerHTML = shown = html
    for (const row of list.children) row.hidden = !row.textContent.toUpperCase().includes(filter.value.trim().toUpperCase())
    held.textContent = heldName && localStorage['sandbox.heldUp'] ? '已出示 ' + heldName + ' 的二维码：请在应用里点击扫码' : ''
  }
  list.onclick = async ({ target: { dataset: { name, act } } }) => {
    if (act === 'holdUp') localStorage['sandbox.heldUp'] = '${HERE}/code?name=' + (heldName = name)
    if (!act) return
    await draw('?name=' + name + '&act=' + (act === 'holdUp' ? 'switchOn' : act))
    // a padlock that wakes moves up among those that are on
    if (act === 'switchOn' || act === 'holdUp') scrollTo(0, 0)
  }
  filter.oninput = () => draw()
  setInterval(() => draw().catch(() => {}), 500)
  draw()
</script>`

playServer('/padlocks', (_url, response) => page(response, '模拟蓝牙锁', body))

playServer('/padlocks/rows', ({ searchParams }, response) => {
  const padlock = padlocks.get(searchParams.get('name') ?? '')
  // Searching the entries finds only the acts themselves; plain indexing with a word from the
  // query would also reach inherited names such as "constructor".
  const act = Object.entries(byHand).find(([name]) => name === searchParams.get('act'))?.[1]
  if (padlock) act?.(padlock)
  send(response, 'text/html; charset=utf-8', rows())
})

playServer('/padlocks/code', ({ searchParams }, response) =>
  send(response, 'image/png', drawQr(qrCodeOf(searchParams.get('name') ?? ''))),
)

// Each script is a block of its own, so their constants do not clash when joined. The second waits
// for the "radiostart" event that the first sends on `initialize`.
playServer('/padlocks/radio.js', (_url, response) => send(response, 'text/javascript; charset=utf-8', radio + desktop))
