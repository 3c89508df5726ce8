/*
 * Takes small made-up records through a four-node flow to pin down what the flow functions store
 * and refuse. Each test that starts a run does so as 1002, which closes the starter's own task at
 * once and leaves the check node waiting, then drives it through whichever task is open. Records,
 * runs and tasks are forgotten before every test, while the flow itself stays declared, since a
 * second declaration under the same key throws.
 */
import { beforeEach, expect, test } from 'vitest'
import {
  advance,
  applicant,
  claim,
  endRun,
  entrust,
  flow,
  flowByCode,
  myTask,
  openTasks,
  resubmit,
  sendBack,
  startRun,
  tasksOf,
  type Flowing,
} from './flows'
import { records, resetRecords } from './records'
import { drawRun } from './trace'

interface Note extends Flowing {
  big: boolean
  checkers: string[]
}

const notes = records<Note>({
  seed: () => [
    { id: 'small', big: false, checkers: ['1001'] },
    { id: 'big', big: true, checkers: ['1001'] },
    { id: 'shared', big: false, checkers: ['1001', '1004'] },
    { id: 'nobody', big: false, checkers: [] },
  ],
})
const noteFlow = flow<Note>({
  key: 'note',
  code: ['note_kb', 'note_tx'],
  name: '测试流程',
  table: 'note',
  of: notes,
  title: ({ id }) => id,
  nodes: [
    applicant,
    { key: 'check', name: '检查', who: ({ checkers }) => checkers },
    { key: 'extra', name: '加审', who: () => ['1004'], when: ({ big }) => big },
    { key: 'approve', name: '批准', who: () => ['1003'] },
  ],
})

const start = (id: string) => startRun(noteFlow, id, '1002')
const waiting = (run: ReturnType<typeof start>) => openTasks(run).map(({ node, people }) => [node, people.join()])
/**
 * Looked up again before a step, because a step closes the old task and the next one is a new
 * record.
 */
const open = (run: ReturnType<typeof start>) => openTasks(run)[0]!

beforeEach(resetRecords)

test('a flow is found by any of its codes, and by no other', () => {
  expect(flowByCode('note_tx')).toBe(noteFlow)
  // The key is no code: only note_kb and note_tx find this flow.
  expect(() => flowByCode('note')).toThrow('流程不存在')
})

test('the picture of a run has only the nodes that apply to its record', () => {
  const drawn = (id: string) => drawRun(start(id)).match(/发起流程|检查|加审|批准/g)
  expect(drawn('small')).toEqual(['发起流程', '检查', '批准'])
  expect(drawn('big')).toEqual(['发起流程', '检查', '加审', '批准'])
})

test('a record passes the nodes that apply to it, and ends', () => {
  const run = start('small')
  expect(notes.need('small')).toMatchObject({ bpmStatus: '2', flowId: run.id })
  expect(() => start('small')).toThrow('已在流程中')
  advance(open(run), '1001')
  expect(waiting(run)).toEqual([['approve', '1003']])
  advance(open(run), '1003')
  expect(notes.need('small').bpmStatus).toBe('3')
  // Rows are stored newest first and tasksOf turns them round, so the list reads in the order it
  // happened.
  expect(tasksOf(run).map(({ node, by }) => [node, by])).toEqual([
    ['start_user', '1002'],
    ['check', '1001'],
    ['approve', '1003'],
  ])

  const longer = start('big')
  advance(open(longer), '1001')
  expect(waiting(longer)).toEqual([['extra', '1004']])
})

test('a start or a step that would wait for nobody changes nothing', () => {
  expect(() => start('nobody')).toThrow('请选择下一步操作人')
  // The run was taken out again before the record was touched, which is also why the same record
  // can start below.
  expect(notes.need('nobody').bpmStatus).toBeUndefined()
  notes.edit('nobody', { checkers: ['1001'] })
  expect(waiting(start('nobody'))).toEqual([['check', '1001']])
})

test('what is sent back goes to whoever did it, and from there on or straight back', () => {
  const run = start('big')
  entrust(open(run), '1005', '1001')
  advance(open(run), '1005')
  advance(open(run), '1004')
  sendBack(open(run), '1003', '数据不全', 'check')
  // The last to finish a task at this node was 1005, after 1001 had handed it over, so the
  // record's own checkers are not asked.
  expect(waiting(run)).toEqual([['check', '1005']])
  resubmit(open(run), '1005', '已补齐')
  expect(waiting(run)).toEqual([['approve', '1003']])

  sendBack(open(run), '1003', '再改', 'start_user')
  expect(waiting(run)).toEqual([['start_user', '1002']])
  advance(open(run), '1002')
  // Going on in the normal way asks the node for its people again, hence 1001, and clears the node
  // that had sent it back, so nothing is left to resubmit to.
  expect(waiting(run)).toEqual([['check', '1001']])
  expect(() => resubmit(open(run), '1001', '')).toThrow('未被驳回')
})

test('a task belongs to the first of a group who claims it, and to nobody once it is done', () => {
  const run = start('shared')
  // Two checkers leave the holder empty, so either may claim the task.
  const task = open(run)
  claim(task.id, '1004')
  expect(() => claim(task.id, '1001')).toThrow('已被他人签收')
  expect(() => myTask(task.id, '1001')).toThrow('不是该任务的处理人')
  advance(myTask(task.id, '1004'), '1004')
  expect(() => myTask(task.id, '1004')).toThrow('已被处理')
})

test('a withdrawn record can be started again', () => {
  const run = start('small')
  endRun(run, 'withdrawn', '1002')
  expect(notes.need('small')).toMatchObject({ bpmStatus: '1', flowId: '' })
  expect(openTasks(run)).toEqual([])
  expect(waiting(start('small'))).toEqual([['check', '1001']])
})
