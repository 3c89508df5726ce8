import { addDays, today } from '@/kit/dates'
import type { Validation } from '@/kit/form/useForm'
import { accountsOf, toPeople, type PickedUser } from '@/kit/pickers/people'
import { join, split } from '@/kit/texts'
import { SPECIAL_CHECK, SPECIAL_PROJECT } from '@/areas/hidden/records'
import { isSerious, KEY_LEVEL, LED_CHECK, type Supervision, type SupervisionRecord } from './records'

/** The two boxes: "违反禁令" (a ban was broken) and "通报" (it is to be announced). */
export const BAN = '1'
export const NOTICE = '2'

/** A supervision while it is filled in: the record, and beside it what only the form knows. */
export interface Finding extends Supervision {
  checkers: PickedUser[]
  rectifiers: PickedUser[]
  /** The boxes that are ticked, joined by ",". */
  boxes: string
  /** What the user cannot change. It follows from what was tapped last, not from the level: a stored record has none. */
  locks: { boxes: string; amount: boolean }
  /** It came with photos of leaders, so they are asked for until another kind of check is chosen. */
  wasLed: boolean
}

export const blank = (): Finding => ({
  id: '',
  underCheckOrg: '',
  orgFullName: '',
  checkDate: today(),
  checkPeople: '',
  projectName: '',
  projectSapId: '',
  hiddenTroubleType: '',
  illegalType: '1',
  hiddenTroubleLevel: '',
  hiddenTroubleTag: '',
  hiddenTroubleDescription: '',
  violateBan: '0',
  notification: '0',
  rectifyPerson: '',
  rectifyDate: addDays(today(), 7),
  checkMoney: 500,
  checkScore: '',
  portalCheckPerson: '',
  relevanceCheckListList: [],
  relevanceUnits: [],
  checkers: [],
  rectifiers: [],
  boxes: '',
  locks: { boxes: '', amount: false },
  wasLed: false,
})

/** Ticks the boxes, and the record's two flags with them. */
const ticked = (ban: boolean, notice: boolean) => ({
  boxes: join([ban ? BAN : '', notice ? NOTICE : '']),
  violateBan: ban ? '1' : '0',
  notification: notice ? '1' : '0',
})

/** An amount that is prescribed cannot be changed, nor can the boxes that prescribe it. */
const prescribed = (checkMoney: number, ...boxes: string[]) => ({
  checkMoney,
  locks: { boxes: join(boxes), amount: true },
})
const usualAmount = () => ({ checkMoney: 500, locks: { boxes: '', amount: false } })

/** A serious hidden trouble is announced and costs 1000. Only a major one may be marked as a broken ban too. */
export function bindLevelChange(of: Finding) {
  const serious = isSerious(of)
  const fixed = of.hiddenTroubleLevel == KEY_LEVEL ? [BAN, NOTICE] : [NOTICE]
  Object.assign(of, ticked(false, serious), serious ? prescribed(1000, ...fixed) : usualAmount())
}

/** A broken ban is announced and costs 10000. Unticking it unticks both boxes. */
export function checkboxChange(of: Finding) {
  const tapped = split(of.boxes)
  if (tapped.includes(BAN)) Object.assign(of, ticked(true, true), prescribed(10_000, NOTICE))
  else Object.assign(of, ticked(false, of.violateBan !== '1' && tapped.includes(NOTICE)), usualAmount())
}

export const hasLeaders = ({ checkType, wasLed }: Finding) => checkType == LED_CHECK || wasLed

/**
 * A stored record in the form, whole: what the form has no row for goes back as it came. Whoever reads it again gives the
 * same `start`, so that no day moves on overnight.
 */
export function restore(record: Partial<SupervisionRecord>, start = blank()): Finding {
  return {
    ...start,
    ...record,
    ...ticked(record.violateBan == '1', record.notification == '1'),
    hiddenTroubleTag: record.hiddenTroubleTagName ?? '',
    orgFullName: record.underCheckDepartName ?? record.orgFullName ?? '',
    illegalType: record.illegalType || start.illegalType,
    checkDate: record.checkDate?.slice(0, 10) || start.checkDate,
    rectifyDate: record.rectifyDate?.slice(0, 10) || start.rectifyDate,
    checkers: toPeople(record.checkPeople, record.checkPeopleName),
    rectifiers: toPeople(record.rectifyPerson, record.rectifyPersonName),
    wasLed: !!record.picsLeader,
  }
}

/** The record as it is sent. */
export function toRecord(finding: Finding): Supervision {
  const { checkers, rectifiers, boxes: _boxes, locks: _locks, wasLed: _wasLed, ...entered } = finding
  const { specialProject, specialCheckType, ...record } = entered
  return {
    ...record,
    ...(record.checkType == SPECIAL_PROJECT && { specialProject }),
    ...(record.checkType == SPECIAL_CHECK && { specialCheckType }),
    checkPeople: accountsOf(checkers),
    rectifyPerson: accountsOf(rectifiers),
    terminal: 2,
  }
}

export const validations: Validation<Finding>[] = [
  [(of) => !of.processInstanceId, '隐患已提报,请勿重复提交'],
  ['underCheckOrg', '请选择所属部门'],
  ['hiddenTroubleType', '请选择隐患类别'],
  ['hiddenTroubleLevel', '请选择隐患级别'],
  ['illegalType', '请选择违章类别'],
  ['hiddenTroubleDescription', '请输入隐患描述'],
  ['checkMoney', '输入考核金额，不考核则输入0'],
  ['checkers', '请选择检查人'],
  ['rectifiers', '请选择整改人'],
  ['pic', '请上传隐患照片'],
  [(of) => !isSerious(of) || of.rectifyRequirement, '重点或者重大隐患时【整改要求】必填', 'rectifyRequirement'],
  // a draft may be weeks old: its hidden trouble would be late from the start
  [(of) => of.rectifyDate >= today(), '整改时限已过，请重新选择', 'rectifyDate'],
]
