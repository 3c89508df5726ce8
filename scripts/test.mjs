// Runs every check of the project: npm test [-- names of journeys or rule tests]
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { findBrowser, installPackages, run } from './setup.mjs'

installPackages()
process.env.CHROMIUM = findBrowser()
process.env.TZ = 'Asia/Shanghai' // the plant's own time, for the server and the browser alike

const reports = 'test-results'
rmSync(reports, { recursive: true, force: true })
mkdirSync(reports)

const steps = {
  types: () => run('vue-tsc/bin/vue-tsc.js', '--noEmit'),
  lint: () => run('oxlint/bin/oxlint', '--deny-warnings'),
  format: () => run('oxfmt/bin/oxfmt', '--check'),
  rules: () =>
    run('vitest/vitest.mjs', 'run', '--reporter=default', '--reporter=json', `--outputFile=${reports}/rules.json`),
  build: () =>
    run('vite/bin/vite.js', 'build', '--logLevel=warn') &&
    run('vite/bin/vite.js', 'build', '--logLevel=warn', '--config=vite.sandbox.ts'),
  journeys: () => run('@playwright/test/cli.js', 'test', ...process.argv.slice(2)),
}

const read = (name) => {
  try {
    return JSON.parse(readFileSync(`${reports}/${name}.json`, 'utf8'))
  } catch {
    return undefined
  }
}

const broken = Object.entries(steps).flatMap(([name, step]) => {
  console.log(`\n== ${name}`)
  return step() ? [] : [name]
})

const rules = read('rules')
const journeys = read('journeys')?.stats
const passed = (rules?.numPassedTests ?? 0) + (journeys?.expected ?? 0) + (journeys?.flaky ?? 0)
const failed = (rules?.numFailedTests ?? 0) + (journeys?.unexpected ?? 0)
if (broken.length) console.log(`\nNot in order: ${broken.join(', ')}`)
console.log(`\n${passed} passed, ${failed} failed`)
process.exit(broken.length ? 1 : 0)
