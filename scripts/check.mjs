// Runs one check: npm run typecheck, lint, format, test:unit or test:e2e [-- arguments for its tool]
import { build, format, journeys, lint, typecheck, unitTests } from './checks.mjs'
import { installPackages } from './setup.mjs'

const checks = {
  typecheck,
  lint,
  format,
  'test:unit': unitTests,
  'test:e2e': (...args) => build() && journeys(...args),
}

const [name, ...args] = process.argv.slice(2)
installPackages()
process.exit(checks[name](...args) ? 0 : 1)
