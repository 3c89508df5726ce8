import { UNLOCATED, type PlaceCheckItem } from '@/areas/checkTask/records'
import { addDays, today } from '@/kit/dates'
import { tellFault } from '@/kit/form/faults'
import type { Validation } from '@/kit/form/useForm'
import { accountsOf, toPeople, type PickedUser } from '@/kit/pickers/people'
import { me } from '@/service/session'
import { isAlone, SPECIAL_CHECK, type HiddenTroubleRecord, type HiddenTroubleReport } from './records'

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

/** A stored record in the form, whole: what the form has no row for goes back as it came. */
export function restore(record: Partial<HiddenTroubleRecord>): Report {
  const start = blank()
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
    // where the server did not tell them, an empty list would wipe them out
    relevanceCheckListList: record.relevanceCheckListList ?? undefined,
    rectifiers: toPeople(record.rectifyPersonId, record.rectifyPersonName),
    assessed: toPeople(record.portalCheckPerson),
  }
}

/** What a check found, as the beginning of a report: the whole task goes along, but for a location that is none. */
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

export const isHandedOn = (of: Of<'optionType'>) => !isAlone(of)
export const isSupervised = ({ isPortalSupervision }: Of<'isPortalSupervision'>) => isPortalSupervision === 1

/** One tenant tags its hidden troubles, and has special checks. */
export const isTagging = () => me()?.relTenantIds === '3'
export const isSpecialCheck = ({ checkType }: Of<'checkType'>) => isTagging() && checkType == SPECIAL_CHECK

/** A patrol supervision assesses with a hundred yuan at least. */
const isDear = ({ checkMoney }: Of<'checkMoney'>) => Number(checkMoney) >= 100

/** Takes a patrol supervision back that the amount doesn't allow, and says why. */
function allowSupervision(report: Report, text: string): boolean {
  if (!isSupervised(report) || isDear(report)) return true
  report.isPortalSupervision = 0
  tellFault(report, [text, 'checkMoney'])
  return false
}

export const supervisionChosen = (report: Report) => allowSupervision(report, '考核金额大于等于100元才可选择')

const described: Validation<Report> = ['hiddenTroubleDescribe', '请输入隐患描述']
const belongs: Validation<Report> = ['hiddenTroubleOrgId', '请选择隐患所属部门']
const pictured: Validation<Report> = ['hiddenTroubleFile', '请上传隐患照片']
const dated: Validation<Report> = [(of) => isAhead(of.rectifyDate), '请选择整改时限', 'rectifyDate']
const demanding: Validation<Report> = ['rectifyRequirement', '请输入整改要求']
const entrusted = (text: string): Validation<Report> => [
  (of) => !isHandedOn(of) || of.rectifiers.length,
  text,
  'rectifiers',
]
const tagged: Validation<Report> = [
  (of) => !isSupervised(of) || !isTagging() || of.illegalType,
  '请选择隐患标签',
  'illegalType',
]

/** What each form asks for, in its own order. */
export const validations = {
  full: [
    described,
    belongs,
    pictured,
    dated,
    entrusted('请选择整改人'),
    demanding,
    (of) => allowSupervision(of, '巡查督导记录考核金额不可小于100'),
    tagged,
  ],
  scan: [described, belongs, dated, demanding, entrusted('请选择整改负责人'), pictured],
} satisfies Record<string, Validation<Report>[]>
