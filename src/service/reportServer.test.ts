/*
 * Checks the addresses built for reports, the words given when a setting is absent, and which
 * addresses count as the plant's own. The code under test reads the shared settings at each call,
 * so they are filled anew before each test and a test may overwrite some.
 */
import { beforeEach, expect, test } from 'vitest'
import { reportImage, reportPage } from './reportServer'
import { isOwnServer, settings, type Settings } from './settings'

const VIEW = 'https://reports.example:8443/webroot/decision/view/report?viewlet='

beforeEach(() => {
  Object.assign(settings, {
    reportUrl: 'https://reports.example:8443/',
    reportFolder: '应急',
    reportTemplates: { plans: { file: 'a (1).cpt', ref: 'R' }, card: { file: 'own/b.cpt' } },
    fineReportToken: 'a%2Bb&tokenLogin=true',
    roncooUrl: 'https://learn.example/h5/#',
  })
})

test('a page has its path encoded twice and the token as it was set', () => {
  // "/" turns into "%2F" and then "%252F", "(" into "%2528". The token goes in raw, so its
  // "&tokenLogin=true" becomes a parameter of its own.
  expect(reportPage('plans').src).toBe(
    `${VIEW}%25E5%25BA%2594%25E6%2580%25A5%252Fa%2520%25281%2529.cpt&ref_t=design&op=write&ref_c=R&ssoToken=a%2Bb&tokenLogin=true`,
  )
})

test('a picture carries no token, and its id adds no parameter', () => {
  // The card's file has a "/" in it, so the general folder is not put before it.
  expect(reportImage('card', '7&op=x').src).toBe(`${VIEW}own%252Fb.cpt&mainId=7%26op%3Dx&format=image`)
  expect(reportImage('plans', '7', { withRef: true }).src).toMatch(
    /\.cpt&ref_t=design&op=write&ref_c=R&mainId=7&format/,
  )
})

test.each<[Partial<Settings>, string]>([
  [{ reportUrl: undefined }, 'reportUrl'],
  [{ reportFolder: '', fineReportToken: '' }, 'reportFolder、fineReportToken'],
  [{ reportTemplates: { plans: { file: 'a.cpt' } } }, 'reportTemplates.plans.ref'],
  [{ reportTemplates: undefined }, 'reportTemplates.plans.file、reportTemplates.plans.ref'],
])('with %j there is no address, and what is missing is named', (change, missing) => {
  // Empty text counts as missing, just like undefined.
  Object.assign(settings, change)
  expect(reportPage('plans')).toEqual({ problem: expect.stringContaining(`缺少 ${missing}）`) })
})

test.each([
  ['https://reports.example:8443/webroot', true],
  ['https://learn.example/h5/#/pages/index', true],
  ['https://reports.example/webroot', false],
  ['https://learn.example.foreign.example/', false],
])('%s is a server of the plant: %s', (address, own) => expect(isOwnServer(address)).toBe(own))
