// What every command needs before it can do its work. Uses nothing but Node.js itself.
import { execSync, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = join(dirname(fileURLToPath(import.meta.url)), '..')
process.chdir(root)

/** Installs the packages, once for each state of the lock file. */
export function installPackages() {
  const state = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  const mark = 'node_modules/.korvane'
  if (existsSync(mark) && readFileSync(mark, 'utf8') === state) return
  console.log('Installing packages…')
  // through a shell, without which Windows finds no npm
  execSync('npm ci --no-audit --no-fund --loglevel=error', { stdio: 'inherit' })
  writeFileSync(mark, state)
}

/** Runs one of the installed tools and returns whether it succeeded. */
export const run = (tool, ...args) =>
  spawnSync(process.execPath, [join('node_modules', tool), ...args], { stdio: 'inherit' }).status === 0

const which = (name) => spawnSync('which', [name], { encoding: 'utf8' }).stdout?.trim()

/** Where macOS and Windows have Chrome and Edge. */
const usualPlaces = [
  ...['Google Chrome', 'Microsoft Edge'].map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`),
  ...['ProgramFiles', 'ProgramFiles(x86)', 'LOCALAPPDATA'].flatMap((folder) =>
    ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe'].map((file) =>
      join(process.env[folder] ?? '', file),
    ),
  ),
]

/** Runs apt-get. While another one is at work, as on a new cloud machine, it is repeated for up to five minutes. */
function apt(...args) {
  const sudo = process.getuid?.() === 0 ? [] : ['sudo']
  const [command, ...rest] = [...sudo, 'apt-get', '-qq', ...args]
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive', LC_ALL: 'C' }
  const end = Date.now() + 300_000
  for (let waits = false; ; waits = true) {
    const { stderr } = spawnSync(command, rest, { stdio: ['ignore', 'ignore', 'pipe'], encoding: 'utf8', env })
    if (!/Could not get lock/.test(stderr) || Date.now() > end) return void process.stderr.write(stderr ?? '')
    if (!waits) console.log('Waiting for another apt-get…')
    spawnSync('sleep', ['5'])
  }
}

/**
 * The browser for the journeys: the one named in CHROMIUM, else one that is installed, else Debian's is installed. The
 * headless shell is preferred: it runs them twice as fast. Where there is none, it says so and returns nothing.
 */
export function findBrowser() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome']
  const look = () => names.map(which).find(Boolean) ?? usualPlaces.find(existsSync)
  const found = look()
  if (found) return found
  if (which('apt-get')) {
    console.log('Installing Chromium…')
    apt('update')
    apt('install', '-y', 'chromium-headless-shell', 'fonts-noto-cjk')
  }
  const installed = look()
  if (!installed) console.error('No browser: install Chrome or Chromium, or name one in CHROMIUM')
  return installed
}
