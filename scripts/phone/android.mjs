import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { copyFiles, edit, filesIn, replace, write } from './files.mjs'

/** Beside those that the plugins declare themselves. Each has its further attributes. */
const permissions = {
  CAMERA: '',
  ACCESS_COARSE_LOCATION: '',
  ACCESS_FINE_LOCATION: '',
  POST_NOTIFICATIONS: '',
  REQUEST_INSTALL_PACKAGES: '',
  // without this flag a scan finds nothing until the user has also allowed the location
  BLUETOOTH_SCAN: ' android:usesPermissionFlags="neverForLocation"',
  BLUETOOTH_CONNECT: '',
  // below Android 11 the plugin that fetches an update asks for both
  READ_EXTERNAL_STORAGE: ' android:maxSdkVersion="29"',
  WRITE_EXTERNAL_STORAGE: ' android:maxSdkVersion="29"',
}

/** An app that targets 37 reaches no server inside the plant until the user grants a permission that no plugin asks for. */
const TARGET_SDK = 36

const applicationAttributes = {
  allowBackup: 'false',
  dataExtractionRules: '@xml/no_backup',
  networkSecurityConfig: '@xml/network',
  roundIcon: '@mipmap/ic_launcher',
}

function completeManifest(text) {
  for (const [name, value] of Object.entries(applicationAttributes)) {
    text = text.replace(new RegExp(`\\s+android:${name}="[^"]*"`), '')
    text = replace(text, /<application/, `$&\n        android:${name}="${value}"`)
  }
  for (const [name, more] of Object.entries(permissions)) {
    text = text.replace(new RegExp(` *<uses-permission\\s+android:name="android.permission.${name}"[^>]*/>\\n?`), '')
    text = replace(text, /<\/manifest>/, `    <uses-permission android:name="android.permission.${name}"${more} />\n$&`)
  }
  return replace(text, /@style\/(AppTheme\.NoActionBar)?Launch/, '@style/Launch')
}

function networkRules(plainHosts) {
  const domains = plainHosts.map((host) => `<domain includeSubdomains="false">${host}</domain>`).join('')
  const plain = domains && `<domain-config cleartextTrafficPermitted="true">${domains}</domain-config>`
  return `<network-security-config><base-config cleartextTrafficPermitted="false" />${plain}</network-security-config>\n`
}

const editJson = (file, change) => edit(file, (text) => `${JSON.stringify(change(JSON.parse(text)), null, '\t')}\n`)

/** Returns where the app's pages lie, and what the person who builds it should know. */
export function completeAndroid(root, { version, build, plainHosts }) {
  const app = join(root, 'android/app')
  const main = join(app, 'src/main')

  // the tool's own icon and launch picture, in all their sizes
  for (const name of filesIn(join(main, 'res'))) {
    if (/(splash\.png|ic_launcher(\.png|_\w+\.\w+))$/.test(name)) rmSync(join(main, 'res', name))
  }
  copyFiles(fileURLToPath(new URL('android-files', import.meta.url)), main)
  edit(join(main, 'AndroidManifest.xml'), completeManifest)
  edit(join(app, 'build.gradle'), (text) => {
    text = replace(
      text,
      /(targetSdk = \d+\s+)?versionCode \d+/,
      `targetSdk = ${TARGET_SDK}\n        versionCode ${build}`,
    )
    return replace(text, /versionName ".*"/, `versionName "${version}"`)
  })

  write(join(main, 'res/xml/network.xml'), networkRules(plainHosts))
  // the pages count as https, and could not show a photo from a plain http server
  editJson(join(main, 'assets/capacitor.config.json'), (config) => ({
    ...config,
    android: { ...config.android, allowMixedContent: plainHosts.length > 0 },
  }))

  const notes = []
  const [ours, theirs] = [root, app].map((folder) => join(folder, 'google-services.json'))
  if (existsSync(ours)) write(theirs, readFileSync(ours))
  if (!existsSync(theirs)) {
    // without that file the plugin ends the app as soon as it is asked to register
    editJson(join(main, 'assets/capacitor.plugins.json'), (plugins) =>
      plugins.filter(({ pkg }) => pkg !== '@capacitor/push-notifications'),
    )
    notes.push('No google-services.json: this app gets no push notifications.')
  }
  return { pages: join(main, 'assets/public'), notes }
}
