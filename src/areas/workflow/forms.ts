import type { Component } from 'vue'

/**
 * The forms that show the document of a task, by the name that ends a node's form path. Each area names its own in a
 * file `taskForms.ts`, and each loads when a task first shows it. A form gets a `TaskFormContext` as `formData`.
 */
export type TaskForms = Record<string, () => Promise<{ default: Component }>>

const areas = import.meta.glob<TaskForms>('../*/taskForms.ts', { eager: true, import: 'default' })

const forms: TaskForms = Object.assign({}, ...Object.values(areas))

/** What the stored form paths can name, in words for whoever meets one that isn't built. */
const titles: Record<string, string> = {
  fire: '动火作业票',
  highWork: '高处作业票',
  limitSpace: '有限空间作业票',
  liftLicense: '吊装作业票',
  electircUse: '临时用电作业票',
  digWork: '动土作业票',
  blindDisk: '盲板抽堵作业票',
  roadBlocking: '断路作业票',
  gas: '煤气作业票',
  fireForm: '动火作业票',
  highWorkForm: '高处作业票',
  limitForm: '有限空间作业票',
  limitZdForm: '有限空间作业票',
  liftLicenseForm: '吊装作业票',
  electircUseForm: '临时用电作业票',
  digWorkForm: '动土作业票',
  blindDiskForm: '盲板抽堵作业票',
  roadBlockingForm: '断路作业票',
  planForm: '应急预案',
  dailyPlanForecast: '每日计划预报',
  violateReportForm: '违章上报',
  zeroAccidentForm: '巡查通报',
  ConstructionSafetyPermitApplyForm: '施工安全许可申请',
  constructionSafetyPermit: '施工安全许可申请',
  ConstructionSafetyEntryApprovalForm: '施工入场审批',
  constructionSafetyEntryApproval: '施工入场审批',
  flowedit: '在线表单',
  detail: '在线表单',
}

/** The name of the form that a path ends in. */
export const formName = (path: string) => path.slice(path.lastIndexOf('/') + 1)

export const taskForm = (name: string): TaskForms[string] | undefined => forms[name]

export const missingForm = (name: string) =>
  titles[name] ? `“${titles[name]}”单据(${name})暂未开发` : `没有名为“${name}”的手机端单据`
