/*
 * Draws an approval run as SVG text: a column of boxes with an ending below. The run's tasks
 * decide which nodes appear and in which state. A node's index in that filtered list sets its
 * vertical place, so boxes, return arrows and ending line up.
 */
import { flowOf, tasksOf, type Run, type Task } from './flows'
import { namesOf } from './plant'

const WIDTH = 360
const BOX = { x: 50, width: 230, height: 54 }
const STEP = 82

const looks = {
  done: { fill: '#e5f5ee', line: '#0b7a4b' },
  now: { fill: '#e8f1fe', line: '#0a6cf0' },
  next: { fill: '#f1f4f8', line: '#a5b0be' },
}

const escape = (words: string) => words.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

function text(x: number, y: number, size: number, colour: string, words: string) {
  return `<text x="${x}" y="${y}" font-size="${size}" fill="${colour}" text-anchor="middle">${escape(words)}</text>`
}

/**
 * `y` is a box's lower edge. Of the gap of 82 - 54 = 28, the shaft covers 2 to 25, stopping 3
 * short of the next box.
 */
const arrow = (y: number) =>
  `<path d="M165 ${y + 2}v${STEP - BOX.height - 5}m-5-6l5 6 5-6" fill="none" stroke="#a5b0be" stroke-width="2"/>`

/** A run as a picture: the nodes that it has passed or will, in their order, who acted or has to, and the ways back. */
export function drawRun(run: Run): string {
  const passed = tasksOf(run)
  const row = flowOf(run).of.get(run.record)
  // A node with a task stays even if its condition no longer holds; without the record, untouched
  // conditional nodes drop out.
  const nodes = flowOf(run).nodes.filter(
    ({ key, begins, when }) =>
      passed.some(({ node }) => node === key) || (!begins && (!when || (row && when(row, run)))),
  )
  const top = (at: number) => 10 + at * STEP
  const lastAt = (key: string): Task | undefined => passed.filter(({ node }) => node === key).pop()
  // The latest task's position. After a rejection from node 1 to node 0 this is 0, so node 1
  // counts as still to come despite its finished task.
  const reached = Math.max(...passed.slice(-1).map((task) => nodes.findIndex(({ key }) => key === task.node)))

  const boxes = nodes.map(({ key, name }, at) => {
    const task = lastAt(key)
    const state = task && !task.endTime ? 'now' : task && at <= reached ? 'done' : 'next'
    const { fill, line } = looks[state]
    const people = task && state !== 'next' ? namesOf(task.by || task.holder || task.people.join(',')) : ''
    const middle = BOX.x + BOX.width / 2
    return (
      `<rect x="${BOX.x}" y="${top(at)}" width="${BOX.width}" height="${BOX.height}" rx="10" fill="${fill}" stroke="${line}" stroke-width="2"/>` +
      text(middle, top(at) + (people ? 24 : 33), 16, '#17202c', (state === 'done' ? '✓ ' : '') + name) +
      (people ? text(middle, top(at) + 44, 13, '#5a6676', people) : '') +
      arrow(top(at) + BOX.height)
    )
  })

  // a rejection shows as the way back on the right
  const returns = passed.flatMap((task, at) => {
    const from = nodes.findIndex(({ key }) => key === task.node)
    // -1 when no task follows the rejection, and then no arrow is drawn.
    const to = nodes.findIndex(({ key }) => key === passed[at + 1]?.node)
    if (task.action !== 'reject' || to < 0) return []
    const edge = BOX.x + BOX.width
    return `<path d="M${edge} ${top(from) + 20}h28V${top(to) + 34}h-25m6-5l-6 5 6 5" fill="none" stroke="#d3302f" stroke-width="2"/>${text(edge + 50, (top(from) + top(to)) / 2 + 32, 13, '#d3302f', '驳回')}`
  })

  // The slot after the last box: three nodes give 10 + 3 * 82 = 256.
  const end = top(nodes.length)
  const ending = { open: '结束', done: '✓ 结束', withdrawn: '已撤回', void: '已作废' }[run.state]
  const { fill, line } = looks[run.state === 'done' ? 'done' : 'next']
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${end + 46}" font-family="sans-serif">` +
    `${boxes.join('')}${Array.from(new Set(returns)).join('')}` +
    `<rect x="110" y="${end}" width="110" height="36" rx="18" fill="${fill}" stroke="${line}" stroke-width="2"/>${text(165, end + 24, 15, '#17202c', ending)}</svg>`
  )
}
