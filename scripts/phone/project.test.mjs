// @vitest-environment node
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { filesIn, write } from './files.mjs'
import { completeProject } from './project.mjs'

const MAIN = 'android/app/src/main'
const APP = 'ios/App/App'
const PBX = 'ios/App/App.xcodeproj/project.pbxproj'

/** What the script touches of the projects that `cap add` makes, cut short. */
const template = {
  'package.json': '{ "version": "2.10.3" }',
  [`${MAIN}/AndroidManifest.xml`]: `<manifest>
    <application
        android:allowBackup="true"
        android:roundIcon="@mipmap/ic_launcher_round">
        <activity android:theme="@style/AppTheme.NoActionBarLaunch" />
    </application>
    <uses-permission android:name="android.permission.INTERNET" />
</manifest>
`,
  'android/app/build.gradle': 'minSdkVersion 26\nversionCode 1\nversionName "1.0"\n',
  [`${MAIN}/assets/capacitor.config.json`]: '{}',
  [`${MAIN}/assets/capacitor.plugins.json`]:
    '[{ "pkg": "@capacitor/app" }, { "pkg": "@capacitor/push-notifications" }]',
  [`${MAIN}/res/drawable-port-hdpi/splash.png`]: 'theirs',
  [`${MAIN}/res/mipmap-hdpi/ic_launcher.png`]: 'theirs',
  [`${MAIN}/res/mipmap-anydpi-v26/ic_launcher.xml`]: 'theirs',
  [`${MAIN}/res/mipmap-anydpi-v26/ic_launcher_round.xml`]: 'theirs',
  [`${APP}/Info.plist`]:
    '<plist>\n<dict>\n\t<key>CFBundleDevelopmentRegion</key>\n\t<string>en</string>\n</dict>\n</plist>\n',
  [`${APP}/AppDelegate.swift`]: 'class AppDelegate {\n    func application() {\n    }\n}\n',
  [`${APP}/Assets.xcassets/AppIcon.appiconset/AppIcon-512@2x.png`]: 'theirs',
  [`${APP}/Assets.xcassets/Splash.imageset/splash-2732x2732-1.png`]: 'theirs',
  [PBX]: `2FAD9763203C412B000D30F8 /* config.xml in Resources */ = {fileRef = 2FAD9762203C412B000D30F8 /* config.xml */; };
CURRENT_PROJECT_VERSION = 1;
MARKETING_VERSION = 1.0;
MARKETING_VERSION = 1.0;
`,
}

/**
 * Written without spaces, just as JSON.stringify prints it: the script parses and prints these
 * files again, and the first test compares the text exactly. One address is http and the other
 * https, so only the first host may get an exception.
 */
const plant = {
  'settings.json': '{"apiUrl":"http://safety.plant.example:8080/korvane","fileUrl":"https://files.plant.example"}',
  'settings.phone.json': '{"sgOpenPassword":"305718"}',
}

/**
 * Fills a temporary folder that is removed when the calling test ends. The argument replaces the
 * plant's files as a whole, so `project({})` has no settings at all, and a test that wants them
 * plus one more must spread `plant` itself.
 */
function project(files = plant) {
  const root = mkdtempSync(join(tmpdir(), 'phone-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  for (const [name, content] of Object.entries({ ...template, ...files })) write(join(root, name), content)
  const read = (name) => readFileSync(join(root, name), 'utf8')
  // Maps each path below a folder to its text, so that two states of a project can be compared as
  // plain objects.
  const all = (folder) =>
    Object.fromEntries(filesIn(join(root, folder)).map((name) => [name, read(join(folder, name))]))
  return { root, read, all }
}

test.each([
  ['android', `${MAIN}/assets/public`],
  ['ios', `${APP}/public`],
])('%s gets the settings and our pictures, and a second run changes nothing', (platform, pages) => {
  const { root, all } = project()
  completeProject(root, platform)
  expect(all(pages)).toEqual(plant)
  const first = all(platform)
  // Every icon and launch picture in the template holds this one word, so finding it means that a
  // picture of the tool was neither deleted nor overwritten.
  expect(Object.values(first)).not.toContain('theirs')
  // Anything that is added without first removing or detecting the old one, such as a permission
  // or the push callbacks, would appear twice after this run.
  completeProject(root, platform)
  expect(all(platform)).toEqual(first)
})

test('Android may use what the app needs, keeps no backup, and finds every resource that it is told of', () => {
  const { root, read, all } = project()
  completeProject(root, 'android')
  const manifest = read(`${MAIN}/AndroidManifest.xml`)
  // INTERNET comes from the template and the other nine from the script. The matches are not made
  // unique, so a permission that is declared twice fails as well.
  expect(
    manifest
      .match(/(?<=android\.permission\.)\w+/g)
      .sort()
      .join(' '),
  ).toBe(
    'ACCESS_COARSE_LOCATION ACCESS_FINE_LOCATION BLUETOOTH_CONNECT BLUETOOTH_SCAN CAMERA INTERNET POST_NOTIFICATIONS READ_EXTERNAL_STORAGE REQUEST_INSTALL_PACKAGES WRITE_EXTERNAL_STORAGE',
  )
  expect(manifest).toMatch(/BLUETOOTH_SCAN"[^>]*neverForLocation/)
  expect(manifest.match(/\w+_EXTERNAL_STORAGE" android:maxSdkVersion="29"/g)).toHaveLength(2)
  expect(manifest.match(/allowBackup="\w+"/g)).toEqual(['allowBackup="false"'])
  // The version code gives each part three digits: 2.10.3 becomes (2 × 1000 + 10) × 1000 + 3 =
  // 2010003. The pattern spans the whole file, so the line for the minimum SDK must also survive.
  expect(read('android/app/build.gradle')).toMatch(
    /^minSdkVersion 26\ntargetSdk = 36\n\s*versionCode 2010003\nversionName "2.10.3"\n$/,
  )

  const resources = all(`${MAIN}/res`)
  // Resources can name further resources, so their own text is searched along with the manifest.
  const named = [manifest, ...Object.values(resources)].join().matchAll(/@(xml|mipmap|drawable)\/(\w+)/g)
  // The folder may carry a qualifier, as in mipmap-anydpi-v26, and the dot before the name stands
  // for the path separator of either kind of system.
  for (const [, kind, name] of named)
    expect(Object.keys(resources).join()).toMatch(new RegExp(`${kind}[\\w-]*.${name}\\.xml`))
})

test('iOS has a text for all that the app uses, its version, and the way back for the push token', () => {
  const { root, read } = project()
  completeProject(root, 'ios')
  for (const use of ['Camera', 'PhotoLibrary', 'LocationWhenInUse', 'BluetoothAlways'])
    expect(read(`${APP}/Info.plist`)).toMatch(new RegExp(`<key>NS${use}UsageDescription</key>\\s*<string>用于`))
  // The callbacks must follow the last method after a blank line, with the brace of the class
  // still closing the file.
  expect(read(`${APP}/AppDelegate.swift`)).toMatch(/\n {4}\}\n\n {4}func .*didRegisterForRemote[^]*\n\}\n$/)
  // The template has the marketing version twice, as a project has one for each build
  // configuration, and both must change.
  expect(
    read(PBX)
      .match(/VERSION = .*;/g)
      .join(' '),
  ).toBe('VERSION = 2010003; VERSION = 2.10.3; VERSION = 2.10.3;')
  expect(read(PBX)).toContain('PrivacyInfo.xcprivacy in Resources')
  // The template's line holds two ids. Its copy for the privacy manifest keeps the first eight
  // digits of each and changes the rest, which makes four; fewer would mean that two objects share
  // an id.
  expect(new Set(read(PBX).match(/\b[\dA-F]{24}\b/g)).size).toBe(4)
})

test.each([
  ['android', `${MAIN}/res/xml/network.xml`],
  ['ios', `${APP}/Info.plist`],
])('%s allows plain http to the hosts that the settings name so, for as long as they do', (platform, rules) => {
  const { root, read } = project()
  completeProject(root, platform)
  // The pattern would also catch the https host, or a port left behind the name, so this shows
  // that both are gone.
  expect(read(rules).match(/\w+\.plant\.example[^<]*/g)).toEqual(['safety.plant.example'])
  // The same project is completed again with https alone: the rules must be rebuilt from the
  // current settings, not added to.
  write(join(root, 'settings.json'), '{"apiUrl":"https://safety.plant.example"}')
  completeProject(root, platform)
  expect(read(rules)).not.toContain('plant.example')
})

test.each([
  [{}, false],
  [{ 'google-services.json': '{}' }, true],
])('with %o, Android has the push plugin: %s', (files, hasPush) => {
  const { root, read } = project({ ...plant, ...files })
  const notes = completeProject(root, 'android')
  expect(read(`${MAIN}/assets/capacitor.plugins.json`).includes('push-notifications')).toBe(hasPush)
  // Both settings files are present here, so the only note left is the one about the missing
  // google-services.json.
  expect(notes.length).toBe(hasPush ? 0 : 1)
})

test('missing settings are told, and broken ones stop the script without being quoted', () => {
  // Each missing file puts its note in front of the earlier ones, so the one that is checked last
  // is told first.
  expect(completeProject(project({}).root, 'ios').join()).toMatch(/No settings\.phone\.json.*No settings\.json/)
  const { root } = project({ 'settings.phone.json': '{"sgKey": c81f4e6a}' })
  // The value lacks its quotes, so parsing fails. The pattern is anchored at both ends, which
  // leaves no room for a piece of the file in the message.
  expect(() => completeProject(root, 'ios')).toThrow(/^settings\.phone\.json is not valid JSON$/)
})

test('the platforms have the version of the core, or the tool warns', () => {
  const { packages } = JSON.parse(readFileSync('package-lock.json', 'utf8'))
  // The lock file has the exact version of each package, where package.json may give a range.
  const versions = ['core', 'android', 'ios'].map((name) => packages[`node_modules/@capacitor/${name}`].version)
  expect(new Set(versions).size).toBe(1)
})

test('Android still writes the low byte of each character, which src/platform/files.ts makes up for', () => {
  const java = 'capacitor/src/main/java/com/getcapacitor/plugin/util/CapacitorHttpUrlConnection.java'
  // Looks into the source of the installed package, so an upgrade that changes this call fails
  // here and shows that the client's counterpart needs another look.
  expect(readFileSync(`node_modules/@capacitor/android/${java}`, 'utf8')).toMatch(/os\.writeBytes\(.*filename=/)
})
