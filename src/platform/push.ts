import { Capacitor } from '@capacitor/core'
import { isPhone } from './system'

/** An Android app that was built without the push service's file lacks the plugin. */
async function loadPush() {
  if (!isPhone) return undefined
  const plugin = await import('@capacitor/push-notifications')
  return Capacitor.isPluginAvailable('PushNotifications') ? plugin : undefined
}

/** The id under which the push service reaches this phone; nothing in a browser, or where the user forbids it. */
export async function pushClientId(): Promise<string | undefined> {
  const push = (await loadPush())?.PushNotifications
  if (!push || (await push.requestPermissions()).receive !== 'granted') return undefined
  return new Promise((resolve) => {
    void push.addListener('registration', ({ value }) => resolve(value))
    void push.addListener('registrationError', () => resolve(undefined))
    push.register().catch(() => resolve(undefined))
  })
}

/** Runs when the user taps a notification. */
export async function onPushTap(run: () => void) {
  const push = (await loadPush())?.PushNotifications
  await push?.addListener('pushNotificationActionPerformed', run)
}
