/*
 * Turns a person's certificate into what a screen shows. `forDisplay` joins both dates into one
 * period and puts the status code into words. `certificateRows` reads those words, so a
 * certificate must pass through `forDisplay` first.
 */
import { asDay } from '@/kit/record/formats'
import { sameCode } from '@/kit/texts'
import type { Content, Row } from '@/kit/types'
import type { Code, PersonCertificate } from './records'

/** A certificate with its period in `licenseDate` and the text of its status. */
export type ShownCertificate = PersonCertificate & { certStatus?: string }

const statusTexts: Record<string, string> = { 1: '有效', 2: '已过期', 3: '待复审', 0: '待审核', '-1': '审核未通过' }

/**
 * With one date missing the period reads 无. The status is tested for truth, so '0' gives 待审核.
 */
export function forDisplay(certificate: PersonCertificate): ShownCertificate {
  const { licenseDate, expirationDate, status } = certificate
  return {
    ...certificate,
    licenseDate: licenseDate && expirationDate ? `${asDay(licenseDate)} 至 ${asDay(expirationDate)}` : '无',
    certStatus: status ? statusTexts[status] : undefined,
  }
}

/** A missing `noCert` must not pass for a certificate. */
export const holdsCertificate = ({ noCert }: { noCert?: Code }) => sameCode(noCert, 0)

/**
 * The tone hangs on the exact word 有效; other words, 待审核 among them, get the danger tone.
 */
export const asCertStatus = (text?: string): Content | undefined =>
  text ? { text, tone: text === '有效' ? 'done' : 'danger' } : undefined

export const certificateRows: Row<ShownCertificate>[] = [
  ['作业种类：', 'workType', { head: true, empty: '无' }],
  ['作业项目：', 'workItem', { empty: '无' }],
  ['证件编号：', 'idNumber', { empty: '无' }],
  ['有效期间：', 'licenseDate'],
  ['证件状态：', ({ certStatus }) => asCertStatus(certStatus), { tag: true }],
]
