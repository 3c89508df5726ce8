import { onScopeDispose } from 'vue'

/**
 * A wheel tells its value only once it has run out. Whoever taps a button meanwhile means the row in the middle, so each
 * wheel then stops there, as if a finger were laid on it.
 */
export function useWheels() {
  addEventListener('pointerdown', stop, true)
  onScopeDispose(() => removeEventListener('pointerdown', stop, true))
}

function stop({ target }: Event) {
  if ((target as Element).closest('.van-picker')) return
  for (const wheel of document.querySelectorAll('.van-picker-column')) {
    wheel.dispatchEvent(Object.assign(new Event('touchstart'), { touches: [{ clientX: 0, clientY: 0 }] }))
    wheel.dispatchEvent(new Event('touchend'))
    wheel.firstElementChild?.dispatchEvent(new Event('transitionend'))
  }
}
