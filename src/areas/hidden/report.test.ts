/*
 * Runs the rules of a report without a screen: which message an incomplete one meets first, when
 * supervision is switched off, and what survives the way from a stored record or a check task
 * through the form to what is sent. Toasts and the session are mocked; `said` gathers the messages
 * and `user` sets the tenant. The tests share both, so they are reset before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { addDays, today } from '@/kit/dates'
import { firstFailing } from '@/kit/form/useForm'
import type { HiddenTroubleRecord } from './records'
import { blank, fromTask, validations, restore, supervisionChosen, toRecord, type Report } from './report'

/**
 * `vi.mock` is moved above the imports, so what its factories refer to is made by `vi.hoisted`,
 * which moves up with it.
 */
const said = vi.hoisted((): string[] => [])
const user = vi.hoisted(() => ({ username: '1001', relTenantIds: '3' }))
vi.mock('@/kit/action/tip', () => ({ tip: { toast: (text: string) => said.push(text) } }))
vi.mock('@/service/session', () => ({ me: () => user }))

beforeEach(() => {
  said.length = 0
  user.relTenantIds = '3'
})

const deadline = addDays(today(), 5)
const somebody = restore({ rectifyPersonId: '1002' }).rectifiers
/**
 * `blank` sets a deadline a week ahead, which would already pass; emptied, it has to be asked for.
 * Each call gives a new object, as validation and the tests change the report.
 */
const empty = (): Report => ({ ...blank(), rectifyDate: '' })

/** What the user enters after each message. */
const mends: Record<string, Partial<Report>> = {
  请输入隐患描述: { hiddenTroubleDescribe: '护栏缺失' },
  请选择隐患所属部门: { hiddenTroubleOrgId: '7' },
  请上传隐患照片: { hiddenTroubleFile: '/a.jpg' },
  请选择整改时限: { rectifyDate: deadline },
  请选择整改人: { rectifiers: somebody },
  请选择整改负责人: { rectifiers: somebody },
  请输入整改要求: { rectifyRequirement: '加装护栏' },
  请选择隐患标签: { illegalType: '2' },
}

const complete: Report = Object.assign(empty(), ...Object.values(mends))
/**
 * Exactly 100 is enough for a supervision, so the tag is the one thing left to ask for, and only
 * of tenant 3.
 */
const untagged = { ...complete, isPortalSupervision: 1, checkMoney: '100', illegalType: '' }
const start = '请输入隐患描述 请选择隐患所属部门'

test.each<[string, keyof typeof validations, string, Partial<Report>, string]>([
  ['the full report', 'full', `${start} 请上传隐患照片 请选择整改时限 请选择整改人 请输入整改要求`, {}, '3'],
  [
    'one that its finder rectifies',
    'full',
    `${start} 请上传隐患照片 请选择整改时限 请输入整改要求`,
    { optionType: '2' },
    '3',
  ],
  ['a supervision, tagged', 'full', '请选择隐患标签', untagged, '3'],
  ['a supervision of another tenant', 'full', '', untagged, '4'],
  ['a report after a scan', 'scan', `${start} 请选择整改时限 请输入整改要求 请选择整改负责人 请上传隐患照片`, {}, '3'],
])('%s asks for one thing after the other', async (_, kind, texts, more, tenant) => {
  user.relTenantIds = tenant
  const report = { ...empty(), ...more }
  // Each round adds one message to `said`, and that text picks the entry of `mends` that answers
  // it. A message without an entry would change nothing, and the loop would go on forever.
  while (await firstFailing(validations[kind], report)) Object.assign(report, mends[said[said.length - 1]!])
  expect(said.join(' ')).toBe(texts)
})

// The amount is compared as a number: as text, "99" would come after "100". An empty one counts as
// 0.
test.each([
  ['99', 0],
  ['', 0],
  ['100', 1],
  ['1000.5', 1],
])('an amount of "%s" lets a supervision be %i', async (checkMoney, left) => {
  const chosen = { ...empty(), isPortalSupervision: 1, checkMoney }
  // The array is filled from left to right, so the flag is read after `supervisionChosen` may have
  // cleared it.
  expect([supervisionChosen(chosen), chosen.isPortalSupervision]).toEqual([!!left, left])

  // the amount may have changed since
  const sent = { ...complete, isPortalSupervision: 1, checkMoney }
  // The first value is reversed here: "99" gives true, because a rule failed, and leaves the flag
  // at 0.
  expect([await firstFailing(validations.full, sent), sent.isPortalSupervision]).toEqual([!left, left])
})

/**
 * Flags stand here as `restore` writes them, 1 or "1", and the deadline is ahead; otherwise the
 * comparison below would find them changed. Each key of `blank` has a value too, or its default
 * would turn up as an extra.
 */
const stored = {
  id: '1700000000000000123',
  hiddenTroubleDescribe: '护栏缺失',
  hiddenTroubleType: '4',
  hiddenTroubleLevel: '2',
  checkType: '3',
  specialCheckType: '1600000000000000007',
  coordinate: 1,
  illegalType: '2',
  hiddenTroubleOrgId: '7',
  hiddenTroubleOrgName: '高炉车间',
  placeId: '100201',
  location: '东侧',
  projectName: '大修',
  hiddenTroubleFile: '/a.jpg,/b.jpg',
  optionType: '1',
  submissionType: '04',
  rectifyDate: deadline,
  rectifyRequirement: '加装护栏',
  rectifyMeasure: '先拉警戒线',
  checkMoney: '120',
  checkScore: '2',
  checkGist: '第三条',
  violateBan: 1,
  isPortalSupervision: 1,
  patrolLevel: '2',
  portalCheckPerson: '1004,1005,1003',
  relevanceCheckListList: [{ relevanceCheckDepartId: '9' }],
  isSafeProvement: '1',
  remark: '夜班',
  checkTaskId: '11',
  customTaskId: '12',
  placeEquipmentId: '13',
  rectifyPersonId: '1002,1005',
  rectifyPersonName: '周建国,赵海涛',
  hiddenTroubleNumber: 'YH1',
  firstHiddenTroubleType: '现场管理',
  controlMeasure: '围挡',
  planId: '14',
  terminal: 2,
} as Partial<HiddenTroubleRecord>

test('a stored record goes through the form without losing a field', () => {
  const report = restore(stored)
  expect(report.rectifiers.map(({ realname }) => realname)).toEqual(['周建国', '赵海涛'])
  expect(toRecord(report, '1001')).toEqual({ ...stored, userNames: '1002,1005' })
})

test('a record with hardly anything in it opens as a new report does, and adds nothing that was not told', () => {
  const bare = {
    id: '5',
    hiddenTroubleFile: null,
    portalCheckPerson: null,
    rectifyPersonId: '',
    isPortalSupervision: null,
  }
  const report = restore(bare as object)
  expect(report).toMatchObject({
    rectifiers: [],
    assessed: [],
    rectifyDate: blank().rectifyDate,
    isPortalSupervision: 0,
  })
  // `restore` leaves the list undefined, which `toHaveProperty` could still find as a key. The
  // round trip through JSON drops it, as sending would.
  expect(JSON.parse(JSON.stringify(toRecord(report, '1001')))).not.toHaveProperty('relevanceCheckListList')
})

test('a check task goes along whole, its out-of-control form as the description', () => {
  const task = {
    id: '31',
    checkItem: '防护罩',
    outControlSituation: '防护罩缺失',
    hiddenTroubleLevel: '3',
    taskHour: '白班',
  }
  // With `optionType` "2" the finder rectifies it alone, so `userNames` is the finder's account
  // although no rectifier was chosen.
  expect(toRecord({ ...fromTask(task as never), optionType: '2' }, '1001')).toMatchObject({
    ...task,
    hiddenTroubleDescribe: '防护罩缺失',
    checkTaskId: '31',
    userNames: '1001',
  })
})

test('a deadline that has passed is asked for again, whether a draft or a reload brought it back', async () => {
  const yesterday = addDays(today(), -1)
  // Today still counts as ahead; only yesterday is emptied.
  expect([yesterday, today()].map((rectifyDate) => restore({ rectifyDate }).rectifyDate)).toEqual(['', today()])
  await firstFailing(validations.full, { ...complete, rectifyDate: yesterday })
  expect(said).toEqual(['请选择整改时限'])
})
