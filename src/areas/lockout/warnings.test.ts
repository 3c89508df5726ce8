/*
 * Checks what the people at a machine are told, and that an ordinary day tells them nothing. The
 * tables overlay a few fields on a shared job, record, run and pair of points; `situation` puts
 * these together and `warningsOf` runs its rules over the result. Only the test of a step passes
 * an earlier situation as well. The told cases look for a piece of the text, the quiet ones for no
 * text at all. Several quiet cases differ from a told one by a single field, so a rule that grows
 * too wide or too narrow fails on one side.
 */
import { expect, test } from 'vitest'
import type { LockPoint, RecordOrRun } from './records'
import type { Situation } from './situation'
import { warningsOf } from './warnings'

type Fields = Partial<RecordOrRun>

/** 张伟 leads, and works along with 李强 and 王磊. */
const job = { workManage: 'u', workManageName: '张伟', workUser: 'u,v,w', workUserName: '张伟,李强,王磊' }
/**
 * The crew in another order than in the job, each name noted once. The case that puts 李强 in front
 * again has two notes for one member, which is the double count to be told.
 */
const all = '李强,王磊,张伟'

/**
 * Without a run, `run` stays undefined and the rules go by the record's own steps. A run at '7'
 * has ended: it remains the run on the page but is left out of `openRuns`.
 */
function situation(record: Fields, run: Fields | undefined, points: LockPoint[]): Situation {
  // The fields of the run come last, so a case can take its crew away with `workUser: null`.
  // Otherwise the run keeps u, v and w, even where the record has grown.
  const openRun = run && { id: 'run', ...job, ...run }
  return {
    user: { username: 'u', realname: '张伟' },
    record: { id: 'record', ...job, isTestRun: '0', ...record },
    run: openRun,
    openRuns: openRun && openRun.testRunStatus !== '7' ? [openRun] : [],
    points,
  }
}

/** The second of two points may differ from a locked one of this record alone. */
const said = (record: Fields, run?: Fields, point?: Partial<LockPoint>) =>
  warningsOf(situation(record, run, [locked, { ...locked, id: 'q', energyName: '风门', ...point }])).join()

/**
 * No other order holds this point. `said` may refer to it further up, because it is called only
 * when the tests run.
 */
const locked: LockPoint = { id: 'p', energyName: '主电源', lockStatus: '2', bluetoothStatus: '2', relTaskNumber: 0 }
/**
 * Both codes change together. With `bluetoothStatus: '1'` alone the point still counts as locked,
 * and its open padlock is put down to another order.
 */
const open = { lockStatus: '4', bluetoothStatus: '1' }
const working = { recordStatus: '6' }
const trial = { recordStatus: '6', isTestRun: '1' }
/**
 * x is in the record but not among the run's u, v and w, so `joinedLater` is left with 刘洋 alone.
 */
const grown = { workUser: 'u,v,w,x', workUserName: '张伟,李强,王磊,刘洋' }

// After the texts come the record, the run and the changes to 风门. An open point is told at '2' and
// '3' although a run is open, because a run that still waits for its crew or leader cannot have
// opened it; at '5' the same point belongs to the quiet cases.
test.for<[string, string, Fields, Fields?, Partial<LockPoint>?]>([
  ['an open point after the end of a run', '没有重新上锁', working, { testRunStatus: '7' }, open],
  ['the same on the record alone', '作业负责人再申请一次试机', working, undefined, open],
  ['the same once the next run waits for its crew', '没有重新上锁', trial, { testRunStatus: '2' }, open],
  ['the same once it waits for its leader', '没有重新上锁', trial, { testRunStatus: '3' }, open],
  ['a point that was never locked', '还没有上锁', { recordStatus: '4' }, undefined, { lockStatus: '1' }],
  [
    'the same with codes that are numbers',
    '还没有上锁',
    { recordStatus: 5 as never },
    undefined,
    { lockStatus: 1 as never },
  ],
  [
    "a padlock that another order's trial run has opened",
    '其他工单打开了“风门”的锁',
    working,
    undefined,
    { bluetoothStatus: '1' },
  ],
  [
    'a point that a trial run is to open under another order',
    '“风门”还有其他工单锁着',
    trial,
    { testRunStatus: '2' },
    { relTaskNumber: 1 },
  ],
  ['whoever has joined since the application', '刘洋是申请试机后', { ...trial, ...grown }, { testRunStatus: '3' }],
  ['the same while the points are open', '刘洋是申请试机后', { ...trial, ...grown }, { testRunStatus: '5' }, open],
  ['a worker who is noted as the leader', '作业人李强', { recordStatus: '8', allowUnlockUser: '李强' }],
  ['the same in a trial run', '作业人李强', trial, { testRunStatus: '4', testRunAllowUnlockUser: '李强' }],
  ['a worker who is noted twice', '多记了一次李强', { recordStatus: '7', startUnlockUser: `李强,${all}` }],
])('%s is told', ([, text, record, run, point]) => {
  expect(said(record, run, point)).toContain(text)
})

/** The points that other orders hold, as the page showed them before the crew's step, and as they are after it. */
test.for<[string, before: string[], after: string[], told: string]>([
  ['nothing else has changed', ['主电源', '风门'], ['主电源', '风门'], ''],
  ['one of them has left a point', ['主电源', '风门'], ['风门'], ''],
  ['one more has been locked', ['风门'], ['主电源', '风门'], '“主电源”“风门”还有其他工单锁着'],
])('after a step on a shared machine, when %s', ([, before, after, told]) => {
  // The name serves as the id, so that a point is recognised in both situations. `heldByOthers`
  // tells orders apart by id and count: one order on 风门 gives "风门 0".
  const at = (testRunStatus: string, names: string[]) =>
    situation(
      trial,
      { testRunStatus },
      names.map((energyName) => ({ ...locked, id: energyName, energyName, relTaskNumber: 1 })),
    )
  // In the last case "风门 0" was known and "主电源 0" is new, so the warning comes, and its text names
  // both points. When an order leaves, nothing new remains and it stays away.
  const news = warningsOf(at('3', after), at('2', before))
  // Compares the whole list, so a second warning from another rule would fail too.
  expect(news).toEqual(told ? [expect.stringContaining(told)] : [])
})

test('a record that has passed its locking without any point is told', () => {
  const now = { user: { username: 'u', realname: '张伟' }, points: [] }
  const record = { id: 'record', ...job, recordStatus: '4', energyLock: '2' }
  expect(warningsOf({ ...now, record }).join()).toContain('没有选择锁定点')
  // none to choose, not yet chosen, or not of the kind that the page has read
  for (const other of [{ energyLock: '4' }, { recordStatus: '3' }, { electricalEnergyIds: 'E1' }])
    expect(warningsOf({ ...now, record: { ...record, ...other } })).toEqual([])
  // After a failed read the list of points is empty as well, which says nothing about what was
  // chosen.
  expect(warningsOf({ ...now, record, failure: '网络请求失败' })).toEqual([])
})

// Names alone do not decide here. A signer called 李强 passes when the leader has that name too, and
// two notes of 李强 pass when two members are called so. 马俊 is not in the crew, so no member is
// counted twice.
test.for<[string, Fields, Fields?, Partial<LockPoint>?]>([
  ['points that are open for a trial run', trial, { testRunStatus: '5' }, open],
  ['an earlier run, seen during the next', trial, { testRunStatus: '7' }, open],
  ['a shared point outside of trial runs', working, undefined, { relTaskNumber: 1 }],
  ['a shared point that a trial run has opened', trial, { testRunStatus: '4' }, { ...open, relTaskNumber: 1 }],
  ['a newcomer outside of trial runs', { ...working, ...grown }],
  ['a run whose crew the back end leaves out', trial, { testRunStatus: '3', workUser: null, workUserName: null }],
  ['a point that waits to be locked', { recordStatus: '3' }, undefined, { lockStatus: '1' }],
  ['points that are locked again', working, { testRunStatus: '7' }],
  [
    'points that are open in the end',
    { recordStatus: '9', allowUnlockUser: '张伟', startUnlockUser: all },
    undefined,
    open,
  ],
  ['a shared padlock that the last order has opened', { recordStatus: '11' }, undefined, { bluetoothStatus: '1' }],
  ['a leader who is one of the crew', { recordStatus: '8', allowUnlockUser: '张伟', startUnlockUser: all }],
  ['a leader with a namesake', { recordStatus: '8', allowUnlockUser: '李强', workManage: 'x', workManageName: '李强' }],
  [
    'namesakes who have both started',
    { recordStatus: '7', workUserName: '李强,李强,张伟', startUnlockUser: '李强,李强' },
  ],
  ['an operator who agreed in the same second as another', { ...working, startUnlockUser: '马俊' }],
  [
    'a member without a name',
    { recordStatus: '8', workUserName: '张伟,,王磊', allowUnlockUser: null, startUnlockUser: all },
  ],
])('%s: an ordinary day', ([, record, run, point]) => {
  // An empty list joins to an empty text, so a warning from whichever rule fails the case.
  expect(said(record, run, point)).toBe('')
})
