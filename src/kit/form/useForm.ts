import { inject, provide, ref, type InjectionKey } from 'vue'
import { usePage } from '@/host/page'
import { whileSubmitting } from '@/host/setAside'
import type { Envelope } from '@/service/api'
import { captureSession, isNoResponse } from '@/service/http'
import { areLoaded, useAct, type Act } from '@/kit/action/useAct'
import { useResendGuard } from '@/kit/action/resendGuard'
import { trackChanges } from './changes'
import { useEditedRecord } from './editedRecord'
import { forgetFault, tellFault, type Fault } from './faults'
import { createPending, type Pending } from './pending'
import type { Loaded } from '@/kit/record/useLoaded'
import { tip } from '@/kit/action/tip'
import { WAITING, type Waiting } from '@/platform/unsent'
import { keepUnsent } from './unsent'

export type { Fault }

/** How a field is entered: its component with what that takes, and what every row can say. */
export interface Control<F> extends ControlOptions<F> {
  is: object
  /** What the component takes beside its value; a function where it depends on the form. */
  props?: object | ((form: F) => object)
  /** The label stands above the field, not beside it. */
  tall?: boolean
  /** What its field holds before anything is entered, if not the empty text. */
  blank?: () => unknown
  /** The field holds uploads, which go on while the row is hidden. */
  uploads?: boolean
}

export interface ControlOptions<F> {
  star?: true | ((form: F) => boolean)
  hint?: string
  /** Words behind a "?" beside the label. */
  help?: string
  show?: (form: F) => boolean
  locked?: true | ((form: F) => boolean)
  /** Runs after the user has changed the value. */
  changed?: (form: F) => void
}

/** A row of a form: its label, its field, its control. */
export type Input<F> = [label: string, field: keyof F & string, control: Control<F>]

interface Titled<F> {
  title: string
  rows: Input<F>[]
  /** It folds, and starts closed or 'open'. It says how many starred rows are empty, and opens for a fault. */
  fold?: boolean | 'open'
}

/** The rows of a card, under its title if it has one. */
export type Group<F> = Input<F>[] | Titled<F>

const isRow = (one: unknown) => Array.isArray(one) && typeof one[0] === 'string'

export const groupsOf = <F>(rows: Input<F>[] | Group<F>[]): Titled<F>[] =>
  ((isRow(rows[0]) ? [rows] : rows) as Group<F>[]).map((one) => (Array.isArray(one) ? { title: '', rows: one } : one))

/** A record with nothing entered in its rows. `given` says what starts otherwise, and what has no row. */
export function blankOf<F>(rows: Input<F>[] | Group<F>[], given: NoInfer<Partial<F>> = {}): F {
  const all = groupsOf(rows).flatMap((group) => group.rows)
  return { ...Object.fromEntries(all.map(([, field, { blank }]) => [field, blank ? blank() : ''])), ...given } as F
}

export const holds = <F>(rule: true | ((form: F) => boolean) | undefined, form: F) =>
  typeof rule === 'function' ? rule(form) : !!rule

/**
 * A check before the form is sent. As a tuple: the field that must be filled or a test that must hold, the message, and
 * the row to show it at (by default that field's). As a function: it returns true to go on, false to stop, or the fault
 * to show.
 */
export type Validation<F> =
  | [wanted: (keyof F & string) | ((form: F) => unknown), text: string, row?: keyof F & string]
  | ((form: F) => boolean | Fault | Promise<boolean | Fault | undefined>)

interface FormOf<F extends object, R> extends Act<F, R> {
  start: () => F
  /** The stored record that the form is about. The form cannot be sent before it has loaded. */
  from?: Loaded<any>
  /**
   * How the form holds that record, if it edits it. What is sent is the record as it is by then, with what the user has
   * changed: others may have changed it, too.
   */
  fill?: (record: any) => Partial<F>
  /** The fields of that record that can no longer be changed: it keeps its own, whatever the user had entered before. */
  lockedIn?: (record: any) => string[]
  /** The question before anything is validated. */
  askFirst?: string
  /** Fields that are too personal to be kept on the device: a reload loses them, like passwords and codes. */
  unkept?: NoInfer<keyof F & string>[]
  /** It is only shown: nothing can be changed, nothing is sent. */
  locked?: boolean
  /** Run in this order. The first that fails shows its message, and nothing is sent. */
  validations?: Validation<F>[]
  /** Saves the input as a draft on the server, without validation. */
  draft?: (of: F) => Promise<Envelope>
  /** Shown once the draft is saved. */
  draftDoneText?: string
}

export interface Form<F extends object> {
  data: F
  /** The stored record that has to load first. */
  readonly from?: Loaded<any>
  readonly locked?: boolean
  /** It changes a stored record. */
  readonly edits?: boolean
  /** The user has changed something that is not known to be saved. */
  readonly isUnsaved?: boolean
  readonly busy: boolean
  /** Returns whether it was sent and accepted. */
  submit(): Promise<boolean>
  /** Waits for uploads and validates, for input that is sent by another act. */
  check?(): Promise<boolean>
  /** Saves it as a draft, if the form has drafts. Returns whether that succeeded. */
  keep?(): Promise<boolean>
  /** Resets the form, and drops its running uploads. */
  clear(): void
  /** How often it was cleared. */
  readonly cleared?: number
  /**
   * Makes the submit wait for what a row needs, such as its list. If that fails nothing is sent, and the next submit
   * calls `again`: a form is never sent without something that it shows.
   */
  waitFor(work: Promise<unknown>, again?: () => unknown): void
  /** The same for a photo or file of a row. It is waited for once the user has agreed. */
  waitForUpload?(work: Promise<unknown>, again?: () => unknown): void
  /** Adds a control's own validation after the page's. Returns the function that removes it. */
  require?(validation: () => Promise<boolean>): () => void
}

/** Asks whether to save a draft. Returns undefined if the user went back to the form. */
export const wantsDraft = () => tip.confirm('是否要保存为草稿？', { yes: '保存', no: '不保存' })

export const isFilled = (value: unknown) =>
  value !== undefined && value !== null && value !== '' && !(Array.isArray(value) && !value.length)

/** Whether a photo or file of a row is still on its way. In a list, "field.2" is its third entry and "field.2.name" a row of that. */
function isWaiting(form: object, row: unknown) {
  const [field = '', at, inner] = String(row).split('.')
  const { [WAITING]: waiting = {} }: Waiting = at ? ((form as any)[field]?.[at] ?? {}) : form
  return Object.entries(waiting).some(([name, ids]) => ids.length && (at ? !inner || name === inner : name === field))
}

/** A photo that is on its way counts as there: the form waits for it before it is sent, and is validated again. */
export async function firstFailing<F extends object>(validations: Validation<F>[], form: F): Promise<boolean> {
  for (const validation of validations) {
    if (typeof validation === 'function') {
      const found = await validation(form)
      if (found === true || (found && isWaiting(form, found[1]))) continue
      if (found) tellFault(form, found)
      return true
    }
    const [wanted, text, row = wanted] = validation
    const passes = () => isFilled(typeof wanted === 'function' ? wanted(form) || undefined : form[wanted as keyof F])
    if (passes() || isWaiting(form, row)) continue
    tellFault(form, [text, typeof row === 'string' ? row : undefined], passes)
    return true
  }
  return false
}

/** A form: its input, validation and submit. The input is kept whenever a submit fails. */
export function useForm<F extends object, R = any>(of: FormOf<F, R>): Form<F> {
  const page = usePage()
  const { from } = of
  const changes = trackChanges(of.start())
  const data = changes.data as F
  const edited = from && of.fill && useEditedRecord(changes, { ...of, from, fill: of.fill })
  const leftOut = Object.fromEntries((of.unkept ?? []).map((field) => [field, undefined]))
  const input = edited
    ? keepUnsent(data, { from, pack: () => changes.pack(leftOut), unpack: edited.unpack })
    : keepUnsent(data, { from, pack: () => (changes.isTouched() ? { ...data, ...leftOut } : undefined) })

  /** What the rows need, such as their lists: without it they cannot be validated. */
  const lists = createPending()
  /** Photos and files. They can take minutes, so the user is asked before they are waited for. */
  const uploads = createPending()
  const required = new Set<Validation<F>>()
  const checking = ref(false)
  const cleared = ref(0)
  const needs = [...(of.needs ?? []), ...(from ? [from] : [])]
  const around = {
    guard: useResendGuard(of.resendWarning || undefined, of.keptAs),
    input: () => (edited ? undefined : data),
    differs: of.hasArrived && edited?.differs,
  }
  /** A reload aborts the request, so what is in doubt is kept before it leaves. */
  const sendBy =
    <A extends Envelope>(send: (of: F) => Promise<A>) =>
    async (sent: F) => {
      edited?.send()
      input.keep()
      const answer = send(sent)
      const isRefused = !(await answer.then(({ success }) => success, isNoResponse))
      if (isRefused) {
        edited?.refused()
        input.keep()
      }
      return answer
    }
  /** What was sent is no input any more, and at once: what follows may take long. What was typed since still is. */
  function saved(leaves = false) {
    edited?.saved()
    if (edited && !leaves) input.keep()
    else input.forget()
  }
  async function next(result: R, sent: F) {
    saved(!!of.leave)
    await of.next?.(result, sent)
    if (!of.leave && page.isOpen) void edited?.startAgain()
  }
  const allValidations = () => [...(of.validations ?? []), ...required]
  const act = useAct<F, R>(
    {
      ...edited?.lookUp,
      ...of,
      send: of.send && sendBy(of.send),
      needs,
      next,
      recheck: () => isReady(allValidations()),
    },
    around,
  )
  const draft =
    of.draft &&
    useAct<F>(
      {
        send: sendBy(of.draft),
        doneText: of.draftDoneText ?? '保存成功',
        offlineText: of.offlineText,
        needs,
        next() {
          saved()
          void edited?.startAgain()
        },
        recheck: () => isReady([]),
      },
      around,
    )

  /** Waits for work that is under way, and tells the user if it failed. */
  async function isDone(work: Pending): Promise<boolean> {
    if (work.isEmpty) return true
    const isSameSession = captureSession()
    // no mask: without a signal this takes minutes, and a photo that won't go can be taken out meanwhile
    tip.toast('提交中...')
    try {
      await work.finish()
      return isSameSession()
    } catch (failure) {
      if (!isSameSession()) return false
      // the user has left the form meanwhile, so this is the only chance to retry
      if (!page.isOpen) {
        const goesOn = await tip.confirm('上传失败，填写的内容尚未提交', { yes: '重试', no: '放弃', page: null })
        return !!goesOn && isDone(work)
      }
      tip.error((failure as Error).message || (of.offlineText ?? '网络错误,请稍后重试'))
      return false
    }
  }

  async function validate({ afterUploads = false } = {}) {
    if (form.busy || form.locked) return false
    checking.value = true
    const isSameSession = captureSession()
    try {
      await edited?.retry()
      // validating a form whose record has not loaded would only confuse
      if (!areLoaded(needs)) return false
      forgetFault(data)
      if (!(await isDone(lists)) || (afterUploads && !(await isDone(uploads)))) return false
      if (of.askFirst && !(await tip.confirm(of.askFirst, { page }))) return false
      return !(await firstFailing(allValidations(), data)) && isSameSession()
    } finally {
      checking.value = false
    }
  }

  /** Once the user has agreed: waits for photos, reads an edited record anew, and validates what that has changed. */
  async function isReady(validations: Validation<F>[]): Promise<boolean> {
    const waits = !uploads.isEmpty
    if (!(await isDone(lists)) || !(await isDone(uploads))) return false
    if (!page.isOpen) input.keep() // it may come back, and then with its photos as they are sent
    const change = await edited?.renew()
    if (change === 'clash') return false
    if ((waits || change === 'news') && (await firstFailing(validations, data))) return false
    return !of.recheck || of.recheck(data)
  }

  async function send(by: { run(of: F): Promise<boolean> }) {
    const sent = await by.run(data)
    if (sent && !edited) input.forget()
    return sent
  }

  const form: Form<F> = {
    data,
    from,
    locked: of.locked,
    edits: !!edited,
    get isUnsaved() {
      return changes.isTouched()
    },
    get busy() {
      return checking.value || act.busy || !!draft?.busy
    },
    submit: async () => !form.busy && whileSubmitting(page, async () => (await validate()) && send(act)),
    check: () => validate({ afterUploads: true }),
    keep:
      draft &&
      (async () =>
        !form.busy &&
        whileSubmitting(page, async () => {
          checking.value = true
          await edited?.retry()
          checking.value = false
          return send(draft)
        })),
    get cleared() {
      return cleared.value
    },
    clear() {
      cleared.value++
      forgetFault(data)
      changes.clear(of.start())
      input.forget()
    },
    require(validation) {
      required.add(validation)
      // if the page closes while a submit waits, its validations still apply
      return () => void (page.isOpen && required.delete(validation))
    },
    waitFor: lists.add,
    waitForUpload: uploads.add,
  }
  return form
}

const key: InjectionKey<Form<any>> = Symbol('form')

export const provideForm = (form: Form<any>) => provide(key, form)

/** The form around a control; undefined if it stands alone. */
export const useFormAround = () => inject(key, undefined)

interface RowAround {
  form: Form<any>
  row(): Input<any>
  /** Sets the row's field, as if the user had entered the value. */
  change(value: unknown): void
}

const rowKey: InjectionKey<RowAround> = Symbol('row')

export const provideRow = (row: RowAround) => provide(rowKey, row)

/** The row around a control; undefined if it stands alone. */
export const useRowAround = () => inject(rowKey, undefined)
