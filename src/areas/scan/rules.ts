import { decode, readJson, type Params } from '@/host/address'
import { isRoute, type Route } from '@/host/pages'

/** Where a code leads: to a page, or to a place or check task that the back end has to look up first. */
export type Target = { open: Route; params?: Params } | { place: string } | { customTask: string }

/** The raw value of a key of a scanned address: '' without a query, nothing where the query lacks the key. */
export function getUrlParam(key: string, text: string): string | undefined {
  const query = text.split('?')[1]
  if (query === undefined) return ''
  return query
    .split('&')
    .map((pair) => pair.split('='))
    .find(([name]) => name === key)?.[1]
}

interface Code {
  text: string
  /** The fields of its JSON or of its query. */
  fields: Record<string, unknown>
}

/** Returns null where the code is of this kind but names no page: then no other rule is tried. */
type Rule = (code: Code) => Target | null | false | undefined

const to = (open: Route, params?: Params): Target => ({ open, params })

/** The app's page in an address that begins with the web server's name. */
function pageIn(text: string): Target | null {
  const address = text.slice(text.indexOf('/subPages'))
  return isRoute(address) ? to(address) : null
}

/** For an address of the app or of its desktop edition: opens `page` with the value of the first of `keys` that is set. */
const forAddress =
  (part: string, keys: string[], page: Route, param: string): Rule =>
  ({ text }) => {
    const value = text.includes(part) && keys.map((key) => getUrlParam(key, text)).find(Boolean)
    return value ? to(page, { [param]: decode(value) }) : undefined
  }

const hazardPage = '/pages/checkTask/scanCodeMajorHazard'
const educationPage = '/pages/co/TcoSafetyEducationSignH5'
const permitPage = '/pages/co/ConstructionSafetyPermitDetail'
const entryPage = '/pages/co/ConstructionSafetyEntryApprovalDetail'

/** Rules that look at the text itself. They are tried first. */
const textRules = {
  work: ({ text }) => text.includes('dwWorkDetail') && pageIn(text),
  briefing: ({ text }) => text.includes('/subPages/specialWork/acceptSafetyBriefing') && pageIn(text),
  signature: ({ text }) => text === 'korvane://mobile/signature' && to('/pages/signature/signature'),
  outsourcing: ({ text }) => text === 'korvane://mobile/outsourcing' && to('/pages/signature/outsourcing'),
  hazardAddress: forAddress(hazardPage, ['hazardNumber'], hazardPage, 'hazardNumber'),
  education: forAddress(educationPage, ['safetyEducationId', 'id'], educationPage, 'safetyEducationId'),
  permit: forAddress(permitPage, ['permitId'], permitPage, 'permitId'),
  permitOfDesktop: forAddress('/dw/special/ConstructionSafetyPermitH5', ['id'], permitPage, 'permitId'),
  entry: forAddress(entryPage, ['id'], entryPage, 'id'),
  entryOfDesktop: forAddress('/dw/special/ConstructionSafetyEntryApprovalH5', ['id'], entryPage, 'id'),
} satisfies Record<string, Rule>

/** For pages that read their parameters as JSON. */
const json = (value: unknown) => JSON.stringify(value ?? '')

const forType =
  (type: string, target: (fields: Code['fields']) => Target): Rule =>
  ({ fields }) =>
    fields.type === type && target(fields)

/** For a code that has the field `key`: opens `page` with its value. */
const forField =
  (key: string, page: Route, param: string, as: (value: unknown) => unknown = String): Rule =>
  ({ fields }) =>
    !!fields[key] && to(page, { [param]: as(fields[key]) })

/** Rules that look at the code's fields. */
const fieldRules = {
  workTask: ({ fields }) =>
    fields.type === 'dw' &&
    fields.function === 'processHandling' &&
    to('/subPages/specialWork/processHandling', { taskId: fields.taskId }),
  exam: ({ text, fields }) =>
    text.includes('/trainingExam') && to('/pages/training/trainingExam', { recordId: json(fields.recordId) }),
  course: ({ fields }) =>
    ['signIn', 'detail', 'unified'].includes(fields.type as string) &&
    to('/pages/training/trainingStudent', { recordId: json(fields.key || fields.recordId) }),
  courseRecord: forField('recordId', '/pages/training/trainingStudent', 'recordId', json),
  person: forField('userId', '/pages/training/checkUserRecord', 'userId', json),
  violation: forType('violateReportQrCode', () => to('/pages/supervise/violateReportQrCode')),
  hiddenTrouble: forType('hiddenTroubleReport', () => to('/pages/checkTask/hiddenTroubleReport')),
  hazard: forType('nrccMajorHazard', ({ key }) => to(hazardPage, { hazardNumber: String(key ?? '') })),
  dayPlan: forType('dayPlan', ({ key }) => to('/pages/dailyPlan/workerSign', { mainId: json(key) })),
  customTask: forType('customCheckTask', ({ key }) => ({ customTask: String(key ?? '') })),
  training: forField('key', '/pages/training/trainingDetail', 'recordId', json),
  placeEquipment: forField('placeEmId', 'scanPlaceQr', 'id'),
  emergencyPlace: forField('locationId', 'emengencyPlaceList', 'id'),
  supplies: forField('suppliesId', '/pages/emengency/emengencySuppliesDetail', 'id'),
  meeting: forField('meetingId', '/pages/checkTask/safeMeetingDetail', 'id'),
  drill: forField('drillPlanId', '/pages/emengency/emengencyDetail', 'drillPlanId'),
  /** Whatever no other rule takes is the bare code of a place or of equipment. */
  place: ({ text }) => ({ place: text }),
} satisfies Record<string, Rule>

export type RuleName = keyof typeof textRules | keyof typeof fieldRules

const jsonFields = ['type', 'key', 'userId', 'function', 'taskId']
const queryFields = ['userId', 'type', 'recordId', 'placeEmId', 'locationId', 'suppliesId', 'meetingId', 'drillPlanId']

const pickFields = (names: string[], read: (name: string) => unknown) =>
  Object.fromEntries(names.map((name) => [name, read(name)]))

/** The fields of a code; undefined for a text that is neither JSON nor an address with a query. */
function readFields(text: string, jsonOnly: boolean): Code['fields'] | undefined {
  if (/^\d+$/.test(text)) return {} // a bare code, though JSON knows no number that begins with 0
  const value = readJson<Record<string, unknown>>(text)
  if (value !== undefined && value !== null) return pickFields(jsonFields, (name) => value[name])
  if (jsonOnly || (getUrlParam('userId', text) === '' && getUrlParam('type', text) === '')) return undefined
  return pickFields(queryFields, (name) => decode(getUrlParam(name, text) ?? ''))
}

/**
 * Where a scanned text leads; undefined or null where it names no page. The first rule that applies decides. A page of
 * one area allows only its own `rules`.
 */
export function readCode(
  text: string,
  { rules, jsonOnly = false }: { rules?: readonly RuleName[]; jsonOnly?: boolean } = {},
) {
  const first = (all: Record<string, Rule>, code: Code) => {
    for (const [name, rule] of Object.entries(all)) {
      const target = (!rules || rules.includes(name as RuleName)) && rule(code)
      if (target || target === null) return target
    }
    return undefined
  }
  const target = first(textRules, { text, fields: {} })
  if (target !== undefined) return target
  const fields = readFields(text, jsonOnly)
  return fields && first(fieldRules, { text, fields })
}
