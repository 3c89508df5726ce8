import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { completeAndroid } from './android.mjs'
import { write } from './files.mjs'
import { completeIos } from './ios.mjs'

export const platforms = { android: completeAndroid, ios: completeIos }

/** The plant's files beside package.json, and what it means when one is missing. */
const plantFiles = {
  'settings.json': 'nobody can sign in. Copy public/settings.json beside package.json and fill it in',
  'settings.phone.json': 'this app opens no padlock. The README says what belongs into it',
}

function readJson(root, name) {
  if (!existsSync(join(root, name))) return undefined
  try {
    // editors on Windows put a mark in front
    return JSON.parse(readFileSync(join(root, name), 'utf8').replace(/^\uFEFF/, ''))
  } catch {
    // the parser's own message would quote a key
    throw new Error(`${name} is not valid JSON`)
  }
}

/** The hosts that the settings name with http: both systems refuse such a server unless the app lists it. */
function plainHostsOf(settings = {}) {
  const addresses = Object.values(settings).filter((value) => /^http:\/\//i.test(value) && URL.canParse(value))
  return [...new Set(addresses.map((address) => new URL(address).hostname))].sort()
}

/** Writes what the app needs into a project that the tool has just synced. Returns what its builder should know. */
export function completeProject(root, platform) {
  const { version } = readJson(root, 'package.json')
  // a phone installs an update only over a smaller number
  const build = version.split('.', 3).reduce((sum, part) => sum * 1000 + parseInt(part), 0)
  const plainHosts = plainHostsOf(readJson(root, 'settings.json'))
  const { pages, notes } = platforms[platform](root, { version, build, plainHosts })
  for (const [name, lack] of Object.entries(plantFiles)) {
    const content = readJson(root, name)
    // straight into the project: whatever lies in dist/ ends on a web server
    if (content) write(join(pages, name), JSON.stringify(content))
    else notes.unshift(`No ${name}: ${lack}.`)
  }
  return notes
}
