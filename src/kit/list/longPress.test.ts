/*
 * Plays touches as synthetic pointer and click events on a row with the directive and on a button
 * beside it, with fake timers for the length of the press. `heard` records the clicks that get
 * past the directive's listener on the window. That listener's flag belongs to the module, so it
 * is shared by all tests here, and the next pointerdown resets it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createApp, h, withDirectives } from 'vue'
import { vLongPress } from './longPress'

vi.useFakeTimers()
// draw() finds its elements by tag name in the whole document, so those of an earlier test must be
// gone.
afterEach(() => document.body.replaceChildren())

/** A row to press, and a button that stands for what the press brings up. */
function draw(press: () => boolean | void) {
  const heard = vi.fn()
  const app = createApp(() => [
    withDirectives(h('p', { onClick: () => heard('row') }), [[vLongPress, press]]),
    h('button', { onClick: () => heard('menu') }),
  ])
  app.mount(document.body.appendChild(document.createElement('div')))
  return { heard, row: document.querySelector('p')!, menu: document.querySelector('button')! }
}

/**
 * The directive starts its timer only for button 0.
 */
const land = (on: Element) => on.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, button: 0 }))
/**
 * A `detail` of 0 stands for a click from the keyboard, which is never swallowed.
 */
const tap = (on: Element, detail = 1) => on.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))

test.each([
  ['row', 'the phone still counts the touch as a tap of the row'],
  ['menu', 'the menu has come up under the finger'],
] as const)('a long press swallows the tap that ends it on the %s, and only that: %s', (where, _why) => {
  const { heard, ...drawn } = draw(() => true)
  land(drawn.row)
  vi.advanceTimersByTime(500)
  tap(drawn[where])
  expect(heard).not.toHaveBeenCalled()
  // No pointerdown comes before this second click: the first one alone must have used up the flag.
  tap(drawn.menu)
  expect(heard).toHaveBeenCalledWith('menu')
})

test('where the phone makes no tap of a long press, the next touch and the keyboard act', () => {
  const { heard, row, menu } = draw(() => true)
  land(row)
  vi.advanceTimersByTime(500)
  // This click passes but leaves the flag set; it is the pointerdown of land(menu) that clears it
  // for the tap after.
  tap(menu, 0)
  expect(heard).toHaveBeenCalledTimes(1)
  land(menu)
  tap(menu)
  expect(heard).toHaveBeenCalledTimes(2)
})

test('a short touch, and a long one that means nothing, stay taps', () => {
  const { heard, row } = draw(() => false)
  // At 100 ms the pointerup stops the timer before the press runs. At 600 ms it has run at 500,
  // but returned false, so the flag stays unset. Both taps are heard.
  for (const time of [100, 600]) {
    land(row)
    vi.advanceTimersByTime(time)
    row.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }))
    tap(row)
  }
  expect(heard).toHaveBeenCalledTimes(2)
})
