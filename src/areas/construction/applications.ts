/*
 * Defines the two applications of an outside firm as data: how each is loaded, which rows its
 * cards show and which fields hold its files. A record fetched by a kind's load is read through
 * the cards of that same kind, and fileListOf turns its attachment fields into one flat list. The
 * kinds share the shape but not the reading of flags.
 */
import { codes, fileName, timeSpan } from '@/kit/record/formats'
import type { Row } from '@/kit/types'
import type { Envelope } from '@/service/api'
import { http } from '@/service/http'
import type { EntryRecord, PermitApplication } from './records'

/** One kind of application, as its approvers read it. */
export interface ApplicationKind<T> {
  title: string
  load: (id: string) => Promise<Envelope<T>>
  /**
   * The outer array is the cards, the inner one the rows of a card.
   */
  cards: Row<T>[][]
  /**
   * The order here is the order in which fileListOf returns the files.
   */
  attachments: [field: keyof T, name: string][]
}

const getApplyTypeText = codes({ 0: '办证', 1: '换证' })

// the two forms read their flags differently: the permit says no only to a 0, the entry yes only to the number 1
const yesUnlessZero = (flag: unknown) => (flag == 0 ? '否' : '是')
/**
 * The comparison is strict, so the text '1' reads 否, as do null and a missing flag.
 */
const yesIfOne = (flag: unknown) => (flag === 1 ? '是' : '否')

/**
 * Its flags go through yesUnlessZero: 0, '0' and '' read 否, while null or a missing flag reads 是.
 */
export const permit: ApplicationKind<PermitApplication> = {
  title: '施工安全许可证申请表',
  load: (id) => http.get('/dw/constructionSafetyPermitApply/queryById', { id }),
  cards: [
    [
      ['编号：', 'number'],
      ['申请日期：', 'applyDate'],
      ['申请类型：', 'applyType', getApplyTypeText],
      ['贯标号：', 'gbh'],
      ['申请单位（相关方）：', 'applyDepart'],
      ['申请联系人：', 'contactPerson'],
    ],
    [
      ['工程项目名称：', 'projectName'],
      ['项目负责人：', 'projectManager'],
      ['项目负责人电话：', 'projectManagerPhone'],
      ['合同编号：', 'contractNumber'],
      ['联系电话：', 'contactPhone'],
      ['是否紧急办理：', 'urgentFlag', yesUnlessZero],
      ['是否为特殊合同情况：', 'specialCondition', { as: yesUnlessZero, half: true }],
    ],
    [
      ['工程项目所在单位：', 'projectDepartName'],
      ['施工日期：', ({ startDate, endDate }) => timeSpan(startDate, endDate)],
      ['项目具体地点：', 'projectLocation'],
      ['主要服务内容或工程概况：', 'serviceDescription'],
      ['备注：', 'remarks'],
      ['主管科员审批人：', 'approverDept'],
    ],
  ],
  attachments: [
    ['attachmentBidNotice', '附件1-中标通知书'],
    ['attachmentQualification', '附件2-资质证书'],
    ['attachmentSafetyOrg', '附件3-安全机构和人员名单'],
    ['attachmentPersonnel', '附件4-项目人员联系方式'],
    ['attachmentCertSocial', '附件5-资格证书和社保'],
    ['attachmentInsurance', '附件6-安责险'],
    ['attachmentUrl', '其他附件'],
  ],
}

/**
 * Its flags go through yesIfOne, so a flag has to arrive as a number to read 是. Swapping in the
 * permit's function would turn every missing flag into a yes.
 */
export const entry: ApplicationKind<EntryRecord> = {
  title: '项目施工安全进场记录表',
  load: (id) => http.get('/dw/constructionSafetyEntryApproval/queryById', { id }),
  cards: [
    [
      ['编号：', 'number'],
      ['申请日期：', 'applyDate'],
      ['贯标号：', 'gbh'],
      ['申请单位（相关方）：', 'applyDepart'],
      ['施工安全许可证号：', 'safetyPermitNumber'],
      ['是否为分包方：', 'subcontractorFlag', yesIfOne],
      ['工程（项目）名称：', 'projectName'],
      ['是否紧急进场：', 'urgentEntryFlag', yesIfOne],
      ['施工开始日期：', 'startDate'],
      ['施工结束日期：', 'endDate'],
    ],
    [
      ['主管部门：', 'supervisorDepartName'],
      ['主管部门科员：', 'supervisorOfficer'],
      ['是否需要机动科审批：', 'needMotorDeptApproval', { as: yesIfOne, half: true }],
      ['机动科审批人：', 'motorDeptApprover'],
      ['安全科审批人：', 'safetyDeptApprover'],
      ['厂领导：', 'factoryLeader'],
      ['主管部门部长：', 'supervisorMinister'],
    ],
    [
      ['工程项目所在单位：', 'projectDepartName'],
      ['合同编号：', 'contractNumber'],
      ['是否为特殊合同情况：', 'specialCondition', { as: yesIfOne, half: true }],
      ['关联申请流程：', 'relevanceFlow'],
      ['施工地点：', 'projectLocation'],
      ['工程(项目)主要内容：', 'serviceDescription'],
      ['备注：', 'remarks'],
    ],
  ],
  attachments: [
    ['attachmentBidNotice', '附件1-中标通知书'],
    ['attachmentSafetyDisclosure', '附件2-安全交底'],
    ['attachmentSafetyMeasures', '附件3-专项安全措施或施工方案'],
    ['attachmentSafetyAgreement', '附件4-安全协议或相关方协议'],
    ['attachmentDutyProof', '附件5-项目经理、安全员到岗履职证明材料'],
    ['attachmentUrl', '其他附件'],
  ],
}

/** Every file of an application, in the order of its kind's attachments. An empty path between commas stays an entry. */
export const fileListOf = <T>({ attachments }: ApplicationKind<T>, record: T) =>
  attachments.flatMap(([field, attachmentName]) => {
    // Null, undefined and an empty text give no entries. Without this test, splitting an empty
    // text would yield one blank file.
    const paths = record[field] ? String(record[field]).split(',') : []
    // "/a/1.pdf,/b/2.png" becomes two entries, 1.pdf and 2.png, both under the same
    // attachmentName. The full path stays in fileUrl.
    return paths.map((fileUrl) => ({ fileName: fileName(fileUrl), fileUrl, attachmentName }))
  })
