/*
 * Sets up two permit applications and two entry applications, runs them through their approval
 * flows, and serves them with their stamped copies. The flows refer to the tables through their of
 * field, so permits and entries must exist first. Later the seed starts the runs: the first row of
 * each table is approved to the end, the second stays with its first open task. A stamped copy is
 * given only once bpmStatus is '3'.
 */
import type { EntryRecord, PermitApplication } from '@/areas/construction/records'
import { on } from '../../core/answers'
import { at, clock, day } from '../../core/clock'
import { picture, seedFile } from '../../core/files'
import { advance, applicant, flow, openTasks, startRun, type Flow, type Flowing } from '../../core/flows'
import { records } from '../../core/records'
import { refuse } from '../../core/refusal'
import { seed } from '../../core/seeds'
import { stampedCopy } from './stampedCopy'

const paper = (name: string) => picture(name, name)
const plan = seedFile(
  '/group1/korvane/seed/脚手架搭设及高处作业专项施工方案.txt',
  'text/plain',
  '1. 脚手架经验收挂牌后使用。\n2. 平台下方设警戒区，专人监护。\n3. 六级以上大风停止作业。',
)

/** Two projects of one firm: the first has been approved, the second waits. */
const projects = [
  ['热风炉平台钢结构防腐', '2号高炉热风炉平台', '平台、栏杆及爬梯除锈后涂刷耐热漆，约 1200 平方米。', -20],
  ['除尘管道保温更换', '2号高炉煤气除尘间', '拆除破损保温层，更换岩棉及外护铝板，约 180 米。', -2],
] as const

/**
 * Fields common to both kinds of application, with dates counted from the day of applying. The
 * first project applied at -20, so it runs from -13 to 20; the second applied at -2 and runs from
 * 5 to 38.
 */
function application(nth: 0 | 1, id: string, prefix: string) {
  const [projectName, projectLocation, serviceDescription, applied] = projects[nth]
  return {
    id,
    number: `${prefix}-${id}`,
    applyDate: day(applied),
    gbh: `${prefix}/AQ-07`,
    applyDepart: '江城防腐安装工程队',
    projectName,
    projectDepartName: '炼铁厂',
    projectLocation,
    contractNumber: `HT-031${nth}`,
    specialCondition: 0,
    startDate: day(applied + 7),
    endDate: day(applied + 40),
    serviceDescription,
    remarks: null,
    attachmentBidNotice: paper('中标通知书'),
    attachmentUrl: null,
    bpmStatus: '1',
    createBy: '1007',
    createTime: at(applied),
  }
}

type Permit = PermitApplication & Flowing
type Entry = EntryRecord & Flowing

/**
 * The index selects the project and also sets the id: permit(0) is 7101 with the number SGXK-7101.
 */
const permit = (nth: 0 | 1): Permit => ({
  ...application(nth, `710${nth + 1}`, 'SGXK'),
  applyType: nth,
  contactPerson: '何志强',
  contactPhone: '13800001007',
  projectManager: '何志强',
  projectManagerPhone: '13800001007',
  urgentFlag: 0,
  approverDept: '陈立新',
  attachmentQualification: [paper('营业执照'), paper('防腐保温资质')].join(),
  attachmentSafetyOrg: paper('安全机构名单'),
  attachmentPersonnel: null,
  attachmentCertSocial: null,
  attachmentInsurance: paper('安责险保单'),
})

/**
 * The safetyPermitNumber is written out and equals the number of permit(0), so the two have to
 * change together. Index 0 needs the motor department and names an approver; index 1 needs
 * neither.
 */
const entry = (nth: 0 | 1): Entry => ({
  ...application(nth, `720${nth + 1}`, 'SGJC'),
  safetyPermitNumber: 'SGXK-7101',
  subcontractorFlag: 0,
  urgentEntryFlag: nth,
  supervisorDepartName: '炼铁厂',
  supervisorOfficer: '周建国',
  supervisorMinister: '陈立新',
  needMotorDeptApproval: 1 - nth,
  motorDeptApprover: nth ? null : '吴敏',
  safetyDeptApprover: '林晓峰',
  factoryLeader: '陈立新',
  relevanceFlow: null,
  attachmentSafetyDisclosure: paper('安全交底记录'),
  attachmentSafetyMeasures: plan,
  attachmentSafetyAgreement: paper('安全协议'),
  attachmentDutyProof: null,
})

/**
 * The order matters: apply takes the first row as the approved one and the second as the waiting
 * one. The same holds for entries.
 */
const permits = records<Permit>({ seed: () => [permit(0), permit(1)] })
const entries = records<Entry>({ seed: () => [entry(0), entry(1)] })

/**
 * Shared by both flows. The who function gives accounts, not names.
 */
const supervisor = { key: 'task_depart_audit', name: '主管部门审批', who: () => ['1003'] }
const safety = { key: 'task_safety_audit', name: '安全科审批', who: () => ['1001'] }

const permitApproval = flow<Permit>({
  key: 'construction_safety_permit',
  name: '施工安全许可证审批流程',
  table: 'tdw_construction_safety_permit_apply',
  form: 'applyform/ConstructionSafetyPermitApplyForm',
  of: permits,
  nodes: [applicant, supervisor, safety],
  title: ({ projectName }) => `施工安全许可证：${projectName}`,
})

const entryApproval = flow<Entry>({
  key: 'construction_safety_entry',
  name: '施工安全进场审批流程',
  table: 'tdw_construction_safety_entry_approval',
  form: 'applyform/constructionSafetyEntryApproval',
  of: entries,
  nodes: [
    applicant,
    supervisor,
    {
      key: 'task_motor_audit',
      name: '机动科审批',
      who: () => ['1004'],
      // Takes this step in only for rows that ask for it: entry(0) passes through it, entry(1)
      // goes from the supervisor to safety.
      when: (row) => row.needMotorDeptApproval === 1,
    },
    safety,
  ],
  title: ({ projectName }) => `施工安全进场：${projectName}`,
})

function apply(approval: Flow) {
  const [approved, waiting] = approval.of.rows
  // The clock is set to the row's createTime while the run starts and is approved, so its times
  // fit the application instead of today.
  clock.during(approved.createTime, () => {
    const run = startRun(approval, approved.id, '1007')
    // The open tasks are asked for again after each step, because advancing one may open the next.
    // The loop ends when none is left, and each task is approved in the name of its own holder.
    for (let [task] = openTasks(run); task; [task] = openTasks(run)) advance(task, task.holder, '同意')
  })
  clock.during(waiting.createTime, () => startRun(approval, waiting.id, '1007'))
}

// The permit flow is applied before the entry flow. Both need their flow objects, so this stands
// after them.
seed(() => [permitApproval, entryApproval].forEach(apply))

/** Like the plant's server, it answers the path in backticks. */
const stamped = (title: string, row: Permit | Entry) =>
  row.bpmStatus === '3' ? ` \`${stampedCopy(title, row)}\` ` : refuse('审批尚未完成，没有盖章文件')

on('GET /dw/constructionSafetyPermitApply/queryById', ({ query }) => permits.need(query.id ?? ''))
on('GET /dw/constructionSafetyEntryApproval/queryById', ({ query }) => entries.need(query.id ?? ''))
// The sheet is drawn at each request from the row as it then stands. An application still waiting
// is refused, and no sheet is drawn for it.
on('GET /dw/constructionSafetyPermitApply/getStampedPdfUrl', ({ query }) =>
  stamped('施工安全许可证', permits.need(query.id ?? '')),
)
on('GET /dw/constructionSafetyEntryApproval/getStampedPdfUrl', ({ query }) =>
  stamped('项目施工安全进场记录表', entries.need(query.id ?? '')),
)
