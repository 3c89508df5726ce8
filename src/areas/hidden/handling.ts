import type { Validation } from '@/kit/form/useForm'
import { accountsOf, type PickedUser } from '@/kit/pickers/people'
import type { Address, BodyOf } from '@/service/api'
import type { User } from '@/service/records'
import type { HiddenTroubleRecord, TaskRef } from './records'

/** The form of a task. It holds the fields of all ways of handling it. */
export interface TroubleHandling {
  /** The chosen way, by its number. */
  processType: number
  rectifyRealDate: string
  rectifyMoney: string | null
  rectifyResult: string
  /** Stored paths joined by ",". */
  rectifyPic: string
  /** Who is to accept it: asked only where the finder rectifies alone. */
  acceptPersonList: PickedUser[]
  /** Whom a transfer may go to. */
  optionType: string
  receiverList: PickedUser[]
  reason: string
  rejectReason: string
  acceptDate: string
  acceptResult: string
  unqualifiedReason: string
  advice: string
}

type TroubleState = Pick<
  HiddenTroubleRecord,
  'hiddenTroubleStatus' | 'rectifyStatus' | 'optionType' | 'tpmMajorHiddenTroubleId'
>

/** One way of handling a task. */
interface WayTo<Path extends Address<'POST'>> {
  type: number
  text: string
  /** Whether the record's state allows it. */
  may: (of: TroubleState) => boolean
  validations: (alone: boolean) => Validation<TroubleHandling>[]
  path: Path
  /** What it sends beside the task and the record. */
  body: (form: TroubleHandling, by: User, alone: boolean) => Omit<BodyOf<`POST ${Path}`>, keyof TaskRef>
  /** Whom it names: the picker offers them first next time. */
  people?: (form: TroubleHandling) => PickedUser[]
}

type StepName = 'handlerRectification' | 'taskMove' | 'taskAcceptance' | 'invalidProcess'

/** Each way's body is checked against its own address. */
export type HandlingWay = { [Name in StepName]: WayTo<`/dc/hiddenTroubleManageInf/${Name}`> }[StepName]

const isDue = ({ hiddenTroubleStatus, rectifyStatus }: TroubleState) =>
  ['01', '03'].includes(rectifyStatus) && ['01', '03'].includes(hiddenTroubleStatus)
const isTransferable = (of: TroubleState) => isDue(of) && of.optionType == '1'

/** The ways of handling a task, in the order in which they are offered. */
export const ways: HandlingWay[] = [
  {
    type: 1,
    text: '整改',
    may: isDue,
    validations: (alone) => [
      ['rectifyRealDate', '请选择实际整改日期'],
      ['rectifyPic', '请上传整改照片'],
      ['rectifyResult', '请输入整改结果'],
      ...(alone ? [['acceptPersonList', '请选择验收人'] as Validation<TroubleHandling>] : []),
    ],
    path: '/dc/hiddenTroubleManageInf/handlerRectification',
    body: (
      { rectifyRealDate, rectifyMoney, rectifyPic, rectifyResult, acceptPersonList },
      { id, username },
      alone,
    ) => ({
      userNames: alone ? accountsOf(acceptPersonList) : '',
      rectifyRealDate,
      rectifyMoney,
      rectifyRealPersonId: id,
      rectifyRealPersonName: username,
      rectifyPic,
      rectifyResult,
    }),
    people: ({ acceptPersonList }) => acceptPersonList,
  },
  {
    type: 2,
    text: '流转',
    may: isTransferable,
    validations: () => [
      ['receiverList', '请选择受理人'],
      ['reason', '请输入流转原因'],
    ],
    path: '/dc/hiddenTroubleManageInf/taskMove',
    body: ({ receiverList, reason }) => ({ userNames: accountsOf(receiverList), reason }),
    people: ({ receiverList }) => receiverList,
  },
  {
    type: 4,
    text: '验收',
    may: ({ hiddenTroubleStatus, rectifyStatus }) => rectifyStatus === '02' && hiddenTroubleStatus === '02',
    validations: () => [
      [
        ({ acceptResult, unqualifiedReason }) => acceptResult === '1' || unqualifiedReason,
        '请输入不合格原因',
        'unqualifiedReason',
      ],
    ],
    path: '/dc/hiddenTroubleManageInf/taskAcceptance',
    body: ({ acceptResult, acceptDate, unqualifiedReason, advice }) => ({
      acceptResult,
      acceptDate,
      rejectReason: unqualifiedReason,
      advice,
    }),
  },
  {
    type: 3,
    text: '作废',
    // what a supervision found is not for its rectifier to dismiss
    may: (of) => isTransferable(of) && !of.tpmMajorHiddenTroubleId,
    validations: () => [['rejectReason', '请输入作废原因']],
    path: '/dc/hiddenTroubleManageInf/invalidProcess',
    body: ({ rejectReason }) => ({ rejectReason }),
  },
]

export const waysFor = (of: TroubleState) => ways.filter(({ may }) => may(of))

/** The way that a task begins with. */
export const firstWay = ({ hiddenTroubleStatus, rectifyStatus }: TroubleState) =>
  hiddenTroubleStatus === '02' && rectifyStatus !== '03' ? 4 : 1
