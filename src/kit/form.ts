import { inject, provide, reactive, ref, type InjectionKey } from 'vue'
import { useAct, type Act } from './act'
import type { Loaded } from './loaded'
import { tip } from './tip'

/** How a field is entered: its component with what that takes, and what every row can say. */
export interface Control<F> extends ControlOptions<F> {
  is: object
  /** What the component takes beside its value; a function where it depends on the form. */
  props?: object | ((form: F) => object)
  /** The label stands above the field, not beside it. */
  tall?: boolean
}

export interface ControlOptions<F> {
  star?: true | ((form: F) => boolean)
  hint?: string
  show?: (form: F) => boolean
  locked?: true | ((form: F) => boolean)
  /** Runs after the user has changed the value. */
  changed?: (form: F) => void
}

/** A row of a form: its label, its field, its control. */
export type Input<F> = [label: string, field: keyof F & string, control: Control<F>]

/**
 * A check before the form is sent: what must not be empty, or hold, and what is said where it doesn't. A function
 * alone asks or checks for itself and answers whether to go on.
 */
export type Gate<F> =
  | [wanted: (keyof F & string) | ((form: F) => unknown), text: string]
  | ((form: F) => boolean | Promise<boolean>)

interface FormOf<F extends object, R> extends Act<F, R> {
  start: () => F
  /** The stored record that the form changes. It cannot be sent before that has come. */
  from?: Loaded<any>
  /** Made in this order; the first that fails speaks, and nothing is sent. */
  gates?: Gate<F>[]
}

export interface Form<F extends object> {
  data: F
  readonly busy: boolean
  /** Answers whether it was sent and taken. */
  submit(): Promise<boolean>
  /** Back to how it starts. */
  clear(): void
  /** Lets the submit wait for an upload. One that fails meanwhile ends the submit. */
  waitFor(work: Promise<unknown>): void
}

export const isFilled = (value: unknown) =>
  value !== undefined && value !== null && value !== '' && !(Array.isArray(value) && !value.length)

export async function firstFailing<F>(gates: Gate<F>[], form: F): Promise<boolean> {
  for (const gate of gates) {
    if (typeof gate === 'function') {
      if (!(await gate(form))) return true
      continue
    }
    const [wanted, text] = gate
    if (isFilled(typeof wanted === 'function' ? wanted(form) || undefined : form[wanted as keyof F])) continue
    tip.toast(text)
    return true
  }
  return false
}

/** What the user enters, and its way to the back end. Whatever refuses it, the input stays. */
export function useForm<F extends object, R = any>(of: FormOf<F, R>): Form<F> {
  const data = reactive(of.start()) as F
  const uploads = reactive(new Set<Promise<unknown>>())
  const checking = ref(false)
  const act = useAct<F, R>({ ...of, needs: [...(of.needs ?? []), ...(of.from ? [of.from] : [])] })

  const form: Form<F> = {
    data,
    get busy() {
      return checking.value || act.busy
    },
    async submit() {
      if (form.busy) return false
      checking.value = true
      try {
        // whoever submits while a photo is on its way wants it sent along
        if (uploads.size) {
          const ended = await tip.busy('上传中...', Promise.allSettled(uploads))
          if (ended.some(({ status }) => status === 'rejected')) return false
        }
        if (await firstFailing(of.gates ?? [], data)) return false
      } finally {
        checking.value = false
      }
      return act.run(data)
    },
    clear() {
      for (const key of Object.keys(data)) delete data[key as keyof F]
      Object.assign(data, of.start())
    },
    waitFor(work) {
      uploads.add(work)
      const done = () => void uploads.delete(work)
      work.then(done, done)
    },
  }
  return form
}

const key: InjectionKey<Form<any>> = Symbol('form')

export const provideForm = (form: Form<any>) => provide(key, form)

/** The form around a control; nothing where it stands alone. */
export const useFormAround = () => inject(key, undefined)
