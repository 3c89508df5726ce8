/** How far apart two taps of a gloved finger on one spot may lie, in pixels. */
const REACH = 30

/** A date's wheel is one control too: its rows move under the finger that turns it. */
const CONTROLS = 'a, button, input, select, textarea, label, summary, .van-picker-column'

/** What decides nothing is never held up. A chosen tab moves the next one to where the finger was. */
const HARMLESS = '[aria-label="返回"], [role="tab"]'

interface Touch {
  x: number
  y: number
  time: number
  pressed: Element | null
  /** What lay within reach, and where. */
  around: Map<Element, { words: string; box: DOMRect }>
  /** What lies on the spot now, and since when. */
  target: Element | null
  words: string
  since: number
}

let last: Touch | undefined
/** The touch before the last one, if it was on the same spot. */
let before: Touch | undefined

function targetAt(x: number, y: number) {
  const hit = document.elementFromPoint(x, y)
  return hit?.closest(CONTROLS) ?? hit
}

/** A button can change its meaning with its words. Clocks and counters change nothing. */
const wordsOf = (target: Element | null) => (target?.matches(CONTROLS) ? target.textContent.replace(/\d+/g, '') : '')

/** Looks close enough to meet each control and each line of text, and no closer: every look costs time in a long list. */
function lookAround({ x, y }: { x: number; y: number }) {
  const around: Touch['around'] = new Map()
  for (const right of [-REACH, 0, REACH]) {
    for (const down of [-REACH, -REACH / 2, 0, REACH / 2, REACH]) {
      const target = targetAt(x + right, y + down)
      if (target && !around.has(target))
        around.set(target, { words: wordsOf(target), box: target.getBoundingClientRect() })
    }
  }
  return around
}

/** Notes when something else has come to lie under the last touch: a page, a sheet, the next row of a list. */
function watchSpot() {
  if (!last) return
  const target = targetAt(last.x, last.y)
  const words = wordsOf(target)
  if (target !== last.target || words !== last.words) Object.assign(last, { target, words, since: performance.now() })
}

/** Whether this lay under the finger when the spot was touched before. What was pressed then may have moved since. */
function wasThere(target: Element, { x, y }: Touch, { around, pressed }: Touch) {
  const then = around.get(target)
  if (then?.words !== wordsOf(target)) return false
  if (target === pressed) return true
  const { left, right, top, bottom } = then.box
  return x >= left && x <= right && y >= top && y <= bottom
}

function touch({ pointerType, clientX: x, clientY: y, timeStamp: time }: PointerEvent) {
  watchSpot()
  before = last && Math.hypot(x - last.x, y - last.y) <= REACH ? last : undefined
  last = undefined
  if (pointerType !== 'touch') return
  const target = targetAt(x, y)
  const since = before?.since ?? -Infinity
  last = { x, y, time, pressed: target, around: lookAround({ x, y }), target, words: wordsOf(target), since }
}

function tap(event: MouseEvent) {
  if (!last || !before || !event.detail) return // a first tap, or none: keyboards tap without a touch
  watchSpot()
  const { target } = last
  if (!target || target.matches(HARMLESS) || wasThere(target, last, before)) return
  if (last.time - before.time >= 750 && last.time - last.since >= 400) return
  event.stopImmediatePropagation()
  event.preventDefault()
  // the next tap acts, as soon as what is new has lain there for a moment
  const { around, pressed } = before
  Object.assign(last, { time: -Infinity, around, pressed })
}

/**
 * A second tap on one spot is no decision: it may hit what has come to lie there since the first one. It is dropped
 * without a word, and the next one acts. Going back and tabs are never held up, nor are mouse and keyboard.
 */
export function dropSecondTaps() {
  addEventListener('pointerdown', touch, true)
  addEventListener('pointercancel', () => (last = undefined), true) // the finger has moved the page
  addEventListener('click', tap, true)
  setInterval(watchSpot, 100)
}
