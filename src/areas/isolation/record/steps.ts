import type { Arrival } from '@/kit/action/useAct'
import { area, photos, signature } from '@/kit/controls'
import type { Input, Validation } from '@/kit/form/useForm'
import { stepPhoto } from '@/kit/media/upload'
import { labelOf, sameCode } from '@/kit/texts'
import { http } from '@/service/http'
import { energyStatusCode as status } from '../codes'
import type { IsolationRecord, OpinionField, PhotoField, SignedStep, FieldPrefix } from '../records'

/** What the user enters. A step has rows for those of the three that it records. */
export interface StepInput {
  opinion: string
  photos: string
  signImage: string
}

export interface IsolationStep {
  title: string
  /** The title of the form's tab, if not "确认操作". */
  tab?: string
  prefix: FieldPrefix
  /** The status in which it is due, and the one that it leads to. */
  from: string
  to: string
  opinion?: [label: string, field: OpinionField, phrases: string[]]
  photos?: [label: string, field: PhotoField]
  /** Missing photos are told before a missing signature. */
  photosFirst?: true
}

const DISAGREE = '不同意'
const yesOrNo = ['同意', DISAGREE]

/** The signed steps, by their pages. */
export const steps = {
  lockedConfirmDetail: {
    title: '允许检修确认',
    prefix: 'operatorConfirm',
    from: status.已上锁待确认,
    to: status.检修中,
    opinion: ['操作人意见', 'operatorOpinion', yesOrNo],
  },
  underMaintenanceDetail: {
    title: '检修结束确认',
    prefix: 'supervisorConfirm',
    from: status.检修中,
    to: status.检修完待解锁,
    opinion: ['检修意见', 'supervisorOpinion', ['已完成检修，同意解锁还牌']],
  },
  waitUnlockDetail: {
    title: '允许送电确认',
    prefix: 'allowPowerConfirm',
    from: status.检修完待解锁,
    to: status.可送电待确认,
    opinion: ['送电意见', 'allowPowerOpinion', yesOrNo],
  },
  electricityConfirmDetail: {
    title: '送电确认',
    prefix: 'unlock',
    from: status.可送电待确认,
    to: status.已解锁待验收,
    photos: ['解锁照片', 'unlockPhoto'],
  },
  unlockedConfirmDetail: {
    title: '验收操作',
    tab: '操作表单',
    prefix: 'accept',
    from: status.已解锁待验收,
    to: status.已完结,
    opinion: ['验收意见', 'acceptOpinion', yesOrNo],
    photos: ['验收照片', 'acceptPhoto'],
    photosFirst: true,
  },
} satisfies Record<string, IsolationStep>

export function rowsOf({ opinion, photos: wanted }: IsolationStep): Input<StepInput>[] {
  const rows: Input<StepInput>[] = []
  if (opinion) rows.push([opinion[0], 'opinion', area({ hint: `请输入${opinion[0]}`, phrases: opinion[2] })])
  if (wanted) rows.push([`${wanted[0]}:`, 'photos', photos({ star: true, most: 4, by: stepPhoto })])
  return [...rows, ['电子签名', 'signImage', signature({ star: true, own: true })]]
}

export function validationsOf({ photos: wanted, photosFirst }: IsolationStep): Validation<StepInput>[] {
  const signed: Validation<StepInput> = ['signImage', '请完成电子签名']
  if (!wanted) return [signed]
  const shown: Validation<StepInput> = ['photos', `请上传${wanted[0]}`]
  return photosFirst ? [shown, signed] : [signed, shown]
}

/** An opinion stops nothing. Whoever disagrees is told so first; the others are asked nothing. */
export const questionOf = ({ to }: IsolationStep, { opinion }: StepInput) =>
  opinion.includes(DISAGREE)
    ? {
        text: `“${DISAGREE}”只记录为意见，不会中止流程：提交后仍将进入“${labelOf(status, to)}”。`,
        yes: '仍然提交',
        no: '暂不提交',
      }
    : ''

/** The acceptance is a request of its own without a status: the back end closes the record. */
const isAcceptance = ({ to }: IsolationStep) => to === status.已完结

interface Signer {
  username: string
  realname: string
}

export const bodyOf = (step: IsolationStep, id: string, input: StepInput, by: Signer, time: string): SignedStep => ({
  id,
  [`${step.prefix}Time`]: time,
  [`${step.prefix}User`]: by.username,
  [`${step.prefix}UserName`]: by.realname,
  [`${step.prefix}Sign`]: input.signImage,
  ...(step.opinion && { [step.opinion[1]]: input.opinion }),
  ...(step.photos && { [step.photos[1]]: input.photos }),
  ...(!isAcceptance(step) && { recordStatus: step.to }),
})

export const sendStep = (step: IsolationStep, body: SignedStep) =>
  isAcceptance(step) ? http.post('/el/energyIsolation/accept', body) : http.put('/el/energyIsolation/edit', body)

/**
 * Says why the step can no longer be sent; '' if it is still open. It would bring a cancelled record back to life. Where
 * somebody has taken it, it would replace their signature and set the record back. Whether an open step is due is for the
 * back end to decide.
 */
export function closedText({ prefix, from }: IsolationStep, record: IsolationRecord): string {
  if (sameCode(record.recordStatus, status.已取消)) return '该记录已取消，不能提交'
  const name = record[`${prefix}UserName`] || record[`${prefix}User`]
  return name && !sameCode(record.recordStatus, from) ? `该步骤已由${name}完成，不能再次提交` : ''
}

/** What a record tells of a request that got no answer. A new status alone may be a colleague's doing. */
export function arrivalOf(step: IsolationStep, record: IsolationRecord, sent: SignedStep): Arrival {
  const own = [`${step.prefix}User`, `${step.prefix}Sign`, `${step.prefix}Time`] as const
  if (own.every((field) => record[field] === sent[field])) return true
  const refused = closedText(step, record)
  return refused ? { refused } : false
}
