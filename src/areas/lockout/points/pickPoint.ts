import { shallowRef } from 'vue'
import { tip } from '@/kit/action/tip'
import type { Loaded } from '@/kit/record/useLoaded'
import { failureText } from '@/service/http'
import { stillHolds } from '../guarded'
import type { LockPoint } from '../records'
import type { Situation } from '../situation'
import { currentOf } from './moves'

/**
 * The point whose sheet is open, and what the page showed at the tap: the sheet covers whatever comes in after that. A tap
 * reads the point anew, so that nobody walks to a padlock and takes photos in vain.
 */
export function usePickedPoint(situation: Loaded<Situation>, rule: (point: LockPoint, now: Situation) => boolean) {
  const picked = shallowRef<{ point: LockPoint; seen: Situation }>()

  async function pick(row: LockPoint) {
    const seen = situation.data!
    const holds = stillHolds(situation, (now) => rule(row, now))
    try {
      if (await tip.busy('加载中...', holds)) picked.value = { point: currentOf(row, situation.data!)!, seen }
    } catch (failure) {
      tip.error(failureText(failure, '网络错误,请稍后重试'))
    }
  }

  const may = (point: LockPoint) => !situation.stale && rule(point, situation.data!)
  return { picked, pick, may }
}
