import type { FieldSchema, OnlineForm, OnlineRecord } from './records'

/** A field of an online form, as the screen needs it. */
export interface FormProperty {
  /** Also the key of its value in the record. */
  key: string
  formSchema: FieldSchema
  type: string
  label: string
  disabled: boolean
  placeholder: string
  listSource: FieldOption[]
  popupCode: string
  ogn: string
  dest: string
  required: boolean
  onlyInteger: boolean
}

export interface FieldOption {
  value: string | number
  text: string
  title: string
  label: string
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const isNumeric = ({ type }: FieldSchema) => type === 'number' || type === 'integer'

function placeholderOf(view: string, label: string): string {
  if (/date|select|list/.test(view)) return `请选择${label}`
  if (/upload|file|image/.test(view)) return `请上传${label}`
  return `请输入${label}`
}

function optionsOf({ enum: items, type }: FieldSchema): FieldOption[] {
  if (!Array.isArray(items)) return []
  return items.filter(isObject).map((item) => {
    const { value, text = '', title = text, label = text } = item as Partial<FieldOption>
    return { value: type === 'number' ? parseInt(String(value), 10) : (value ?? ''), text, title, label }
  })
}

/** A field from what the server says of it, however little that is. */
export function toProperty(key: string, schema?: FieldSchema | null, required: string[] = []): FormProperty {
  const formSchema = schema ?? {}
  const type = formSchema.view ?? 'text'
  const label = formSchema.title || key
  return {
    key,
    formSchema,
    type,
    label,
    disabled: formSchema.ui?.widgetattrs?.disabled == 1,
    placeholder: placeholderOf(type, label),
    listSource: optionsOf(formSchema),
    popupCode: formSchema.code ?? '',
    ogn: formSchema.orgFields ?? '',
    dest: formSchema.destFields ?? '',
    required: required.includes(key),
    onlyInteger: formSchema.pattern === 'z' && isNumeric(formSchema),
  }
}

export interface ParsedForm {
  /** The form's id on the server. */
  code: string
  tableTxt: string
  properties: FormProperty[]
}

/** The fields of a form in their order; nothing where the server's answer is no form. */
export function parseForm(form: OnlineForm | null | undefined): ParsedForm | undefined {
  const properties = form?.schema?.properties
  if (!form?.head?.id || !isObject(properties)) return undefined
  const required = Array.isArray(form.schema.required) ? form.schema.required : []
  return {
    code: form.head.id,
    tableTxt: form.head.tableTxt ?? '',
    properties: Object.entries(properties)
      .filter(([, schema]) => schema?.view !== 'tab')
      .map(([key, schema]) => toProperty(key, schema, required))
      .sort((one, other) => (Number(one.formSchema.order) || 0) - (Number(other.formSchema.order) || 0)),
  }
}

/** What a new record starts with. */
export const blankRecord = (properties: FormProperty[]): OnlineRecord =>
  Object.fromEntries(properties.map(({ key }) => [key, '']))

interface Rule {
  pattern?: RegExp
  message: string
}

/** Kinds whose text nobody types. */
const picked = /^(list|markdown|pca)$|upload|file|image/

/**
 * What the server asks of a value before it takes it. The form itself leaves the check to the server, which alone knows
 * the other records.
 */
export function rulesOf({ required, label, type, formSchema, onlyInteger }: FormProperty): Rule[] {
  const rules: Rule[] = required ? [{ message: `${label}为必填项` }] : []
  const { pattern } = formSchema
  if (!pattern || pattern === 'only' || onlyInteger || picked.test(type)) return rules
  return [
    ...rules,
    pattern === 'z'
      ? { pattern: /^-?[1-9]\d*$/, message: '请输入整数' }
      : { pattern: new RegExp(pattern), message: `${label}校验未通过` },
  ]
}
