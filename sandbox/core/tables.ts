import type { FieldSchema, OnlineForm, OnlineRecord } from '@/areas/onlineForms/records'
import { parseForm, rulesOf } from '@/areas/onlineForms/schema'
import { flow, type Flow, type Flowing, type Node } from './flows'
import { idOf } from './ids'
import { records, type Records } from './records'
import { refuse } from './refusal'

/** A record of an online form. Its columns are the form's own business. */
export interface TableRow extends Flowing, OnlineRecord {}

interface Declared {
  /** What the form is called. */
  name: string
  /** Its fields in their order. */
  fields: Record<string, FieldSchema>
  required?: string[]
  /** Whoever approves it. */
  nodes: Node<TableRow>[]
  /** The field that tells one record from another. */
  title: string
  seed?: () => TableRow[]
}

/** A table with the form that the server draws for it, and the approval that a record goes through. */
export interface Table extends Declared {
  form: OnlineForm
  rows: Records<TableRow>
  flow: Flow<TableRow>
}

export const tables = new Map<string, Table>()

/** Declares an online form by the name of its table. */
export function table(code: string, declared: Declared): Table {
  const { name, fields, required, nodes, title, seed } = declared
  const rows = records<TableRow>({ seed })
  const properties = Object.fromEntries(Object.entries(fields).map(([key, field], order) => [key, { order, ...field }]))
  const made: Table = {
    ...declared,
    rows,
    form: { head: { id: idOf(`table ${code}`), tableTxt: name }, schema: { properties, required } },
    flow: flow<TableRow>({
      code: `onl_${code}`,
      name: `${name}流程`,
      table: code,
      of: rows,
      nodes,
      title: () => name,
      about: (row) => String(row[title] ?? ''),
      follow: (row) => (row.bpm_status = row.bpmStatus),
    }),
  }
  tables.set(code, made)
  return made
}

export const needTable = (code: string): Table => tables.get(code) ?? refuse('表单不存在')

/** The table whose form has an id. */
export const tableOfForm = (id: string): Table =>
  [...tables.values()].find(({ form }) => form.head.id === id) ?? refuse('表单不存在')

/** Refuses what the form's own rules don't let through. */
export function checkRow({ form, rows }: Table, values: OnlineRecord, id?: string) {
  for (const property of parseForm(form)!.properties) {
    const { key, label, formSchema } = property
    const value = String(values[key] ?? '')
    for (const { pattern, message } of rulesOf(property)) {
      if (pattern ? value && !pattern.test(value) : !value) refuse(message)
    }
    const taken = formSchema.pattern === 'only' && value && rows.rows.some((row) => row.id !== id && row[key] === value)
    if (taken) refuse(`${label}已存在`)
  }
}
