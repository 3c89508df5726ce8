/*
 * Checks the order of steps on the site through the same addresses that the client uses. A Site
 * built by site wraps one seeded permit and turns each action into a request by a certain user;
 * the table then compares the words of the last answer. Two longer tests follow what a
 * confirmation and a gas analysis leave behind. The state each case starts from comes from the
 * seeds, so a change there can break the cases here.
 */
import { beforeEach, expect, it } from 'vitest'
import type { PermitKindName } from '@/areas/permits/catalogue'
import { ask } from '../../ask'
import { at, stamp } from '../../core/clock'
import { clock, reset } from '../../index'
import { measuresOf } from './store'
import { seededPermit, type State } from './seed'

// The actions change permits and two of the steps below move the clock, so each test has to start
// from the seeds again.
beforeEach(reset)

const signPic = '/signed.png'

/** What people do to one seeded permit. Each returns the back end's words. */
function site(name: PermitKindName, state: State) {
  // The permit is found by its kind and state, so a case works if the seeds hold such a permit for
  // tx.
  const mainId = seededPermit(name, 'tx', state)
  // A list is sent as it stands and must name the permit in its own entries; an object gets mainId
  // and signPic, which the body can override.
  async function post(by: string, address: string, body: object) {
    const answer = await ask(by, `POST /dw/${address}`, Array.isArray(body) ? body : { mainId, signPic, ...body })
    // An answer without a message is handed back whole, so a test can still compare it.
    return answer.message ?? answer
  }
  const confirmList = measuresOf(mainId).map(({ serial }) => ({ serial, involve: 1, signPic }))
  return {
    states: () => ask('1002', `GET /dw/statusRecord/getByMainId/${mainId}`),
    brief: () => post('1001', 'safetyBriefingRecord/addBriefingRecord', {}),
    // The newest briefing is looked up first. Without one the id is undefined, and the request is
    // refused by the order of steps before the id is looked at.
    async acceptBriefing(by = '1007') {
      const { records } = await ask(by, 'GET /dw/safetyBriefingRecord/list', { mainId })
      return post(by, 'acceptBriefingRecord/confirmBriefingRecord', { tdwSafetyBriefingRecordId: records[0]?.id })
    },
    analyse: (analysisTime = stamp()) =>
      post('1004', 'gasAnalysisRecord/confirmGasAnalysis', [{ mainId, analysisTime }]),
    // With from = 1 the first measure is left out, which should bring the refusal that names
    // measure 1.
    confirm: (by = '1005', from = 0) =>
      post(by, 'measureConfirmList/confirmMeasure', { confirmList: confirmList.slice(from) }),
    signIn: (userType: string) => post('1007', 'executionSignIn/confirm', { userType }),
    count: (changeType: number, changeNum = 1) => post('1005', 'personnelChange/change', { changeType, changeNum }),
    stop: () => post('1005', 'stopResumeRecord/stop', {}),
    resume: () => post('1005', 'stopResumeRecord/resume', {}),
    accept: () => post('1003', 'dangerousWork/acceptance', { acceptUserSign: signPic, acceptanceTime: stamp() }),
    isFresh: () => ask('1001', 'GET /dw/dangerousWork/gasAnalysisTimeCheck', { mainId }),
  }
}

type Site = ReturnType<typeof site>

// Where a case chains two actions, the words of the first are dropped and the second is compared.
// The confined-space cases rest on the two people the seeds let in: 3 leaving would make -1 and is
// refused, and after 1 has left the other still blocks the acceptance.
it.each<[PermitKindName, State, (at: Site) => Promise<string>, string]>([
  ['high', 'running', (it) => it.brief(), '请先完成作业审批'],
  ['high', 'void', (it) => it.brief(), '该作业票已作废'],
  ['high', 'approved', (it) => it.acceptBriefing(), '请先完成安全交底'],
  ['high', 'approved', (it) => it.brief().then(() => it.confirm()), '请先完成接受安全交底'],
  ['high', 'approved', (it) => it.accept(), '请先完成安全交底'],
  ['high', 'written', (it) => it.confirm(), '当前没有需要您确认的措施'],
  ['high', 'running', (it) => it.confirm('1001'), '当前没有需要您确认的措施'],
  ['high', 'working', (it) => it.confirm('1001'), '您不是该作业票的措施确认人'],
  ['high', 'working', (it) => it.confirm('1005', 1), '第1条措施未确认'],
  ['high', 'working', (it) => it.acceptBriefing(), '您已接受过该安全交底'],
  ['high', 'working', (it) => it.signIn('8'), '该人员类型不能履职签到'],
  ['high', 'working', (it) => it.signIn('1').then(() => it.signIn('1')), '您今天已签到，请勿重复签到'],
  ['high', 'working', (it) => it.resume(), '该作业未停工'],
  ['high', 'finished', (it) => it.accept(), '该作业已完工验收'],
  ['fire', 'working', (it) => it.signIn('7'), '请先完成完工验收'],
  ['limit', 'approved', (it) => it.count(0), '请先完成安全交底'],
  ['limit', 'working', (it) => it.count(1, 3), '离场人数，不能超过当前人数'],
  ['limit', 'working', (it) => it.stop().then(() => it.count(0)), '作业已停工，不能进入'],
  ['limit', 'working', (it) => it.stop().then(() => it.count(1)), '记录成功'],
  ['limit', 'working', (it) => it.count(1).then(() => it.accept()), '作业人员未离开，无法验收'],
  ['lift', 'stopped', (it) => it.resume(), '已恢复施工'],
])('answers %s work that is %s (%#)', async (name, state, act, words) => {
  expect(await act(site(name, state))).toBe(words)
})

// Both confirmations go to the same address. This one comes before the approval, so it is kept
// with onSite false and siteCheck must stay null.
it('takes the measures confirmed for the approval for no check of the site', async () => {
  const work = site('fire', 'running')
  expect(await work.confirm()).toBe('确认成功')
  expect(await work.states()).toMatchObject({ applyFor: 1, approve: null, siteCheck: null, currentNode: 'approve' })
})

// The first sample is recorded now but dated a day back, so the time of the sample makes it stale.
it('lets an analysis hold for two hours, whatever time it claims', async () => {
  const work = site('limit', 'running')
  await work.analyse(at(-1))
  expect(await work.isFresh()).toContain('已超过2小时')
  // A sample dated three days ahead must not stretch the two hours: the time of the record limits
  // it, so it holds after 119 minutes and no longer after 121.
  await work.analyse(at(3))
  clock.set(new Date(Date.now() + 119 * 60_000))
  expect(await work.isFresh()).toBeNull()
  clock.set(new Date(Date.now() + 121 * 60_000))
  expect(await work.isFresh()).toContain('已超过2小时')
})
