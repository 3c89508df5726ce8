/*
 * Checks which address the learning site's frame gets, when the session's token is added to it,
 * and which addresses are refused with a reason.
 */
import { expect, test } from 'vitest'
import { settings } from '@/service/settings'
import { siteSource } from './learningSite'

const site = 'https://learn.example/m/#'
const refused = { problem: expect.stringContaining('不属于本系统') }

// The token joins only the start page and the bare site; another page of the site keeps its
// address unchanged.
test.each([
  [
    { url: `${site}/pages/index/index`, page: '/pages/exam/startExam?id=1&periodId=2' },
    { src: `${site}/pages/index/index?token=T&src=korvane&page=%2Fpages%2Fexam%2FstartExam%3Fid%3D1%26periodId%3D2` },
  ],
  [{ url: `${site}/pages/exam/explain?recordId=7` }, { src: `${site}/pages/exam/explain?recordId=7` }],
  [{ page: '/ignored' }, { src: `${site}?token=T&src=korvane&orgNo=3` }],
  [{ url: 'https://other.example/#/pages/index/index' }, refused],
  [{ url: 'https://learn.example/upload/page.html#/pages/index/index' }, refused],
  [{ url: `javascript:alert(1)//${site}/` }, refused],
])('%o', (query, source) => {
  // The setting is read on each call, so it must be in place before siteSource runs.
  settings.roncooUrl = site
  expect(siteSource(query, 'T', '3')).toEqual(source)
})

test('a missing setting is said', () => {
  settings.roncooUrl = ''
  expect(siteSource({ url: '/pages/index/index' }, 'T', '3').problem).toContain('roncooUrl')
})
