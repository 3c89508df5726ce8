import { isPhone } from './system'

/** The phone's own back key. `run` answers false where the app is to close. */
export async function onPhoneBackKey(run: () => boolean) {
  if (!isPhone) return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', () => void (run() || App.exitApp()))
}
