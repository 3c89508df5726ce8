import { useLoaded } from '@/kit/record/useLoaded'
import type { Content, Tone } from '@/kit/types'
import type { WithDictText } from '@/service/api'
import { dictText } from '@/service/dictionary'
import { http } from '@/service/http'
import { firstOf } from './firstOf'
import type { DrillPlan } from './records'

export type Drill = WithDictText<DrillPlan>

export const useDrill = (id: string) => useLoaded(() => firstOf(http.get('/em/drillPlan/getOneById', { id })))

const tones: Record<string, Tone> = { 未开始: 'idle', 已完成: 'done' }

/** The server sends a drill's status in words, which stand as they are; only a code is looked up. */
export function drillStatus({ status }: DrillPlan): Content {
  const text = dictText('dict_em_status', status)
  return { text, tone: tones[text] ?? 'act' }
}

/** The look of a drill's status beside its name. */
export const asState = { tag: true, empty: 'hide' } as const
