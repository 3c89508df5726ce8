import { split } from '@/kit/texts'
import { escapeFile } from '@/service/files'
import type { User } from '@/service/records'
import { settings } from '@/service/settings'
import type { CourseMaterialEntry, TrainingCourse } from '../records'

export const typeCode = { 视频: 1, 文件: 2 }
export const statusCode = { 未完成: 0, 已完成: 1 }

export const isVideo = ({ type }: CourseMaterialEntry) => type == typeCode.视频
export const isFinished = ({ status }: CourseMaterialEntry) => status == statusCode.已完成

const endingOf = (path: string) => path.split('.').pop()!.toLowerCase()

/** Guests belong to no tenant, and count as the plant's. */
export const tenantOf = (trainee?: User) => trainee?.relTenantIds || 3

/** A course's materials in their order, as nobody has begun them. */
export const convertToDataList = (course: Pick<TrainingCourse, 'id' | 'trainingFile'>, trainee?: User) =>
  split(course.trainingFile).map((url): CourseMaterialEntry => ({
    courseId: course.id,
    url,
    type: ['mp4', 'flv'].includes(endingOf(url)) ? typeCode.视频 : typeCode.文件,
    status: statusCode.未完成,
    tenantId: tenantOf(trainee),
    phone: trainee?.phone ?? '',
    username: trainee?.username ?? '',
    realname: trainee?.realname ?? '',
    totalTime: 0,
    playedTime: 0,
    initialTime: 0,
    videoProgress: 0,
  }))

/** Lays the saved progress over the entries. Of several records for one entry, the last counts. */
export function mergeData(entries: CourseMaterialEntry[], records: CourseMaterialEntry[]): CourseMaterialEntry[] {
  const keyOf = ({ url, username, type }: CourseMaterialEntry) => `${url}__${username}__${type}`
  const saved = new Map(records.map((record) => [keyOf(record), record]))
  return entries.map((entry) => ({ ...entry, ...saved.get(keyOf(entry)) }))
}

/** What is still to be studied before the exam, in words; '' once all is finished. */
export function whyNoExam(entries: CourseMaterialEntry[]): string {
  const open = entries.filter((entry) => !isFinished(entry))
  if (open.some(isVideo)) return '请您观看完所有视频，再进行考试'
  return open.length ? '请您观看完所有文件，再进行考试' : ''
}

export const fileHttpUrl = (path: string) =>
  `${settings.fileUrl.replace(/\/+$/, '')}/${escapeFile(path).replace(/^\/+/, '')}`

export const previewUrl = (path: string) =>
  `${settings.filePreviewUrl}/preview/onlinePreview?url=${fileHttpUrl(path)}` +
  (['xlsx', 'xls'].includes(endingOf(path)) ? '&officePreviewType=html' : '')

/** Seconds as "00:59", with hours only where there are any. */
export function formatTime(seconds?: number | null): string {
  const whole = Number.isFinite(seconds) ? Math.floor(seconds!) : 0
  const parts = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60]
  return parts
    .slice(parts[0] ? 0 : 1)
    .map((part) => String(part).padStart(2, '0'))
    .join(':')
}
