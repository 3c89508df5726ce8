import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { copyFiles, edit, filesIn, replace } from './files.mjs'

const LOCATION = '用于记录排查、签到和作业所在的位置'

/** iOS ends an app that uses one of these without its text. */
const usageTexts = {
  NSCameraUsageDescription: '用于扫码和拍摄现场照片',
  NSPhotoLibraryUsageDescription: '用于从相册选择现场照片',
  NSPhotoLibraryAddUsageDescription: '用于把图片保存到相册',
  NSMicrophoneUsageDescription: '用于拍摄带声音的现场视频',
  NSLocationWhenInUseUsageDescription: LOCATION,
  NSLocationAlwaysAndWhenInUseUsageDescription: LOCATION,
  NSBluetoothAlwaysUsageDescription: '用于连接蓝牙锁，读取锁的状态和开锁',
  NSLocalNetworkUsageDescription: '用于连接厂区内网的服务器',
}

/** Sets a key at the top of a property list, whether Xcode has written it last or this script. */
function setKey(text, key, value) {
  const old = new RegExp(`\\n\\t<key>${key}</key>\\s*(<string>.*</string>|<dict/>|<dict>[^]*?\\n\\t</dict>)`)
  const entry = `\n\t<key>${key}</key>\n\t${value}`
  return old.test(text) ? text.replace(old, entry) : replace(text, /\n<\/dict>\s*<\/plist>/, `${entry}$&`)
}

function completeInfo(text, plainHosts) {
  for (const [key, words] of Object.entries(usageTexts)) text = setKey(text, key, `<string>${words}</string>`)
  const domains = plainHosts.map(
    (host) => `<key>${host}</key><dict><key>NSExceptionAllowsInsecureHTTPLoads</key><true/></dict>`,
  )
  const exceptions = `<dict>\n\t\t<key>NSExceptionDomains</key>\n\t\t<dict>${domains.join('')}</dict>\n\t</dict>`
  // the camera's and the album's own buttons follow the app's language
  return setKey(
    setKey(text, 'NSAppTransportSecurity', exceptions),
    'CFBundleDevelopmentRegion',
    '<string>zh_CN</string>',
  )
}

const pushCallbacks = `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`

/** Lists the privacy manifest wherever the project lists config.xml, which is a resource like it. */
function addPrivacyManifest(text) {
  if (text.includes('PrivacyInfo.xcprivacy')) return text
  const twin = (line) =>
    line
      .replaceAll('config.xml', 'PrivacyInfo.xcprivacy')
      .replace(/\b([\dA-F]{8})[\dA-F]{16}\b/g, (_, start) => `${start}4B4F5256414E4531`)
  return replace(text, /^.*\/\* config\.xml.*\n/gm, (line) => line + twin(line))
}

/** Returns where the app's pages lie, and what the person who builds it should know. */
export function completeIos(root, { version, build, plainHosts }) {
  const app = join(root, 'ios/App/App')

  for (const name of filesIn(join(app, 'Assets.xcassets'))) {
    if (/(AppIcon-512@2x|splash-2732x2732(-\d)?)\.png$/.test(name)) rmSync(join(app, 'Assets.xcassets', name))
  }
  copyFiles(fileURLToPath(new URL('ios-files', import.meta.url)), app)
  edit(join(app, 'Info.plist'), (text) => completeInfo(text, plainHosts))
  edit(join(app, 'AppDelegate.swift'), (text) =>
    text.includes('didRegisterForRemoteNotifications') ? text : replace(text, /\}\s*$/, `${pushCallbacks}}\n`),
  )
  edit(join(root, 'ios/App/App.xcodeproj/project.pbxproj'), (text) => {
    text = replace(text, /MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`)
    return addPrivacyManifest(replace(text, /CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${build};`))
  })
  return {
    pages: join(app, 'public'),
    notes: ['In Xcode, choose your team and add the Push Notifications capability.'],
  }
}
