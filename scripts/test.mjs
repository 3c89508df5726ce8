// Runs every check of the project: npm test [-- names of journeys]
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { build, format, journeys, lint, typecheck, unitTests } from './checks.mjs'
import { installPackages } from './setup.mjs'

installPackages()

const reports = 'test-results'
// Reports of an earlier run are removed first, or read() would count them when a step breaks
// before writing its own.
rmSync(reports, { recursive: true, force: true })
mkdirSync(reports)

/**
 * Names given to npm test reach both runs, so one of them may match nothing. --pass-with-no-tests
 * keeps that from counting as a failure.
 */
function runJourneys(report, ...which) {
  process.env.REPORT = report
  return journeys('--pass-with-no-tests', ...which, ...process.argv.slice(2))
}

const steps = {
  types: typecheck,
  lint,
  format: () => format('--check'),
  unit: () => unitTests('--reporter=default', '--reporter=json', `--outputFile=${reports}/unit.json`),
  build,
  // what is timed has the machine to itself
  speed: () => runJourneys('speed', '--grep=@alone', '--workers=1'),
  journeys: () => runJourneys('journeys', '--grep-invert=@alone'),
}

/**
 * A report that is absent or cut short gives undefined, which adds nothing to the counts, so the
 * summary still appears.
 */
function read(name) {
  try {
    return JSON.parse(readFileSync(`${reports}/${name}.json`, 'utf8'))
  } catch {
    return undefined
  }
}

/** The journeys of a report that passed only at their second try. */
const flakyIn = ({ specs = [], suites = [] }) => [
  ...specs.filter(({ tests }) => tests.some(({ status }) => status === 'flaky')),
  ...suites.flatMap(flakyIn),
]

/**
 * A step that returns something falsy leaves its name here and the later steps still run, so one
 * run shows all that is broken.
 */
const broken = Object.entries(steps).flatMap(([name, step]) => {
  console.log(`\n== ${name}`)
  return step() ? [] : [name]
})

const unit = read('unit')
const browser = ['speed', 'journeys'].flatMap((name) => read(name) ?? [])
const sum = (count) => browser.reduce((all, { stats }) => all + stats[count], 0)
/**
 * Flaky journeys count as passed: 100 unit tests, 40 expected and 2 flaky make 142.
 */
const passed = (unit?.numPassedTests ?? 0) + sum('expected') + sum('flaky')
const failed = (unit?.numFailedTests ?? 0) + sum('unexpected')
for (const { file, title } of browser.flatMap(flakyIn)) console.log(`Passed only at its second try: ${file} › ${title}`)
if (broken.length) console.log(`\nNot in order: ${broken.join(', ')}`)
console.log(`\n${passed} passed, ${failed} failed`)
// The steps decide the exit code, not the counts: a lint error ends with 1 even beside "0 failed".
process.exit(broken.length ? 1 : 0)
