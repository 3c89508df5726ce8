/*
 * Checks how a server's answer becomes the properties that the online forms are built from.
 * `parseForm` turns down what has no usable head or fields and puts the remaining fields in order;
 * `toProperty` settles a single field's label, hint, options and lock, and `rulesOf` derives the
 * checks from such a property. `blankRecord` starts a new record from the same list.
 */
import { describe, expect, test } from 'vitest'
import type { FieldSchema } from './records'
import { blankRecord, parseForm, rulesOf, toProperty } from './schema'

const form = (properties: Record<string, FieldSchema>, required?: string[]) => ({
  head: { id: 'f1', tableTxt: '检修申请' },
  schema: { properties, required },
})

test('orders the fields, keeps the order of equal ones, and leaves tables of their own out', () => {
  const read = parseForm(
    form({
      last: { view: 'text', order: 9 },
      one: { view: 'text', order: 2 },
      parts: { view: 'tab', order: 1 },
      two: { view: 'text', order: 2 },
      first: { view: 'text' },
    }),
  )!
  // "first" has no order and still precedes order 2, "one" and "two" share an order and stay as
  // they were given, and "parts" is gone because it is a "tab".
  expect(read.properties.map(({ key }) => key)).toEqual(['first', 'one', 'two', 'last'])
  // The blank record has a key for each field that was kept, and none for the table left out.
  expect(blankRecord(read.properties)).toEqual({ first: '', one: '', two: '', last: '' })
})

test.each([
  ['nothing', null],
  ['no head', { schema: { properties: {} } }],
  ['no schema', { head: { id: 'f1' } }],
  ['fields as a list', { head: { id: 'f1' }, schema: { properties: [] } }],
  ['words', '<html>'],
])('%s is no form', (_, answer) => {
  expect(parseForm(answer as never)).toBeUndefined()
})

test('a field without anything is a line of text under its key', () => {
  // The server may send null in place of a field's description; the key then serves as label and
  // within the hint.
  const { properties } = parseForm(form({ remark: null as never }))!
  expect(properties[0]).toMatchObject({ type: 'text', label: 'remark', placeholder: '请输入remark', listSource: [] })
})

test.each([
  ['datetime', '请选择时间'],
  ['sel_search', '请输入时间'],
  ['list_multi', '请选择时间'],
  ['image', '请上传时间'],
  ['number', '请输入时间'],
])('asks for a field of the kind %s with "%s"', (view, words) => {
  expect(toProperty('at', { view, title: '时间' }).placeholder).toBe(words)
})

test('a number column has numbers as options, and an option without a label takes its text', () => {
  const of = (type: string) =>
    toProperty('a', { view: 'list', type, enum: [{ value: '12', text: '是', title: '是的' }] }).listSource
  // The value "12" becomes the number 12 so that it can equal what a number column stores; the
  // label comes from `text`, not from `title`.
  expect(of('number')).toEqual([{ value: 12, text: '是', title: '是的', label: '是' }])
  expect(of('string')[0]!.value).toBe('12')
})

// The flag may arrive as a number or as text, and both lock the field, while 0 leaves it open.
test.each([1, '1'])('is locked by "disabled" %j', (disabled) => {
  expect(toProperty('a', { ui: { widgetattrs: { disabled } } }).disabled).toBe(true)
  expect(toProperty('a', { ui: { widgetattrs: { disabled: 0 } } }).disabled).toBe(false)
})

describe('what the server asks of a value', () => {
  // Applies the rules by hand and returns the messages of those that fail: a rule with a pattern
  // fails when the value doesn't match, one without a pattern when the value is empty.
  const messages = (schema: FieldSchema, value: string, required = false) =>
    rulesOf(toProperty('a', { title: '数量', ...schema }, required ? ['a'] : []))
      .filter(({ pattern }) => (pattern ? !pattern.test(value) : !value))
      .map(({ message }) => message)

  test.each<[string, FieldSchema, string, string[]]>([
    ['whole numbers', { view: 'text', pattern: 'z' }, '1.5', ['请输入整数']],
    ['whole numbers', { view: 'text', pattern: 'z' }, '-12', []],
    ['a number column checks itself', { view: 'number', type: 'integer', pattern: 'z' }, '1.5', []],
    ['its own pattern', { view: 'text', pattern: '^1\\d{10}$' }, '138', ['数量校验未通过']],
    ['nothing of what is picked', { view: 'list', pattern: '^1\\d{10}$' }, '138', []],
    ['nothing the form could know', { view: 'text', pattern: 'only' }, 'x', []],
  ])('%s', (_, schema, value, expected) => {
    // "138" breaks a pattern that wants eleven digits in a text field, yet passes in a list, where
    // the value is picked and not typed.
    expect(messages(schema, value)).toEqual(expected)
  })

  test('something in a required field', () => {
    expect(messages({ view: 'image' }, '', true)).toEqual(['数量为必填项'])
  })
})
