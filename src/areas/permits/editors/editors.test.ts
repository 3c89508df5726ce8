/*
 * Holds the permit editors against the rest of the permit area: their rows against what lists,
 * tickets and approvers read, their validations against their stars and locks, and their bodies
 * against what should be sent. Editors are built from an opening, either `adding` or `editing`,
 * and examined as data without a screen. Many checks run over the tables of special forms and
 * tickets, so a new entry there is covered at once. The user is a shared object that single tests
 * change; it decides on tenant rules and has to be reset between tests.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { groupsOf, holds, isFilled } from '@/kit/form/useForm'
import type { Row } from '@/kit/types'
import { store, USER_INFO } from '@/platform/store'
import { http } from '@/service/http'
import { cards } from '../coalGas/cards'
import { gasEditor } from '../coalGas/editor'
import { formSections } from '../forms/tables'
import { kindNamed, type Company, type PermitKindName, type SpecialFormName } from '../catalogue'
import { measuredOf } from '../measures'
import type { MeasureEntry, Permit } from '../records'
import { approvalTickets, type TicketName } from '../tickets/tables'
import { editorProcess } from './approval'
import { bodyOf, timeValidations, type Editor, type PermitDraft } from './editor'
import { firmEditor } from './firms'
import { specialEditors } from './specialEditors'
import type { SampledDraft } from './sampling'
import { specialEditor } from './special'

/**
 * vi.mock is moved above the imports, so the object its factory uses has to be hoisted too. Tests
 * change it in place, and me() returns the changed one.
 */
const user = vi.hoisted(() => ({ realname: '周建国', orgCode: 'A01A01A03', relTenantIds: '3' }))
vi.mock('@/service/session', async (original) => ({ ...(await original<object>()), me: () => user }))
// Tenant 12 alone makes a user of the fuel firm; left over from one test, it would change flows
// and required fields in the next.
beforeEach(() => void (user.relTenantIds = '3'))

const adding = { isAdd: true, disabled: false }
const editing = (stored: Partial<Permit> = {}, disabled = false) => ({
  isAdd: false,
  disabled,
  stored: { id: 'P', ...stored },
})
const rowsOf = (editor: Editor<any>) => groupsOf(editor.rows).flatMap(({ rows }) => rows)
const fieldsOf = (editor: Editor<any>) => rowsOf(editor).map(([, field]) => field)
/**
 * The fixed time lets tests compute what an editor derives from it. The empty serials stand for a
 * form on which no measure is ticked.
 */
const startOf = <F extends PermitDraft>(editor: Editor<F>) =>
  ({ serials: [], ...editor.start?.('2026-12-20 09:30') }) as unknown as F
/**
 * The trip through JSON drops keys that are undefined, as sending would, so toEqual sees just what
 * reaches the back end.
 */
const sent = (editor: Editor<any>, of: object) => JSON.parse(JSON.stringify(bodyOf(editor, { serials: [], ...of })))

/** What the validations say of a form, each with its row. */
const faultsOf = (validations: Editor<any>['validations'], of: any) =>
  validations.flatMap((validation) => {
    // Validations written as functions are left out; the tests judge the tuples alone.
    if (typeof validation === 'function') return []
    // Without a third part, the fault belongs to the row of the field it asks for.
    const [wanted, text, row = wanted as string] = validation
    // A condition that yields false becomes undefined here, and so counts as missing like an empty
    // field. The text '0' is truthy and stays.
    return isFilled((typeof wanted === 'function' ? wanted(of) : of[wanted]) || undefined) ? [] : [{ text, row }]
  })

const specials = Object.keys(specialEditors) as SpecialFormName[]
const tickets = Object.keys(approvalTickets) as TicketName[]
const all: [string, Editor<any>][] = [
  ...specials.map((name): [string, Editor<any>] => [name, specialEditor(name, adding)]),
  ...tickets.flatMap((name) =>
    (['pj', 'rw'] as const).map((firm): [string, Editor] => [`${name} of ${firm}`, firmEditor(name, firm, adding)]),
  ),
]

it.each(all)('%s has each row once, under a label, and those that the lists and tickets read', (_, editor) => {
  const fields = fieldsOf(editor)
  expect(fields).toEqual([...new Set(fields)])
  // The measures may go without a label; another row without one would fail here.
  expect(rowsOf(editor).filter(([label, field]) => !label && field !== 'serials')).toEqual([])
  // Some kinds of work name no field for one of these, hence the filter.
  const { unit, place, content, risks } = editor.kind.fields
  expect(fields).toEqual(expect.arrayContaining(['licenseNo', unit, place, content, risks].filter(Boolean)))
})

/**
 * Pairs an editor with the rows its approvers see. Forms without an entry in the lookup get
 * undefined, which the test takes as an empty list.
 */
const read: [name: string, editor: Editor<any>, rows: Row<any>[], leavesOut?: string[]][] = [
  ...specials.map((name): (typeof read)[number] => [
    name,
    specialEditor(name, adding),
    formSections[name].flatMap((section) => (typeof section === 'string' ? [] : section.rows)),
    // the agreed forms do without these
    { limitZd: ['guardianName'], electric: ['workVol'], high: ['licenseNo'], lift: ['licenseNo'], dig: ['licenseNo'] }[
      name as string
    ],
  ]),
  ['gas', gasEditor(adding), Object.values(cards).flat()],
]
/** These are read in blocks of their own: the gas analysis, the measures, the drawing and the sheet of coal gas. */
const inBlocks = /^(analysis|tdw|oxygen|serials$|file$|id$|gasClean$)/

it.each(read)('approvers of %s read every field of its editor', (_, editor, rows, leavesOut = []) => {
  // Renders what the approvers' rows would show. A field counts as read if filling it alone
  // changes this text, which also catches rows that compute their value from several fields.
  const screen = (of: Record<string, unknown>) =>
    JSON.stringify(rows.map(([, value]) => (typeof value === 'function' ? value(of) : of[value])))
  // a time fits every field but the switch
  const changes = (field: string) =>
    screen({ [field]: field === 'skipProcess' ? 1 : '2026-12-26 09:30' }) !== screen({})
  const unread = fieldsOf(editor).filter((field) => !inBlocks.test(field) && !changes(field))
  // An exact match works both ways: a field that gains a row must also leave the list of
  // exceptions.
  expect(unread, 'needs a row in forms/tables.ts, or in coalGas/cards.ts').toEqual(leavesOut)
})

describe.each(specials)('special work: %s', (name) => {
  it('says of each starred row that it is missing, at that row', () => {
    const editor = specialEditor(name, adding)
    const blank = startOf(editor)
    const faults = faultsOf(editor.validations, blank)
    const starred = rowsOf(editor).flatMap(([, field, { star }]) => (holds(star, blank) ? field : []))
    // These carry a star, but no validation asks for them.
    const unchecked = name === 'limitZd' ? ['licenseNo', 'guardianName'] : ['licenseNo']
    // Sorting makes the order irrelevant, yet a field reported twice still fails.
    expect([...faults.map(({ row }) => row), ...unchecked].sort()).toEqual(starred.sort())
    for (const { text } of faults) expect(text).toMatch(/^请\S+$/)
  })

  // Either sign is enough to lock: the opening says so, or the stored status shows that the permit
  // has been handed in.
  it.each([
    ['as it is opened', editing({}, true)],
    ['while it stands open', editing({ bpmStatus: '2' })],
  ])('locks what was signed once the permit runs, %s, and leaves its times and risks open', (_, opening) => {
    const editor = specialEditor(name, opening)
    const locked = rowsOf(editor).flatMap(([, field, control]) => (holds(control.locked, {}) ? field : []))
    const signed = /^(applyDepart|serials|skipProcess|work(Level|Type|Height|DepartHead)|danger|fireWay|measure|belong)/
    // Equality also proves that nothing else is locked, such as the times and risks.
    expect(locked).toEqual(fieldsOf(editor).filter((field) => signed.test(field)))
  })
})

// Exactly three days pass, one minute more does not. Equal times pass, and a lone end is not
// judged. The trading firm's 65 days pass because no limit applies there. Where the times are in
// order, the first complaint is the missing applicant.
it.each<[SpecialFormName, string, string, string?]>([
  ['fire', '2026-12-26 08:00', '2026-12-29 08:00:00'],
  ['fire', '2026-12-26 08:00', '2026-12-29 08:01', '作业有效期不得超过3天'],
  ['fire', '2026-12-26 08:01', '2026-12-26 08:00', '结束时间不得早于开始时间'],
  ['fire', '', '2026-12-26 08:00'],
  ['limit', '2026-12-26 08:00:00', '2026-12-26 08:00'],
  ['limitZd', '2026-12-26 08:00', '2027-03-01 08:00'],
  ['dig', '2027-01-01 00:00', '2026-12-31 23:59', '结束时间不得早于开始时间'],
])('judges %s from %s to %s before anything else', (name, from, to, text = '请输入申请单位') => {
  const { kind, validations } = specialEditor(name, adding)
  // Taking the first fault shows that the time rules stand ahead of the required fields.
  expect(faultsOf(validations, { [kind.fields.start]: from, [kind.fields.end]: to })[0]!.text).toBe(text)
})

it('gives confined-space work of the trading firm fifteen days, unless it has an end', () => {
  const editor = specialEditor('limitZd', adding)
  expect(startOf(editor)).toMatchObject({ termVaildStart: '2026-12-20 09:30', termVaildEnd: '2027-01-04 09:30' })
  const endAfter = (termVaildStart: string, termVaildEnd: string) => {
    const of = { termVaildStart, termVaildEnd }
    // Calls the handler as the screen would after a pick; it writes the end into the same object.
    rowsOf(editor).find(([, field]) => field === 'termVaildStart')![2].changed!(of)
    expect(faultsOf(timeValidations(editor.kind), of)).toEqual([])
    return of.termVaildEnd
  }
  // February 2027 has 28 days, so fifteen days from the 20th end on March 7. The seconds are cut
  // off.
  expect(endAfter('2027-02-20 07:00:00', '')).toBe('2027-03-07 07:00')
  // An end that is already there is kept, even if it is only a day later.
  expect(endAfter('2027-02-20 07:00:00', '2027-02-21 07:00')).toBe('2027-02-21 07:00')
  expect(endAfter('', '')).toBe('')
})

it('wants no confirmer where that step is skipped, no blanks for words, and no analysis of the fuel firm', () => {
  // Builds the editor anew on each call, so the change of tenant below takes effect.
  const missing = (of: object) => faultsOf(specialEditor('fire', adding).validations, of).map(({ row }) => row)
  expect(missing({ skipProcess: 1 })).not.toContain('measureVerifierName')
  expect(missing({ firePlace: ' \n', workLevel: '0' })).toContain('firePlace')
  expect(missing({ workLevel: '0' })).not.toContain('workLevel')
  expect(missing({}).at(-1)).toBe('oxygenValue')
  user.relTenantIds = '12'
  expect(missing({}).at(-1)).toBe('riskIdent')
})

describe('what is saved', () => {
  const analysis = {
    oxygenValue: '20.9',
    tdwToxicGasList: [{ gasName: 'C' }],
    tdwFlammableGasList: [{ gasName: 'A' }, { gasName: 'B' }],
  } as Partial<SampledDraft>

  it('has times to the minute, the gases in one list, and nothing that is only the form’s', () => {
    // The flammable gases come first in the joined list, whichever order the form holds them in.
    // The two source lists are not sent, nor are the serials.
    expect(sent(specialEditor('electric', adding), { ...analysis, endDate: '2026-12-26 09:30:00' })).toEqual({
      company: 'tx',
      endDate: '2026-12-26 09:30',
      measures: [],
      oxygenValue: '20.9',
      gasList: [{ gasName: 'A' }, { gasName: 'B' }, { gasName: 'C' }],
    })
  })

  it('has no analysis where the permit is stored', () => {
    // The form still holds an analysis, but a stored permit must be sent without it: oxygenValue
    // is gone and gasList is empty.
    expect(sent(specialEditor('fire', editing()), { ...analysis, id: 'P' })).toEqual({
      id: 'P',
      company: 'tx',
      measures: [],
      gasList: [],
    })
  })

  it.each([
    [{}, 'pj'],
    [{ id: 'P', company: 'kb' }, 'kb'],
    [{ id: 'P', company: null }, null],
  ])('keeps a firm’s permit %o in its own approval', (of, company) => {
    // The stored cases keep their company although the editor was opened for adding, because
    // bodyOf goes by the id. A null is sent as null and not filled with 'pj'.
    expect(sent(firmEditor('fire', 'pj', adding), of).company).toBe(company)
  })

  it('takes the firms’ own measure for electricity from its own field', () => {
    // This ticket names `other` as its field for the measure written by hand; text put into
    // otherMeasure would not be picked up.
    const { measures } = sent(firmEditor('electric', 'rw', adding), { serials: [14], other: '挂牌' })
    expect(measures).toMatchObject([{ serial: 14, measure: '其他安全措施：挂牌' }])
  })
})

it('shows a stored permit by the ticket of its own firm', () => {
  expect(fieldsOf(firmEditor('limit', 'pj', adding))).toContain('realOxygenContent')
  // The company of the stored permit outweighs the firm passed in, so 'pj' still yields the ticket
  // of 'kb'.
  expect(fieldsOf(firmEditor('limit', 'pj', editing({ company: 'kb' })))).not.toContain('realOxygenContent')
  expect(fieldsOf(firmEditor('lift', 'pj', editing({ company: 'kb' })))).toContain('guardianName')
})

it.each<[string, Partial<Permit>, boolean]>([
  ['of its writer', {}, true],
  ['of a colleague', { createBy: '1001' }, false],
  ['that is void', { bpmStatus: '4' }, false],
  ['whose measures are set in its task', { company: 'pj' }, false],
])('speaks of a withdrawal only where it opens the measures: a permit %s', (_, of, speaks) => {
  // The mocked user has no username, so the account to compare with createBy is put into the
  // store.
  store.set(USER_INFO, { username: '1012' })
  const editor = firmEditor('high', 'rw', editing({ company: 'rw', createBy: '1012', bpmStatus: '2', ...of }))
  const [label, , { locked }] = rowsOf(editor).find(([, field]) => field === 'serials')!
  // The measures are locked in all four cases; the label offers a withdrawal in the first alone.
  expect([locked, label.includes('取回流程')]).toEqual([true, speaks])
})

it.each<[PermitKindName, Company, string, string, string]>([
  ['limit', 'tx', '12', 'dev_tdw_limit_space_tx_mq', '/tx'],
  ['limit', 'tx', '12,3', 'dev_tdw_limit_space_tx', '/tx'],
  ['limit', 'zd', '12', 'dev_tdw_limit_space_tx', '/zd'],
])('starts a %s permit of %s, written in tenant %s, into %s', async (name, company, tenants, flowCode, segment) => {
  // Has to precede editorProcess, which reads the tenants when it is called. '12,3' is a second
  // membership and leads to the usual flow.
  user.relTenantIds = tenants
  const post = vi.spyOn(http, 'post').mockResolvedValue({} as never)
  const { start, link } = editorProcess(kindNamed(name), company)
  // The form is the same in all cases because the start is made as 'tx', even for 'zd'. The
  // permit's own firm shows up again in the address of the link below.
  expect(start({ id: 'P' })).toMatchObject({ flowCode, formUrlMobile: 'applyform/limitForm' })
  await link('F', { id: 'P' })
  expect(post).toHaveBeenLastCalledWith(`/dw/limitSpace/autoCompleteTask${segment}`, { flowId: 'F', id: 'P' })
})

it.each([
  ['electric', true],
  ['dig', true],
  ['block', true],
  ['blind', false],
] as const)('%s work sends copies of its picked times: %s', (name, copies) => {
  const editor = specialEditor(name, adding)
  const of = { startDate: '2026-12-20 09:30', endDate: '2026-12-20 17:00' }
  // Runs the handlers as if both times had been picked. Blind-plate work needs handlers on these
  // rows too, though it makes no copies.
  for (const [, field, { changed }] of rowsOf(editor)) if (field in of) changed!(of)
  const { startTime, endTime } = sent(editor, of)
  expect([startTime, endTime]).toEqual(copies ? [of.startDate, of.endDate] : [undefined, undefined])
})

it('a locked confined-space permit needs the account of its head, not the name', () => {
  const { validations } = specialEditor('limit', editing({}, true))
  // The fault is shown at the name, the row a user sees, while the condition looks at the account
  // behind it.
  const lacksHead = (of: object) => faultsOf(validations, of).some(({ row }) => row === 'workDepartHeadName')
  expect([lacksHead({ workDepartHead: '1002' }), lacksHead({})]).toEqual([false, true])
})

it.each([
  ['untouched', '', ['旧版措施', '其他安全措施：审批人所写']],
  ['with new words by hand', '加设围栏', ['旧版措施', '其他安全措施：加设围栏']],
])('stored measures keep their texts, %s', (_, otherMeasure, expected) => {
  const editor = specialEditor('fire', editing())
  // The first text differs from the editor's present wording on purpose: stored measures are sent
  // back with the words they were saved with.
  const stored = [
    { serial: 1, measure: '旧版措施', other: 0 },
    { serial: 18, measure: '其他安全措施：审批人所写', other: 1 },
  ]
  // An empty field leaves the approver's text alone; '加设围栏' replaces what follows the prefix.
  const body = sent(editor, { ...measuredOf(editor.measures, stored, null), otherMeasure })
  expect(body.measures.map(({ measure }: MeasureEntry) => measure)).toEqual(expected)
  expect(body).not.toHaveProperty('stored')
})
