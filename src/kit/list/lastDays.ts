import { addDays, today } from '@/kit/dates'
import type { Filter } from './usePagedList'

/** "时间": the last seven or thirty days, sent as their number under one key, or as their first and last day. */
export const lastDays = (key: string | [first: string, last: string]): Filter => ({
  title: '时间',
  key: typeof key === 'string' ? key : (days) => (days ? { [key[0]]: addDays(today(), -days), [key[1]]: today() } : {}),
  options: [
    [7, '7天内'],
    [30, '30天内'],
    ['', '不限'],
  ],
  start: '',
})
