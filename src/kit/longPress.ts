/*
 * Runs the bound handler after a held press or on a context menu, whichever comes first, and keeps
 * the click that follows from the element. The listeners share one timer and the flag `pressed`,
 * which a new pointerdown resets.
 */
import type { Directive } from 'vue'

export interface Point {
  x: number
  y: number
}

/** Tells a press of half a second from a tap, and swallows the tap that would follow it. */
export const vLongPress: Directive<HTMLElement, ((point: Point) => void) | undefined> = {
  mounted(element, binding) {
    const run = binding.value
    if (!run) return
    let timer = 0
    let from: Point = { x: 0, y: 0 }
    let pressed = false
    const stop = () => clearTimeout(timer)
    const press = (point: Point) => {
      stop()
      pressed = true
      run(point)
    }
    element.addEventListener('pointerdown', ({ clientX: x, clientY: y, button }) => {
      // A right click leaves the flag set with no click to clear it; without this reset the next
      // tap would be swallowed.
      pressed = false
      from = { x, y }
      if (button === 0) timer = window.setTimeout(press, 500, from)
    })
    element.addEventListener('pointermove', ({ clientX, clientY }) => {
      // Moving 6 across and 9 down makes about 10.8, enough to end the wait.
      if (Math.hypot(clientX - from.x, clientY - from.y) > 10) stop()
    })
    for (const end of ['pointerup', 'pointercancel', 'pointerleave']) element.addEventListener(end, stop)
    element.addEventListener('contextmenu', (event) => {
      event.preventDefault()
      if (!pressed) press({ x: event.clientX, y: event.clientY })
    })
    element.addEventListener(
      'click',
      (event) => {
        if (!pressed) return
        pressed = false
        event.stopImmediatePropagation()
        event.preventDefault()
      },
      true,
    )
  },
}
