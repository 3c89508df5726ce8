// Builds the app and makes or updates a phone project: npm run android, npm run ios [-- --open]
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { completeProject } from './phone/project.mjs'
import { installPackages, root, run } from './setup.mjs'

const [platform, ...options] = process.argv.slice(2)
const version = JSON.parse(readFileSync('package.json', 'utf8')).dependencies['@capacitor/core']

/** Capacitor's tool needs a newer Node.js than the rest of the project, so npx fetches both. */
function cap(command) {
  const packages = ['-p', 'node@24', '-p', `@capacitor/cli@${version}`]
  const line = ['npx --yes --loglevel=error', ...packages, 'cap', command, platform].join(' ')
  // Windows finds npx through a shell alone
  return spawnSync(line, { shell: true, stdio: 'inherit' }).status === 0
}

installPackages()
if (!run('vite/bin/vite.js', 'build', '--logLevel=error') || !cap(existsSync(platform) ? 'sync' : 'add'))
  process.exit(1)
try {
  const notes = completeProject(root, platform)
  console.log(['', `${platform}/ is ready. To open it: npm run ${platform} -- --open`, ...notes].join('\n  '))
} catch (error) {
  console.error(error.message)
  process.exit(1)
}
if (options.includes('--open') && !cap('open')) process.exit(1)
