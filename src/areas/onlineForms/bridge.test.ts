/*
 * Checks the way of a message from an embedded form: `callbackOf` turns an expected message into
 * an address, and `getRequest` reads type and data back out of it. Messages and addresses that do
 * not fit must give undefined.
 */
import { expect, test } from 'vitest'
import { callbackOf, getRequest } from './bridge'

/**
 * Compared by identity: the case of another frame passes an equal but separate object and is
 * dropped.
 */
const frame = {}
const expected = { src: 'https://server.example/korvane/desform/add/car?token=t', mid: 'm1', frame }
/**
 * `message` changes fields inside `data`, while `more` replaces fields of the event itself, even
 * `data` as a whole.
 */
const event = (message: object, more: object = {}) => ({
  origin: 'https://server.example',
  source: frame,
  data: { messageId: 'm1', type: 'save', data: { json: {} }, ...message },
  ...more,
})

test('hands a message over as an address, whatever stands in it', () => {
  const data = {
    json: { title: '[急]检修 100% "现场"&=?', note: '见附件[1]', people: '["1001","1002"]', broken: '[x]' },
  }
  const address = callbackOf(event({ data }), expected)!
  // The & and = of the title must arrive escaped, or they would split the query in the wrong
  // place.
  expect(address).toMatch(/^callback\?data=[\w@*+\-./%]+&type=save$/)
  // Text that holds a JSON list comes back as a list; "[x]" and "见附件[1]" stay text.
  expect(getRequest(address)).toEqual({
    type: 'save',
    data: { json: { ...data.json, people: ['1001', '1002'] } },
  })
})

test.each([
  ['another page', event({}, { origin: 'https://evil.example' })],
  ['another frame', event({}, { source: {} })],
  ['a message for somebody else', event({ messageId: 'm2' })],
  ['a message without an id', event({ messageId: undefined })],
  ['words', event({}, { data: 'm1' })],
  ['nothing', event({}, { data: null })],
])('drops %s', (_, message) => {
  expect(callbackOf(message, expected)).toBeUndefined()
})

// Both sides are equal here, so a comparison alone would let these messages through.
test('takes nothing before the frame and its id are known', () => {
  expect(callbackOf(event({}, { source: null }), { ...expected, frame: null })).toBeUndefined()
  expect(callbackOf(event({ messageId: '' }), { ...expected, mid: '' })).toBeUndefined()
})

test.each(['https://evil.example/callback?data=%7B%7D&type=save', 'callback?type=save', 'javascript:alert(1)', ''])(
  'reads no request out of "%s"',
  (address) => expect(getRequest(address)).toBeUndefined(),
)
