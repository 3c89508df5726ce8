/**
 * Makes room for the phone's keyboard where the system lays it over the page, as iOS does, and keeps the field that is
 * typed in within sight.
 */
export function makeRoomForKeyboard() {
  const view = window.visualViewport
  view?.addEventListener('resize', () => {
    const covered = Math.max(0, Math.round(innerHeight - view.height * view.scale))
    document.documentElement.style.setProperty('--keyboard', `${covered}px`)
    const field = document.activeElement
    if (!field?.matches('input, textarea')) return
    requestAnimationFrame(() => {
      scrollTo(0, 0) // iOS has moved the whole page up
      field.scrollIntoView({ block: 'nearest' })
    })
  })
}
