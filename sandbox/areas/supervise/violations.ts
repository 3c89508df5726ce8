/*
 * Takes violation reports from the public and sends them through an approval flow. A reporter
 * first asks for a code by phone number, then submits the report with that code; the code is used
 * up and the report is stored and started as a run in one go. Both the route and the seeds go
 * through `receive`, so their reports enter the flow in the same way.
 */
import { randomInt } from 'node:crypto'
import type { ViolationReport } from '@/areas/supervise/records'
import { onPublic } from '../../core/answers'
import { at, clock, day } from '../../core/clock'
import { dictionaries } from '../../core/dictionaries'
import { picture } from '../../core/files'
import { advance, flow, openTasks, startRun, type Flowing } from '../../core/flows'
import { daysOld, records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'
import { seed } from '../../core/seeds'

dictionaries({ report_type: '1 违章作业|2 违章指挥|3 违反劳动纪律' })

type Violation = Omit<ViolationReport, 'captcha' | 'rectifyContent' | 'rectifyDate'>

const violations = records<Violation & Flowing>({})

/** The codes that were given out and not used yet, the newest first. */
const codes = records<Kept & { phone: string; code: string }>({})
/**
 * The age limit is passed in days and as text, so ten minutes is 10 / 1440, about 0.0069.
 */
const TEN_MINUTES = String(10 / (24 * 60))

const approval = flow<Violation & Flowing>({
  key: 'tpm_violate_report',
  name: '违章举报流程',
  table: 'tpm_violate_report',
  form: 'applyform/violateReportForm',
  of: violations,
  nodes: [
    { key: 'start_user', name: '举报受理', who: () => ['1001'] },
    { key: 'task_dept2_audit', name: '二级单位审核', who: () => ['1003'] },
    { key: 'task_dept3_audit', name: '三级单位核查', who: () => ['1002'] },
    { key: 'pro_unit', name: '责任单位处理', who: () => ['1002'] },
    { key: 'task_group_audit', name: '集团审核', who: () => ['1001'] },
    { key: 'task_close', name: '结案', who: () => ['1001'] },
  ],
  title: () => '违章举报',
  // A report without a description shows the place alone, with no trailing colon.
  about: ({ violatePlace, violateSituation }) => [violatePlace, violateSituation].filter(Boolean).join('：'),
  // The time is appended here, so violateDate has to be a plain day.
  data: ({ reportType, violateDate }) => ({ report_type: Number(reportType), violate_date: `${violateDate} 00:00:00` }),
})

/** The system starts it, whoever reports: no list of tasks tells who that was. */
const receive = (report: Violation) => startRun(approval, violations.add(report, 'admin').id, 'admin')

onPublic('POST /pm/violateReport/randomCode/*', ({ body: { phone } }) => {
  if (!phone) refuse('请先输入举报人联系方式')
  // The upper bound is exclusive, which gives 100000 to 999999: six digits with no leading zero.
  return codes.add({ phone, code: String(randomInt(100_000, 1_000_000)) }, '').code
})

onPublic('POST /pm/violateReport/addAndSubmit/*', ({ body }) => {
  const { reporter, createPhone, captcha, reportType, violateDate, violatePlace, violateSituation, scene } = body
  if (![reporter, reportType, violateDate, violatePlace, scene].every(Boolean)) refuse('举报信息不完整')
  // An empty createPhone needs no check of its own, since codes are stored only for a phone that
  // was given.
  const given = codes.rows.find(({ phone, code }) => phone === createPhone && code === captcha)
  if (!given || !daysOld(given, TEN_MINUTES)) refuse('验证码错误或已失效，请重新获取')
  // Removed before the report is stored, so a code serves for one report.
  codes.remove(given.id)
  receive({ reporter, createPhone, reportType, violateDate, violatePlace, violateSituation, scene })
  return null
})

seed(() => {
  // `nth` picks one of two reporters and ends the phone number, so it can only be 0 or 1.
  const told = (nth: number, reportType: string, violatePlace: string, violateSituation: string) =>
    receive({
      reporter: ['王师傅', '李女士'][nth]!,
      createPhone: `1390000000${nth}`,
      reportType,
      violateDate: day(),
      violatePlace,
      violateSituation,
      scene: picture(`violation-${nth}`, violatePlace),
    })
  clock.during(at(-8, '14:20'), () => told(0, '3', '氧气球罐区门口', '有人在禁火区内吸烟'))
  clock.during(at(-9, '09:40'), () => {
    // This one is moved a node on by its first handler, while the other stays at the start.
    const run = told(1, '1', '2号高炉热风炉平台', '两名检修人员高处作业未系安全带')
    advance(openTasks(run)[0]!, '1001', '请炼铁厂核实')
  })
})
