/*
 * Describes, for each form of special work, which fields its editor shows, in which cards and
 * order, which of them must be filled and how they differ from the common entries in `fields`.
 * `specialEditor` turns a description into rows and validations. `firmEditor` reads `required` and
 * `overrides` from here as well, keeping just the required fields that its ticket prints, so a
 * change to either can reach both editors.
 */
import { addDays } from '@/kit/dates'
import type { SpecialFormName } from '../catalogue'
import { toMinute } from '../shown'
import type { PermitDraft } from './editor'
import { personWithAccount, type EditorField, type RowRules } from './fields'

/** An editor of special work. */
export interface SpecialEditorOptions extends Omit<RowRules, 'kind'> {
  title: string
  /** Its cards above the measures, by their titles. A gas analysis follows the first. */
  sections: Record<string, EditorField[]>
  /** Who approves, where that is not chosen in the usual way. */
  staffing?: EditorField[]
  /** A new permit takes a gas analysis: one that the oxygen rule may require, or one that nobody has to make. */
  analysis?: 'ruled' | 'optional'
  /**
   * Values for a new permit, worked out from its application date. They are spread over the common
   * defaults, so a key given here replaces `skipProcess` or `serials`.
   */
  start?: (applyDate: string) => Partial<PermitDraft>
}

/**
 * `licenseNo` is only shown and has a star of its own from `fields`. It is not in `applied`, so an
 * empty number does not stop the form.
 */
const head: EditorField[] = ['applyDepart', 'licenseNo', 'applyDate']
/**
 * `validEndTime` holds no input: its row shows what `calculateValidTime` makes of the draft.
 */
const term: EditorField[] = ['termVaildStart', 'termVaildEnd', 'validEndTime']
/**
 * The same three rows as `term`, for kinds whose draft keeps its times under `startDate` and
 * `endDate`.
 */
const dates: EditorField[] = ['startDate', 'endDate', 'validEndTime']
const applied: EditorField[] = ['applyDepart', 'applyDate']
/**
 * `measureVerifierName` can be listed as required even though the process may skip that step: with
 * `skipProcess` at 1 its row is hidden, and a hidden row passes validation.
 */
const approvers: EditorField[] = ['measureVerifierName', 'belongClassPersonName']
const space: EditorField[] = ['limitSpaceName', 'mediumName', 'relevanceNumber', 'workContent', 'workDepart']
/**
 * Everything in `space` except `relevanceNumber`, since linking other permits is voluntary.
 */
const spaceRequired: EditorField[] = [...applied, 'limitSpaceName', 'mediumName', 'workContent', 'workDepart']
/**
 * Serves as part of a card and of `required` alike, so a field added here is both shown and
 * demanded.
 */
const plate: EditorField[] = ['workType', 'equipName', 'medium', 'temperature', 'material', 'press', 'model', 'diskNo']

/**
 * The draft carries each time under two names. The copy is made in `changed`, which the time
 * control calls before it judges the times; without it `startTime` and `endTime` would keep their
 * old values after a new pick.
 */
const copiedTimes: RowRules['overrides'] = {
  startDate: { changed: (of) => (of.startTime = of.startDate) },
  endDate: { changed: (of) => (of.endTime = of.endDate) },
}

/**
 * Replaces the usual help of the two times, which says that the system fills in a time left empty.
 */
const onSite = '由现场相关人员填写'

/**
 * Adds 15 days, not 14, and keeps the time of day: `slice(10)` cuts the date off the text, so
 * 2024-03-01 08:30 leads to 2024-03-16 08:30.
 */
const fortnightAfter = (time: string) => addDays(time, 15) + toMinute(time).slice(10)

/**
 * An override is spread over the entry in `fields` key by key. What it leaves out is inherited,
 * such as the control or `signed`, while `help: undefined` removes the inherited help. The order
 * of the sections counts too, because the gas analysis is placed after the first one.
 */
export const specialEditors: Record<SpecialFormName, SpecialEditorOptions> = {
  fire: {
    title: '动火安全作业票',
    sections: {
      基本信息: [
        ...head,
        'workDepart',
        'firePlace',
        'workLevel',
        'relevanceNumber',
        'workContent',
        ...term,
        'guardianName',
        'workDepartHeadName',
        'personCertificate',
        'fireWay',
      ],
      其他信息: ['riskIdent', 'relEquipmentName'],
    },
    required: [
      ...applied,
      'workDepart',
      'firePlace',
      'workLevel',
      'workContent',
      'workDepartHeadName',
      'measureVerifierName',
      'personCertificate',
      'fireWay',
      'belongClassPersonName',
      'riskIdent',
    ],
    overrides: {
      workLevel: { hint: '请选择动火作业级别', help: '动火作业级别' },
      termVaildStart: { label: '实际开始时间:', hint: '请选择实际开始时间', help: onSite, tall: true },
      termVaildEnd: { label: '实际结束时间:', hint: '请选择实际结束时间', help: onSite, tall: true },
      workDepartHeadName: { hint: '请输入作业单位负责人' },
      riskIdent: {
        label: '风险辩识:',
        hint: '请选择风险辩识结果',
        help: '风险辩识结果',
        message: '请选择风险识别结果',
      },
    },
    days: 3,
    analysis: 'ruled',
  },
  limit: {
    title: '受限空间作业票',
    sections: {
      基本信息: [...head, ...space, 'workDepartHeadName', 'workLevel', ...term],
      其他信息: ['riskIdent', 'relEquipmentName'],
    },
    required: [...spaceRequired, 'workDepartHeadName', 'workLevel', ...approvers, 'riskIdent'],
    overrides: {
      workDepartHeadName: {
        label: '作业负责人',
        hint: '请输入作业单位负责人',
        control: personWithAccount(),
        checked: 'workDepartHead',
      },
    },
    analysis: 'ruled',
  },
  limitZd: {
    title: '有限空间作业票',
    sections: {
      基本信息: [...head, ...space, 'belongClassPersonName', 'guardianName', 'termVaildStart', 'termVaildEnd'],
      其他信息: ['riskIdent'],
    },
    staffing: ['workDepartHeadName'],
    required: [...spaceRequired, 'belongClassPersonName', 'riskIdent'],
    overrides: {
      limitSpaceName: {
        label: '有限名称:',
        hint: '请输入有限空间名称',
        help: '有限空间名称',
        message: '请输入受限空间名称',
      },
      mediumName: { help: '有限空间内原有介质名称' },
      belongClassPersonName: {
        label: '车间负责人',
        hint: '请输入车间（属地）负责人',
        help: '作业单位负责人，可选择相关方人员',
        message: '请选择车间负责人',
      },
      guardianName: { label: '监护人:', star: true },
      termVaildStart: {
        label: '有效开始时间:',
        help: undefined,
        // Fills the end only while it is empty, so an end that is already there survives a later
        // change of the start. Clearing the start leaves the end alone. This runs before the times
        // are judged, so the check already sees the end filled in here.
        changed: (of) => of.termVaildStart && (of.termVaildEnd ||= fortnightAfter(of.termVaildStart)),
      },
      termVaildEnd: { label: '有效结束时间:', help: undefined },
      workDepartHeadName: {
        label: '作业单位审批人:',
        hint: '请选择所在单位负责人',
        help: undefined,
        control: personWithAccount(),
      },
    },
    // Both times are set from the outset, so the rule on `termVaildStart` above takes effect only
    // once the end has been cleared.
    start: (applyDate) => ({ termVaildStart: applyDate, termVaildEnd: fortnightAfter(applyDate) }),
  },
  high: {
    title: '高处安全作业票',
    sections: {
      基本信息: [
        ...head,
        'workPlace',
        'relevanceNumber',
        'workContent',
        'workHeight',
        'dangerHighLevel',
        'workDepart',
        ...term,
        'observerInName',
        'workerInName',
        'workDepartHeadName',
      ],
      其他信息: ['riskIdent', 'relEquipmentName'],
    },
    required: [
      ...applied,
      'workDepart',
      'workPlace',
      'workContent',
      'workHeight',
      'dangerHighLevel',
      'workDepartHeadName',
      ...approvers,
      'riskIdent',
    ],
    overrides: { workDepartHeadName: { hint: '请选择作业负责人' } },
  },
  electric: {
    title: '临时用电作业票',
    sections: {
      基本信息: [
        ...head,
        'workPlace',
        'workContent',
        'inAndPower',
        'workVol',
        'equipAndPower',
        'electricUser',
        'guardianName',
        'workerIn',
        'workerInCertNo',
        'workDepartHeadName',
        'guardianCertNo',
        ...dates,
      ],
      其他信息: ['involve', 'analyzeRes', 'relEquipmentName'],
    },
    required: [...applied, 'workPlace', 'workContent', 'workDepartHeadName', ...approvers, 'analyzeRes'],
    overrides: copiedTimes,
    analysis: 'optional',
  },
  lift: {
    title: '起重吊装作业票',
    sections: {
      基本信息: [
        ...head,
        'liftPlace',
        'slingName',
        'liftContent',
        'weight',
        'workLevel',
        'liftWorkerInName',
        'guardianName',
        'workDepart',
        'commandUserName',
        ...term,
      ],
      其他信息: ['riskIdent', 'relEquipmentName'],
    },
    required: [
      ...applied,
      'liftPlace',
      'slingName',
      'liftContent',
      'weight',
      'workLevel',
      'liftWorkerInName',
      'workDepart',
      'commandUserName',
      ...approvers,
      'riskIdent',
    ],
  },
  blind: {
    title: '盲板抽堵作业票',
    sections: {
      基本信息: ['applyDepartName', 'workUnit', 'licenseNo', 'workerIn', 'guardPerson', 'workDepartHeadName'],
      盲板信息: [...plate, 'startDate', 'validEndTime'],
      其他信息: ['involveWork', 'result', 'relEquipmentName', 'file'],
    },
    required: ['applyDepartName', 'workUnit', 'workDepartHeadName', ...plate, 'file', ...approvers, 'result'],
    overrides: {
      startDate: { hint: '请选择实际作业开始时间', help: '实际作业开始时间' },
      file: { label: '位 置 图:', help: '盲板位置图' },
    },
  },
  dig: {
    title: '动土安全作业票',
    sections: {
      基本信息: [
        ...head,
        'workPlace',
        'involve',
        'workContent',
        'workUnit',
        ...dates,
        'guardPerson',
        'workDepartHeadName',
      ],
      其他信息: ['result', 'relEquipmentName', 'workDetail', 'file'],
    },
    required: [...applied, 'workPlace', 'workContent', 'workUnit', 'workDepartHeadName', ...approvers, 'result'],
    overrides: copiedTimes,
  },
  block: {
    title: '断路作业票',
    sections: {
      基本信息: [...head, 'workUnit', 'workDepartHeadName', 'involveDeparts', 'blockingReason', 'workDetail', ...dates],
      其他信息: ['involve', 'result', 'relEquipmentName', 'file'],
    },
    required: [
      ...applied,
      'workUnit',
      'workDepartHeadName',
      'involveDeparts',
      'blockingReason',
      'workDetail',
      ...approvers,
      'result',
    ],
    overrides: {
      ...copiedTimes,
      workDetail: { label: '相关说明:', hint: '请输入断路地段示意图及相关说明', help: '断路地段示意图及相关说明' },
    },
  },
}
