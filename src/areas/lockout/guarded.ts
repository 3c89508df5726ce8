import { replace } from '@/host/stack'
import { tip } from '@/kit/action/tip'
import type { Act } from '@/kit/action/useAct'
import type { Loaded } from '@/kit/record/useLoaded'
import { refusal, type Envelope } from '@/service/api'
import { askFresh } from '@/service/fresh'
import type { LockoutRecord } from './records'
import type { Situation } from './situation'

/**
 * Something that changes a lock-out. The back end cannot tell a request from its repeat, and a page may be hours old. So
 * a move is only ever judged by, and built from, a situation that has just been read.
 */
export interface Move {
  /** Its rule. The same one decides whether its button is shown. */
  may(now: Situation): boolean
  send(now: Situation): Promise<Envelope<unknown>>
  /** Whether the situation shows that this very move was made. */
  hasArrived(now: Situation): boolean
}

export const CHANGED = '工单状态已变化，本次操作未执行，请核对最新状态'

type Readable = Pick<Loaded<Situation>, 'read'>

const readFresh = (situation: Readable) => askFresh(situation.read)

/**
 * The only way in which a move is sent, as options for `useAct` or `useForm`: read anew, test the rule, send. A read that
 * fails sends nothing. A request without an answer is looked up, and never offered for a second try unchecked.
 */
export function guarded<T>(situation: Readable, moveOf: (of: T) => Move) {
  return {
    mask: '提交中...',
    doneText: '更新状态成功',
    async send(of: T) {
      const now = await readFresh(situation)
      const move = moveOf(of)
      return move.may(now) ? move.send(now) : refusal(CHANGED)
    },
    async hasArrived(of: T) {
      const now = await situation.read()
      const move = moveOf(of)
      if (move.hasArrived(now)) return true
      return move.may(now) ? false : { refused: CHANGED }
    },
    wait: 0,
  } satisfies Act<T>
}

/** The same test for what sends no request, such as opening a point's sheet. Says why it returns false; throws if the read fails. */
export async function stillHolds(situation: Loaded<Situation>, rule: Move['may']): Promise<boolean> {
  if (rule(await readFresh(situation))) return true
  tip.toast(CHANGED)
  return false
}

/** Where most moves end. */
export const toOverview = ({ id, equipmentCode }: LockoutRecord) => replace('checkTheListing', { id, equipmentCode })

export const toRunOverview = ({ record, run }: Situation) =>
  replace('trialRunDetails', { id: record.id, mainId: run?.id, equipmentCode: record.equipmentCode })
