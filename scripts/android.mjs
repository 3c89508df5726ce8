// Keeps the app's store, and the session in it, out of backups and out of the move to a new phone.
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'

const main = 'android/app/src/main'
const manifest = `${main}/AndroidManifest.xml`

if (existsSync(manifest)) {
  // from Android 12 on, `allowBackup` alone no longer stops the move from phone to phone
  const all = ['root', 'file', 'database', 'sharedpref', 'external']
    .map((domain) => `<exclude domain="${domain}" path="." />`)
    .join('')
  mkdirSync(`${main}/res/xml`, { recursive: true })
  writeFileSync(
    `${main}/res/xml/no_backup.xml`,
    `<data-extraction-rules><cloud-backup>${all}</cloud-backup><device-transfer>${all}</device-transfer></data-extraction-rules>\n`,
  )
  const text = readFileSync(manifest, 'utf8')
    .replace(/\s+android:(allowBackup|dataExtractionRules)="[^"]*"/g, '')
    .replace('<application', '<application android:allowBackup="false" android:dataExtractionRules="@xml/no_backup"')
  writeFileSync(manifest, text)
}
