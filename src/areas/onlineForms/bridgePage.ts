import { callbackOf } from './bridge'

/** The page between the app and the form designer. The app gives it what it needs on the frame that it stands in. */
const holder = window.frameElement as HTMLElement | null
const { src = '', mid = '' } = holder?.dataset ?? {}
const designer = document.querySelector('iframe')!

addEventListener('message', (event) => {
  const address = callbackOf(event, { src, mid, frame: designer.contentWindow })
  if (address) holder!.dispatchEvent(new CustomEvent('navigate', { detail: address }))
})
if (src) designer.src = src
