/*
 * Serves each user's notices and fills the store with sample ones. The routes change only rows
 * addressed to the caller, and call tell with his name after a change. The seed sends general
 * announcements first, then one notice for each open hidden-trouble task, and at last marks the
 * older ones as read.
 */
import { on } from '../../core/answers'
import { tell } from '../../core/channel'
import { at, clock, past } from '../../core/clock'
import { seedFile } from '../../core/files'
import { flowOf, recordOf, runs, tasks } from '../../core/flows'
import { notices, sendNotice } from '../../core/notices'
import { refuse } from '../../core/refusal'
import { seed } from '../../core/seeds'
import type { User } from '@/service/records'

const own = (user: User) => notices.rows.filter(({ to }) => to === user.username)

on('GET /sys/announcementSend/getMyAnnouncementSend', (call) =>
  notices.page(call, ({ to }) => to === call.user.username),
)

on('PUT /sys/sysAnnouncementSend/editByAnntIdAndUserId', ({ body, user }) => {
  const message = own(user).find(({ anntId }) => anntId === body.anntId) ?? refuse('该消息不存在')
  // A notice that has been read already causes no second tell.
  if (message.readFlag === '0') {
    message.readFlag = '1'
    tell([user.username])
  }
  return null
})

on('PUT /sys/sysAnnouncementSend/readAll', ({ user }) => {
  for (const message of own(user)) message.readFlag = '1'
  tell([user.username])
  return null
})

on('DELETE /sys/sysAnnouncementSend/delete', ({ query, user }) => {
  // Searching among the caller's own rows means that the id of somebody else's notice is refused
  // like an unknown one.
  const message = own(user).find(({ id }) => id === query.id) ?? refuse('该消息不存在')
  notices.remove(message.id)
  tell([user.username])
  return null
})

on('GET /sys/annountCement/listByUser', ({ user }) => {
  const unread = (category: string) =>
    own(user).filter(({ msgCategory, readFlag }) => msgCategory === category && readFlag === '0').length
  return { anntMsgTotal: unread('1'), sysMsgTotal: unread('2') }
})

const rules = seedFile(
  '/group1/korvane/seed/gas-rules.txt',
  'text/plain; charset=utf-8',
  '煤气区域作业要点\n1. 两人同行，携带便携式报警仪。\n2. 一氧化碳超过 24 ppm 立即撤离。\n3. 作业前三十分钟内复测气体。\n',
)

/**
 * The days count from today, so 0 is today and -9 nine days ago; the list runs from new to old.
 */
const announced: [days: number, titile: string, msgAbstract: string, msgContent: string, openPage?: string][] = [
  [
    0,
    '二高炉煤气管道置换通知',
    '今日 14:00 至 16:00，无关人员勿入。',
    '<p>二高炉区域今日 <b>14:00 至 16:00</b> 进行煤气管道置换，无关人员勿入。</p>',
    rules,
  ],
  [
    -1,
    '高温天气作业提醒',
    '合理安排户外作业时间。',
    '<p>11:00 至 15:00 减少户外高处作业，现场备足饮水与防暑药品。</p>',
  ],
  [
    -4,
    '安全月活动安排',
    '各车间请于周五前报送计划。',
    '<ol><li>隐患排查竞赛</li><li>应急演练观摩</li><li>安全改善卡评选</li></ol>',
  ],
  [-9, '能量锁定制度修订', '新版制度自下月起执行。', '<p>检修前须由操作牌、锁定点、检修负责人三方确认。</p>'],
]

seed(() => {
  // Sends the oldest first, in the order -9, -4, -1, 0. The copy is needed because reverse changes
  // an array in place. Without a page, openPage is empty and so is openType.
  for (const [days, titile, msgAbstract, msgContent, openPage = ''] of [...announced].reverse()) {
    clock.during(past(days, '07:30'), () => {
      sendNotice({ titile, msgAbstract, msgContent, openPage, openType: openPage && 'file' })
    })
  }
  // Reads the tasks as they stand when this seed runs, so the flows must have been seeded before;
  // a task added later gets no notice here.
  for (const task of tasks.rows.filter(({ endTime }) => !endTime)) {
    const run = runs.need(task.run)
    const { table, about } = flowOf(run)
    // Tests the start of the table's name, so several tables that share this prefix are covered.
    if (!table.startsWith('tdc_hidden_trouble')) continue
    clock.during(task.startTime, () => {
      const msgAbstract = about?.(recordOf(run)) ?? ''
      const titile = `隐患待处理：${task.name}`
      sendNotice({ titile, msgAbstract, busType: 'hiddenTrouble', busId: run.record }, task.people)
    })
  }
  // what is older than a few days has been read
  for (const notice of notices.rows) if (notice.sendTime < at(-2)) notice.readFlag = '1'
})
