/*
 * Plays the work on the site for some permits, so that the sandbox opens with work that is going
 * on, stopped and finished. begin and finish call the real steps of the site in the order those
 * demand, each as the person who would do it. The clock is set back around them, and the records
 * get times that fit the story. Permits that exist already get a gas analysis where their kind
 * calls for one.
 */
import type { PermitKindName } from '@/areas/permits/catalogue'
import { kindNamed } from '@/areas/permits/catalogue'
import type { Gas } from '@/areas/permits/life/records'
import type { Permit } from '@/areas/permits/records'
import { personnelTypeCode as role } from '@/areas/permits/specialWorkCodes'
import { at, clock, stamp } from '../../core/clock'
import { picture } from '../../core/files'
import { who } from '../../core/plant'
import { seed } from '../../core/seeds'
import { seedSignature } from '../../core/signatures'
import { acceptBriefing, acceptWork, brief, briefings, confirmMeasures, countPeople, signIn, stop } from './life'
import { flammableGases, keepAnalysis, toxicGases } from './lifeGas'
import { briefingOf } from './lifeTexts'
import { kindOf, measuresOf, permits } from './store'
import { addSeededPermit, seededPermit, type State } from './seed'

/**
 * Takes its time from the clock, so it has to run inside clock.during to be dated in the past.
 */
function analyse(permit: Permit) {
  const analysisTime = stamp()
  const read = (gas: Gas, value: string) => ({
    ...gas,
    value,
    analysisTime,
    analysisSite: '作业点',
    analyzedBy: '吴敏',
  })
  // The field that holds the place differs from kind to kind, so its name is looked up.
  const analysisPlace = permit[kindOf(permit).fields.place!]
  const gasList = [read(flammableGases.rows[0]!, '0.02'), read(toxicGases.rows[0]!, '6')]
  keepAnalysis(
    permit,
    { analysisPlace: analysisPlace ?? '', analysisTime, analysisBy: '吴敏', oxygenValue: '20.9', gasList },
    '1004',
  )
}

/** From the briefing to the first stroke of work. */
function begin(permit: Permit) {
  const { name, gas } = kindOf(permit)
  const scenePic = picture('briefing', '班前安全交底')
  brief(permit, { briefingText: briefingOf[name], scenePic, signPic: seedSignature('1001') }, who('1001'))
  // The briefing just added is the newest and therefore the first row; both workers accept this
  // one.
  const tdwSafetyBriefingRecordId = briefings.rows[0]!.id
  for (const worker of ['1007', '1021']) {
    acceptBriefing(permit, { tdwSafetyBriefingRecordId, signPic: seedSignature(worker) }, who(worker))
  }
  // Must come before the measures are confirmed: for hot work and confined spaces that step
  // refuses without an analysis of the last two hours.
  if (gas) analyse(permit)
  const signPic = seedSignature('1005')
  // The third measure is marked as not involved and only the first has a photo, so the pages show
  // both cases. All are signed, as one unsigned measure would refuse the list.
  const confirmList = measuresOf(permit.id).map(({ serial, measure, other }, nth) => ({
    serial,
    measure,
    other,
    signPic,
    involve: nth === 2 ? 0 : 1,
    scenePic: nth ? '' : picture('measure', '现场措施'),
  }))
  confirmMeasures(permit, { confirmList }, who('1005'))
  signIn(permit, { userType: role.监护人, signPic }, who('1005'))
  signIn(permit, { userType: role.作业负责人, signPic: seedSignature('1002') }, who('1002'))
  // People may go in only after the site check, hence after confirmMeasures. The 2 counted here
  // are the ones who come out in finish, and the tests count on them.
  if (name === 'limit') countPeople(permit, { changeType: 0, changeNum: 2, tool: '防爆灯2只、铜铲2把' }, who('1005'))
}

function finish(permit: Permit) {
  const { name } = kindOf(permit)
  // The same 2 people leave first, which brings the count to 0; otherwise the acceptance would be
  // refused.
  if (name === 'limit') countPeople(permit, { changeType: 1, changeNum: 2, tool: '防爆灯2只、铜铲2把' }, who('1005'))
  const acceptance = {
    acceptUserSign: seedSignature('1003'),
    acceptanceTime: stamp().slice(0, 16),
    acceptOpinion: '现场已清理，同意验收',
    acceptDescription: name === 'limit' ? '所有现场人员、工器具已离场' : '',
  }
  acceptWork(permit, acceptance, who('1003'))
  // Possible only after the acceptance, and needed for hot work to count as finished.
  if (name === 'fire') signIn(permit, { userType: role.作业方完工验收, signPic: seedSignature('1007') }, who('1007'))
}

/**
 * Days are counted from today, so -9 lies nine days back. A kind may appear twice, with different
 * states, since permits are looked up by kind and state.
 */
const begun: [PermitKindName, State, days: number][] = [
  ['fire', 'finished', -9],
  ['limit', 'finished', -8],
  ['high', 'finished', -7],
  ['lift', 'stopped', -2],
  ['fire', 'working', -2],
  ['limit', 'working', -2],
  ['high', 'working', -2],
]

seed(() => {
  // Runs before the permits below are added, as those get their analysis in begin.
  for (const permit of permits.rows) {
    if (permit.company === 'tx' && kindOf(permit).gas) clock.during(permit.createTime!, () => analyse(permit))
  }
  for (const [name, state, days] of begun) {
    addSeededPermit(kindNamed(name), 'tx', state, state === 'finished' ? 1 : 3, days)
    const permit = permits.need(seededPermit(name, 'tx', state))
    // One day of work: begun at 08:50, then stopped at 14:10 or finished at 16:30. The stop needs
    // the briefing and the acceptance needs the site check, both of which begin provides.
    clock.during(at(days, '08:50'), () => begin(permit))
    if (state === 'stopped') clock.during(at(days, '14:10'), () => stop(permit, {}, who('1005')))
    if (state === 'finished') clock.during(at(days, '16:30'), () => finish(permit))
  }
})
