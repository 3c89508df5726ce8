import type { Validation } from '@/kit/form/useForm'
import { accountsOf, type PickedUser } from '@/kit/pickers/people'
import type { Address, BodyOf } from '@/service/api'
import type { User } from '@/service/records'
import type { HiddenTroubleRecord, OfTask } from './records'

/** What a task's form holds: what every way of handling it asks for. */
export interface Handling {
  /** The chosen way, by its number. */
  processType: number
  rectifyRealDate: string
  rectifyMoney: string | null
  rectifyResult: string
  /** Stored paths joined by ",". */
  rectifyPic: string
  /** Whom somebody who rectifies alone names to accept it. */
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

type Standing = Pick<
  HiddenTroubleRecord,
  'hiddenTroubleStatus' | 'rectifyStatus' | 'optionType' | 'tpmMajorHiddenTroubleId'
>

/** One way of handling a task. */
interface WayTo<Path extends Address<'POST'>> {
  type: number
  text: string
  /** Whether the record stands where it can be done. */
  may: (of: Standing) => boolean
  validations: (alone: boolean) => Validation<Handling>[]
  path: Path
  /** What it sends beside the task and the record. */
  body: (form: Handling, by: User, alone: boolean) => Omit<BodyOf<`POST ${Path}`>, keyof OfTask>
  /** Whom it is sent with, for the picker to remember. */
  people?: (form: Handling) => PickedUser[]
}

type Step = 'handlerRectification' | 'taskMove' | 'taskAcceptance' | 'invalidProcess'

/** Each way's body is checked against its own address. */
export type Way = { [S in Step]: WayTo<`/dc/hiddenTroubleManageInf/${S}`> }[Step]

const isDue = ({ hiddenTroubleStatus, rectifyStatus }: Standing) =>
  ['01', '03'].includes(rectifyStatus) && ['01', '03'].includes(hiddenTroubleStatus)
const isPassable = (of: Standing) => isDue(of) && of.optionType == '1'

/** The ways of handling a task, in the order in which they are offered. */
export const ways: Way[] = [
  {
    type: 1,
    text: '整改',
    may: isDue,
    validations: (alone) => [
      ['rectifyRealDate', '请选择实际整改日期'],
      ['rectifyPic', '请上传整改照片'],
      ['rectifyResult', '请输入整改结果'],
      ...(alone ? [['acceptPersonList', '请选择验收人'] as Validation<Handling>] : []),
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
    may: isPassable,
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
    may: (of) => isPassable(of) && !of.tpmMajorHiddenTroubleId,
    validations: () => [['rejectReason', '请输入作废原因']],
    path: '/dc/hiddenTroubleManageInf/invalidProcess',
    body: ({ rejectReason }) => ({ rejectReason }),
  },
]

export const waysFor = (of: Standing) => ways.filter(({ may }) => may(of))

/** The way that a task begins with. */
export const firstWay = ({ hiddenTroubleStatus, rectifyStatus }: Standing) =>
  hiddenTroubleStatus === '02' && rectifyStatus !== '03' ? 4 : 1
