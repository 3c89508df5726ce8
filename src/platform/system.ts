import { Capacitor } from '@capacitor/core'

export type PlatformName = 'android' | 'ios' | 'web'

export const platform = Capacitor.getPlatform() as PlatformName
export const isPhone = platform !== 'web'
/** The local back end shares tables with the client, and has no browser around it. */
export const isDingTalk = /dingtalk/i.test(globalThis.navigator?.userAgent)

/** The installed app's own version; in a browser, the version of the pages. */
export async function appVersion(): Promise<string> {
  if (!isPhone) return __VERSION__
  const { App } = await import('@capacitor/app')
  return (await App.getInfo()).version
}

/** Takes the launch screen away, as soon as there is something to see below it. */
export async function hideLaunchScreen() {
  if (!isPhone) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide()
}

/** Opens a web address outside the app. Other schemes are refused: they can run things on the phone. */
export async function openOutside(address: string) {
  if (!/^https?:\/\//i.test(address)) throw new Error('Not a web address')
  if (!isPhone) return void window.open(address, '_blank', 'noopener')
  const { InAppBrowser } = await import('@capacitor/inappbrowser')
  await InAppBrowser.openInExternalBrowser({ url: address })
}

/** The maker and the model of the phone, as far as it tells them. */
export async function deviceName(): Promise<{ manufacturer: string; model: string }> {
  try {
    const { Device } = await import('@capacitor/device')
    return await Device.getInfo()
  } catch {
    return { manufacturer: '', model: '' }
  }
}

/** Opens the phone's own page about this app, where it is allowed and forbidden things. */
export async function openAppSettings() {
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  await NativeSettings.open({ optionAndroid: AndroidSettings.ApplicationDetails, optionIOS: IOSSettings.App })
}
