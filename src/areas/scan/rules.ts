import { decode, readJson, type Params } from '@/host/address'
import { isRoute, type Route } from '@/host/pages'

/** Where a code leads: to a page, or to what the back end knows of it. */
export type Way = { open: Route; params?: Params } | { place: string } | { customTask: string }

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
  /** What the code says, as JSON or in its query. */
  said: Record<string, unknown>
}

/** null: the code is this rule's, but names no page. */
type Rule = (code: Code) => Way | null | false | undefined

const to = (open: Route, params?: Params): Way => ({ open, params })

/** An address that stands in a code with the web server's name before it. */
function inner(text: string): Way | null {
  const address = text.slice(text.indexOf('/subPages'))
  return isRoute(address) ? to(address) : null
}

/** A page of the app, or of its desktop sister, that a code's address names by one of its keys. */
const linked =
  (part: string, keys: string[], page: Route, param: string): Rule =>
  ({ text }) => {
    const value = text.includes(part) && keys.map((key) => getUrlParam(key, text)).find(Boolean)
    return value ? to(page, { [param]: decode(value) }) : undefined
  }

const hazardPage = '/pages/checkTask/scanCodeMajorHazard'
const educationPage = '/pages/co/TcoSafetyEducationSignH5'
const permitPage = '/pages/co/ConstructionSafetyPermitDetail'
const entryPage = '/pages/co/ConstructionSafetyEntryApprovalDetail'

/** Rules on the text as it is. */
const written = {
  work: ({ text }) => text.includes('dwWorkDetail') && inner(text),
  briefing: ({ text }) => text.includes('/subPages/specialWork/acceptSafetyBriefing') && inner(text),
  signature: ({ text }) => text === 'korvane://mobile/signature' && to('/pages/signature/signature'),
  outsourcing: ({ text }) => text === 'korvane://mobile/outsourcing' && to('/pages/signature/outsourcing'),
  hazardAddress: linked(hazardPage, ['hazardNumber'], hazardPage, 'hazardNumber'),
  education: linked(educationPage, ['safetyEducationId', 'id'], educationPage, 'safetyEducationId'),
  permit: linked(permitPage, ['permitId'], permitPage, 'permitId'),
  permitOfDesktop: linked('/dw/special/ConstructionSafetyPermitH5', ['id'], permitPage, 'permitId'),
  entry: linked(entryPage, ['id'], entryPage, 'id'),
  entryOfDesktop: linked('/dw/special/ConstructionSafetyEntryApprovalH5', ['id'], entryPage, 'id'),
} satisfies Record<string, Rule>

/** Pages that read what they get as JSON. */
const json = (value: unknown) => JSON.stringify(value ?? '')

const typed =
  (type: string, way: (said: Code['said']) => Way): Rule =>
  ({ said }) =>
    said.type === type && way(said)

/** Opens a page with one of the code's values, where the code has it. */
const carrying =
  (key: string, page: Route, param: string, as: (value: unknown) => unknown = String): Rule =>
  ({ said }) =>
    !!said[key] && to(page, { [param]: as(said[key]) })

/** Rules on what the code says. */
const spoken = {
  workTask: ({ said }) =>
    said.type === 'dw' &&
    said.function === 'processHandling' &&
    to('/subPages/specialWork/processHandling', { taskId: said.taskId }),
  exam: ({ text, said }) =>
    text.includes('/trainingExam') && to('/pages/training/trainingExam', { recordId: json(said.recordId) }),
  course: ({ said }) =>
    ['signIn', 'detail', 'unified'].includes(said.type as string) &&
    to('/pages/training/trainingStudent', { recordId: json(said.key || said.recordId) }),
  courseRecord: carrying('recordId', '/pages/training/trainingStudent', 'recordId', json),
  person: carrying('userId', '/pages/training/checkUserRecord', 'userId', json),
  violation: typed('violateReportQrCode', () => to('/pages/supervise/violateReportQrCode')),
  hiddenTrouble: typed('hiddenTroubleReport', () => to('/pages/checkTask/hiddenTroubleReport')),
  hazard: typed('nrccMajorHazard', ({ key }) => to(hazardPage, { hazardNumber: String(key ?? '') })),
  dayPlan: typed('dayPlan', ({ key }) => to('/pages/dailyPlan/workerSign', { mainId: json(key) })),
  customTask: typed('customCheckTask', ({ key }) => ({ customTask: String(key ?? '') })),
  training: carrying('key', '/pages/training/trainingDetail', 'recordId', json),
  placeEquipment: carrying('placeEmId', 'scanPlaceQr', 'id'),
  emergencyPlace: carrying('locationId', 'emengencyPlaceList', 'id'),
  supplies: carrying('suppliesId', '/pages/emengency/emengencySuppliesDetail', 'id'),
  meeting: carrying('meetingId', '/pages/checkTask/safeMeetingDetail', 'id'),
  drill: carrying('drillPlanId', '/pages/emengency/emengencyDetail', 'drillPlanId'),
  /** What nothing else takes is the bare code of a place or of equipment. */
  place: ({ text }) => ({ place: text }),
} satisfies Record<string, Rule>

export type RuleName = keyof typeof written | keyof typeof spoken

const inJson = ['type', 'key', 'userId', 'function', 'taskId']
const inQuery = ['userId', 'type', 'recordId', 'placeEmId', 'locationId', 'suppliesId', 'meetingId', 'drillPlanId']

const pickFields = (names: string[], read: (name: string) => unknown) =>
  Object.fromEntries(names.map((name) => [name, read(name)]))

/** What a code says; nothing for a text that is neither JSON nor an address with a query. */
function hear(text: string, jsonOnly: boolean): Code['said'] | undefined {
  if (/^\d+$/.test(text)) return {} // a bare code, though JSON knows no number that begins with 0
  const value = readJson<Record<string, unknown>>(text)
  if (value !== undefined && value !== null) return pickFields(inJson, (name) => value[name])
  if (jsonOnly || (getUrlParam('userId', text) === '' && getUrlParam('type', text) === '')) return undefined
  return pickFields(inQuery, (name) => decode(getUrlParam(name, text) ?? ''))
}

/**
 * Where a scanned text leads; nothing where it names no page. The first rule that applies decides. A page of one area
 * reads only the codes of its `rules`.
 */
export function readCode(
  text: string,
  { rules, jsonOnly = false }: { rules?: readonly RuleName[]; jsonOnly?: boolean } = {},
) {
  const first = (all: Record<string, Rule>, code: Code) => {
    for (const [name, rule] of Object.entries(all)) {
      const way = (!rules || rules.includes(name as RuleName)) && rule(code)
      if (way || way === null) return way
    }
    return undefined
  }
  const way = first(written, { text, said: {} })
  if (way !== undefined) return way
  const said = hear(text, jsonOnly)
  return said && first(spoken, { text, said })
}
