/*
 * Checks the titles, lines and states that `doneSteps` and `historySteps` make of a flow. One list
 * serves the tests: only its first node has a department and an end date, and its last has a null
 * comment.
 */
import { expect, test } from 'vitest'
import type { TrackNode } from './records'
import { doneSteps, historySteps } from './track'

const node = (titleName: string, more: Partial<TrackNode> = {}): TrackNode => ({
  titleName,
  assignee: '周建国',
  hiddenTroubleDescribe: '护栏缺失',
  ...more,
})
const list = [
  node('提报', { userDepartName: '高炉车间', endDate: '2026-12-20 09:12:00' }),
  node('整改', { comment: '整改结果:已加装:1.1米' }),
  node('验收', { comment: null }),
]
/**
 * Cuts the five characters of "流程节点：" off each title; a step without a state counts as done.
 */
const looks = (steps: ReturnType<typeof doneSteps>) =>
  steps.map(({ title, state = 'done' }) => `${title?.slice(5)} ${state}`)

test('tells what was done, with the description where it was reported', () => {
  const steps = doneSteps({ ifCompleted: false, list })
  expect(looks(steps)).toEqual(['开始 done', '提报 done', '整改 done', '验收 done'])
  expect(steps[1]!.lines).toEqual(['处理人：周建国 (高炉车间)', '操作时间：2026-12-20 09:12:00', '隐患描述：护栏缺失'])
  // Only the first colon becomes a full-width one, so "1.1米" keeps its own.
  expect(steps[2]!.lines).toEqual(['处理人：周建国', '整改结果：已加装:1.1米'])
})

test('tells the last step of a running flow as under way', () => {
  expect(looks(historySteps({ ifCompleted: false, list }))).toEqual(['开始 done', '提报 done', '整改 done', '验收 now'])
  expect(looks(historySteps({ ifCompleted: true, list })).slice(-2)).toEqual(['验收 done', '结束 done'])
  expect(looks(historySteps({ ifCompleted: false, list: [] }))).toEqual(['开始 done'])
})
