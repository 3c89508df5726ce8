// The project's checks. Each takes the arguments of its tool and returns whether it passed.
import { findBrowser, run } from './setup.mjs'

process.env.TZ = 'Asia/Shanghai' // the plant's own time, for the server and the browser alike

export const typecheck = () => run('vue-tsc/bin/vue-tsc.js', '--noEmit')
export const lint = (...args) => run('oxlint/bin/oxlint', '--deny-warnings', ...args)
export const format = (...args) => run('oxfmt/bin/oxfmt', ...args)
export const unitTests = (...args) => run('vitest/vitest.mjs', 'run', ...args)

/** Builds the app and the local back end, which the journeys run side by side. */
export const build = () =>
  run('vite/bin/vite.js', 'build', '--logLevel=warn') &&
  run('vite/bin/vite.js', 'build', '--logLevel=warn', '--config=vite.sandbox.ts')

export function journeys(...args) {
  const browser = findBrowser()
  if (!browser) return false
  process.env.CHROMIUM = browser
  return run('@playwright/test/cli.js', 'test', ...args)
}
