/*
 * Pins down what each kind of field shows, how it is entered and what it stores. A schema first
 * becomes a property through `toProperty`; from there `toInputs` draws the control,
 * `displayedRecord` turns the stored value into readable form, and `storedRecord` evens out times.
 * The large table runs the first two on the same schema, so a kind's entry and its display are
 * checked side by side.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { text } from '@/kit/controls'
import { keyed } from '@/kit/pickers/keyed'
import { displayedRecord, storedRecord, toInputs } from './fields'
import type { FieldSchema, OnlineRecord } from './records'
import { toProperty } from './schema'

afterEach(() => vi.unstubAllEnvs())

/**
 * Text and title differ on purpose: a "list" shows the short text, the other kinds with options
 * show the title, and a mix-up would fail.
 */
const options = [
  { value: '1', text: '高处', title: '高处坠落' },
  { value: '2', text: '触电', title: '触电伤害' },
]
const row = (schema: FieldSchema, required: string[] = []) =>
  toInputs([toProperty('a', { title: '风险', ...schema }, required)])[0]!

/** What each kind of field reads as, and with which props its control is drawn. */
test.each<[view: string, stored: unknown, shown: unknown, props: object]>([
  ['text', '喷煤', '喷煤', {}],
  ['sel_search', '喷煤', '喷煤', {}],
  ['number', '6.5', '6.5', { kind: 'number' }],
  ['textarea', '更换轴承', '更换轴承', { most: 500 }],
  [
    'list',
    '2',
    '触电',
    {
      options: [
        ['1', '高处'],
        ['2', '触电'],
      ],
    },
  ],
  [
    'radio',
    '2',
    '触电伤害',
    {
      options: [
        ['1', '高处坠落'],
        ['2', '触电伤害'],
      ],
    },
  ],
  [
    'list_multi',
    '1,2',
    '高处坠落，触电伤害',
    {
      options: [
        ['1', '高处坠落'],
        ['2', '触电伤害'],
      ],
    },
  ],
  ['checkbox', '2', '触电伤害', { many: true }],
  ['list', '9', '9', {}],
  ['date', '2026-12-28 08:30:00', '2026-12-28', {}],
  ['datetime', '2026-12-28 08:30:00', '2026-12-28 08:30', { kind: 'minute' }],
  ['image', '/a.png,/b.png', { images: ['/a.png', '/b.png'] }, { newest: true }],
  [
    'file',
    '/x/abcdefghijklmnopqrstuvwxyz.pdf',
    { files: [{ fileName: 'abcdefghijklmno(..).pdf', fileUrl: '/x/abcdefghijklmnopqrstuvwxyz.pdf' }] },
    {},
  ],
  ['pca', '420107', '湖北省/武汉市/青山区', {}],
  ['popup', 'P1,P2', 'P1,P2', { request: { code: 'report', ogn: 'id', dest: 'a' } }],
  ['hologram', '{"x":1}', '{"x":1}', {}],
])('%s: %j reads %j', async (view, stored, shown, props) => {
  // One schema serves every kind: the options and the report's columns are simply ignored by kinds
  // that don't use them.
  const schema = { view, enum: options, code: 'report', orgFields: 'id', destFields: 'a' }
  // `displayedRecord` catches a failing lookup and falls back to the stored value, so a broken
  // region lookup would appear here as "420107", not as an exception.
  const read = await displayedRecord([toProperty('a', schema)], { a: stored })
  expect(read.a).toEqual(shown)
  // The match is partial: an empty object in the table asks nothing about particular props.
  expect(row(schema)[2].props).toMatchObject(props)
})

test.each(['list_multi', 'checkbox'])('the choices of a %s go out in the order of its options', (view) => {
  const record = { a: '2,1' }
  // `changed` rewrites the record in place: "2,1" is split, sorted by each code's position among
  // the options and joined again as "1,2".
  row({ view, enum: options })[2].changed!(record)
  expect(record.a).toBe('1,2')
})

// "constructor" is here because a plain object would find an inherited member under that name; the
// `Map` of kinds finds nothing and falls back to the text line.
test.each(['markdown', 'hologram', 'constructor'])('%s, like every other kind, is a line of text', (view) => {
  expect(row({ view })[2]).toEqual(text({ hint: '请输入风险' }))
})

test('a row tells what is asked of it', () => {
  expect(row({ view: 'number', type: 'integer', pattern: 'z' }, ['a'])).toMatchObject([
    '风险：',
    'a',
    { star: true, hint: '请输入风险', props: { whole: true } },
  ])
  // Locking also blanks the hint, which would otherwise ask for input that can't be given.
  expect(row({ view: 'text', ui: { widgetattrs: { disabled: 1 } } })[2]).toMatchObject({ locked: true, hint: '' })
})

test('times that came as numbers become text by the plant’s clock; all else stays as the server sent it', () => {
  // With the machine's clock on UTC, this moment is 00:30 locally, so the expected 08:30 can only
  // come from a conversion that ignores the local zone.
  vi.stubEnv('TZ', 'UTC')
  const at = Date.parse('2026-12-28T08:30:00+08:00')
  const record: OnlineRecord = { day: at, time: at, count: at, extra: 'kept' }
  const properties = [
    toProperty('day', { view: 'date' }),
    toProperty('time', { view: 'datetime' }),
    toProperty('count', { view: 'number' }),
  ]
  expect(storedRecord(properties, record)).toEqual({
    day: '2026-12-28',
    time: '2026-12-28 08:30:00',
    count: at,
    extra: 'kept',
  })
})

test.each([
  ['sel_user', 'user'],
  ['sel_depart', 'depart'],
] as const)('%s reads as names, without their keys', async (view, kind) => {
  // The lookup yields pairs of key and name; the display keeps the second of each and joins them
  // with a full-width comma.
  vi.spyOn(keyed[kind], 'namesOf').mockResolvedValue([
    ['1', '甲'],
    ['2', '乙'],
  ])
  const read = await displayedRecord([toProperty('a', { title: '负责', view }, [])], { a: '1,2' })
  expect(read.a).toBe('甲，乙')
})
