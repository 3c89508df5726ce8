import { expect, test } from 'vitest'
import { fileKind, getFileAccessHttpUrl } from './files'
import { settings } from './settings'

test.each([
  ['/group1/report.PDF', 'pdf'],
  ['/group1/data.json', 'text'], // not office, though ".js" stands in it
  ['https://files.example/x.png?v=1', 'image'],
  ['https://preview.docs/movie.mkv', 'video'], // the host's name says nothing
  ['/group1/2#高炉.png', 'image'],
  ['/group1/archive.zip', 'other'],
  ['/group1.doc/noending', 'other'],
])('%s is %s', (path, kind) => expect(fileKind(path)).toBe(kind))

test('stored paths lie on the file store, addresses of their own stay', () => {
  settings.staticDomainURL = 'https://plant.example/api/sys/common/static'
  expect(getFileAccessHttpUrl('/group1/a.png')).toBe('https://plant.example/api/sys/common/static/group1/a.png')
  expect(getFileAccessHttpUrl('https://other.example/a.png')).toBe('https://other.example/a.png')
})

test.each([
  ['/group1/2#高炉.png', '/group1/2%23高炉.png'],
  ['/group1/合格?100%.png', '/group1/合格%3F100%25.png'],
  ['/group1/a%20b.png?v=1', '/group1/a%20b.png?v=1'],
  ['https://files.example/2#高炉.png', 'https://files.example/2%23高炉.png'],
  ['https://files.example/get?id=1', 'https://files.example/get?id=1'],
])('%s is read at %s', (path, address) => {
  settings.staticDomainURL = ''
  expect(getFileAccessHttpUrl(path)).toBe(address)
})
