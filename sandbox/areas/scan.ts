/*
 * Answers `false` when the scanned id is a known place or device, and finds no custom check task.
 */
import { on } from '../core/answers'
import { equipmentList, places } from '../core/plant'
import { refuse } from '../core/refusal'

on('PUT /dc/placeEquipment/validTaskForUser', ({ body }) => {
  if (![...places, ...equipmentList].some(({ id }) => id === body.id)) refuse('该二维码不属于任何位置或设备')
  return false
})
on('GET /dc/customCheckTask/queryById', () => refuse('该数据不存在'))
