/*
 * Sets out which lines of a permit are read for each kind of special work, in which cards and in
 * what order. The small builders make a line from a label, a source in the permit and its options,
 * and lines that several forms share are built once and reused. formSections then joins them per
 * form: a section is either a titled card of lines or one of three words that mark where a special
 * block belongs. Sources, formats and conditions given as functions take the permit or its value,
 * so the table itself holds no data of a permit.
 */
import { open } from '@/host/stack'
import { dict, asImages, asQrCode } from '@/kit/record/formats'
import { split } from '@/kit/texts'
import type { Format, Row } from '@/kit/types'
import type { SpecialFormName } from '../catalogue'
import type { Field, Permit } from '../records'
import { calculateValidTime, constructionOf } from '../shown'

/**
 * A label, then a field name or a function of the permit, then the options if there are any.
 */
type Line = Row<Permit>

/** A card of lines, or one of the blocks that are more than lines. */
export type FormSection = { title: string; rows: Line[] } | 'gas' | 'measures' | 'drawing'

const may = (label: string, field: Field, help?: string, as?: Format<Permit>): Line => [label, field, { help, as }]
/**
 * Differs from the optional line only by its star. The star is a mark on the line; nothing here
 * checks that the field is filled.
 */
const must = (label: string, field: Field, help?: string, as?: Format<Permit>): Line => [
  label,
  field,
  { help, as, star: true },
]

/**
 * This object and the ones below sit in several forms at once, so a change to one shows in every
 * form that lists it. A form that needs another field or label writes its own line, as blind does
 * with applyDepartName.
 */
const unit = must('申请单位:', 'applyDepart', '作业申请单位')
const number = must('作业编号:', 'licenseNo')
const applied = must('申请时间:', 'applyDate', '作业申请时间')
const place = must('作业地点:', 'workPlace')
const content = must('作业内容:', 'workContent')
const workDepart = must('作业单位:', 'workDepart')
/**
 * Bears the same label as the line above but reads another field. Blind, dig and block take this
 * one, so swapping the two would leave the line without its value.
 */
const workUnit = must('作业单位:', 'workUnit')
/**
 * limitZd reads the same field under another label, in its staffing card, and therefore leaves
 * this line out.
 */
const head = must('负 责 人:', 'workDepartHeadName', '作业负责人')
/** The end has a line of its own, so that its date is not broken in two. */
const valid: Line = [
  '有效时间:',
  (permit) => ({ text: calculateValidTime(permit).replace('~ ', '~\n'), unbroken: true }),
]
/**
 * The undefined keeps the place of the help text, so that the dictionary lands in the format.
 */
const level = (field: Field, levels: string) => must('作业级别:', field, undefined, dict(levels))
/**
 * Gives two lines, so a card has to spread the result among its other lines.
 */
const times = (start: Field, end: Field) => [
  may('开始时间:', start, '作业实施开始时间'),
  may('结束时间:', end, '作业实施结束时间'),
]
/**
 * Fire reads these two fields as well, but under labels of its own for the actual start and end.
 */
const term = times('termVaildStart', 'termVaildEnd')
/**
 * Electric, dig and block keep their times in this pair of fields; blind shows the start alone.
 */
const dates = times('startDate', 'endDate')

/**
 * Stands apart because block uses the help text too, on a line that shows the numbers plainly
 * without links.
 */
const RELATED = '关联的其他特殊作业'
/**
 * One field may hold several permit numbers. Each becomes a link of its own that opens the detail
 * page with just that number, so two numbers give two links. The field differs by form:
 * relevanceNumber, involveWork or involve.
 */
const related = (field: Field) =>
  may('关联作业:', field, RELATED, (numbers) => ({
    links: split(numbers).map((workCode) => [`${workCode} 查看作业`, () => open('specialWorkDetail', { workCode })]),
  }))

/**
 * The flag goes through Number because a text '0' would count as true by itself: '0', null and a
 * missing flag read 否, while 1 and '1' read 是.
 */
const skip: Line = [
  '流程审批:',
  ({ skipProcess }) => `是否跳过流程审批：${Number(skipProcess) ? '是' : '否'}`,
  { help: '勾选会跳过措施确认提交审批流程' },
]
/**
 * The result of the risk analysis lies in riskIdent, result or analyzeRes, depending on the form,
 * so each form names its field.
 */
const risks = (field: Field) => may('风险识别:', field, '风险识别结果')
const monitors = may('监控设备:', 'relEquipmentName')
const sketch = may('简  图:', 'file', undefined, asImages)
/**
 * Worked out from the whole permit by constructionOf, not read from a single field.
 */
const status: Line = ['施工状态:', constructionOf]

/**
 * Takes the lines as arguments, so that single lines and spread pairs can be mixed. Their order is
 * the order on the card.
 */
const basic = (...rows: Line[]): FormSection => ({ title: '基本信息', rows })
const other = (...rows: Line[]): FormSection => ({ title: '其他信息', rows })

/** The back end draws them with the approval. */
const code = (label: string, field: Field, help: string): Line => [label, field, { help, as: asQrCode, empty: 'hide' }]
/**
 * Both lines ask to be hidden while their field is empty, so a permit without codes shows no blank
 * images.
 */
const codes: FormSection = {
  title: '二维码',
  rows: [code('作业信息:', 'qrCode', '作业票信息二维码'), code('接受交底:', 'acceptQrCode', '接受安全交底二维码')],
}

/**
 * The confirmer is left out when the process is skipped. The flag is read through Number just as
 * in the skip line, so the two agree: '1' hides the name, '0' or no flag shows it. That line is
 * written out because must takes no condition.
 */
const staffing: FormSection = {
  title: '人员配置',
  rows: [
    ['措施确认人:', 'measureVerifierName', { star: true, show: ({ skipProcess }) => !Number(skipProcess) }],
    must('所在单位负责人:', 'belongClassPersonName'),
  ],
}

const medium = must('介质名称:', 'mediumName', '受限空间内原有介质名称')

/** A permit of special work as it is read, from top to bottom. */
export const formSections: Record<SpecialFormName, FormSection[]> = {
  fire: [
    basic(
      unit,
      number,
      applied,
      workDepart,
      must('作业地点:', 'firePlace', '动火作业地点'),
      level('workLevel', 'fire_work_level'),
      related('relevanceNumber'),
      content,
      may('实际开始时间:', 'termVaildStart'),
      may('实际结束时间:', 'termVaildEnd'),
      valid,
      may('监 护 人:', 'guardianName'),
      head,
      must('动火人及证书编号:', 'personCertificate'),
      must('动火方式:', 'fireWay', undefined, dict('fire_method')),
    ),
    'gas',
    codes,
    other(skip, risks('riskIdent'), monitors, status),
    'measures',
    staffing,
  ],
  limit: [
    basic(
      unit,
      number,
      applied,
      must('受限名称:', 'limitSpaceName', '受限空间名称'),
      medium,
      related('relevanceNumber'),
      content,
      workDepart,
      ...term,
      valid,
      head,
      level('workLevel', 'limit_space_work_level'),
    ),
    'gas',
    codes,
    other(skip, risks('riskIdent'), monitors, status),
    'measures',
    staffing,
  ],
  limitZd: [
    basic(
      unit,
      number,
      applied,
      must('有限名称:', 'limitSpaceName', '有限空间名称'),
      medium,
      related('relevanceNumber'),
      content,
      workDepart,
      ...term,
      must('车间负责人:', 'belongClassPersonName', '车间负责人'),
    ),
    other(risks('riskIdent')),
    'measures',
    { title: '人员配置', rows: [may('作业单位审批人:', 'workDepartHeadName')] },
  ],
  high: [
    basic(
      unit,
      applied,
      place,
      content,
      must('作业高度:', 'workHeight'),
      level('dangerHighLevel', 'high_work_danger_level'),
      workDepart,
      ...term,
      valid,
      may('监 护 人:', 'observerInName'),
      may('作 业 人:', 'workerInName'),
      head,
    ),
    codes,
    other(skip, related('relevanceNumber'), risks('riskIdent'), monitors, status),
    'measures',
    staffing,
  ],
  blind: [
    basic(
      must('申请单位:', 'applyDepartName', '作业申请单位'),
      number,
      workUnit,
      may('作 业 人:', 'workerIn'),
      may('监 护 人:', 'guardPerson'),
      head,
      may('设备监控:', 'relEquipmentName'),
    ),
    {
      title: '盲板信息',
      rows: [
        must('作业类别:', 'workType', undefined, dict('blind_disk_type')),
        must('管道名称:', 'equipName', '设备、管道名称'),
        must('管道介质:', 'medium'),
        must('管道温度:', 'temperature'),
        must('管道压力:', 'press'),
        must('管道材质:', 'material'),
        must('盲板规格:', 'model'),
        must('盲板编号:', 'diskNo'),
        may('开始时间:', 'startDate', '实际作业开始时间'),
        valid,
      ],
    },
    codes,
    other(related('involveWork'), skip, risks('result'), status),
    'drawing',
    'measures',
    staffing,
  ],
  lift: [
    basic(
      unit,
      applied,
      must('吊装地点:', 'liftPlace'),
      must('吊具名称:', 'slingName', '吊具名称及额定起重量'),
      must('吊装内容:', 'liftContent'),
      must('吊物质量:', 'weight'),
      level('workLevel', 'lift_work_level'),
      workDepart,
      must('作 业 人:', 'liftWorkerInName', '吊装作业人'),
      may('监 护 人:', 'guardianName'),
      must('指 挥 人:', 'commandUserName'),
      ...term,
      valid,
    ),
    codes,
    other(skip, risks('riskIdent'), monitors, status),
    'measures',
    staffing,
  ],
  electric: [
    basic(
      unit,
      number,
      applied,
      place,
      content,
      may('用电功率:', 'inAndPower', '电源接入点及许可用电功率'),
      may('额定功率:', 'equipAndPower', '用电设备名称及额定功率'),
      may('用 电 人:', 'electricUser'),
      may('监 护 人:', 'guardianName'),
      may('作 业 人:', 'workerIn'),
      may('电工证号:', 'workerInCertNo', '作业人电工证号'),
      head,
      may('电工证号:', 'guardianCertNo', '作业负责人电工证号'),
      valid,
      ...dates,
    ),
    'gas',
    codes,
    other(related('involve'), skip, risks('analyzeRes'), monitors, status),
    'measures',
    staffing,
  ],
  dig: [
    basic(
      unit,
      applied,
      workUnit,
      place,
      related('involve'),
      content,
      valid,
      ...dates,
      may('监 护 人:', 'guardPerson'),
      head,
    ),
    codes,
    other(
      skip,
      risks('result'),
      monitors,
      may('作业范围:', 'workDetail', '作业范围、内容、方式(包括深度、面积)'),
      sketch,
      status,
    ),
    'measures',
    staffing,
  ],
  block: [
    basic(
      unit,
      number,
      applied,
      workUnit,
      head,
      must('相关单位:', 'involveDeparts', '涉及相关单位(部门)'),
      must('断路原因:', 'blockingReason'),
      must('相关说明:', 'workDetail', '断路地段示意图及相关说明'),
      ...dates,
      valid,
    ),
    codes,
    other(may('关联作业:', 'involve', RELATED), skip, risks('result'), monitors, sketch, status),
    'measures',
    staffing,
  ],
}
