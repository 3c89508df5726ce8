import { onErrorCaptured } from 'vue'

/** Where Vue says that an error came from: in words while developing, by number in the built app. */
const DRAWING = /^(setup function|render function|component update)$|#runtime-(0|1|15)$/

/** Takes over where a component within this one could not be drawn. What fails in a tap leaves the screen as it is. */
export function onDrawFailure(run: () => void) {
  onErrorCaptured((error, _component, where) => {
    if (!DRAWING.test(where)) return
    console.error(error)
    run()
    return false
  })
}
