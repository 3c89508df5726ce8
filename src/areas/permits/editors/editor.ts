import { parseDate } from '@/kit/dates'
import type { Validation, Group } from '@/kit/form/useForm'
import type { Company, PermitKind } from '../catalogue'
import { isSpecial } from '../companies'
import { measuresToSave, type Measured } from '../measures'
import type { MeasureEntry, Permit, SavedPermit } from '../records'
import { toMinute } from '../shown'
import { bpmStatusCode } from '../specialWorkCodes'

/** A permit while it is written. */
export interface PermitDraft extends Partial<Permit>, Measured {
  /** Copies of the picked `startDate` and `endDate`, which some kinds of work send too. */
  startTime?: string | null
  endTime?: string | null
}

/** How an editor was opened. */
export interface Opening {
  isAdd: boolean
  /** Special work: what was signed cannot be changed. A firm's permit: nothing can. */
  disabled: boolean
  /** The permit that is changed, once it has come. */
  stored?: Permit
}

/** What sets one editor apart from the others. */
export interface Editor<F extends PermitDraft = PermitDraft> {
  kind: PermitKind
  /** The firm of a new permit. Special work ("tx", "zd") starts its approval as soon as it is saved. */
  company: Company
  title: string
  rows: Group<F>[]
  /** They run after the user has confirmed. */
  validations: Validation<F>[]
  measures: MeasureEntry[]
  /** The field of the measure that is written by hand, if it is not `otherMeasure`. */
  otherField?: 'other'
  /** The start values of a new permit, beside its time, its number and its unit. */
  start?: (applyDate: string) => Partial<F>
  /** What the form holds of a stored permit, beside its fields. */
  opened?: (stored: Permit) => Partial<F>
  /** Replaces fields of the form in what is sent; `undefined` leaves one out. */
  body?: (of: F) => Partial<SavedPermit>
  /** Whether it may still be sent, by the stored permit as it was just read. If not, the user has been told. */
  recheck?: (of: F, latest: Permit) => Promise<boolean>
  /** What follows at once when it has been saved. */
  saved?: (of: F) => void
}

/** Its approvers have it, or have had it: what they go by is no longer its writer's to change. */
export const isHandedIn = ({ bpmStatus }: Partial<Permit> = {}) =>
  !!bpmStatus && Number(bpmStatus) !== bpmStatusCode.待提交

/** The fields that an editor shows without letting anybody change them. */
export function lockedFields<F extends PermitDraft>({ rows, otherField }: Editor<F>) {
  const locked = rows
    .flatMap((group) => ('rows' in group ? group.rows : group))
    .filter(([, , control]) => control.locked === true)
    .map(([, field]) => field)
  return locked.includes('serials') ? [...locked, otherField ?? 'otherMeasure'] : locked
}

const DAY = 86_400_000

/** The work ends after it starts, and where `days` are given, within them. One time alone is not judged. */
export function timeValidations({ fields: { start, end } }: PermitKind, days = Infinity): Validation<PermitDraft>[] {
  const length = ({ [start]: from, [end]: to }: PermitDraft) => (from && to ? +parseDate(to) - +parseDate(from) : 0)
  return [
    [(of) => length(of) >= 0, '结束时间不得早于开始时间', end],
    [(of) => length(of) <= days * DAY, `作业有效期不得超过${days}天`, end],
  ]
}

/** The permit as it is saved. The form stays as it is, for the next try. */
export function bodyOf<F extends PermitDraft>(editor: Editor<F>, of: F): SavedPermit {
  const { kind, company, measures, otherField = 'otherMeasure', body } = editor
  const { serials, unlisted, stored, ...permit } = of as PermitDraft
  for (const time of [kind.fields.start, kind.fields.end]) if (permit[time]) permit[time] = toMinute(permit[time])
  // a firm's stored permit that names no firm goes with its writer's own, whichever page shows it
  if (isSpecial(company) || !permit.id) permit.company ||= company
  return {
    ...permit,
    measures: measuresToSave(measures, { serials, unlisted, stored }, permit[otherField]),
    ...body?.(of),
  }
}
