import type { RouteName } from '@/host/pages'
import type { TileIcon } from '@/kit/page/tileIcon'
import type { Field } from './records'
import { licenseNoPrefixCode, workTypeCode } from './specialWorkCodes'

/** The firms whose permits have forms and flows of their own. "tx" is special work, "zd" its variant for confined spaces. */
export type Company = 'kb' | 'pj' | 'rw' | 'tx' | 'zd'

/** The fields that every kind of work has, though each under a name of its own. */
interface Fields {
  applicant: Field
  unit: Field
  /** Where the work is done, and what it is. By these two, workers know a permit. */
  place?: Field
  content: Field
  related?: Field
  risks: Field
  start: Field
  end: Field
  /** The code of `levels`. */
  level: Field
}

interface Declared<Family> {
  label: keyof typeof workTypeCode
  /** Of its tile and its list. */
  title: string
  icon: TileIcon
  /** Its addresses lie under "/dw/" and this. */
  family: Family
  /** The last word of the address that answers a new permit's number. */
  init?: `get${string}Init`
  /** The route name of its list. */
  list: RouteName
  /** The dictionary of its levels. */
  levels?: string
  fields?: Partial<Fields>
  /** The flow of each firm; "mq" is that of special work in the fuel firm. */
  flowCodes: Partial<Record<Company | 'mq', string>>
  /** The form that approvers see on a desktop. */
  formUrls: Partial<Record<Company, string>>
  /** The forms that they see on a phone: of special work, and the ticket of all other firms. */
  form: string
  ticket: string
  /** The firm of a permit that names none, until the user's own is known. */
  company?: Company
  /** The mask while its approval starts. */
  starting?: string
  /** The back end has to be told of a withdrawal. */
  updatesStatus?: true
  /** Gas is measured for it. */
  gas?: true
}

const flowCodes = (stem: string, overrides: Declared<never>['flowCodes'] = {}) => ({
  kb: `dev_tdw_${stem}`,
  pj: `dev_tdw_${stem}_pj`,
  rw: `dev_tdw_${stem}_rw`,
  tx: `dev_tdw_${stem}_tx`,
  mq: `dev_tdw_${stem}_tx_mq`,
  ...overrides,
})

const formUrls = (stem: string, special: string) => ({
  kb: `dw/modules/${stem}Form`,
  pj: `dw/modules/pj/${stem}PjForm`,
  rw: `dw/modules/rw/${stem}RwForm`,
  tx: `dw/special/modules/${special}`,
})

const usual: Fields = {
  applicant: 'applyPersonName',
  unit: 'applyDepart',
  place: 'workPlace',
  content: 'workContent',
  related: 'relevanceNumber',
  risks: 'riskIdent',
  start: 'termVaildStart',
  end: 'termVaildEnd',
  level: 'workLevel',
}

/** The kinds that were added later have other names for most of these fields. */
const later: Partial<Fields> = {
  applicant: 'applyPerson',
  related: 'involve',
  risks: 'result',
  start: 'startDate',
  end: 'endDate',
}

const kind = <Name extends string, Family extends string>(name: Name, declared: Declared<Family>) => ({
  init: 'getInit' as `get${string}Init`,
  levels: 'limit_space_work_level',
  company: 'kb' as Company,
  starting: '流程提交中',
  ...declared,
  /** Its pages are called after it: `fireAddEdit`, `fireDetail`, `firePermit`. */
  name,
  code: workTypeCode[declared.label],
  prefix: licenseNoPrefixCode[declared.label],
  fields: { ...usual, ...declared.fields },
})

/** Every kind of dangerous work, in the order of their tiles. Its measures stand in `measureLists.ts`, by its name. */
export const kinds = [
  kind('high', {
    label: '高度作业',
    title: '高空作业',
    icon: 'height',
    family: 'highWork',
    init: 'getHighWorkInit',
    list: 'highWorkList',
    levels: 'high_work_danger_level',
    fields: { level: 'dangerHighLevel' },
    flowCodes: flowCodes('high_work'),
    formUrls: formUrls('HighWork', 'HighWorkTxForm'),
    form: 'highWorkForm',
    ticket: 'highWork',
    starting: '流程发起中',
    updatesStatus: true,
  }),
  kind('limit', {
    label: '有限空间作业',
    title: '有限空间',
    icon: 'vessel',
    family: 'limitSpace',
    init: 'getLimitSpaceInit',
    list: 'limitSpaceList',
    fields: { place: 'limitSpaceName' },
    flowCodes: flowCodes('limit_space', { zd: 'dev_tdw_limit_space_zd' }),
    formUrls: { ...formUrls('LimitSpace', 'LimitSpaceWorkForm'), zd: 'dw/zdSpecial/LimitSpaceZdForm' },
    form: 'limitForm',
    ticket: 'limitSpace',
    updatesStatus: true,
    gas: true,
  }),
  kind('fire', {
    label: '动火作业',
    title: '动火作业',
    icon: 'danger',
    family: 'fireLicense',
    init: 'getFireLicenseInit',
    list: 'fireLicenseList',
    levels: 'fire_work_level',
    fields: { place: 'firePlace' },
    flowCodes: flowCodes('fire_license'),
    formUrls: formUrls('FireLicense', 'FireWorkForm'),
    form: 'fireForm',
    ticket: 'fire',
    starting: '提交中',
    updatesStatus: true,
    gas: true,
  }),
  kind('lift', {
    label: '起重吊装作业',
    title: '吊装作业',
    icon: 'hook',
    family: 'liftLicense',
    list: 'liftLicenseList',
    levels: 'lift_work_level',
    fields: { place: 'liftPlace', content: 'liftContent', related: undefined },
    flowCodes: flowCodes('lift_license'),
    formUrls: formUrls('LiftLicense', 'LiftLicenseTxForm'),
    form: 'liftLicenseForm',
    ticket: 'liftLicense',
  }),
  kind('gas', {
    label: '煤气作业',
    title: '煤气作业',
    icon: 'gauge',
    family: 'gasLicense',
    init: 'getGasLicenseInit',
    list: 'gasLicenseList',
    levels: 'gas_level_52',
    fields: { applicant: 'applyPerson', unit: 'applyUnit', place: undefined, start: 'startDate', end: 'endDate' },
    flowCodes: { tx: 'dev_tdw_gas_license' },
    formUrls: { tx: 'dw/special/modules/GasLicenseForm' },
    form: 'gas',
    ticket: 'gas',
  }),
  kind('electric', {
    label: '临时用电作业',
    title: '临时用电',
    icon: 'bolt',
    family: 'electircUse',
    list: 'electircUseList',
    fields: { ...later, risks: 'analyzeRes' },
    flowCodes: flowCodes('electirc_use', { kb: 'dev_tdw_electirc_use_001' }),
    formUrls: formUrls('ElectircUse', 'ElectricWorkTxForm'),
    form: 'electircUseForm',
    ticket: 'electircUse',
    starting: '提交中',
    gas: true,
  }),
  kind('dig', {
    label: '动土作业',
    title: '动土作业',
    icon: 'spade',
    family: 'digWork',
    list: 'digWorkList',
    fields: later,
    flowCodes: flowCodes('dig_work', {
      kb: 'dev_tdw_dig_work_001',
      tx: 'dev_tdw_dig_special_work',
      mq: 'dev_tdw_dig_special_work_mq',
    }),
    formUrls: formUrls('DigWork', 'DigWorkTxForm'),
    form: 'digWorkForm',
    ticket: 'digWork',
  }),
  kind('blind', {
    label: '盲板抽堵作业',
    title: '盲板抽堵',
    icon: 'plate',
    family: 'blindDisk',
    list: 'blindDiskList',
    fields: { ...later, unit: 'applyDepartName', place: undefined, content: 'equipName', related: 'involveWork' },
    flowCodes: flowCodes('blind_disk', { kb: 'dev_tdw_blind_disk_001' }),
    formUrls: formUrls('BlindDisk', 'BlindDiskWorkForm'),
    form: 'blindDiskForm',
    ticket: 'blindDisk',
  }),
  kind('block', {
    label: '断路作业',
    title: '断路作业',
    icon: 'barrier',
    family: 'roadBlocking',
    list: 'roadBlockList',
    fields: { ...later, place: undefined, content: 'blockingReason' },
    flowCodes: flowCodes('road_blocking'),
    formUrls: formUrls('RoadBlocking', 'RoadBlockingForm'),
    form: 'roadBlockingForm',
    ticket: 'roadBlocking',
    company: 'pj',
  }),
]

export type PermitKind = (typeof kinds)[number]
export type PermitKindName = PermitKind['name']
/** The forms of special work: one for each kind, and another for the confined spaces of the firm "zd". */
export type SpecialFormName = Exclude<PermitKindName, 'gas'> | 'limitZd'
export type Family = PermitKind['family']

export const kindNamed = (name: PermitKindName): PermitKind => kinds.find((one) => one.name === name)!

/** The kind of a `dwWorkType`. */
export const kindOfCode = (code: unknown): PermitKind | undefined => kinds.find((one) => one.code === String(code))

/** The kind of a permit's number. */
export const kindOfNumber = (licenseNo: string): PermitKind | undefined =>
  kinds.find(({ prefix }) => licenseNo.startsWith(prefix))
