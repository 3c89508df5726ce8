/*
 * Plays a quality problem through its stages by sending requests as different users. The function
 * go reports a problem as 1001, with 1002 to mend it, and then takes the steps of a road such as
 * 'rectify 1002, fail 1001'; the tables check where the record stands afterwards or which refusal
 * came back. The last two tests cover abolishing without a task and the tie between a plan and its
 * check item. The data is reset before each test, so a record reported in one doesn't turn up in
 * the next.
 */
import { beforeEach, expect, test } from 'vitest'
import { ask } from '../../ask'
import { day } from '../../core/clock'
import { reset } from '../../index'

beforeEach(reset)

const at = '/qu/rectificationRecord'
const plan = {
  type: '3',
  problemDescription: '测试漏测',
  measure: '补测',
  scenePicUrl: '/a.jpg',
  rectifyUserName: '1002',
}
const mended = {
  completion: '1',
  result: '已补',
  reasonAnalyze: '漏记',
  measure: '核对',
  redress: '补录',
  rectifyPicUrl: '/b.jpg',
}

/**
 * The last part of the address and the fields to send, by step name. Some names share an address:
 * 'late' is 'schedule' with yesterday as its date, and 'pass' and 'fail' differ in acceptResult.
 */
const steps = {
  schedule: ['handlerCompletionTime', { planCompletionTime: day(3) }],
  late: ['handlerCompletionTime', { planCompletionTime: day(-1) }],
  rectify: ['handleRectifySubmission', mended],
  reject: ['handleReject', { rejectReason: '不是本班' }],
  again: ['submission', { ...plan, rectifyUserName: '1005' }],
  abolish: ['handleAbolish', { abolishReason: '重复' }],
  pass: ['taskAcceptance', { acceptResult: 1 }],
  fail: ['taskAcceptance', { acceptResult: 0, rejectReason: '仍有遗漏' }],
} as const

const listed = async () => (await ask('1001', `GET ${at}/getList`, { keyWord: '测试漏测' })).records[0]

/** Reports a problem and takes it along a road of "step by" pairs. Answers what the last step was told. */
async function go(road: string) {
  await ask('1001', `POST ${at}/submission`, plan)
  const { id, flowId } = await listed()
  let answer: unknown
  // Splitting an empty road leaves one empty text, which filter(Boolean) removes, so that road
  // reports the problem and takes no step.
  for (const step of road.split(', ').filter(Boolean)) {
    const [name, by] = step.split(' ') as [keyof typeof steps, string]
    // The flow moves on with each step, so the task id is fetched anew. A refused step doesn't
    // stop the loop, and go returns just the last answer, so the refusal under test has to come
    // from the last step of the road.
    const taskId = await ask(by, 'GET /activity/getTaskByProcInstId', { procInstId: flowId })
    answer = await ask(by, `POST ${at}/${steps[name][0]}`, { id, taskId, ...steps[name][1] })
  }
  return answer
}

test.each([
  ['', 1, '整改中', '周建国'],
  ['schedule 1002', 2, '整改中', '周建国'],
  ['rectify 1002', 5, '整改中', '林晓峰'],
  ['rectify 1002, fail 1001', 6, '整改中', '周建国'],
  ['rectify 1002, fail 1001, reject 1002', 4, '整改中', '林晓峰'],
  ['reject 1002, again 1001', 1, '整改中', '赵海涛'],
  ['reject 1002, abolish 1001', undefined, '已作废', ''],
  ['schedule 1002, rectify 1002, pass 1001', undefined, '已完成', ''],
])('after "%s" it stands at %s, %s, and waits for "%s"', async (road, processStatus, status_dictText, taskHandler) => {
  await go(road)
  expect(await listed()).toMatchObject({ processStatus, status_dictText, taskHandler })
})

// Stage and person are refused separately: 'pass 1002' comes from the holder of the task but at
// the wrong stage, while in the last road the rejection has handed the task back to 1001, so 1002
// is the wrong person.
test.each([
  ['rectify 1005', '您不是该任务的处理人'],
  ['pass 1002', '当前环节不能进行该操作'],
  ['abolish 1002', '当前环节不能进行该操作'],
  ['schedule 1002, schedule 1002', '当前环节不能进行该操作'],
  ['late 1002', '计划完成时间不能早于今天'],
  ['again 1001', '该记录未被驳回，不能重新提报'],
  ['reject 1002, again 1002', '您不是该任务的处理人'],
])('refuses "%s"', async (road, refusal) => {
  expect(await go(road)).toBe(refusal)
})

test('whoever reported it can abolish it without a task, once', async () => {
  await go('schedule 1002')
  const { id, flowId } = await listed()
  // Sends the flowId and no taskId, unlike the step 'abolish' above.
  const abolish = (by: string) => ask(by, `POST ${at}/handleAbolish`, { id, flowId, abolishReason: '发起人自行作废' })
  expect(await abolish('1002')).toBe('只有发起人可以操作')
  await abolish('1001')
  expect(await listed()).toMatchObject({ status: 3, taskHandler: '' })
  expect(await abolish('1001')).toBe('流程已结束')
})

test('a plan closes its item, for good', async () => {
  const items = () => ask('1002', 'GET /qu/checkTask/getTaskList', { auditLevel: '1', process: '高炉炉前班' })
  // The list is sorted by id, so the second row is the same item here and in the check further
  // down.
  const [, { id }] = await items()
  const report = (by: string) => ask(by, `POST ${at}/submission`, { ...plan, checkTaskId: id })
  expect(await report('1001')).toBe('您不是该任务的排查人')
  await report('1002')
  expect((await items())[1]).toMatchObject({ status: 2, evaluation: 2 })
  expect(await report('1002')).toBe('该排查项已提报整改计划')
  expect(await ask('1002', 'POST /qu/checkTask/checkTask', { id, evaluation: 1 })).toBe('该排查项已提报整改计划')
})
