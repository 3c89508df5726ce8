import { expect, test } from 'vitest'
import type { RecordOrRun } from './records'
import { warningsOf } from './warnings'

type Fields = Partial<RecordOrRun>

/** 张伟 leads, and works along with 李强 and 王磊. */
const job = { workManage: 'u', workManageName: '张伟', workUser: 'u,v,w', workUserName: '张伟,李强,王磊' }
const all = '李强,王磊,张伟'

const said = (record: Fields, run?: Fields, lockStatus = '2') =>
  warningsOf({
    user: { username: 'u', realname: '张伟' },
    record: { id: 'record', ...job, isTestRun: '0', ...record },
    run: run && { id: 'run', ...job, ...run },
    points: [
      { id: 'p', lockStatus: '2' },
      { id: 'q', lockStatus },
    ],
  }).join()

const working = { recordStatus: '6' }
const trial = { recordStatus: '6', isTestRun: '1' }

test.for<[string, string, Fields, Fields?, string?]>([
  ['an open point after the end of a run', '没有重新上锁', working, { testRunStatus: '7' }, '4'],
  ['the same on the record alone', '没有重新上锁', working, undefined, '4'],
  ['a worker who is noted as the leader', '作业人李强', { recordStatus: '8', allowUnlockUser: '李强' }],
  ['the same in a trial run', '作业人李强', trial, { testRunStatus: '4', testRunAllowUnlockUser: '李强' }],
  ['a worker who is noted twice', '多记了一次李强', { recordStatus: '7', startUnlockUser: `李强,${all}` }],
])('%s is told', ([, text, record, run, lockStatus]) => {
  expect(said(record, run, lockStatus)).toContain(text)
})

test.for<[string, Fields, Fields?, string?]>([
  ['points that are open for a trial run', trial, { testRunStatus: '5' }, '4'],
  ['an earlier run, seen during the next', trial, { testRunStatus: '7' }, '4'],
  ['points that are locked again', working, { testRunStatus: '7' }],
  [
    'points that are open in the end',
    { recordStatus: '9', allowUnlockUser: '张伟', startUnlockUser: all },
    undefined,
    '4',
  ],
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
])('%s: an ordinary day', ([, record, run, lockStatus]) => {
  expect(said(record, run, lockStatus)).toBe('')
})
