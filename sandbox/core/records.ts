import type { Paged, WithDictText } from '@/service/api'
import type { Call } from './answers'
import { now, stamp } from './clock'
import { departOf } from './departs'
import { textOf } from './dictionaries'
import { newId, resetIds } from './ids'
import { refuse } from './refusal'

/** What every record has. */
export interface Kept {
  id: string
  createBy?: string | null
  createTime?: string | null
}

/** A record with the columns that this server never leaves empty, although a real one may. */
export type Filled<T, K extends keyof T> = T & { [Column in K]-?: NonNullable<T[Column]> }

interface Shape<T extends Kept> {
  /** The fields that a free text search looks in. */
  search?: (keyof T & string)[]
  /** The dictionary of each coded field. */
  texts?: { [K in keyof T]?: string }
  /** Fields that are computed for each answer and never stored. */
  add?: (row: T) => object
  /** Query keys that are no fields. '' and "-1" never reach them. */
  filters?: Record<string, (row: T, value: string, call: Call) => boolean>
  /** Fields that hold a department's code: a department stands for those below it too. */
  departs?: (keyof T & string)[]
  /** Columns that no seed fills. Like all others, they are sent as null for a record that lacks them. */
  columns?: (keyof T & string)[]
  seed?: () => T[]
}

/** Every kind of record. */
export const stores: Records<any>[] = []

/** Query keys that control paging and order, and filter nothing. */
const listOptions = new Set(['pageNo', 'pageSize', 'column', 'order', 'newFlag', '_t'])
const freeText = new Set(['keyWord', 'keyword', 'queryParam'])

/** One kind of record, with the query rule that all lists share. */
export class Records<T extends Kept> {
  private kept?: T[]

  constructor(private readonly shape: Shape<T>) {
    stores.push(this)
  }

  get rows(): T[] {
    return (this.kept ??= this.shape.seed?.() ?? [])
  }

  forget() {
    this.kept = undefined
  }

  get = (id: string) => this.rows.find((row) => row.id === id)

  need = (id: string): T => this.get(id) ?? refuse('该数据不存在')

  /** Stores a new record, made by somebody. */
  add(values: Omit<T, 'id' | 'createBy' | 'createTime'>, by: string): T {
    const row = { ...values, id: newId(), createBy: by, createTime: stamp() } as unknown as T
    this.rows.unshift(row)
    return row
  }

  edit(id: string, values: Partial<T>): T {
    return Object.assign(this.need(id), values, { id })
  }

  remove(id: string) {
    const at = this.rows.findIndex((row) => row.id === id)
    if (at < 0) refuse('该数据不存在')
    this.rows.splice(at, 1)
  }

  /** Removes a record for the person who made it, and for nobody else. */
  removeOwn(id: string, username: string) {
    if (this.need(id).createBy !== username) refuse('只能删除自己的数据')
    this.remove(id)
  }

  /** A record as the client gets it: with the texts beside its codes. */
  show = (row: T): WithDictText<T> => this.withTexts(row, this.blank())

  /** Whether this very object is one of the stored rows. */
  holds = (row: object) => !!this.kept?.includes(row as T)

  /** Every column that any record has, each without a value. */
  blank(): Partial<T> {
    const blank: Partial<T> = {}
    for (const key of this.shape.columns ?? []) blank[key] = undefined
    for (const row of this.rows) for (const key in row) blank[key] = undefined
    return blank
  }

  private withTexts(row: T, blank: Partial<T>): WithDictText<T> {
    const texts = Object.entries(this.shape.texts ?? {}).map(([field, code]) => [
      `${field}_dictText`,
      textOf(code as string, row[field as keyof T]),
    ])
    return { ...blank, ...row, ...Object.fromEntries(texts), ...this.shape.add?.(row) } as WithDictText<T>
  }

  /** The rows that a query asks for, the newest first unless it says otherwise. */
  find(call: Call, where: (row: T) => boolean = () => true): T[] {
    const asked = Object.entries(call.query).filter(
      ([key, value]) => !listOptions.has(key) && !['', '-1', '**'].includes(value),
    )
    const { column: by = 'createTime', order = 'desc' } = call.query
    const field = (row: T) => String(row[by as keyof T] ?? '')
    const direction = order === 'asc' ? 1 : -1
    return this.rows
      .filter((row) => where(row) && asked.every(([key, value]) => this.fits(row, key, value, call)))
      .sort((one, other) => direction * field(one).localeCompare(field(other)))
  }

  page(call: Call, where?: (row: T) => boolean): Paged<WithDictText<T>> {
    const blank = this.blank()
    return cut(this.find(call, where), call, (row) => this.withTexts(row, blank))
  }

  list = (call: Call, where?: (row: T) => boolean): WithDictText<T>[] => {
    const blank = this.blank()
    return this.find(call, where).map((row) => this.withTexts(row, blank))
  }

  private fits(row: T, key: string, value: string, call: Call): boolean {
    const filter = this.shape.filters?.[key]
    if (filter) return filter(row, value, call)
    if (freeText.has(key)) {
      const text = value.replaceAll('*', '')
      return (this.shape.search ?? []).some((field) => String(row[field] ?? '').includes(text))
    }
    const [, name, range] = key.match(/^(.+)_(in|begin|end)$/) ?? ['', key, '']
    const own = String(row[name as keyof T] ?? '')
    if (range === 'in') return value.split(',').includes(own)
    // compared over the bound's length, so that a day includes its evening
    if (range === 'begin') return own.slice(0, value.length) >= value
    if (range === 'end') return own !== '' && own.slice(0, value.length) <= value
    if (this.shape.departs?.includes(name as keyof T & string)) return departOf(own).startsWith(departOf(value))
    if (value.startsWith('*') || value.endsWith('*')) return own.includes(value.replaceAll('*', ''))
    return own === value
  }
}

/** The page of a list that a query asks for. */
export function cut<T, S = T>(rows: T[], call: Call, show: (row: T) => S = (row) => row as unknown as S): Paged<S> {
  const size = Number(call.query.pageSize) || 10
  const from = ((Number(call.query.pageNo) || 1) - 1) * size
  return {
    records: rows.slice(from, from + size).map(show),
    total: rows.length,
    pages: Math.ceil(rows.length / size),
  }
}

export const records = <T extends Kept>(shape: Shape<T>) => new Records<T>(shape)

/** A stored row with every column of its kind; anything else as it is. */
export const withAllColumns = (row: object): object => ({
  ...stores.find((store) => store.holds(row))?.blank(),
  ...row,
})

/** What the database calls a field or a table: "work_content". */
export const column = (field: string) => field.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`)

/** Whether a record is at most so many days old. */
export const daysOld = (row: Kept, days: string) =>
  now().getTime() - new Date((row.createTime ?? '').replace(' ', 'T')).getTime() <= Number(days) * 86_400_000

/** Every record as it was at the start. */
export function resetRecords() {
  resetIds()
  for (const store of stores) store.forget()
}
