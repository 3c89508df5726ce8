import { reactive, toRaw } from 'vue'
import { asText, fromText } from '@/platform/unsent'

type Values = Record<PropertyKey, unknown>

/**
 * Null, a missing value and the empty text are the same: nothing entered. So are 3 and "3", a time with and without ":00"
 * for its seconds, and people with and without their names and faces.
 */
function textOf(value: unknown): string {
  if (Array.isArray(value) && value[0]?.username) return value.map(({ username }) => username).join()
  if (value && typeof value === 'object') return asText(value)
  return String(value ?? '')
    .trim()
    .replace(/^(\d{4}-\d\d-\d\d \d\d:\d\d):00$/, '$1')
}

/** Whether two values say the same, however the back end writes them. */
export const isAlike = (one: unknown, other: unknown) => textOf(one) === textOf(other)

/** What a user has changed in a stored record, as plain data. */
export interface Changes {
  entered: Values
  /** What the record may have held in these fields before, as texts to compare. */
  before: Record<string, string[]>
  /** Fields that were written in one go belong together: an account and its name, a level and its amount. */
  together: PropertyKey[][]
}

/** Whether a stored record holds these changes. Undefined where it holds neither them nor what was there before. */
export function holdsChanges(record: Values, { entered, before }: Changes): boolean | undefined {
  const fields = Object.keys(before).filter((field) => field in record)
  if (!fields.length) return undefined
  if (fields.every((field) => textOf(record[field]) === textOf(entered[field]))) return true
  return fields.every((field) => before[field]!.includes(textOf(record[field]))) ? false : undefined
}

const fillers = new WeakMap<object, (values: object) => void>()

/** Writes into a form's data what its user has not entered, such as a number from the server or a first choice. */
export function prefill<F extends object>(data: F, values: Partial<F>) {
  const fill = fillers.get(toRaw(data))
  if (fill) fill(values)
  else Object.assign(data, values)
}

const copyOf = <T>(value: T): T => (value && typeof value === 'object' ? JSON.parse(JSON.stringify(value)) : value)

/** The data of a form, and what of it its user has changed. */
export function trackChanges<F extends object>(start: F) {
  /** What each field held when it was no input: as the form started, as the app has filled it in, or as it was saved. */
  const before = new Map<PropertyKey, string>()
  /**
   * All that the stored record may hold while nobody else changes it, the eldest first: what was last read or saved there,
   * and what was sent since without an answer.
   */
  const known = new Map<PropertyKey, string[]>()
  const isKnown = (field: PropertyKey, text: string) => !!known.get(field)?.includes(text)
  /** A record may lack a field until something is entered there. */
  const textsIn = (field: PropertyKey) => known.get(field) ?? ['']

  let together: PropertyKey[][] = []
  const withCompanions = (field: PropertyKey) => [
    ...new Set([field, ...together.filter((group) => group.includes(field)).flat()]),
  ]

  let written = new Set<PropertyKey>()
  function note(field: PropertyKey) {
    if (!written.size) {
      queueMicrotask(() => {
        if (written.size > 1) together.push([...written])
        written = new Set()
      })
    }
    written.add(field)
  }

  const raw = start as Values
  const data = reactive(
    new Proxy(raw, {
      set(_, field, value) {
        note(field)
        return Reflect.set(raw, field, value)
      },
    }),
  ) as F & Values

  const isInDoubt = (field: PropertyKey) => textsIn(field).length > 1
  const entered = () =>
    Reflect.ownKeys(data)
      .filter((field) => textOf(data[field]) !== (before.get(field) ?? ''))
      .flatMap(withCompanions)
  /** What has to go along with the next save. */
  const changed = () => [...new Set([...entered(), ...Reflect.ownKeys(data).filter(isInDoubt)])]

  /** The record was read, and holds this. A write that was given up may still arrive after that, but no earlier one. */
  function settle(field: PropertyKey, text: string) {
    const texts = textsIn(field)
    known.set(field, texts.includes(text) ? texts.slice(texts.indexOf(text)) : [text])
    before.set(field, text)
  }

  function fill(values: object) {
    Object.assign(data, values)
    written.clear()
    for (const field of Object.keys(values)) before.set(field, textOf(data[field]))
  }
  fill({ ...start })
  fillers.set(toRaw(data), fill)

  /** The changes as plain data, some of them replaced; undefined where there are none. */
  function pack(replaced: object = {}): Changes | undefined {
    const own = changed()
    if (!own.length) return undefined
    const entered = { ...Object.fromEntries(own.map((field) => [field, data[field]])), ...replaced }
    const texts = own.flatMap((field) =>
      typeof field === 'string' && !(field in replaced) ? [[field, textsIn(field)]] : [],
    )
    // a copy, with the marks of photos that are on their way
    return fromText(asText({ entered, before: Object.fromEntries(texts), together })) as Changes
  }

  return {
    data,
    isTouched: () => changed().length > 0,

    clear(values: object) {
      for (const field of Reflect.ownKeys(data)) delete data[field]
      before.clear()
      known.clear()
      together = []
      fill(values)
    },

    /** Leaves fields, with those that belong to them, to the stored record. Returns one whose input is lost by that. */
    giveUp(fields: PropertyKey[], record: Values): PropertyKey | undefined {
      const all = new Set(fields.flatMap(withCompanions))
      const own = changed().filter((field) => all.has(field))
      for (const field of own) {
        before.set(field, textOf(data[field]))
        known.delete(field)
      }
      return own.find((field) => !isAlike(data[field], record[field]))
    },

    /** The changes leave as they are now. Until an answer comes, the record may hold them or what stood there before. */
    send(): Changes | undefined {
      const leaving = pack()
      for (const field of Object.keys(leaving?.entered ?? {})) {
        const texts = textsIn(field)
        const text = textOf(data[field])
        if (texts.at(-1) !== text) known.set(field, [...texts, text])
      }
      return leaving
    },

    /** These changes have not been stored. */
    refused(sent: Changes) {
      for (const [field, texts] of Object.entries(sent.before)) known.set(field, texts)
    },

    /** These changes have been stored. What the user has typed since is a change of them. */
    saved({ entered }: Changes) {
      for (const field of Reflect.ownKeys(entered)) {
        before.set(field, textOf(entered[field]))
        known.set(field, [textOf(entered[field])])
      }
    },

    /**
     * Takes over what has changed in the stored record since it was last read. What the user has changed stays his; right
     * after he has saved, nothing in the record is another's change. Returns whether the form shows anything new.
     */
    take(record: Values, isJustSaved = false): boolean {
      const own = new Set(entered())
      const news: Values = {}
      let isNew = false
      for (const [field, value] of Object.entries(record)) {
        const text = textOf(value)
        const isSame = text === textOf(data[field])
        // what he has set back is his only against what he had sent himself
        if (own.has(field) || (isInDoubt(field) && isKnown(field, text))) {
          // what others have changed is told before the next submit
          if (isSame || isJustSaved || isKnown(field, text)) settle(field, text)
          continue
        }
        // nobody has changed it: what the app has filled in there stays
        if (!isSame && isKnown(field, text)) continue
        known.set(field, [text])
        // a list that stays as it is keeps its rows, with the cursor in them
        if (isSame && value && typeof value === 'object') continue
        news[field] = copyOf(value)
        isNew ||= !isSame
      }
      fill(news)
      return isNew
    },

    /**
     * A field that somebody else has changed as well as the user, with those that belong to it. Each is named once: after
     * that, the user's own value holds.
     */
    nextClash(record: Values): PropertyKey[] | undefined {
      const isClash = (field: PropertyKey) =>
        field in record && !isKnown(field, textOf(record[field])) && !isAlike(record[field], data[field])
      const found = changed().find(isClash)
      const fields = found === undefined ? undefined : withCompanions(found).filter((field) => field in record)
      for (const field of fields ?? []) settle(field, textOf(record[field]))
      return fields
    },

    pack,

    /** Of a record that was new when this was kept, all is entered. */
    unpack(kept: Changes | Values) {
      const changes = (kept.together ? kept : { entered: kept, before: {}, together: [] }) as Changes
      Object.assign(data, changes.entered)
      written.clear()
      together = changes.together
      for (const [field, texts] of Object.entries(changes.before)) {
        const all = [texts].flat() // an earlier version of the app kept one
        before.set(field, all[0]!)
        known.set(field, all)
      }
    },
  }
}

export type TrackedChanges = ReturnType<typeof trackChanges<Values>>
