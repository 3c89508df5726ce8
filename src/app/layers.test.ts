// @vitest-environment node
import { spawnSync } from 'node:child_process'
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import { expect, test } from 'vitest'

/** Lints one file with the project's rules, in a folder of its own. */
function isRefused(file: string, code: string) {
  // A folder under the system's temporary one keeps the sample file out of the project's own src.
  const cwd = mkdtempSync(join(tmpdir(), 'layers-'))
  // The linter runs inside that folder, so the rules have to lie there, and the sample keeps its
  // path relative to them.
  copyFileSync('.oxlintrc.json', join(cwd, '.oxlintrc.json'))
  mkdirSync(dirname(join(cwd, file)), { recursive: true })
  writeFileSync(join(cwd, file), code)
  // resolve() works from the project's folder, while cwd applies only to the child, so the linter
  // is found although the new folder has no node_modules.
  const { stdout } = spawnSync(process.execPath, [resolve('node_modules/oxlint/bin/oxlint')], { cwd, encoding: 'utf8' })
  rmSync(cwd, { recursive: true })
  // Only this rule's name counts as a refusal. Any other complaint about the sample reads as
  // allowed.
  return stdout.includes('no-restricted-imports')
}

// The imported files do not exist in the temporary folder, so the spelling of the path decides.
// That is why aliases, relative paths, dynamic imports and type imports have rows of their own.
// The two false rows would fail if the rules refused too much.
test.each([
  ['src/kit/list/a.ts', "import '@/areas/permits/catalogue'", true],
  ['src/kit/list/a.ts', "import '../../areas/permits/catalogue'", true],
  ['src/kit/list/a.ts', "void import('@/areas/permits/life/DetailPage.vue')", true],
  ['src/areas/permits/life/a.ts', "import '@/subPages/specialWork/analyze.vue'", true],
  ['src/areas/home/a.ts', "import '../../pages/home/more.vue'", true],
  ['src/service/a.ts', "import '@/kit/action/tip'", true],
  ['src/platform/a.ts', "import '../service/http'", true],
  ['src/platform/a.ts', "import '@/host/stack'", true],
  ['src/pages/home/a.ts', "import './more.vue'", true],
  ['src/pages/home/a.ts', "import '@/subPages/specialWork/analyze.vue'", true],
  ['src/app/a.ts', "import '../../sandbox/core/ids'", true],
  ['src/pages/home/a.ts', "import '../../../sandbox/core/ids'", true],
  ['src/areas/home/a.ts', "import '../../../sandbox/core/ids'", true],
  ['src/kit/list/a.ts', "import '../../../sandbox/core/ids'", true],
  ['src/service/a.ts', "import '@/../sandbox/core/ids'", true],
  ['src/platform/a.ts', "import type { Id } from '../../sandbox/core/ids'", true],
  ['src/kit/list/a.ts', "import '@/host/pages'", false],
  ['src/areas/home/a.ts', "import '@/kit/page/Hub.vue'", false],
])('in %s, %s is refused: %s', (file, code, refused) => {
  expect(isRefused(file, code)).toBe(refused)
})
