/*
 * Plain data that says which lines each kind of ticket shows, in which order, and under which
 * heading its files stand. One table serves a ticket that is read afterwards, the other a ticket
 * under approval, and lists that both need stand once above them. A line is a bare field name, or
 * an object that adds a label or a condition on the firm. linesFor in rows.ts turns such a list
 * into labelled fields for one firm, and rowOf makes a row of such a pair. linesFor keeps the
 * order, so a place in a list is the place among the lines.
 */
import type { PermitKindName } from '../catalogue'
import type { TicketLine, TicketField } from './rows'

/** Coal gas has a ticket of its own. */
export type TicketName = Exclude<PermitKindName, 'gas'>

/**
 * Serves as the `of` of a line: the line stays for 'kb' or 'tx' and drops out for 'pj'.
 */
const notPj = (company: string) => company !== 'pj'

/**
 * `workPlace` is left out because only the ticket for reading has it, put in just before this
 * list. Adding it here would show it twice there and bring it into the approval too.
 */
const fire: TicketLine[] = [
  'firePlace',
  'workLevel',
  'fireWay',
  'workDepart',
  'workDepartHeadName',
  'personCertificate',
  'guardianName',
  'relevanceNumber',
  'riskIdent',
]
/**
 * Both tables hold this very array, not a copy, so a line added or moved here changes the ticket
 * in both views.
 */
const high: TicketLine[] = [
  'applyPersonName',
  'applyDepart',
  'applyDate',
  'workPlace',
  'termVaild',
  'workContent',
  'workHeight',
  'dangerHighLevel',
  'workDepart',
  'observerInName',
  'workerInName',
  'workBlameName',
  'relevanceNumber',
  'riskIdent',
]
/**
 * Stops before the related tickets and the risks: the ticket for reading adds those two directly,
 * while the approval puts them in `after`.
 */
const limit: TicketLine[] = [
  'termVaild',
  'workContent',
  'workDepart',
  'workDepartHeadName',
  'guardianName',
  'workerInName',
]
/**
 * Both tables put `workerInCertNo` right after this list, so `workerIn` must stay last for the
 * number to follow its worker. On the ticket for reading `workerInCertNo` and `guardianCertNo`
 * share the default label 电工证号, and only their places tell them apart.
 */
const supply: TicketLine[] = [
  'workPlace',
  'workContent',
  'inAndPower',
  'workVol',
  'equipAndPower',
  'electricUser',
  'workerIn',
]
/**
 * Mind the names: by the default labels `guardian` is the one in charge of the work (作业负责人), and
 * `guardPerson` the one who keeps watch (监护人员). `workType` holds a code, which rowOf puts into
 * words with the dictionary blind_disk_type.
 */
const blind: TicketLine[] = [
  'applyPerson',
  'applyDepartName',
  'applyDate',
  'workLevel',
  'workType',
  'workUnit',
  'termVaild',
  'equipName',
  'medium',
  'temperature',
  'press',
  'material',
  'model',
  'diskNo',
  'guardPerson',
  'guardian',
  'workerIn',
  'involveWork',
  'result',
]

/** A ticket as anybody reads it afterwards. */
export interface ReadTicket {
  /**
   * In `readTickets` these are all bare names, so linesFor gives every firm the same lines with
   * the default labels. A field without a default label, such as `contractCode`, has to come as an
   * object with its own.
   */
  lines: TicketLine[]
  /** The times that lose their seconds. */
  short?: TicketField[]
  /** From which field to which the lines are starred. */
  stars?: [TicketField, TicketField]
  /** The heading of its own files, where it shows them. */
  files?: string
}

/**
 * Road blocking has no entry, and the type says so: 'block' has to be dealt with before a ticket
 * is looked up here. `short` differs by kind: hot work names both times, a confined space only
 * `termVaild`, so its `applyDate` is not shortened.
 */
export const readTickets: Record<Exclude<TicketName, 'block'>, ReadTicket> = {
  fire: {
    lines: ['applyPersonName', 'applyDepart', 'applyDate', 'termVaild', 'workContent', 'workPlace', ...fire],
    short: ['applyDate', 'termVaild'],
    files: '附件:',
  },
  high: { lines: high, short: ['applyDate', 'termVaild'], files: '附件:' },
  limit: {
    lines: [
      'applyPersonName',
      'applyDepart',
      'applyDate',
      'limitSpaceName',
      'mediumName',
      'workLevel',
      ...limit,
      'relevanceNumber',
      'riskIdent',
    ],
    short: ['termVaild'],
    files: '附件:',
  },
  lift: {
    lines: [
      'applyPersonName',
      'applyDepart',
      'applyDate',
      'workLevel',
      'workDepart',
      'termVaild',
      'liftPlace',
      'slingName',
      'liftWorkerInName',
      'guardianName',
      'commandUserName',
      'weight',
      'liftContent',
      'riskIdent',
    ],
    short: ['applyDate', 'termVaild'],
    files: '附件:',
  },
  electric: {
    lines: [
      'applyPerson',
      'applyDepart',
      'applyDate',
      'workLevel',
      ...supply,
      'workerInCertNo',
      'guardian',
      'guardianCertNo',
      'guardPerson',
      'involve',
      'analyzeRes',
    ],
    stars: ['workLevel', 'workContent'],
  },
  dig: {
    lines: [
      'applyPerson',
      'applyDepart',
      'applyDate',
      'workLevel',
      'workPlace',
      'workContent',
      'workUnit',
      'termVaild',
      'guardPerson',
      'guardian',
      'workDetail',
      'involve',
      'result',
    ],
    stars: ['licenseNo', 'workUnit'],
    files: '现场图片:',
  },
  blind: { lines: blind, stars: ['licenseNo', 'workUnit'], files: '盲板位置图片:' },
}

/** A ticket as its approvers read it, and as the firms write it. */
export interface ApprovalTicket {
  title: string
  lines: TicketLine[]
  /** The lines below its sketch or its gas analysis. */
  after?: TicketLine[]
  /**
   * Only blind plates set it in the table below. Without such a list rowOf falls back to an empty
   * one and leaves the times as they are stored.
   */
  short?: TicketField[]
  /** Its files are a sketch, and this says what a tap on one does. */
  sketch?: string
  /** The heading of its own files, where a firm's ticket lists them. */
  files?: (company: string) => string | false
  /** The field of the measure that is written by hand, if it is not `otherMeasure`. */
  otherField?: 'other'
}

/**
 * `files` is a function of the firm, so even a heading that is the same for all firms has to be
 * wrapped in one.
 */
const attached = () => '附件:'

/**
 * Lifting shows how the firm decides. For 'pj' the lines `applyPersonName` and `guardianName` drop
 * out, and `applyDate` reads 作业申请时间. For 'kb' both stay and `applyDate` reads 申请时间, but
 * `contractCode` drops out. Where a line has `pj` and no `label`, other firms get the default
 * label.
 */
export const approvalTickets: Record<TicketName, ApprovalTicket> = {
  fire: {
    title: '动火安全作业票',
    lines: ['applyPersonName', 'applyDepart', 'applyDate', 'termVaild', 'workContent', ...fire],
    files: attached,
  },
  high: { title: '高处安全作业票', lines: high, files: attached },
  limit: {
    title: '有限空间安全作业票',
    lines: [
      'applyPersonName',
      'applyDepart',
      'applyDate',
      'workLevel',
      { field: 'limitSpaceName', label: '有限(受限)空间名称：' },
      'mediumName',
      ...limit,
    ],
    after: [{ field: 'relevanceNumber', label: '关联的其他特殊作业票编号或名称：' }, 'riskIdent'],
    files: attached,
  },
  lift: {
    title: '吊装安全作业票',
    lines: [
      { field: 'applyPersonName', of: notPj },
      'applyDepart',
      { field: 'applyDate', label: '申请时间', pj: '作业申请时间' },
      'workLevel',
      'workDepart',
      'termVaild',
      'liftPlace',
      { field: 'slingName', label: '吊具名称', pj: '吊具名称及额定起重量' },
      { field: 'liftWorkerInName', label: '吊装作业人', pj: '吊装作业人及作业证号' },
      { field: 'guardianName', of: notPj },
      { field: 'commandUserName', label: '指挥人员', pj: '吊装指挥人员及作业证号' },
      'weight',
      { field: 'liftContent', label: '吊装内容', pj: '吊物内容及就位高度' },
      { field: 'contractCode', label: '关联的其他特殊作业', of: (company) => company !== 'kb' },
      { field: 'riskIdent', label: '风险辨识', pj: '风险辨识结果' },
    ],
    files: attached,
  },
  electric: {
    title: '临时用电安全作业票',
    lines: [
      'applyPerson',
      'applyDepart',
      'applyDate',
      { field: 'workLevel', of: notPj },
      ...supply,
      { field: 'workerInCertNo', label: '作业人电工证号：' },
      'guardian',
      { field: 'guardianCertNo', label: '作业负责人电工证号：' },
      { field: 'guardPerson', of: notPj },
      'involve',
      { field: 'analyzeRes', label: '风险辨识', pj: '风险辨识结果' },
      { field: 'termVaild', label: '作业有效时间：', of: (company) => ['pj', 'kb'].includes(company) },
    ],
    otherField: 'other',
  },
  dig: {
    title: '动土安全作业票',
    lines: [
      'applyPerson',
      'applyDepart',
      'applyDate',
      { field: 'workLevel', of: notPj },
      'workPlace',
      'workContent',
      'workUnit',
      { field: 'termVaild', pj: '作业实施时间：' },
      'guardPerson',
      'guardian',
      { field: 'workDetail', label: '作业范围、内容、方式:', pj: '作业范围、内容、方式(包括深度、面积):' },
    ],
    sketch: '点击预览简图',
    after: ['involve', { field: 'result', pj: '风险辨识结果:' }],
    // Gives false for 'pj', which has no such heading, and 现场图片 for any other firm.
    files: (company) => notPj(company) && '现场图片:',
  },
  blind: { title: '盲板抽堵安全作业票', lines: blind, short: ['applyDate', 'termVaild'], files: () => '盲板位置图片:' },
  block: {
    title: '断路安全作业票',
    lines: [
      'applyPerson',
      'applyDepart',
      'applyDate',
      'workUnit',
      'termVaild',
      { field: 'guardPerson', of: notPj },
      'guardian',
      'involveDeparts',
      'blockingReason',
      'guardian',
      { field: 'workDetail', label: '断路地段示意图（可另附图）及相关说明：' },
    ],
    sketch: '点击预览示意图',
    after: [
      { field: 'involve', label: '关联的其他特殊作业：' },
      { field: 'result', label: '风险辨识结果：' },
    ],
  },
}

/** What the gas firm measures in a confined space, under its two headings. */
export const gasBlock: [title: string, lines: [label: string, field: TicketField][]][] = [
  [
    '合格标准',
    [
      ['有毒有害气体名称：', 'refToxicGasName'],
      ['可燃气体名称：', 'refCombustibleGas'],
      ['氧含量：', 'refOxygenContent'],
    ],
  ],
  [
    '分析项目',
    [
      ['有毒有害气体名称：', 'realToxicGasName'],
      ['可燃气体名称：', 'realCombustibleGas'],
      ['氧含量：', 'realOxygenContent'],
      ['取样分析时间：', 'sampleTime'],
      ['分析部位：', 'analyzeLocation'],
      ['分析人：', 'analyzer'],
    ],
  ],
]
