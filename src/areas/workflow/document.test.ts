/*
 * Checks how a node's form path becomes either a form name with its context or the address of an
 * outside page. The cases cover the edit flag, the parameters behind the "?" and the placeholders,
 * above all when the token is filled in.
 */
import { expect, test } from 'vitest'
import { settings } from '@/service/settings'
import { documentOf } from './document'
import type { NodeInfo } from './records'

settings.apiUrl = 'https://plant/api'
/**
 * In a plain replacement string "$&" would insert the matched placeholder, so this token shows
 * that values go in literally.
 */
const at = { taskId: 'T', instanceId: 'P', token: 'k$&y' }
const node = (formUrlMobile: string | null, formUrl = ''): NodeInfo => ({
  formUrlMobile,
  formUrl,
  dataId: 'D',
  taskDefKey: 'N',
  tableName: 'tdw',
  permissionList: [],
  records: { id: 'D' },
})

// "?edit" is cut off before the parameters are read, so `view=a` goes with it. An online form
// keeps its query: a part without "=" is skipped, a value keeps its later "=", and a second "?"
// ends the parameters.
test.each<[string, string, boolean, object | undefined]>([
  ['applyform/highWork', 'applyform/highWork', true, undefined],
  ['applyform/fireForm?edit', 'applyform/fireForm', false, undefined],
  ['applyform/fireForm?edit&view=a', 'applyform/fireForm', false, undefined],
  ['check/onlineForm/detail?edit', 'check/onlineForm/detail', true, {}],
  [
    'check/onlineForm/detail?view=tab%20le&flag&a=b=c?x=1',
    'check/onlineForm/detail',
    true,
    { view: 'tab%20le', a: 'b=c' },
  ],
])('reads the form path %s', (path, form, disabled, extendUrlParams) => {
  const shown = documentOf(node(path), at)
  expect(shown).toMatchObject({ frame: '', form, context: { disabled, procInsId: 'P', vars: { id: 'D' } } })
  expect(shown.context.extendUrlParams).toEqual(extendUrlParams)
})

test('fills in an outside address, and takes the desktop’s where the phone has none', () => {
  const path = '{{DOMAIN_URL}}/desform/detail/a/1?token={{TOKEN}}&task={{TASKID}}&x={{OTHER}}'
  expect(documentOf(node('', path), at).frame).toBe(
    'https://plant/api/desform/detail/a/1?token=k$&y&task=T&x={{OTHER}}',
  )
  expect(documentOf(node(null, 'am/modules/ZeroAccidentForm'), at).form).toBe('am/modules/ZeroAccidentForm')
})

// The token goes in last, after `isBackEnd` has judged the address with the other placeholders
// filled, so here its placeholder must remain.
test.each([
  'https://evil.example/?t={{TOKEN}}',
  '{{DOMAIN_URL}}.evil.example/?t={{TOKEN}}',
  '{{DOMAIN_URL}}/../evil?t={{TOKEN}}',
  'https://{{TOKEN}}.evil.example/',
])('%s learns no token', (path) => {
  expect(documentOf(node(path), at).frame).toContain('{{TOKEN}}')
})
