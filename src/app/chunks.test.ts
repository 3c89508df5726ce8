// @vitest-environment node
import { build, type Rolldown } from 'vite'
import { beforeAll, expect, test } from 'vitest'

/** What the pages of an area may load of other areas, by how the files' paths begin. Every area has approvals. */
const borrowed: Record<string, string[]> = {
  dailyPlan: ['onlineForms/report.ts'],
  hidden: ['onlineForms/report.ts'],
  isolation: [
    'lockout/codes.ts',
    'lockout/creation.ts',
    'lockout/hub/TileStrip.vue',
    'lockout/navigation.ts',
    'lockout/record/rows.ts',
    'lockout/scan.ts',
    'lockout/states.ts',
  ],
  lockout: ['isolation/codes.ts', 'padlocks/records.ts'],
  persons: [
    'promises/letters.ts',
    'training/TrainingCard.vue',
    'training/certificates.ts',
    'training/rows.ts',
    'user/PhotoTile.vue',
  ],
  supervise: ['hidden/', 'onlineForms/report.ts'],
  user: ['permits/coalGas/drafts.ts', 'persons/', 'quality/LeavePage.vue', 'quality/leave.ts', 'training/rows.ts'],
}

/** The pages that load a library before they can be shown. Any other library comes when it is first used. */
const libraries: Record<string, RegExp> = {
  vant: /./,
  '@vant/use': /./,
  '@capacitor-community/bluetooth-le': /el\/bluetoothLock/,
  '@noble/ciphers': /el\/bluetoothLock|login\/login|user\/(forget|passwordEdit)/,
  dompurify: /annotation\/|co\/TcoSafetyEducationSignH5/,
}

const PAGE = /\/src\/(?:pages|subPages)\/(.*)\.vue$/
const AREA_FILE = /\/src\/areas\/([^?]+)/
const LIBRARY = /\/node_modules\/((?:@[^/]+\/)?[^/]+)/

/** The modules that the first load holds, and for each page those that come on top of it. */
let first: string[]
const pages = new Map<string, string[]>()

const namesIn = (ids: string[], name: RegExp) => [...new Set(ids.flatMap((id) => name.exec(id)?.[1] ?? []))]

beforeAll(async () => {
  const { output } = (await build({
    logLevel: 'error',
    build: { write: false, minify: false },
  })) as Rolldown.RolldownOutput
  const chunks = new Map(output.flatMap((one) => (one.type === 'chunk' ? [[one.fileName, one] as const] : [])))
  const loadedWith = (chunk: Rolldown.OutputChunk) => {
    const found = new Set([chunk])
    for (const { imports } of found) for (const file of imports) found.add(chunks.get(file)!)
    return [...found].flatMap(({ modules }) => Object.keys(modules).filter((id) => modules[id]!.renderedLength))
  }
  first = loadedWith([...chunks.values()].find(({ name }) => name === 'index')!)
  const isFirst = new Set(first)
  for (const chunk of chunks.values()) {
    for (const page of namesIn(chunk.moduleIds, PAGE))
      pages.set(
        page,
        loadedWith(chunk).filter((id) => !isFirst.has(id)),
      )
  }
}, 300_000)

test('the first load holds no area but the home and its scanner', () => {
  expect(namesIn(first, /\/src\/areas\/([^/]+)/).sort()).toEqual(['home', 'scan'])
  expect(namesIn(first, LIBRARY).filter((name) => !/^@?vue\b/.test(name))).toEqual(['@capacitor/core'])
})

/** The files that a page may not load. Its area is not named, so it is the one that leaves the fewest. */
function strangers(files: string[]): string[] {
  const byArea = files.map((file) => {
    const area = file.split('/')[0]!
    const allowed = [`${area}/`, 'workflow/', ...(borrowed[area] ?? [])]
    return files.filter((other) => !allowed.some((start) => other.startsWith(start)))
  })
  return byArea.sort((one, other) => one.length - other.length)[0] ?? []
}

test('a page loads one area, and of others only what that area borrows', () => {
  expect(pages.size).toBeGreaterThan(300)
  const found = [...pages]
    .filter(([page]) => page !== 'process/common-task-detail')
    .flatMap(([page, ids]) => strangers(namesIn(ids, AREA_FILE)).map((file) => `${page} loads ${file}`))
  expect(found).toEqual([])
})

test.each([
  ['activity/myWaitProcess', /^workflow\//],
  // a task's page knows every form by name, and loads the one that it shows
  ['process/common-task-detail', /^workflow\/|\/taskForms\.ts$|^permits\/(catalogue|specialWorkCodes)\.ts$/],
])("%s serves all areas, and loads no area's form", (page, allowed) => {
  expect(namesIn(pages.get(page)!, AREA_FILE).filter((file) => !allowed.test(file))).toEqual([])
})

test('a library weighs only on the pages that need it', () => {
  const found = [...pages].flatMap(([page, ids]) =>
    namesIn(ids, LIBRARY)
      .filter((name) => !libraries[name]?.test(page))
      .map((name) => `${page} loads ${name}`),
  )
  expect(found).toEqual([])
})
