/*
 * Follows a permit's rows from the back end into the form and back, and checks what keeps a filled
 * sheet from being saved. sheetOf sorts rows into tables and turns their photos into one text;
 * flatten puts them in stored order with full addresses. Several cases send the result through
 * both again, since what was saved is later read and saved anew. nextRow and faultOf are tried on
 * small rows made here.
 */
import { beforeAll, expect, it } from 'vitest'
import { WAITING } from '@/platform/unsent'
import { settings } from '@/service/settings'
import type { PurgeRecordRow } from './records'
import {
  AFTER,
  BEFORE,
  DETECTION,
  EXPLOSION,
  faultOf,
  flatten,
  NITROGEN,
  nextRow,
  sheetOf,
  tables,
  type Sheet,
} from './sheet'

const STORE = 'https://plant.example/static'
beforeAll(() => void (settings.staticDomainURL = STORE))

const row = (stageName: string, itemName: string, more: object = {}): PurgeRecordRow => ({
  stageName,
  itemName,
  seqNo: 1,
  ...more,
})

it('gives a permit without rows a blank one in each table, stored in the order of the back end', () => {
  const rows = flatten(sheetOf(null))
  expect(rows.map(({ appendixType }) => appendixType).join(' ')).toBe(
    'purgeBefore nitrogen nitrogen2 ventBefore gasDetectBefore ventAfter gasDetectAfter isolationAfter explosionTest',
  )
  for (const one of rows) expect(one).toMatchObject({ seqNo: 1, targetName: '', operatePhoto: '' })
})

it('sorts rows by stage and item alone, and gives back all that they brought', () => {
  const unknown = row(BEFORE, EXPLOSION, { id: '3', appendixType: 'explosionTest', operatePhoto: '/a.png' })
  const sheet = sheetOf([
    unknown,
    row(AFTER, NITROGEN, { id: '2', seqNo: 4, appendixType: 'nitrogen', mainId: '77' }),
    row(AFTER, NITROGEN, { id: '1' }),
  ])
  expect(sheet.nitrogen2List.map(({ id }) => id)).toEqual(['2', '1'])
  // Both tables hold a blank row, which has no id. The appendixType of `unknown` names the
  // explosion test, but BEFORE with EXPLOSION is the pair of no table.
  expect([sheet.nitrogenList[0]!.id, sheet.explosionTestList[0]!.id]).toEqual([undefined, undefined])
  const rows = flatten(sheet)
  // The blank rows of purgeBefore and nitrogen take places 0 and 1, so nitrogen2 begins at 2. Its
  // appendixType is rewritten, its seqNo is not.
  expect(rows[2]).toMatchObject({ id: '2', seqNo: 4, appendixType: 'nitrogen2', mainId: '77' })
  expect(rows.at(-1)).toEqual(unknown)
  expect(flatten(sheetOf(rows))).toEqual(rows)
})

it.each<[object, string]>([
  [{ operatePhoto: null }, ''],
  [{ operatePhoto: '/a.png, ,https://other.example/b.png' }, `${STORE}/a.png,https://other.example/b.png`],
  [{ operatePhoto: '', operate_photo: '/2#炉.png' }, `${STORE}/2%23炉.png`],
  [
    { operatePhoto: ['/a.png', '', null, 7, { url: '/b.png', path: '/x.png' }, { path: '/c.png' }] },
    `${STORE}/a.png,${STORE}/b.png,${STORE}/c.png`,
  ],
])('stores the photos of %j as full addresses, however often it is saved', (photos, stored) => {
  // Place 1 is the nitrogen row, after the blank one of purgeBefore. The second pass starts from
  // full addresses, which must not get the prefix twice.
  const once = flatten(sheetOf([row(BEFORE, NITROGEN, photos)]))
  expect([once[1]!.operatePhoto, flatten(sheetOf(once))[1]!.operatePhoto]).toEqual([stored, stored])
})

it('does not bring back a removed photo that came under the name of its column', () => {
  const sheet = sheetOf([row(BEFORE, NITROGEN, { operate_photo: '/a.png' })])
  // sheetOf falls back on operate_photo where operatePhoto is empty, so the column must be gone
  // from the row by now.
  sheet.nitrogenList[0]!.operatePhoto = ''
  expect(sheetOf(flatten(sheet)).nitrogenList[0]!.operatePhoto).toBe('')
})

it('adds a row like the first without its id, its entries or its photos', () => {
  const first = row(BEFORE, DETECTION, {
    id: '1',
    mainId: '77',
    targetName: '人孔',
    measureValue: '12',
    qualifiedFlag: '合格',
    operator: '赵海涛',
    operateTime: '2026-12-26 09:00:00',
    operatePhoto: '/a.png',
    [WAITING]: { operatePhoto: ['unsent'] },
  })
  const added = nextRow(tables[3]!, [first, first, first], first)
  // Blanked fields drop out of this list. Reflect.ownKeys would also show a symbol key, which
  // Object.entries in nextRow passes over.
  expect(Reflect.ownKeys(added).filter((key) => Reflect.get(added, key))).toEqual([
    'stageName',
    'itemName',
    'seqNo',
    'mainId',
  ])
  expect(added).toMatchObject({ seqNo: 4, mainId: '77' })
})

/** Two good rows in each table, but for what is changed in the second ones. */
function filled(changes: Partial<Record<keyof Sheet, Partial<PurgeRecordRow>>>) {
  // '0' counts as filled in, because a blank is judged by the trimmed text.
  const good = { targetName: '阀门', measureValue: '0', qualifiedFlag: '合格' }
  return sheetOf(
    tables.flatMap(({ stageName, itemName, list }) => [
      row(stageName, itemName, good),
      row(stageName, itemName, { ...good, ...changes[list] }),
    ]),
  )
}

// Targets are looked through in screen order before any measurement: ventBefore comes ahead of
// nitrogen2, and a missing target in ventAfter ahead of an empty number in gasDetectBefore. Within
// a row the number is asked for before the verdict. The explosion test's verdict is not judged.
it.each<[Parameters<typeof filled>[0], boolean, [string, string] | undefined]>([
  [{ explosionTestList: { qualifiedFlag: '' } }, true, undefined],
  [{ gasDetectBeforeList: { measureValue: '', qualifiedFlag: '不合格' } }, false, undefined],
  [
    { nitrogen2List: { targetName: '' }, ventBeforeList: { targetName: ' ' } },
    false,
    ['请填写放散设施操作（开阀门）第2行的必填项', 'ventBeforeList.1.targetName'],
  ],
  [
    { gasDetectBeforeList: { measureValue: '' }, ventAfterList: { targetName: undefined } },
    true,
    ['请填写放散设施操作（关阀门）第2行的必填项', 'ventAfterList.1.targetName'],
  ],
  [
    { gasDetectAfterList: { measureValue: ' ', qualifiedFlag: '' } },
    true,
    ['气体检测分析（检修后）第2行：请填写数值', 'gasDetectAfterList.1.measureValue'],
  ],
  [
    { gasDetectBeforeList: { qualifiedFlag: '' }, gasDetectAfterList: { measureValue: '' } },
    true,
    ['气体检测分析（检修前）第2行：请选择是否合格', 'gasDetectBeforeList.1.qualifiedFlag'],
  ],
  [
    { gasDetectAfterList: { qualifiedFlag: '不合格' } },
    true,
    ['气体检测分析（检修后）第2行：气体分析不合格，请重新吹扫', 'gasDetectAfterList.1.qualifiedFlag'],
  ],
])('finds the first fault of %j (measured: %s)', (changes, measured, fault) => {
  expect(faultOf(filled(changes), measured)).toEqual(fault)
})
