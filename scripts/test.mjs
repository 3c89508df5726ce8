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
  // what is timed has the machine to itself
  speed: () => travel('speed', '--grep=@alone', '--workers=1'),
  journeys: () => travel('journeys', '--grep-invert=@alone'),
}

function travel(report, ...which) {
  process.env.REPORT = report
  return run('@playwright/test/cli.js', 'test', '--pass-with-no-tests', ...which, ...process.argv.slice(2))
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
const travelled = ['speed', 'journeys'].map((name) => read(name)?.stats)
const sum = (count) => travelled.reduce((all, stats) => all + (stats?.[count] ?? 0), 0)
const passed = (rules?.numPassedTests ?? 0) + sum('expected') + sum('flaky')
const failed = (rules?.numFailedTests ?? 0) + sum('unexpected')
if (broken.length) console.log(`\nNot in order: ${broken.join(', ')}`)
console.log(`\n${passed} passed, ${failed} failed`)
process.exit(broken.length ? 1 : 0)
