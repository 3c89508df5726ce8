/*
 * Describes the lines that show a training course or a trainee's record on cards and in lists. A
 * table of named lines is the single source for course cards: callers pick names, and the result
 * follows their order. Helper functions derive times, exam periods and status tones from the
 * record when a line is shown. The tables for lists of courses and of own records stand apart, and
 * read the dictionary texts that come with their rows.
 */
import { asMinute, dict, timeSpan } from '@/kit/record/formats'
import type { Row, Tone } from '@/kit/types'
import { dictText } from '@/service/dictionary'
import type { CourseRow, StudentRow, TrainingCourse } from './records'

type Time = string | null | undefined
/**
 * Both fields are optional, so that a course and a trainee's row fit alike.
 */
type Period = Partial<Record<'trainingStartTime' | 'trainingEndTime', Time>>

/**
 * Both ends are cut to the minute before they are joined.
 */
const span = (start: Time, end: Time) => timeSpan(asMinute(start), asMinute(end))

export const trainingTime = (of: Period) => span(of.trainingStartTime, of.trainingEndTime)

const examStart = ({ examStartTime }: TrainingCourse) => (examStartTime ? `${asMinute(examStartTime)} 开始` : '')
/**
 * A span needs both ends. With a start alone the text is that minute followed by '开始'; with an end
 * alone it is empty, and the exam time lines then hide.
 */
const examTime = (of: TrainingCourse) =>
  of.examStartTime && of.examEndTime ? span(of.examStartTime, of.examEndTime) : examStart(of)

/**
 * Keyed by status code; 2 and '2' both find 'act', as object keys are text. An unlisted code gives
 * no tone.
 */
export const statusTones: Record<string, Tone> = { 1: 'due', 2: 'act', 3: 'done' }
const status = (of: TrainingCourse) => ({
  text: dictText('training_record_status', of.status),
  tone: statusTones[of.status],
})

/**
 * Decides whether the lines about the paper and the attempts appear; null and an empty id both
 * count as no paper.
 */
const hasPaper = ({ testPaperId }: TrainingCourse) => !!testPaperId

/** Every line that a course's card can have. */
const lines = {
  title: ['培训标题：', 'trainingTitle', { head: true }],
  status: ['课程状态：', status, { tag: true }],
  number: ['课程编号：', 'number'],
  type: ['培训类型：', 'trainingType', dict('training_type')],
  unit: ['培训单位：', 'departName'],
  content: ['培训内容：', 'trainingContent'],
  place: ['培训地点：', 'trainingLocation'],
  lecturer: ['授课老师：', 'lecturerName'],
  time: ['培训时间：', trainingTime],
  fullTime: ['培训时间：', (of) => timeSpan(of.trainingStartTime, of.trainingEndTime)],
  hours: ['培训学时：', 'trainingHours'],
  level: ['培训级别：', 'trainingLevel', dict('training_level')],
  form: ['培训形式：', 'trainingForm'],
  planned: ['预定人数：', 'drillPepole'],
  people: ['参加人数：', 'drillPepole'],
  peopleIfSet: ['参加人数：', 'drillPepole', { show: ({ drillPepole }) => !!Number(drillPepole) }],
  booked: ['预约人数：', 'appointmentNumber'],
  signInTime: ['签到时间：', (of) => span(of.signInStartTime, of.signInEndTime)],
  examTime: ['考试时间：', examTime, { empty: 'hide' }],
  examStart: ['考试时间：', examStart, { empty: 'hide' }],
  paper: ['考试试卷：', 'testPaperName', { show: hasPaper }],
  paperTime: ['考试时间：', examTime, { empty: 'hide', show: hasPaper }],
  attempts: ['考试次数：', 'examNumber', { show: hasPaper }],
} satisfies Record<string, Row<TrainingCourse>>

/** Two short lines side by side. */
export const halves = (...names: ('hours' | 'level' | 'planned' | 'booked')[]) =>
  names.map((name): Row<TrainingCourse> => {
    // The third place of these four lines is a formatter or nothing, which is why the names are
    // limited to them. Other lines, such as title, hold an options object there, which would not
    // work as a formatter.
    const [label, field, as] = lines[name]
    // For 'level' the dictionary formatter moves into the options beside half; for 'hours' it is
    // undefined.
    return [label, field, { as, half: true }]
  })

/** These lines of a course's card, in this order. */
export const courseRows = (...names: (keyof typeof lines)[]): Row<TrainingCourse>[] => names.map((name) => lines[name])

/** A course in a list, without its status. */
export const listedCourseRows: Row<CourseRow>[] = [
  ['标题：', 'trainingTitle', { head: true }],
  ['培训内容：', 'trainingContent', { lines: 2 }],
  ['培训时间：', trainingTime],
  ['类型：', 'trainingType_dictText'],
  ['级别：', 'trainingLevel_dictText'],
  ['授课人：', 'lecturerName', { empty: '无' }],
]

/** How the lists of the user's own records begin. */
export const ownRecordRows: Row<StudentRow>[] = [
  ['课程标题：', 'trainingTitle', { head: true }],
  [
    '课程状态：',
    (of) => ({ text: of.trainingRecordStatus_dictText, tone: statusTones[of.trainingRecordStatus] }),
    { tag: true, empty: 'hide' },
  ],
  ['授课人：', 'lecturerName', { empty: '无' }],
  ['培训时间：', trainingTime],
]
