import type { Act } from '@/kit/action/useAct'
import { refusal } from '@/service/api'
import { http } from '@/service/http'
import { readWhole } from '@/service/paging'
import type { LockoutRecord, NewLockout } from './records'

/** What was sent, and the records that were there before it: those prove no arrival. */
interface Opening {
  form: NewLockout
  earlierIds: string[]
}

/** The records that the user has opened for an order or a task. */
const readCreated = ({ telMaintenanceTaskId }: NewLockout) =>
  readWhole((paging) => http.get('/el/energyLock/listMyCreatedTasks', { telMaintenanceTaskId, ...paging }))

/** The crew is not compared: a change of shift may have added to it since. */
const isOpenedBy = ({ form, earlierIds }: Opening, record: LockoutRecord) =>
  !earlierIds.includes(record.id) &&
  (['telMaintenanceTaskId', 'equipmentCode', 'energyLock', 'workManage'] as const).every(
    (field) => (record[field] ?? '') === form[field],
  )

/**
 * The request that opens a record for the order or task with this id, as options for `useForm`. `isWaiting` reads that
 * anew and returns whether it still waits for its lock-out.
 */
export function creation<Input>(id: string, isWaiting: () => Promise<boolean>, toForm: (input: Input) => NewLockout) {
  let opening: Opening
  return {
    mask: '提交中...',
    async send(input: Input) {
      const [waits, earlier] = await Promise.all([isWaiting(), readCreated(toForm(input))])
      if (!waits) return refusal('任务状态已变化，本次未提交')
      opening = { form: toForm(input), earlierIds: earlier.map(({ id }) => id) }
      return http.post('/el/energyLock/addRecord', opening.form)
    },
    remember: () => opening,
    async hasArrived(_: Input, sent: Opening) {
      const data = (await readCreated(sent.form)).find((record) => isOpenedBy(sent, record))
      return !!data && { result: { data } }
    },
    // the back end may leave the order waiting, and the page would open a second record for it
    keptAs: `lock-out of ${id}`,
    doneText: '提交成功',
    wait: 0,
  } satisfies Act<Input>
}
