/*
 * Mounts a small form on a mocked page and checks what its kept input survives. Each open() plays
 * a reload by loading the form's module afresh, so only what is stored outside that module can
 * come back. The input is looked up by page, fields and record id, and a watcher stores each
 * change, hence the nextTick() after an entry.
 */
import { expect, test, vi } from 'vitest'
import { createApp, nextTick, reactive } from 'vue'
import { unsent } from '@/platform/unsent'

// Both records open under the same page key, so only the id in their props can tell their input
// apart.
vi.mock('@/host/page', () => ({ usePage: () => ({ key: 'points', isOpen: true }) }))

/** The page was loaded anew, and the form for one of its points is opened. */
async function open(point: { id: string }) {
  // A fresh module starts with an empty `open` set. No form here is unmounted, so without this the
  // second form for 'valve' would be counted as number 2 and miss what number 1 had stored.
  vi.resetModules()
  const { keepUnsent } = await import('./unsent')
  const data = reactive({ photos: '' })
  const setup = () => {
    keepUnsent(data)
    return () => null
  }
  // `point` has to be a declared prop, because the key takes its ids from the instance's props.
  createApp({ props: ['point'], setup }, { point }).mount(document.createElement('div'))
  return data
}

test('after a reload, what was entered for one record is not offered for another', async () => {
  const first = await open({ id: 'valve' })
  first.photos = '/valve.jpg'
  await nextTick()
  expect((await open({ id: 'weight' })).photos).toBe('')
  expect((await open({ id: 'valve' })).photos).toBe('/valve.jpg')
})

test('a photo that arrives while a notification closes its page comes back with it', async () => {
  const form = await open({ id: 'valve' })
  form.photos = 'on its way'
  await nextTick()
  // Imported after open() has reset the modules, so that this is the instance which the form's own
  // store changes.
  const { setAside } = await import('@/host/setAside')
  setAside.add([{ key: 'points', address: '/points', input: unsent.pack('points') }])
  form.photos = '/valve.jpg'
  await nextTick()
  expect(JSON.stringify(setAside.take())).toContain('/valve.jpg')
})
