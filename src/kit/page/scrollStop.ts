import type { Directive } from 'vue'
import { afterPaint } from './idle'

const STOPS = 'a[href], button:enabled, input:enabled, textarea:enabled, iframe, video, [tabindex]'
const isShown = (element: Element) => element.getClientRects().length > 0

/** Lets the keyboard reach what scrolls but has nothing to stop at, as the newest browsers do by themselves. */
export const vScrollStop: Directive<HTMLElement> = {
  mounted(area) {
    area.style.outlineOffset = '-2px' // around it, the screen's edge would cut the ring off
    function look() {
      const scrolls = area.scrollHeight > area.clientHeight || area.scrollWidth > area.clientWidth
      if (scrolls && !Array.from(area.querySelectorAll(STOPS)).some(isShown)) area.tabIndex = 0
      else area.removeAttribute('tabindex')
    }
    afterPaint(look)
    new MutationObserver(() => afterPaint(look)).observe(area, { childList: true, subtree: true })
  },
}
