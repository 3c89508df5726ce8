/*
 * Drives a photo field without a screen or a server, and checks which paths reach its value and in
 * what order. `field` builds one for each test and records its sends in `sent` and its uploads in
 * `works`; the test ends a send with `take` or `refuse`. States and value change in promise
 * callbacks, so a test waits for `settled` or for a work before it reads them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { usePhotos } from './photos'

vi.mock('@/kit/action/tip', () => ({ tip: { error: vi.fn<(text: string) => void>() } }))
// Can be empty: the tests hand files to `add` directly, so no camera is opened.
vi.mock('@/platform/camera', () => ({}))
vi.mock('@/platform/system', () => ({}))

/** A field whose uploads end when the test says so. */
function field(start = '', single = false, mark?: (photo: File) => Promise<File>) {
  const value = ref<string | null | undefined>(start)
  const sent: { name: string; take: (path: string) => void; refuse: () => void }[] = []
  const works: Promise<void>[] = []
  const clears = ref(0)
  const of = usePhotos({
    value,
    single,
    mark,
    send: ({ name }) =>
      new Promise((take, reject) => sent.push({ name, take, refuse: () => reject(new Error('上传失败')) })),
    sending: (work) => works.push(work),
    cleared: () => clears.value,
  })
  const pick = (...names: string[]) => of.add(names.map((name) => new File(['…'], name)))
  return { ...of, value, sent, works, clears, pick, states: () => of.photos.map(({ state }) => state) }
}

beforeEach(() => {
  let made = 0
  // A plain object takes the place of `URL`, so `new URL` would throw while it stands.
  vi.stubGlobal('URL', { createObjectURL: () => `blob:${++made}`, revokeObjectURL: () => undefined })
})
afterEach(() => vi.unstubAllGlobals())

/**
 * The timer fires only after the queued promise callbacks, so all that follows from an answer has
 * run by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

test('keeps the order of picking, whichever answer comes first', async () => {
  const { pick, sent, value } = field('/old')
  pick('one', 'two')
  // Without a `mark`, the send has begun before `pick` returns, so both entries are there already.
  sent[1]!.take('/two')
  await settled()
  expect(value.value).toBe('/old,/two')
  sent[0]!.take('/one')
  await settled()
  expect(value.value).toBe('/old,/one,/two')
})

test('shows a photo with its mark, and marks it once however often it is sent', async () => {
  vi.stubGlobal('URL', { createObjectURL: ({ name }: File) => `blob:${name}`, revokeObjectURL: () => undefined })
  const { pick, sent, photos, retry } = field('', false, async ({ name }) => new File(['…'], `marked ${name}`))
  pick('one')
  await settled()
  sent[0]!.refuse()
  await settled()
  retry(photos[0]!)
  sent[1]!.take('/one')
  await settled()
  // A second marking would have sent "marked marked one".
  expect([sent[1]!.name, photos[0]!.address]).toEqual(['marked one', 'blob:marked one'])
})

test('an answer goes to its own picture, and nowhere once that was removed', async () => {
  const { pick, sent, value, photos, remove, works } = field()
  pick('one', 'two', 'three')
  remove(photos[1]!)
  // Removing the photo resolved its work, though its send is still open.
  await works[1] // nobody has to wait for it any more
  for (const { take, name } of sent) take(`/${name}`)
  await settled()
  expect(value.value).toBe('/one,/three')
})

test('a refused photo leaves nothing in the record, stays marked and can be sent again', async () => {
  const { pick, sent, value, photos, retry, works, states } = field('/old')
  pick('one')
  sent[0]!.refuse()
  await expect(works[0]).rejects.toThrow('上传失败')
  expect([value.value, states()]).toEqual(['/old', ['stored', 'failed']])
  retry(photos[1]!)
  sent[1]!.take('/one')
  await settled()
  expect([value.value, states()]).toEqual(['/old,/one', ['stored', 'stored']])
})

test('a single photo gives way only to one that is stored', async () => {
  const { pick, sent, value, photos } = field('/old', true)
  pick('one')
  sent[0]!.refuse()
  await settled()
  expect(value.value).toBe('/old')
  pick('two')
  sent[1]!.take('/two')
  await settled()
  // The stored photo replaces both "/old" and the refused "one".
  expect([value.value, photos.length]).toEqual(['/two', 1])
})

test('a record that comes late leaves what was picked meanwhile; an emptied field forgets it', async () => {
  const { pick, sent, value, photos } = field()
  pick('one')
  // The field watches its value synchronously: "one" has no path yet, so it is kept and put after
  // "/stored".
  value.value = '/stored'
  sent[0]!.take('/one')
  await settled()
  expect(value.value).toBe('/stored,/one')
  pick('two')
  value.value = ''
  await nextTick()
  sent[1]!.take('/two')
  await settled()
  expect([value.value, photos.length]).toEqual(['', 0])
})

test('what failed in a field that has gone holds up no submit, and does again once the field is back', async () => {
  const { pick, sent, value, works, hide, show, states } = field()
  pick('one', 'two', 'three')
  sent[0]!.refuse()
  await settled()
  hide()
  sent[1]!.refuse()
  sent[2]!.take('/three')
  // A refusal while the field is hidden resolves the work instead of rejecting it.
  await works[1] // the form is not held up by a photo that nobody can take out
  await works[2]
  expect([value.value, states()]).toEqual(['/three', ['failed', 'failed', 'stored']])
  show()
  // Works 0 to 2 belong to the picks; `show` adds one rejected work for each of the two failed
  // photos, and sends nothing itself.
  expect((await Promise.allSettled(works.slice(3))).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
})

test('a cleared form keeps no photo that was still on its way or refused', async () => {
  const { pick, sent, value, photos, works, clears } = field()
  pick('one', 'two')
  sent[0]!.refuse()
  await settled()
  // The value is '' before and after, so its watcher would not run; the counter is what drops the
  // photos.
  clears.value++ // the record held nothing of them, so that its value stays as it was
  await works[1] // nobody has to wait for it any more
  sent[1]!.take('/two')
  await settled()
  expect([value.value, photos.length]).toEqual(['', 0])
})
