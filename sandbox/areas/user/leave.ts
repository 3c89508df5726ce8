/*
 * Files requests for leave and lists a user's own. Both ways of applying go through grant, which
 * refuses incomplete dates and overlaps; the second also sends notices to the people named in the
 * request. No state of approval is kept, so a leave counts from the moment it is added.
 */
import type { LeaveRecord } from '@/areas/quality/leave'
import { split } from '@/kit/texts'
import { on, reply, type Call } from '../../core/answers'
import { at, day } from '../../core/clock'
import { idOf } from '../../core/ids'
import { sendNotice } from '../../core/notices'
import { records, type Kept, type Filled } from '../../core/records'
import { refuse } from '../../core/refusal'

const taken: [by: string, from: number, to: number, descri: string][] = [
  ['1001', -40, -38, '参加注册安全工程师继续教育'],
  ['1001', -12, -12, '陪家人就医'],
  ['1002', -25, -21, '年休假'],
]

const leaves = records<Filled<LeaveRecord, 'startDate' | 'endDate'> & Kept>({
  seed: () =>
    taken.map(([createBy, from, to, descri]) => ({
      id: idOf(`leave ${descri}`),
      descri,
      startDate: day(from),
      endDate: day(to),
      createBy,
      createTime: at(from - 3),
    })),
})

function grant({ query: { startDate, endDate, descri }, user: { username } }: Call) {
  if (!startDate || !endDate) refuse('申请时段未填写')
  if (!descri) refuse('请假事由未填写')
  if (endDate < startDate) refuse('结束日期不能早于开始日期')
  // Both ends belong to a leave: one from the 3rd to the 5th clashes with a request for the 5th to
  // the 7th, but not with one for the 6th to the 7th.
  if (leaves.rows.some((one) => one.createBy === username && one.startDate <= endDate && startDate <= one.endDate)) {
    refuse('该时段已有请假记录，请勿重复申请')
  }
  return leaves.add({ descri, startDate, endDate }, username)
}

on('GET /qu/checkTask/applyVacation', (call) => {
  grant(call)
  return reply('请假成功', null)
})

on('GET /qu/applyVacation/applyVacation', (call) => {
  const { startDate: first, acceptPerson, post } = call.query
  // Leave that began before today needs somebody to review it. This is checked before grant, which
  // would already have stored the leave.
  if (first && first < day() && !acceptPerson) refuse('请选择审核人')
  const { startDate, endDate, descri } = grant(call)
  const msgAbstract = `${call.user.realname} ${startDate} 至 ${endDate} 请假：${descri}`
  if (acceptPerson) sendNotice({ titile: '补请假申请', msgAbstract }, split(acceptPerson))
  if (post) sendNotice({ titile: '请假期间工作委托', msgAbstract }, split(post))
  return reply('请假申请已提交', null)
})

on('GET /qu/applyVacation/myList', (call) => leaves.page(call, ({ createBy }) => createBy === call.user.username))
