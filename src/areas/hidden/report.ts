import { UNLOCATED, type PlaceCheckItem } from '@/areas/checkTask/records'
import { addDays, today } from '@/kit/dates'
import { tellFault } from '@/kit/form/faults'
import type { Validation } from '@/kit/form/useForm'
import { accountsOf, toPeople, type PickedUser } from '@/kit/pickers/people'
import { me } from '@/service/session'
import { isRectifiedAlone, SPECIAL_CHECK, type HiddenTroubleRecord, type HiddenTroubleReport } from './records'

/** A report while it is filled in: the record, and beside it what only the form knows. */
export interface Report extends HiddenTroubleReport {
  rectifiers: PickedUser[]
  /** Who is assessed for it. */
  assessed: PickedUser[]
  /** What was scanned, by its name. */
  equipment: string
}

export const blank = (): Report => ({
  id: '',
  hiddenTroubleDescribe: '',
  hiddenTroubleType: '',
  hiddenTroubleLevel: '',
  checkType: '',
  coordinate: 0,
  hiddenTroubleOrgId: '',
  hiddenTroubleOrgName: '',
  placeId: '',
  location: '',
  projectName: '',
  hiddenTroubleFile: '',
  optionType: '1',
  submissionType: '01',
  rectifyDate: addDays(today(), 7),
  rectifyRequirement: '',
  rectifyMeasure: '',
  violateBan: 0,
  isPortalSupervision: 0,
  relevanceCheckListList: [],
  isSafeProvement: '0',
  remark: '',
  controlMeasure: '',
  planId: '',
  rectifiers: [],
  assessed: [],
  equipment: '',
})

/** Flags come as numbers, as texts, or not at all. */
const flag = (value: unknown) => (Number(value) === 1 ? 1 : 0)

/** A deadline that has passed is asked for again. */
const isAhead = (deadline?: string | null) => !!deadline && deadline >= today()

/**
 * A stored record in the form, whole: what the form has no row for goes back as it came. Whoever reads it again gives the
 * same `start`, so that no day moves on overnight.
 */
export function restore(record: Partial<HiddenTroubleRecord>, start = blank()): Report {
  const deadline = record.rectifyDate?.slice(0, 10) || start.rectifyDate
  return {
    ...start,
    ...record,
    rectifyDate: isAhead(deadline) ? deadline : '',
    optionType: record.optionType || start.optionType,
    submissionType: record.submissionType || start.submissionType,
    coordinate: flag(record.coordinate),
    violateBan: flag(record.violateBan),
    isPortalSupervision: flag(record.isPortalSupervision),
    isSafeProvement: String(flag(record.isSafeProvement)),
    // where the server did not send them, an empty list would delete them
    relevanceCheckListList: record.relevanceCheckListList ?? undefined,
    rectifiers: toPeople(record.rectifyPersonId, record.rectifyPersonName),
    assessed: toPeople(record.portalCheckPerson),
  }
}

/** Begins a report with what a check found. The whole task goes along, except a location that the phone did not find. */
export const fromTask = (task: PlaceCheckItem): Report =>
  restore({
    ...task,
    ...(task.location?.startsWith(UNLOCATED) && { location: '' }),
    checkTaskId: task.id,
    hiddenTroubleDescribe: task.outControlSituation,
  })

/** The record as it is sent. `finder` rectifies it alone where nobody else is to. */
export const toRecord = (
  { rectifiers, assessed, equipment: _equipment, ...record }: Report,
  finder: string,
): HiddenTroubleReport => ({
  ...record,
  userNames: isHandedOn(record) ? accountsOf(rectifiers) : finder,
  portalCheckPerson: accountsOf(assessed) || (record.portalCheckPerson === null ? null : ''),
  terminal: 2,
})

type Of<K extends keyof Report> = Pick<Report, K>

export const isHandedOn = (of: Of<'optionType'>) => !isRectifiedAlone(of)
export const isSupervised = ({ isPortalSupervision }: Of<'isPortalSupervision'>) => isPortalSupervision === 1

/** One tenant tags its hidden troubles, and has special checks. */
export const usesTags = () => me()?.relTenantIds === '3'
export const isSpecialCheck = ({ checkType }: Of<'checkType'>) => usesTags() && checkType == SPECIAL_CHECK

/** Patrol supervision takes an assessment of at least 100 yuan. */
const isEnoughForSupervision = ({ checkMoney }: Of<'checkMoney'>) => Number(checkMoney) >= 100

/** Switches patrol supervision off where the assessed amount is too small for it, and says why. */
function checkSupervision(report: Report, text: string): boolean {
  if (!isSupervised(report) || isEnoughForSupervision(report)) return true
  report.isPortalSupervision = 0
  tellFault(report, [text, 'checkMoney'])
  return false
}

export const supervisionChosen = (report: Report) => checkSupervision(report, '考核金额大于等于100元才可选择')

const needsDescription: Validation<Report> = ['hiddenTroubleDescribe', '请输入隐患描述']
const needsDepart: Validation<Report> = ['hiddenTroubleOrgId', '请选择隐患所属部门']
const needsPhoto: Validation<Report> = ['hiddenTroubleFile', '请上传隐患照片']
const needsDeadline: Validation<Report> = [(of) => isAhead(of.rectifyDate), '请选择整改时限', 'rectifyDate']
const needsRequirement: Validation<Report> = ['rectifyRequirement', '请输入整改要求']
const needsRectifier = (text: string): Validation<Report> => [
  (of) => !isHandedOn(of) || of.rectifiers.length,
  text,
  'rectifiers',
]
const needsTag: Validation<Report> = [
  (of) => !isSupervised(of) || !usesTags() || of.illegalType,
  '请选择隐患标签',
  'illegalType',
]

/** What each form asks for, in its own order. */
export const validations = {
  full: [
    needsDescription,
    needsDepart,
    needsPhoto,
    needsDeadline,
    needsRectifier('请选择整改人'),
    needsRequirement,
    (of) => checkSupervision(of, '巡查督导记录考核金额不可小于100'),
    needsTag,
  ],
  scan: [
    needsDescription,
    needsDepart,
    needsDeadline,
    needsRequirement,
    needsRectifier('请选择整改负责人'),
    needsPhoto,
  ],
} satisfies Record<string, Validation<Report>[]>
