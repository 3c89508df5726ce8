/*
 * Fixes what a scanned text leads to. `readCode` takes addresses, JSON, fixed codes and plain
 * digits, and answers with a page to open and its parameters, a place, a custom task, null or
 * undefined. The first table runs it with no options, the next test narrows it by `rules` and
 * `jsonOnly`, and the last table covers `getUrlParam`, which reads one key from an address.
 */
import { expect, test } from 'vitest'
import { getUrlParam, readCode } from './rules'

const host = 'https://safe.example/app'
/**
 * Beyond the integers that a JavaScript number holds exactly: as a number it would become
 * 1700000000000000000. One row below puts it into JSON without quotes, so its last digit shows
 * whether the id was kept as text.
 */
const long = '1700000000000000003'

// Null and undefined are different answers here: null for a text with the special-work marker but
// no page to open, undefined for one that matches nothing. Many rows hold several keys and so fix
// the order of precedence: the marker beats `userId`, and `signIn` beats the person. The training
// pages and the person page get their id as JSON text, quotes included ('"5"'), while the other
// pages get it bare ('5'). Encoded values arrive decoded, %E7%BD%90-1 as 罐-1, but a lone percent
// sign, which `decodeURIComponent` would throw on, has to come through unchanged.
test.each<[code: string, text: string, target: unknown]>([
  [
    'a special-work page comes before everything else it may hold',
    `${host}/#/subPages/specialWork/fireDetail?id=7&dwWorkDetail=1&userId=9`,
    { open: '/subPages/specialWork/fireDetail?id=7&dwWorkDetail=1&userId=9' },
  ],
  ['a special-work page that the app lacks', `${host}/#/subPages/specialWork/none?dwWorkDetail=1&userId=9`, null],
  ['a marker without any page', 'dwWorkDetail', null],
  [
    'a briefing to accept',
    `${host}/subPages/specialWork/acceptSafetyBriefing?id=7&accept=true`,
    { open: '/subPages/specialWork/acceptSafetyBriefing?id=7&accept=true' },
  ],
  ['the signature code', 'korvane://mobile/signature', { open: '/pages/signature/signature' }],
  ['the promise code', 'korvane://mobile/outsourcing', { open: '/pages/signature/outsourcing' }],
  [
    'a major hazard',
    `${host}/pages/checkTask/scanCodeMajorHazard?hazardNumber=%E7%BD%90-1`,
    { open: '/pages/checkTask/scanCodeMajorHazard', params: { hazardNumber: '罐-1' } },
  ],
  [
    'a major hazard without its number',
    `${host}/pages/checkTask/scanCodeMajorHazard?x=1`,
    { place: `${host}/pages/checkTask/scanCodeMajorHazard?x=1` },
  ],
  [
    'an education to sign',
    `${host}/pages/co/TcoSafetyEducationSignH5?id=5`,
    { open: '/pages/co/TcoSafetyEducationSignH5', params: { safetyEducationId: '5' } },
  ],
  [
    'a building permit',
    `${host}/pages/co/ConstructionSafetyPermitDetail?permitId=5`,
    { open: '/pages/co/ConstructionSafetyPermitDetail', params: { permitId: '5' } },
  ],
  [
    'the same from the desktop',
    `${host}/dw/special/ConstructionSafetyPermitH5?id=5`,
    { open: '/pages/co/ConstructionSafetyPermitDetail', params: { permitId: '5' } },
  ],
  [
    'an entry approval',
    `${host}/pages/co/ConstructionSafetyEntryApprovalDetail?id=5`,
    { open: '/pages/co/ConstructionSafetyEntryApprovalDetail', params: { id: '5' } },
  ],
  [
    'the same from the desktop',
    `${host}/dw/special/ConstructionSafetyEntryApprovalH5?id=5`,
    { open: '/pages/co/ConstructionSafetyEntryApprovalDetail', params: { id: '5' } },
  ],

  [
    'a task of special work',
    '{"type":"dw","function":"processHandling","taskId":"42"}',
    { open: '/subPages/specialWork/processHandling', params: { taskId: '42' } },
  ],
  [
    'another function of special work',
    '{"type":"dw","function":"x","key":"42"}',
    { open: '/pages/training/trainingDetail', params: { recordId: '"42"' } },
  ],
  [
    'an address cannot claim to be a task',
    'x?type=dw&function=processHandling&taskId=1',
    { place: 'x?type=dw&function=processHandling&taskId=1' },
  ],
  ['an exam', `${host}/trainingExam?recordId=5`, { open: '/pages/training/trainingExam', params: { recordId: '"5"' } }],
  [
    'a course, before the person',
    `{"type":"signIn","key":${long},"userId":"9"}`,
    { open: '/pages/training/trainingStudent', params: { recordId: `"${long}"` } },
  ],
  [
    'a course address without a key',
    'x?type=signIn',
    { open: '/pages/training/trainingStudent', params: { recordId: '""' } },
  ],
  [
    'a sign-in address, which carries the id as recordId',
    `x?type=signIn&recordId=${long}`,
    { open: '/pages/training/trainingStudent', params: { recordId: `"${long}"` } },
  ],
  ['a course record', 'x?recordId=5', { open: '/pages/training/trainingStudent', params: { recordId: '"5"' } }],
  ['a person', 'x?userId=9', { open: '/pages/training/checkUserRecord', params: { userId: '"9"' } }],
  ['a violation', '{"type":"violateReportQrCode"}', { open: '/pages/supervise/violateReportQrCode' }],
  ['a hidden trouble', '{"type":"hiddenTroubleReport"}', { open: '/pages/checkTask/hiddenTroubleReport' }],
  [
    'a major hazard by its number',
    '{"type":"nrccMajorHazard","key":"MH-001"}',
    { open: '/pages/checkTask/scanCodeMajorHazard', params: { hazardNumber: 'MH-001' } },
  ],
  ['a daily plan', '{"type":"dayPlan","key":12}', { open: '/pages/dailyPlan/workerSign', params: { mainId: '12' } }],
  ['a check task', '{"type":"customCheckTask","key":"12"}', { customTask: '12' }],
  [
    'an unknown kind with a key',
    '{"type":"energyLock","key":"12"}',
    { open: '/pages/training/trainingDetail', params: { recordId: '"12"' } },
  ],
  ['a place or equipment', 'x?placeEmId=3', { open: 'scanPlaceQr', params: { id: '3' } }],
  ['an emergency place', 'x?locationId=3', { open: 'emengencyPlaceList', params: { id: '3' } }],
  ['supplies', 'x?suppliesId=3', { open: '/pages/emengency/emengencySuppliesDetail', params: { id: '3' } }],
  ['a meeting', 'x?meetingId=3', { open: '/pages/checkTask/safeMeetingDetail', params: { id: '3' } }],
  ['a drill', 'x?drillPlanId=3', { open: '/pages/emengency/emengencyDetail', params: { drillPlanId: '3' } }],
  ['digits', '100201', { place: '100201' }],
  ['digits that begin with 0', '0100201', { place: '0100201' }],
  ['an address without a known key', 'x?y=1', { place: 'x?y=1' }],

  ['letters', 'AB12', undefined],
  ['nothing', '', undefined],
  ['null', 'null', undefined],
  ['an address with empty keys', 'x?userId=&type=', undefined],
  ['a lone percent sign', 'x?userId=100%', { open: '/pages/training/checkUserRecord', params: { userId: '"100%"' } }],
])('%s: %s', (_, text, target) => {
  // `toEqual` still tells null from undefined when they are the whole answer, so the two kinds of
  // failure cannot stand in for each other.
  expect(readCode(text)).toEqual(target)
})

test('a page of one area reads its own codes alone', () => {
  // `as const` keeps the names as literal types; a plain array would widen them to string.
  const training = { rules: ['exam', 'course', 'courseRecord', 'training'] as const }
  expect(readCode('x?recordId=5', { rules: training.rules })).toBeTruthy()
  // The full table reads a `userId` address as a person. With the training rules alone it gives
  // undefined, so a rule left out of the list is not tried.
  expect(readCode('x?userId=5', { rules: training.rules })).toBeUndefined()
  expect(readCode('korvane://mobile/signature', { rules: training.rules })).toBeUndefined()
  // The same key is given twice with the same rules, first as an address and then as JSON. Only
  // the form of the text differs, so `jsonOnly` alone accounts for the two answers.
  expect(readCode('x?userId=5', { rules: ['person', 'place'], jsonOnly: true })).toBeUndefined()
  expect(readCode('{"userId":"5"}', { rules: ['person', 'place'], jsonOnly: true })).toBeTruthy()
})

// An address without a query gives an empty string, but a query without the key gives undefined,
// so callers can tell them apart. In the last row the first `b` wins over the later ones, its
// value ends at the next '=', and '%20' is left encoded.
test.each([
  ['a', 'x', ''],
  ['a', 'x?b=1', undefined],
  ['b', 'x?a=1&b=2%20=3&b=4?b=5', '2%20'],
])('getUrlParam(%s, %s)', (key, text, value) => {
  expect(getUrlParam(key, text)).toBe(value)
})
