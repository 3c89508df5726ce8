/*
 * Mounts rows of a form in a detached element and checks what the screen shows, what lands in the
 * record and whether the controls let it be sent. The helper `show` makes the record reactive,
 * gathers the checks that controls register through `require`, and hands back `passes` to run
 * them. Tests then click, type or write to the record, and wait for Vue to draw before they look
 * at the screen.
 */
import { expect, test, vi } from 'vitest'
import { createApp, defineComponent, h, nextTick, reactive, ref } from 'vue'
import { blankOf, firstFailing, type Form, type Group, type Input, type Validation } from '@/kit/form/useForm'
import FormRows from '@/kit/form/FormRows.vue'
import DateSheet from './DateSheet.vue'
import { picker, checks, choice, choices, count, entries, number, custom, people, pills, text, toggle } from './index'

// Puts the bare slots in place of the sheet, the right one first, so that the first button on the
// screen is the one that confirms.
vi.mock('@/kit/page/Sheet.vue', () => ({
  default: (_: object, { slots }: any) => [slots.right(), slots.default()],
}))

/** The rows of a form on the screen. */
async function show<F extends object>(start: F, rows: Input<F>[] | Group<F>[]) {
  const data = reactive(start) as F
  const required: Validation<F>[] = []
  // Checks are gathered in the order in which controls register them. The release that a control
  // gets back does nothing, so a check stays even if its row goes away.
  const require = (check: Validation<F>) => (required.push(check), () => {})
  // useOptions hands its request to `waitFor` where an entry is needed. That does nothing here, so
  // only the registered checks decide whether the form passes.
  const form = { data, waitFor() {}, require } as unknown as Form<F>
  const screen = document.createElement('div')
  createApp({ render: () => h(FormRows as object, { form, rows }) }).mount(screen)
  // Components that are imported on demand have to arrive first; the tick then lets Vue put them
  // on the screen.
  await vi.dynamicImportSettled()
  await nextTick()
  // firstFailing answers true where a check fails, hence the negation.
  return { data, screen, passes: async () => !(await firstFailing(required, data)) }
}

test('a choice that starts at its first entry was not changed by the user', async () => {
  const changed = vi.fn<() => void>()
  const options: [string, string][] = [
    ['5', '重大'],
    ['7', '一般'],
  ]
  const { data } = await show({ level: '' }, [['级别', 'level', choice({ options, first: true, changed })]])
  expect(data.level).toBe('5')
  expect(changed).not.toHaveBeenCalled()
})

test('what is under way in an entry stays with it when one above it is removed', async () => {
  // answers late, as an upload does
  const answers: (() => void)[] = []
  // Holds on to the value it was made with and answers only when told to. Were entries matched by
  // their position, removing the first would leave the component of 一 on the screen, and its
  // answer would land in the entry of 二.
  const Late = defineComponent({
    props: { modelValue: String },
    emits: ['update:modelValue'],
    setup(props, { emit }) {
      const first = ref(props.modelValue)
      answers.push(() => emit('update:modelValue', `${first.value}!`))
      return () => h('b', first.value)
    },
  })
  const { data, screen } = await show({ list: ['一', '二', '三'].map((name) => ({ name })) }, [
    [
      '表',
      'list',
      entries({ rows: [['名', 'name', custom(Late)]], add: '添加', next: () => ({ name: '' }), least: 2 }),
    ],
  ])
  screen.querySelector<HTMLElement>('[aria-label="删除第1行"]')!.click()
  await nextTick()
  // The answer of the removed entry is given too, and must land nowhere.
  for (const answer of answers) answer()
  expect(data.list.map(({ name }) => name)).toEqual(['二!', '三!'])
  // Read before Vue draws the answers, so this shows which components outlived the removal: those
  // made for 二 and 三.
  expect([...screen.querySelectorAll('b')].map((one) => one.textContent)).toEqual(['二', '三'])
  expect(screen.querySelector('[aria-label^="删除"]'), 'two always stay').toBeNull()
})

test('a blank record has what each control starts with', () => {
  const rows: Group<Record<string, unknown>>[] = [
    [
      ['名', 'name', text()],
      ['人', 'crew', people()],
    ],
    {
      title: '其他',
      rows: [
        ['数', 'many', count({ from: 1 })],
        ['否', 'hot', toggle({ on: '1', off: '0' })],
      ],
    },
  ]
  // Rows inside a titled group count like those of a plain one. The id has no row and comes from
  // the second argument alone.
  expect(blankOf(rows, { id: '7' })).toEqual({ name: '', crew: [], many: 1, hot: '0', id: '7' })
})

test('a key draws its own row alone, and asks for no list that does not depend on it', async () => {
  const drawn = vi.fn<() => null>(() => null)
  const fetch = vi.fn<(plant: string) => Promise<[string, string][]>>(async (plant) => [[plant, plant]])
  // The second row is shown depending on the name, so a key judges it anew, yet must not draw it
  // again while the answer stays the same. The third reads the plant as soon as its list is asked
  // for, before anything is awaited, so an effect that asks follows the plant and not the name.
  const { data, screen } = await show({ name: '', other: '', plant: '炼铁', shop: '' }, [
    ['名', 'name', text({ star: true })],
    ['他', 'other', custom({ render: drawn }, { show: ({ name }) => name !== '无' })],
    ['车间', 'shop', pills({ options: (form) => ({ fetch: () => fetch(form.plant) }) })],
  ])
  data.name = '周'
  await nextTick()
  expect([drawn.mock.calls.length, fetch.mock.calls.length]).toEqual([1, 1])
  data.plant = '炼钢'
  await vi.waitFor(() => expect(screen.querySelector('[role=radio]')?.textContent).toBe('炼钢'))
})

test('choices that did not come say so, and are asked for again by a tap', async () => {
  // Only the first request fails. A plain Error is no HttpFailure, so useOptions keeps it as the
  // state "failed" and does not throw it on.
  const fetch = vi.fn<() => Promise<[string, string][]>>(async () => [['1', '是']]).mockRejectedValueOnce(new Error())
  const { screen } = await show({ black: '' }, [['黑名单', 'black', pills({ options: { fetch } })]])
  expect(screen.textContent).toContain('网络请求失败')
  screen.querySelector('button')!.click()
  await vi.waitFor(() => expect(screen.querySelector('[role=radio]')?.textContent).toBe('是'))
})

test('a row that something else fills in has changed once that has answered', async () => {
  const changed = vi.fn<() => void>()
  const ask = vi.fn<() => Promise<{ name: string } | undefined>>(async () => ({ name: '大修' }))
  const { data, screen } = await show({ name: '' }, [['项目', 'name', picker({ ask, changed })]])
  // The first tap is answered with nothing, the second with 大修. An empty answer must not count as
  // a change, so two taps make one call.
  ask.mockResolvedValueOnce(undefined)
  screen.querySelector('button')!.click()
  screen.querySelector('button')!.click()
  await vi.waitFor(() => expect(data.name).toBe('大修'))
  expect(changed).toHaveBeenCalledOnce()
})

test('a folded group says what it lacks, and opens for a fault, which stays until it is mended', async () => {
  // Nothing is laid out here, so each element is given a box, and scrolling does nothing. The
  // assigned scrollIntoView stays in place for the tests that follow.
  vi.spyOn(Element.prototype, 'getClientRects').mockReturnValue([{}] as unknown as DOMRectList)
  Element.prototype.scrollIntoView = () => {}
  const { data, screen } = await show({ guard: '' }, [
    { title: '人员', fold: true, rows: [['监护人', 'guard', text({ star: true })]] },
  ])
  const fold = screen.querySelector('details')!
  const seen = () => [fold.open, ...['summary', '[role=status]'].map((part) => fold.querySelector(part)?.textContent)]
  expect(seen()).toEqual([false, '人员1项未填', undefined])
  // The record passed along ties the fault to its form, so that the row of `guard` can show it and
  // its group can open.
  await firstFailing([['guard', '请输入监护人']], data)
  await nextTick()
  expect(seen()).toEqual([true, '人员1项未填', '请输入监护人'])
  data.guard = '周建国'
  await nextTick()
  // Mending takes away the count and the fault, but does not fold the group again under the user's
  // hands.
  expect(seen()).toEqual([true, '人员', undefined])
})

// Both days lie far apart, and the 29th of February exists in leap years only. A wheel that lacked
// the year or the day would confirm another one.
test.each(['1975-06-01', '2060-02-29'])('the picker confirms %s as it was stored', async (chosen) => {
  const onChoose = vi.fn<(day: string) => void>()
  const screen = document.createElement('div')
  createApp(DateSheet, { kind: 'day', chosen, onChoose }).mount(screen)
  await nextTick()
  screen.querySelector('button')!.click()
  expect(onChoose).toHaveBeenCalledWith(chosen)
})

// The two lists differ in order: `choices` keeps the stored order of picking, while `checks` shows
// the entries of its list first and the codes that this lacks after them. 触电 is a text, not a
// code, and is shown as it stands.
test.each([
  ['choice', choice, '9', ['未知（代码 9）']],
  ['pills', pills, '9', ['未知（代码 9）']],
  ['choices', choices, '9, 1, 触电', ['未知（代码 9）', '火灾', '触电']],
  ['checks', checks, '9, 1', ['火灾', '未知（代码 9）']],
])('%s shows and keeps a stored code that its list lacks', async (_, control, stored, shown) => {
  const { data, screen } = await show({ risk: stored }, [['风险', 'risk', control({ options: [['1', '火灾']] })]])
  const chosen = screen.querySelectorAll('.choose:not(.blank), .chips li, [aria-checked=true]')
  expect([...chosen].map((one) => one.textContent.trim())).toEqual(shown)
  // Showing must not tidy the record: even the spaces after the commas stay.
  expect(data.risk).toBe(stored)
})

// Both rows are starred and empty. Only with `first` does a check get registered that asks for the
// list again and refuses when that fails too.
test('a list that failed holds the form up only where the record starts with one of its entries', async () => {
  const options = { fetch: () => Promise.reject(new Error()) }
  const shownOnly = await show({ leader: '' }, [['领导', 'leader', choices({ star: true, options })]])
  expect(await shownOnly.passes()).toBe(true)
  const needed = await show({ level: '' }, [['级别', 'level', choice({ star: true, first: true, options })]])
  expect(await needed.passes()).toBe(false)
  expect(needed.screen.querySelector('.choose')!.getAttribute('aria-label')).toBe('级别 请选择')
})

test('a fraction typed into a whole number stays as typed, and is not sent', async () => {
  const { data, screen, passes } = await show({ people: '' }, [['人数', 'people', number({ whole: true })]])
  const field = screen.querySelector('input')!
  // Each key is added to what the field shows by then, since the control may have rewritten it
  // after the key before.
  for (const key of '2.5') {
    field.value += key
    field.dispatchEvent(new Event('input'))
    await nextTick()
  }
  // The fraction is neither cut to 2 nor run together to 25; the control's own check refuses it.
  expect([data.people, await passes()]).toEqual(['2.5', false])
  data.people = '2'
  await nextTick()
  expect(await passes()).toBe(true)
})
