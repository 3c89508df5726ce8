/*
 * Tests the rules of the moves on steps, crews, points and padlocks, without a page or a back end.
 * situation builds what a read would return, a move is made, and then may, hasArrived or send is
 * asked about this or a later situation. http.post and http.get are replaced where a test needs
 * their answers, and restored after each test. Defaults fill in the rest, so a case names just
 * what matters to it.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { http } from '@/service/http'
import { progressOf } from './crew'
import { crewChange, mayHaveStarted, rejection, stepMove, type StepName } from './moves'
import { choiceMove, finishMove, hangsElsewhere, mayHandle, pointMove, whyNotOpen, type Half } from './points/moves'
import type { LockPoint, RecordOrRun } from './records'
import type { Situation } from './situation'

type Fields = Partial<RecordOrRun>

/** The user is 张伟, "u". He leads, handles and works, unless a case says otherwise. */
const job = { workManage: 'u', currentHandler: 'u', workUser: 'u,v', workUserName: '张伟,李强' }

/**
 * The trial flag follows from whether a run is given. The fields of a case come last, so it can
 * contradict this, as a record with isTestRun '0' beside a run that is left over.
 */
const situation = (record: Fields, run?: Fields, points: LockPoint[] = []): Situation => ({
  user: { username: 'u', realname: '张伟' },
  record: { id: 'record', isTestRun: run ? '1' : '0', ...job, ...record },
  run: run && { id: 'run', ...job, ...run },
  points,
})

const posted = () => vi.spyOn(http, 'post').mockResolvedValue({ success: true } as never)
afterEach(() => void vi.restoreAllMocks())

const namesakes = { recordStatus: '6', workUserName: '张伟,张伟' }

describe('steps', () => {
  // Each case gives the step, the record, the run or undefined, and whether the user may take the
  // step. Names in startUnlockUser are counted: with 张伟 noted once and two members of that name,
  // one of them may still start; with the name noted twice, neither may.
  test.for<[string, StepName, Fields, Fields | undefined, boolean]>([
    ['a handler behind a blank', '允许上锁确认', { recordStatus: '2', currentHandler: 'v, u' }, undefined, true],
    ['an account that only begins alike', '同意挂牌', { recordStatus: '5', currentHandler: 'uu' }, undefined, false],
    ['a record that has moved on', '提交还牌', { recordStatus: '10' }, undefined, false],
    ['a handler who does not lead', '可解锁确认', { recordStatus: '7', workManage: 'v' }, undefined, false],
    ['a worker after his mate', '开始解锁', { recordStatus: '6', startUnlockUser: '李强' }, undefined, true],
    ['a worker who has started', '开始解锁', { recordStatus: '6', startUnlockUser: '李强, 张伟' }, undefined, false],
    ['a worker during a trial run', '开始解锁', { recordStatus: '6', isTestRun: '1' }, undefined, false],
    ['one of two namesakes', '开始解锁', { ...namesakes, startUnlockUser: '张伟' }, undefined, true],
    ['both namesakes', '开始解锁', { ...namesakes, startUnlockUser: '张伟,张伟' }, undefined, false],
    ['a second trial run at once', '申请试机', { recordStatus: '6', isTestRun: '1' }, undefined, false],
    ['an unknown trial flag', '申请试机', { recordStatus: '6', isTestRun: null }, undefined, false],
    ['a worker who has started the run', '试机开始', {}, { testRunStatus: '2', testRunStartUnlockUser: '张伟' }, false],
    [
      'a worker during a trial run, by numbers',
      '开始解锁',
      { recordStatus: '6', isTestRun: 1 as never },
      undefined,
      false,
    ],
    ['a worker behind a blank', '开始解锁', { recordStatus: '6', currentHandler: 'v, u' }, undefined, true],
    ['a run that is left over', '试机确认', { recordStatus: '6', isTestRun: '0' }, { testRunStatus: '3' }, false],
    ["the record's leader in another's run", '试机完成', {}, { testRunStatus: '5', workManage: 'v' }, false],
  ])('%s at %s', ([, step, record, run, may]) => {
    const now = situation(record, run)
    expect(stepMove(step, now).may(now)).toBe(may)
  })

  test("a namesake's start that the page has not shown stops the step, and one that it shows is asked about", () => {
    const [before, after] = [situation(namesakes), situation({ ...namesakes, startUnlockUser: '张伟' })]
    // The move keeps what the page showed. Built on before, it finds a new 张伟 among the started,
    // which may be the user's own request, so it refuses and counts as arrived; built on after,
    // the name is old and proves nothing.
    expect(stepMove('开始解锁', before).may(after)).toBe(false)
    expect(stepMove('开始解锁', before).hasArrived(after)).toBe(true)
    expect(stepMove('开始解锁', after).hasArrived(after)).toBe(false)
    expect([before, after].map((now) => mayHaveStarted('开始解锁', now))).toEqual([false, true])
    // A noted name is spent on the first member who bears it, so u counts as started and v does
    // not.
    expect(progressOf(after.record, '张伟').map(({ hasStarted }) => hasStarted)).toEqual([true, false])
  })

  test("another operator's step is no evidence of the user's", () => {
    const move = stepMove('同意挂牌', situation({ recordStatus: '5' }))
    // The status has moved on, but the mark names 马俊 and not the user.
    expect(move.hasArrived(situation({ recordStatus: '6', agreeListingUser: '马俊' }))).toBe(false)
  })

  test('neither the mark of an earlier round nor an unknown status is evidence', () => {
    // Already at '7' with the user's name in allowUnlockUser: the mark is there before the step is
    // taken, so it cannot stand for it.
    const again = situation({ recordStatus: '7', allowUnlockUser: '张伟' })
    expect(stepMove('可解锁确认', again).hasArrived(again)).toBe(false)
    expect(rejection(['v']).hasArrived(situation({ recordStatus: null }))).toBe(false)
  })

  test('a rejection leaves nobody among the started, also if a repeat has noted him twice', async () => {
    const post = posted()
    const crew = { recordStatus: '7', workUser: 'u,v,w', workUserName: '张伟,李强,李强' }
    // u alone bears 张伟, so both notes go and u is sent twice. 李强 is noted twice for v and w; only
    // v is rejected, so one note goes and the other is left for w. That makes u,u,v.
    await rejection(['u', 'v']).send(situation({ ...crew, startUnlockUser: '张伟,张伟,李强,李强' }))
    expect(post).toHaveBeenCalledWith(expect.anything(), {
      id: 'record',
      username: 'u,u,v',
      realname: '张伟,张伟,李强',
    })
  })

  test('a missing name shifts nobody in a rejection, and two newcomers of one name both join', async () => {
    const post = posted()
    // The gap between the commas is v's missing name; pairing by position keeps 王磊 with w, and the
    // new lists keep the gap.
    const now = situation({ recordStatus: '7', workUser: 'u,v,w', workUserName: '张伟,,王磊' })
    await rejection(['w']).send(now)
    const twins = ['x', 'y'].map((username) => ({ username, realname: '刘洋' }))
    await crewChange(twins, '换班').send(now)
    expect(post.mock.calls.map(([, body]) => body)).toMatchObject([
      { username: 'w', realname: '王磊' },
      { newPerson: 'u,v,w,x,y', newPersonName: '张伟,,王磊,刘洋,刘洋' },
    ])
  })
})

/**
 * A point that no other order holds, with a shut padlock: relTaskNumber counts the other holders
 * and bluetoothStatus '2' is closed. lockStatus is left out, so tests that depend on it set it.
 */
const point = (fields: Partial<LockPoint>): LockPoint => ({
  id: 'p',
  energyId: 'D1',
  relTaskNumber: 0,
  deviceId: 'mac',
  bluetoothName: 'LPLK_1',
  bluetoothStatus: '2',
  ...fields,
})
const electrical = (step: Half['step']): Half => ({ step, kind: '电能' })
const evidence = { time: '2026-12-26 09:00:00', photos: '/a.jpg', sign: '/s.png' }

describe('points', () => {
  const [unlocking, working, trial] = [{ recordStatus: '8' }, { recordStatus: '6' }, { testRunStatus: '4' }]

  test.for<[string, Half['step'], Fields, Fields | undefined, Partial<LockPoint>, boolean]>([
    ['the last holder', '锁定点解锁', unlocking, undefined, {}, true],
    ['another holder', '锁定点解锁', unlocking, undefined, { relTaskNumber: 1 }, false],
    ['an unknown number of holders', '锁定点解锁', unlocking, undefined, { relTaskNumber: null }, false],
    ['no other holder, as text', '锁定点解锁', unlocking, undefined, { relTaskNumber: '0' as never }, true],
    ['a record that was sent back', '锁定点解锁', working, undefined, {}, false],
    ['another padlock by now', '锁定点解锁', unlocking, undefined, { bluetoothName: 'LPLK_2' }, false],
    ['a point that was replaced', '锁定点解锁', unlocking, undefined, { id: 'q' }, false],
    ['a shared point', '试机解锁', working, trial, { lockStatus: '2', relTaskNumber: 2 }, true],
    ['a finished half', '试机解锁', working, { ...trial, testRunUnlockElectricianUser: '吴敏' }, {}, false],
    ['the other half finished', '试机解锁', working, { ...trial, testRunUnlockOperatorUser: '马俊' }, {}, true],
    ['a run that locks again', '试机解锁', working, { testRunStatus: '6' }, { lockStatus: '2' }, false],
    ['a run that is left over', '试机解锁', { ...working, isTestRun: '0' }, trial, {}, false],
    ['an abnormal record', '试机解锁', { recordStatus: '12' }, trial, {}, false],
  ])('opening for %s at %s', ([, step, record, run, fields, may]) => {
    const now = situation(record, run, [point({ lockStatus: '3', ...fields })])
    // point({}) is what the page has shown. A different id or padlock name in the fresh read means
    // that the point is no longer that one, and the rule refuses.
    expect(mayHandle(electrical(step), point({}), now)).toBe(may)
  })

  test.for<[string, Half['step'], Partial<LockPoint>, string | undefined, boolean]>([
    ['a stored "closed"', '锁定点上锁', {}, undefined, false],
    ["another order's shut padlock", '锁定点上锁', { relTaskNumber: 1 }, undefined, true],
    ["another order's open padlock", '锁定点上锁', { relTaskNumber: 1, bluetoothStatus: '1' }, undefined, false],
    ['a reading of "open"', '锁定点上锁', { relTaskNumber: 1 }, '1', false],
    ['a stored "closed" of a shared point', '试机上锁', { relTaskNumber: 1 }, undefined, false],
    ['a reading of "closed"', '试机上锁', { bluetoothStatus: '1' }, '2', true],
  ])('locking on %s at %s', ([, step, fields, bluetoothStatus, may]) => {
    const row = point({ lockStatus: '4', ...fields })
    const now = situation({ recordStatus: '3' }, step === '试机上锁' ? { testRunStatus: '6' } : undefined, [row])
    // Without a reading, only the stored bluetoothStatus can be judged. In these cases a stored
    // '2' passes at 锁定点上锁 if there is another holder, but not at 试机上锁, where a reading of '2'
    // does.
    const reading = bluetoothStatus ? { bluetoothStatus } : undefined
    expect(pointMove(electrical(step), row, evidence, reading).may(now)).toBe(may)
  })

  test.for<[string, Half['step'], string, boolean]>([
    ['one from the box', '锁定点上锁', 'LPLK_3', true],
    ['the one that others have on this point', '锁定点上锁', 'LPLK_1', false],
    ['the one that others have on the next point', '锁定点上锁', 'LPLK_2', false],
    ['a shared one', '试机解锁', 'LPLK_1', true],
  ])('of the padlocks in range, opening %s at %s', ([, step, padlockName, may]) => {
    const isTrial = step === '试机解锁'
    // A trial unlock meets a point that is locked, '2', a first lock one that still waits, '1'.
    const shared = { lockStatus: isTrial ? '2' : '1', relTaskNumber: 1 }
    const rows = [point(shared), point({ ...shared, id: 'q', bluetoothName: 'LPLK_2' })]
    const now = isTrial ? situation(working, trial, rows) : situation({ recordStatus: '3' }, undefined, rows)
    expect(!whyNotOpen(electrical(step), rows[0]!, padlockName, now)).toBe(may)
  })

  test.for<[string, string, object, boolean | 'fails']>([
    ['is still free', 'LPLK_3', { success: true, result: false }, false],
    ['was taken since its confirmation', 'LPLK_3', { success: true, result: true }, true],
    ['cannot be asked about', 'LPLK_3', { success: false }, 'fails'],
    ['others have on this point', 'LPLK_1', { success: true, result: true }, false],
    ['others have on the next point', 'LPLK_2', { success: true, result: false }, true],
  ])('the last look at a padlock that %s', async ([, bluetoothName, inUse, isTaken]) => {
    vi.spyOn(http, 'get').mockResolvedValue(inUse as never)
    const rows = [point({ relTaskNumber: 1 }), point({ relTaskNumber: 1, id: 'q', bluetoothName: 'LPLK_2' })]
    // Two sources decide: LPLK_2 is taken although the answer says no, as the next point has it,
    // and LPLK_1 is not taken although the answer says yes, as it belongs to this very point. A
    // failed question must throw rather than count as free, and catch turns that into a value to
    // compare.
    expect(await hangsElsewhere({ bluetoothName }, rows[0]!, rows).catch(() => 'fails')).toBe(isTaken)
  })

  test("a colleague's lock of the same point is no evidence of the user's", () => {
    // The photo tells the locks apart: evidence holds /a.jpg, so a lock with /b.jpg is someone
    // else's.
    const locked = (lockPhoto: string) => situation({}, undefined, [point({ lockStatus: '2', lockPhoto })])
    const move = pointMove(electrical('锁定点上锁'), point({}), evidence)
    expect([locked('/b.jpg'), locked('/a.jpg')].map(move.hasArrived)).toEqual([false, true])
  })

  test.for<[Half['step'], Situation, LockPoint['lockStatus'][]]>([
    ['锁定点上锁', situation({ recordStatus: '3' }), ['1', '4', null, '9']],
    ['锁定点解锁', situation(unlocking), ['3', null, '9']],
    ['试机解锁', situation(working, trial), ['2', '3', null, '9']],
    ['试机上锁', situation(working, { testRunStatus: '6' }), ['1', '4', null, '9']],
  ])('%s: a point in an unknown state is still due, and holds up its half', ([step, now, due]) => {
    const half = electrical(step)
    const among = (rule: (now: Situation) => boolean) =>
      ['1', '2', '3', '4', null, '9'].filter((lockStatus) => rule({ ...now, points: [point({ lockStatus })] }))
    expect(among((at) => mayHandle(half, point({}), at))).toEqual(due)
    // Negated, so that it lists the states that keep the half from ending. They must be just those
    // that can still be handled, or a half could get stuck or end early.
    expect(among((at) => !finishMove(half).may(at))).toEqual(due)
  })

  test.for<[holders: unknown, mayEnd: boolean]>([
    [0, false],
    ['0', false],
    [null, false],
    [1, true],
    ['2', true],
  ])('a padlock with %j other holders: the unlocking may end without it: %j', ([relTaskNumber, mayEnd]) => {
    const now = situation(unlocking, undefined, [point({ lockStatus: '3', relTaskNumber: relTaskNumber as number })])
    expect(finishMove(electrical('锁定点解锁')).may(now)).toBe(mayEnd)
  })

  test('locking cannot end without a point, unlocking can', () => {
    expect(finishMove(electrical('锁定点上锁')).may(situation({ recordStatus: '3' }))).toBe(false)
    expect(finishMove(electrical('锁定点解锁')).may(situation(unlocking))).toBe(true)
  })

  test('a choice replaces neither one that the user has not seen, nor a padlock that hangs', () => {
    const chosen = (fields: Partial<LockPoint>) => situation({ recordStatus: '3' }, undefined, [point(fields)])
    // seen is the list of points that the page showed when the user chose D2.
    const after = (seen: LockPoint[]) => choiceMove('电能', [{ energyId: 'D2' }], seen)
    expect(after([point({})]).may(chosen({ lockStatus: '1' }))).toBe(true)
    // relTaskNumber 1 says that others hold the padlock, so '2' does not block here; with 0 or an
    // unknown number it does.
    expect(after([point({})]).may(chosen({ lockStatus: '2', relTaskNumber: 1 }))).toBe(true)
    // The fresh read has a point that the page did not show, and replacing it would lose a choice
    // that the user never saw.
    expect(after([]).may(chosen({ lockStatus: '1' }))).toBe(false)
    expect(after([point({})]).may(chosen({ lockStatus: '2' }))).toBe(false)
    expect(after([point({})]).may(chosen({ lockStatus: '2', relTaskNumber: null }))).toBe(false)
    expect(after([point({})]).may(chosen({ lockStatus: null }))).toBe(false)
  })
})
