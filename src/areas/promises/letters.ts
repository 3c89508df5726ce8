import type { Route } from '@/host/pages'
import { open } from '@/host/stack'
import type { Row } from '@/kit/types'
import type { LetterType, PromiseRecord } from './records'

/** What differs between the two letters that the plant's people sign each year. */
interface Letter {
  /** The page that lists the signed ones. */
  page: Route
  list: '/sa/safePromise/myListPage' | '/sa/safePromise/myListPageViolate'
  query: { type?: LetterType }
  /** Shown where the back end has no model of its own. */
  model: string
  sign: '/sa/safePromise/setSign' | '/sa/safePromise/setViolateSign'
  signAgain: '/sa/safePromise/setSign/usingOldSign' | '/sa/safePromise/setViolateSign/usingOldSign'
}

export const letters: Record<LetterType, Letter> = {
  '1': {
    page: '/pages/user/safePromise',
    list: '/sa/safePromise/myListPage',
    query: {},
    model: '/group1/korvane/temp/20260107095819206.JPG',
    sign: '/sa/safePromise/setSign',
    signAgain: '/sa/safePromise/setSign/usingOldSign',
  },
  '2': {
    page: '/pages/user/violatePromise',
    list: '/sa/safePromise/myListPageViolate',
    query: { type: '2' },
    model: '/group1/korvane/png/20240723161756.png',
    sign: '/sa/safePromise/setViolateSign',
    signAgain: '/sa/safePromise/setViolateSign/usingOldSign',
  },
}

/** The type that a page was opened with; the safety promise where none was given. */
export const letterType = ({ type }: Record<string, string>): LetterType => (type === '2' ? type : '1')

export const letterRows: Row<PromiseRecord>[] = [
  ['', ({ realName, year }) => `${realName ?? ''}签署的${year ?? ''}年安全承诺书`, { head: true }],
  ['签署时间：', 'signTime'],
]

export const showLetter = ({ signatureImg }: PromiseRecord) =>
  open('safePromiseDatail', { url: JSON.stringify(signatureImg) })
