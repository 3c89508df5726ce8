/*
 * Checks that the look-up from `useNewRow` answers true, false or undefined, by remembering a row
 * against one list and searching a second.
 */
import { expect, test } from 'vitest'
import type { Envelope } from '@/service/api'
import { useNewRow } from './newRow'

interface Signed {
  id: string
  signPic?: string | null
}

const old = { id: '1', signPic: '/mine.png' }
const others = { id: '2', signPic: '/theirs.png' }
const another = { id: '3', signPic: '/mine.png' }
/**
 * Its null has to count as like '', or the last case would give false instead of undefined.
 */
const blank = { id: '4', signPic: null }

test.each<[string, string, Signed[] | undefined, Signed[] | null, boolean | undefined]>([
  ['is a new one', '/mine.png', [old], [another, others, old], true],
  ['is only an older one', '/mine.png', [old], [others, old], false],
  ['may be an older one', '/mine.png', undefined, [old], undefined],
  ['is not there', '/mine.png', undefined, null, false],
  ['says nothing', '', [old], [blank, old], undefined],
])('a row that %s', async (_, signPic, before, now, found) => {
  const ask = async () => ({ success: true, result: now }) as Envelope<Signed[] | null>
  // Passing the third argument keeps the default from loading a list.
  const act = useNewRow(
    ask,
    (of: { signPic: string }) => ({ signPic: of.signPic }),
    () => before,
  )
  // The round trip through JSON drops `known` when it is undefined.
  const sent = JSON.parse(JSON.stringify(act.remember!({ signPic })))
  // The differing first argument shows that only the remembered row is compared.
  expect(await act.hasArrived!({ signPic: 'changed since' }, sent)).toBe(found)
})
