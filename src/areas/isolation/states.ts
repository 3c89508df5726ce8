import { labelOf } from '@/kit/texts'
import type { Content, Tone } from '@/kit/types'
import { energyStatusCode, taskStatusCode } from './codes'

const equipmentStatusCode = { 正常: '1', 故障: '2', 维修中: '3', 报废: '4' } as const

/** Makes the format of a status: its word in its colour, and nothing for a code that the table lacks. */
const asStatus =
  <Label extends string>(codes: Record<Label, string>, tones: Record<Label, Tone>) =>
  (code: unknown): Content => {
    const text = labelOf(codes, code)
    return { text, tone: text && tones[text] }
  }

export const asEnergyStatus = asStatus(energyStatusCode, {
  待上锁: 'due',
  已上锁待确认: 'act',
  检修中: 'act',
  检修完待解锁: 'due',
  可送电待确认: 'act',
  已解锁待验收: 'due',
  已完结: 'done',
  已取消: 'danger',
})

export const asTaskStatus = asStatus(taskStatusCode, { 待执行: 'act', 执行中: 'due', 已完成: 'done', 已取消: 'danger' })

export const asEquipmentStatus = asStatus(equipmentStatusCode, {
  正常: 'done',
  故障: 'danger',
  维修中: 'act',
  报废: 'idle',
})
