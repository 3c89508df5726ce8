/*
 * Defines the filters for a list of supervisions and turns the chosen states into query values.
 * The two states share one panel and go through `statusQuery`, while the other filters name their
 * query key directly.
 */
import { toRaw } from 'vue'
import { pills } from '@/kit/controls'
import type { Filter } from '@/kit/list/usePagedList'
import type { Option } from '@/kit/types'
import { hiddenTroubleLevelCode, hiddenTroubleStatusCode, reviewStatusCode } from './records'

const ALL = '-1'
const all: Option = [ALL, '全部']
const any: Option = ['', '不限']

const start = { reviewStatus: ALL as string | number, hiddenStatus: ALL }

/** "全部" of the hidden troubles goes out empty until it was confirmed, and from then on not at all. */
function statusQuery(chosen: typeof start) {
  // Compares identity, not values: confirming "-1" for both in a new object gives
  // hiddenTroubleStatus null, while `start` itself gives ''. So `start` must be handed over
  // uncopied; toRaw sees through a reactive proxy of it.
  const { reviewStatus, hiddenStatus } = chosen
  const whichever = toRaw(chosen) === start ? '' : null
  return {
    reviewStatus: reviewStatus === ALL ? '' : reviewStatus,
    hiddenTroubleStatus: hiddenStatus === ALL ? whichever : hiddenStatus,
  }
}

const among = (options: Option[]) => ({ ...pills({ options: [all, ...options] }), tall: true })

export const filters: Filter[] = [
  {
    title: '状态',
    panel: [
      ['审核状态', 'reviewStatus', among(reviewStatusCode.map(([value, text]) => [value, text]))],
      ['隐患状态', 'hiddenStatus', among(hiddenTroubleStatusCode)],
    ],
    start,
    key: statusQuery,
  },
  { title: '级别', key: 'hiddenTroubleLevel', options: [...hiddenTroubleLevelCode, any], start: '' },
  { title: '类型', key: 'type', options: [[1, '我提交的'], [2, '我检查的'], any], start: '' },
  { title: '时间', key: 'dayNumber', options: [[7, '7天内'], [30, '30天内'], any], start: '' },
]
