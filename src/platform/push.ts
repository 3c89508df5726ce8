import { isPhone } from './system'

/** The id under which the push service reaches this phone; nothing in a browser, or where the user forbids it. */
export async function pushClientId(): Promise<string | undefined> {
  if (!isPhone) return undefined
  const { PushNotifications: push } = await import('@capacitor/push-notifications')
  if ((await push.requestPermissions()).receive !== 'granted') return undefined
  return new Promise((resolve) => {
    void push.addListener('registration', ({ value }) => resolve(value))
    void push.addListener('registrationError', () => resolve(undefined))
    push.register().catch(() => resolve(undefined))
  })
}

/** Runs when the user taps a notification. */
export async function onPushTap(run: () => void) {
  if (!isPhone) return
  const { PushNotifications: push } = await import('@capacitor/push-notifications')
  await push.addListener('pushNotificationActionPerformed', run)
}
