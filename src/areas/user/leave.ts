/*
 * Extends the general leave with handing over tasks and with approvers, and supplies its blank
 * form, its validations and the query to send. The choices of people are also written to a history
 * as the validations run.
 */
import { blankLeave, leaveValidations, leaveQuery, type Leave } from '@/areas/quality/leave'
import { today } from '@/kit/dates'
import type { Validation } from '@/kit/form/useForm'
import { accountsOf, type PickedUser } from '@/kit/pickers/people'
import { setLocalHistory } from '@/kit/pickers/recent'

/** A leave from work. Others can take over the user's tasks, and a leave that starts in the past needs an approver. */
export interface OwnLeave extends Leave {
  delegated: '否' | '是'
  delegates: PickedUser[]
  approvers: PickedUser[]
}

export const HISTORY = 'historyUserForApplyVacation'

/**
 * Each call makes new arrays, so two forms never share their picked people.
 */
export const blankOwnLeave = (): OwnLeave => ({ ...blankLeave(), delegated: '否', delegates: [], approvers: [] })

/**
 * A leave that starts today needs no approval, nor does one without a start yet.
 */
export const needsApproval = ({ days: [first] }: Leave) => !!first && first < today()
export const isDelegated = ({ delegated }: OwnLeave) => delegated === '是'

/**
 * Stands among the validations for its side effect and returns true, so it never reports a problem
 * itself. Both fields write to the same history key.
 */
const remember = (field: 'approvers' | 'delegates') => (leave: OwnLeave) => {
  setLocalHistory(HISTORY, accountsOf(leave[field]))
  return true
}

export const ownLeaveValidations: Validation<OwnLeave>[] = [
  ...leaveValidations,
  [(leave) => !needsApproval(leave) || leave.approvers, '请选择审核人', 'approvers'],
  remember('approvers'),
  [(leave) => !isDelegated(leave) || leave.delegates, '请选择委托人', 'delegates'],
  remember('delegates'),
]

export const ownLeaveQuery = (leave: OwnLeave) => ({
  ...leaveQuery(leave),
  post: accountsOf(leave.delegates),
  acceptPerson: accountsOf(leave.approvers),
})
