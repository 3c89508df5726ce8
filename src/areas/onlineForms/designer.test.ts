/*
 * Checks how a designer form's values reach the server, with `fetch` replaced by a stub that logs
 * each request and answers it on the spot. Since the log keeps the order of sending, its entries
 * show which store is written first and where a refusal stops the chain. The address test sends
 * nothing and compares text alone.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ACCESS_TOKEN, store } from '@/platform/store'
import { settings } from '@/service/settings'
import { designerAddress, saveAllData } from './designer'

const server = 'https://server.example/korvane'
let asked: { line: string; token: string | null; body: any }[]
/**
 * Requests whose line contains this text are refused; a falsy value lets all of them through.
 */
let refused = ''

beforeEach(() => {
  asked = []
  refused = ''
  settings.apiUrl = server
  store.set(ACCESS_TOKEN, 'secret')
  vi.stubGlobal('fetch', async (url: string, { method, headers, body }: RequestInit) => {
    const line = `${method} ${url.replace(server, '')}`
    asked.push({ line, token: new Headers(headers).get('X-Access-Token'), body: JSON.parse(String(body)) })
    const success = !refused || !line.includes(refused)
    return new Response(JSON.stringify({ success, message: success ? '' : '数量超出', result: 'd1' }))
  })
})
afterEach(() => vi.unstubAllGlobals())

/**
 * `typeof` calls a list and a null objects, so both reach the online form as JSON text, while the
 * plate and the amount go unchanged.
 */
const json = { plate: '鄂A12345', people: ['1001'], gate: null, amount: 3 }

test('a new form is stored once', async () => {
  await saveAllData({ json }, { desformCode: 'car', dataId: '' })
  expect(asked).toEqual([
    {
      line: 'POST /desform/data/add',
      token: 'secret',
      body: { desformCode: 'car', desformDataJson: JSON.stringify(json) },
    },
  ])
})

test('the online form comes first, in columns, and its refusal ends it', async () => {
  const payload = { json, onlineForm: 'dev_car', onlineDataId: 'o1' }
  const record = { desformCode: 'car', dataId: 'd1' }
  await saveAllData(payload, record)
  expect(asked.map(({ line }) => line)).toEqual(['PUT /online/cgform/api/crazyForm/dev_car', 'PUT /desform/data/edit'])
  expect(asked[0]!.body).toEqual({ plate: '鄂A12345', people: '["1001"]', gate: 'null', amount: 3, id: 'o1' })
  expect(asked[1]!.body).toMatchObject({ id: 'd1', onlineFormCode: 'dev_car', desformDataJson: JSON.stringify(json) })

  asked = []
  refused = 'crazyForm'
  expect(await saveAllData(payload, record)).toMatchObject({ success: false, message: '数量超出' })
  // One entry means that the refusal came back before the form's own data was touched.
  expect(asked).toHaveLength(1)
})

test("an address of the form's own gets the data, and no token where it is another server's", async () => {
  const formConfig = { customRequestURL: [{ url: 'https://other.example/take' }] }
  await saveAllData({ json, formConfig }, { desformCode: 'car', dataId: '' })
  // `dataId` is the result of the first request, so the form's own store has to answer before this
  // one can be built.
  expect(asked[1]).toMatchObject({ line: 'POST https://other.example/take', token: null, body: { dataId: 'd1' } })
})

test('only a stored record stands in the designer’s address, which leads nowhere else', () => {
  const address = (dataId: string, desformCode = 'car') =>
    designerAddress({ desformCode, dataId }, 'm1', 't1').replace(server, '')
  const rest = '?messageId=m1&token=t1&innerRequest=false&disableScroll=false'
  expect(address('')).toBe(`/desform/add/car${rest}`)
  expect(address('d1')).toBe(`/desform/edit/car/d1${rest}`)
  // Encoded slashes keep the code within one path segment, and a blank `dataId` is dropped without
  // leaving a trailing slash.
  expect(address('', '../../out?to=//evil')).toBe(`/desform/add/..%2F..%2Fout%3Fto%3D%2F%2Fevil${rest}`)
})
