import type { Directive } from 'vue'

export interface Point {
  x: number
  y: number
}

/** What a long press does at a point of the element; false where it means nothing there. */
type Press = (point: Point, target: Element) => boolean | void

/** The touch that ended as a long press: its tap is to come, and lands on whatever the press has brought up. */
let pressed = false
addEventListener('pointerdown', () => (pressed = false), true)
addEventListener(
  'click',
  (event) => {
    if (!pressed || !event.detail) return // keyboards tap without a touch
    pressed = false
    event.stopImmediatePropagation()
    event.preventDefault()
  },
  true,
)

const runs = new WeakMap<HTMLElement, Press | undefined>()

function set(element: HTMLElement, run?: Press) {
  runs.set(element, run)
  // the phone would mark the text under the finger
  for (const name of ['user-select', '-webkit-user-select', '-webkit-touch-callout']) {
    element.style.setProperty(name, run ? 'none' : '')
  }
}

/** Tells a press of half a second, or of as long as is said, from a tap, and swallows the tap that would follow it. */
export const vLongPress: Directive<HTMLElement, Press | undefined, string, number> = {
  mounted(element, { value, arg = 500 }) {
    set(element, value)
    let timer = 0
    let from: Point = { x: 0, y: 0 }
    const stop = () => clearTimeout(timer)
    const press = (point: Point, target: Element) => {
      stop()
      const run = runs.get(element)
      pressed = !!run && run(point, target) !== false
    }
    element.addEventListener('pointerdown', ({ clientX: x, clientY: y, button, target }) => {
      from = { x, y }
      stop()
      if (button === 0) timer = window.setTimeout(press, arg, from, target)
    })
    element.addEventListener('pointermove', ({ clientX, clientY }) => {
      if (Math.hypot(clientX - from.x, clientY - from.y) > 10) stop()
    })
    for (const end of ['pointerup', 'pointercancel', 'pointerleave']) element.addEventListener(end, stop)
    element.addEventListener('contextmenu', (event) => {
      if (!pressed) press({ x: event.clientX, y: event.clientY }, event.target as Element)
      if (pressed) event.preventDefault()
    })
  },
  updated: (element, { value, oldValue }) => void (value !== oldValue && set(element, value)),
}
