/*
 * Checks which of copy, void and recall a started process offers, by its flow key and state text.
 */
import { expect, test } from 'vitest'
import { mayCopy, mayRecall, mayVoid } from './launched'

test.each([
  ['task1003', '整改中', '复制 作废 撤回'],
  ['task1002', '已验收', '复制'],
  ['quality1001', '待验收', '作废'],
  ['quality1001', '已完成', ''],
  ['om_daily_plan_accept', '整改中', '撤回'],
  ['om_daily_plan_accept', '已验收', ''],
  ['process_dhzy', '整改中', ''],
])('%s in %s offers "%s"', (procDefKey, bmpStatus, entries) => {
  const of = { procDefKey, bmpStatus }
  // The order here must be that of the words in the table; refused acts are false and drop out.
  const offered = [mayCopy(of) && '复制', mayVoid(of) && '作废', mayRecall(of) && '撤回']
  expect(offered.filter(Boolean).join(' ')).toBe(entries)
})
