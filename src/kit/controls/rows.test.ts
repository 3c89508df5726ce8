import { expect, test, vi } from 'vitest'
import { createApp, defineComponent, h, nextTick, reactive, ref } from 'vue'
import type { Form, Input } from '../form'
import FormRows from '../FormRows.vue'
import { choice, entries, own } from './index'

/** The rows of a form on the screen. */
async function show<F extends object>(start: F, rows: Input<F>[]) {
  const data = reactive(start) as F
  const form = { data, busy: false } as Form<F>
  const screen = document.createElement('div')
  createApp({ render: () => h(FormRows as object, { form, rows }) }).mount(screen)
  await vi.dynamicImportSettled()
  await nextTick()
  return { data, screen }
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
    ['表', 'list', entries({ rows: [['名', 'name', own(Late)]], add: '添加', next: () => ({ name: '' }), least: 2 })],
  ])
  screen.querySelector<HTMLElement>('[aria-label="删除第1行"]')!.click()
  await nextTick()
  for (const answer of answers) answer()
  expect(data.list.map(({ name }) => name)).toEqual(['二!', '三!'])
  expect([...screen.querySelectorAll('b')].map((one) => one.textContent)).toEqual(['二', '三'])
  expect(screen.querySelector('[aria-label^="删除"]'), 'two always stay').toBeNull()
})
