/*
 * Follows a course's materials from the stored file list through merged progress to the exam
 * check, and covers preview addresses, time texts and the player's starting places. The entries
 * built at the top are shared by several tests, which copy them instead of changing them.
 */
import { expect, test } from 'vitest'
import { ref } from 'vue'
import type { User } from '@/service/records'
import { settings } from '@/service/settings'
import { convertToDataList, formatTime, mergeData, previewUrl, whyNoExam } from './materials'
import { usePlayer } from './player'

/**
 * The endings cover upper case, a second video format, another format and none at all; '/d' has no
 * dot and so counts as a file.
 */
const entries = convertToDataList({ id: '1', trainingFile: '/a.MP4,/b.flv,/c.avi,/d' }, { username: '1002' } as User)
const [a, b, c, d] = entries

test('only mp4 and flv are videos, and a guest counts as tenant 3', () => {
  expect(entries.map(({ type, tenantId }) => [type, tenantId])).toEqual([1, 1, 2, 2].map((type) => [type, 3]))
})

// A record matches by path, user and type joined as text, so type '1' still meets 1. The records
// for b, c and d each miss in one part and leave their entries untouched.
test('a record counts for its own path, user and type, and the last one wins', () => {
  const merged = mergeData(entries, [
    { ...a, id: 'old', status: 0 },
    { ...a, id: 'new', status: '1', type: '1' },
    { ...b, status: 1, username: '1005' },
    { ...c, status: 1, type: 1 },
    { ...d, status: 1, url: '/gone.pdf' },
  ])
  expect(merged).toEqual([{ ...a, id: 'new', status: '1', type: '1' }, b, c, d])
})

// An open video outranks an open file, a status may be text, and a course without materials holds
// nobody back.
test.each([
  [[1, 0, 0, 0], '请您观看完所有视频，再进行考试'],
  [[1, '1', 1, 0], '请您观看完所有文件，再进行考试'],
  [[1, 1, 1, '1'], ''],
  [[], ''],
])('with %j the exam says "%s"', (statuses, why) => {
  expect(whyNoExam(statuses.map((status, at) => Object.assign({}, entries[at], { status })))).toBe(why)
})

test.each([
  ['https://files/', '/g/a.XLSX', 'https://files/g/a.XLSX&officePreviewType=html'],
  ['https://files', 'g/2#炉.pdf', 'https://files/g/2%23炉.pdf'],
])('the preview of %s and %s', (fileUrl, path, address) => {
  Object.assign(settings, { fileUrl, filePreviewUrl: 'https://view' })
  expect(previewUrl(path)).toBe(`https://view/preview/onlinePreview?url=${address}`)
})

test.each([
  [null, '00:00'],
  [NaN, '00:00'],
  [59.9, '00:59'],
  [3600, '01:00:00'],
])('%s seconds are %s', (seconds, text) => expect(formatTime(seconds)).toBe(text))

// The first video ends at 300 of 300 seconds, so reopening it gives 0 instead of the saved 120.
// The second is finished, which overrules its saved 50.
test('a video starts at its saved place unless it is finished, and takes no times from another', () => {
  const player = usePlayer(
    ref([
      { ...a, initialTime: 120 },
      { ...b, initialTime: 50, status: 1 },
    ]),
  )
  player.open()
  expect(player.initialTime).toBe(120)
  player.timeupdate({ currentTime: 300, duration: 300 } as HTMLVideoElement)
  player.open(1)
  expect([player.initialTime, player.times.totalTime]).toEqual([0, 0])
  player.open(0)
  expect(player.initialTime).toBe(0)
})
