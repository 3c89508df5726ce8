/*
 * Serves what the client's home page asks for: the tiles of a menu group, an announcement, the
 * count of waiting tasks and the check for a newer release. The tiles stand in one table, and the
 * menu route filters a group by the caller before turning each tile into the shape that the client
 * expects. The count and the release check read the shared tasks and releases stores and change
 * nothing in them.
 */
import type { MenuItem } from '@/areas/home/records'
import { tileIcon, type TileIcon } from '@/kit/page/tileIcon'
import { on } from '../../core/answers'
import { isFor, tasks } from '../../core/flows'
import { who, type Person } from '../../core/plant'
import { refuse } from '../../core/refusal'
import { releases } from '../../core/releases'

/**
 * A tile without the last element is shown to everybody; otherwise the function decides by the
 * person.
 */
type Tile = [title: string, icon: TileIcon, page: string, may?: (person: Person) => boolean]

const isAdmin = ({ perms }: Person) => perms.includes('switch:user')

/** The list of an isolation's step is offered to the person who signs that step, and to the admin. */
const only = (username: string) => (person: Person) => person.username === username || isAdmin(person)

/** Every way into the client, by the group that it stands in. */
const menus: Record<string, Tile[]> = {
  1: [
    ['待办任务', 'todo', 'myWaitProcess'],
    ['隐患提报', 'report', 'checkTaskSubmission'],
    ['排查任务', 'check', 'checkTaskList'],
    ['公告消息', 'notice', 'annotationList'],
    ['我的流程', 'flow', 'myApplyProcessList'],
    ['隐患跟踪', 'trace', 'processHisList'],
    ['隐患查询', 'search', 'hiddentroubleSearch'],
    ['草稿箱', 'draft', 'draftBox'],
  ],
  2: [
    ['危险作业', 'danger', 'dangerWork'],
    ['能量锁定', 'lock', 'energyLocking'],
    ['每日事项', 'plan', 'dailyPlan'],
    ['岗位点检', 'device', 'scanCode'],
    ['自定义排查', 'check', 'checkTask'],
    ['包保任务', 'duty', 'dutyTask'],
    ['巡查督导', 'patrol', 'supervise'],
    ['品质点检', 'quality', 'qualityAudit'],
    ['排查率统计', 'pie', 'HiddenCheckStatisticsList'],
    ['隐患统计', 'chart', 'hiddentroubleReport'],
  ],
  3: [
    ['培训', 'learn', 'middle'],
    ['法律法规', 'law', 'LawStandardList'],
  ],
  5: [
    ['安全改善卡', 'card', 'SafeProvement'],
    ['入厂承诺书', 'sign', 'outsourcing'],
    ['Dastrel督导', 'patrol', 'dSupervise'],
  ],
  4: [
    ['应急管理', 'emergency', 'emengencyMiddle'],
    ['演练计划', 'drill', 'drillPlanList'],
    ['事故管理', 'accident', 'accidentMiddle'],
    ['个人审批', 'form', 'paper'],
    ['审批草稿', 'draft', 'draft'],
    ['通知公告', 'announce', 'noticeList'],
    ['系统消息', 'message', 'systemInfoList'],
    ['系统管理', 'system', 'systemManager', isAdmin],
    ['职业健康', 'health', ''],
    ['今日检修', 'plan', 'overhaulTasksList'],
    ['今日隔离', 'lock', 'energyLockingList'],
    ['隔离看板', 'chart', 'energyLockingDataBoard', only('1001')],
    ['待上锁', 'todo', 'waitLockList', only('1004')],
    ['上锁待确认', 'lock', 'lockedConfirmList', only('1021')],
    ['检修中', 'device', 'underMaintenanceList', only('1002')],
    ['待解锁', 'check', 'waitUnlockList', only('1003')],
    ['送电待确认', 'bolt', 'electricityConfirmList', only('1004')],
    ['解锁待验收', 'unlock', 'unlockedConfirmList', only('1001')],
    ['隔离已完结', 'done', 'energyLockingCompletedList', only('1001')],
    ['隔离异常', 'danger', 'abnormalList', only('1001')],
  ],
}

on('GET /appHomeMenu/queryAppMenuList', ({ query, user }) => {
  const person = who(user.username)
  // Only group '1' demands a face on record. The refusal ends the request, so no tiles are sent.
  if (query.type === '1' && !person.identifyAvatar) refuse('您尚未进行人脸认证，请先完成认证')
  // An unknown or missing type yields an empty list and no error.
  return (menus[query.type ?? ''] ?? [])
    .filter(([, , , may]) => !may || may(person))
    .map(([title, icon, page]): MenuItem => ({ title, icon: tileIcon(icon), page }))
})

on('GET /bd/announcement/getContent', () => ['二高炉区域今日 14:00 至 16:00 煤气管道置换，无关人员勿入'])

// Counts the tasks that isFor matches to the caller, across all rows.
on('GET /activity/myWaitProcessCount', ({ user }) => tasks.rows.filter((task) => isFor(task, user.username)).length)

/**
 * Numeric collation compares runs of digits as numbers: 1.10.0 counts as newer than 1.9.0, which a
 * plain string comparison would turn round. Equal versions compare as 0 and so are not newer.
 */
const isNewer = (one: string, other: string) => one.localeCompare(other, 'en', { numeric: true }) > 0

on('GET /bd/appVersion/queryAppVersion', ({ query }) => {
  // Takes the last newer release in stored order, not the highest version, so the rows have to
  // stand from old to new. The filter makes a fresh array, which is why pop leaves the store
  // intact.
  const newer = releases.rows.filter(({ version }) => isNewer(version, query.version ?? '')).pop()
  return newer ?? refuse('已是最新版本')
})
