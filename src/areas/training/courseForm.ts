/*
 * Defines the form for a training course: its rows, its checks and the shape in which it is saved.
 * The training type decides whether leaders or an exam paper are required, through predicates that
 * rows and checks share. Changing the training's start resets the sign-in window and marks it as
 * default; picking a sign-in start clears that mark. On saving, the mark decides whether the
 * sign-in start travels as milliseconds or as text.
 */
import { top } from '@/host/stack'
import { tip } from '@/kit/action/tip'
import { area, picker, choice, minute, number, person, text } from '@/kit/controls'
import { parseDate, stampOf, toMilliseconds } from '@/kit/dates'
import { isFilled, type Group, type Validation } from '@/kit/form/useForm'
import { pickOption } from '@/kit/pickers/pickOption'
import type { Option } from '@/kit/types'
import { failureText, http, resultOf } from '@/service/http'
import type { CourseToSave, TrainingCourse } from './records'

export interface CourseForm extends Partial<TrainingCourse> {
  /** The sign-in starts where the training's start put it, and the organiser has not picked it since. */
  signInByDefault?: boolean
}

/**
 * Held as text because needsPaper converts the type before looking it up, so 7 and '7' match alike
 * and a missing type matches nothing.
 */
const needExamTrainingTypes = new Set(['1', '7', '10'])
const needsPaper = ({ trainingType }: CourseForm) => needExamTrainingTypes.has(String(trainingType))
const needsLeaders = ({ trainingType }: CourseForm) => String(trainingType) === '6'

/** Sign-in takes the hour before the training starts. */
export function resetSignIn(form: CourseForm) {
  // The training's start must be set before this is called. Both sign-in times are overwritten,
  // even ones picked earlier.
  const start = form.trainingStartTime!
  // 3,600,000 ms is one hour, so a start at 00:30 on 5 March gives 23:30 on 4 March.
  form.signInStartTime = stampOf(new Date(parseDate(start).getTime() - 3_600_000))
  form.signInEndTime = start
  form.signInByDefault = true
}

async function choosePaper({ testPaperId: chosen }: CourseForm) {
  // Taken before the wait: read afterwards, it could be a page opened since, and the picker would
  // appear over that one.
  const page = top.value!
  try {
    const found = await tip.busy('加载中...', resultOf(http.get('/api/roncoo/getExternalList')))
    if (!page.isOnTop) return undefined
    const options = (found?.records ?? []).map(({ id, examName }): Option => [id, examName])
    const testPaperId = await pickOption('考试试卷', options, chosen)
    const paper = options.find(([id]) => id === testPaperId)
    // The row shows the name but the check looks at the id, so both are returned together. An
    // answer that matches no option gives undefined.
    return paper && { testPaperId, testPaperName: paper[1] }
  } catch (failure) {
    tip.error(failureText(failure, '网络错误,请稍后重试'))
    return undefined
  }
}

export function formRows(isNew: boolean): Group<CourseForm>[] {
  const typed = { star: true, hint: '请输入' } as const
  const picked = { star: true, hint: '请选择' } as const
  const optional = { hint: '请选择', clearable: true }
  // A new course always offers the exam rows; an existing one only once it has a paper.
  const show = ({ testPaperId }: CourseForm) => isNew || !!testPaperId
  return [
    [
      ['培训标题:', 'trainingTitle', area(typed)],
      ['培训内容:', 'trainingContent', area(typed)],
      ['开始时间:', 'trainingStartTime', minute({ ...picked, changed: resetSignIn })],
      ['结束时间:', 'trainingEndTime', minute(picked)],
      ['培训学时:', 'trainingHours', number(typed)],
      ['培训地点:', 'trainingLocation', text(typed)],
    ],
    [
      ['培训类型:', 'trainingType', choice({ ...picked, options: 'training_type', first: isNew })],
      ['培训级别:', 'trainingLevel', choice({ ...picked, options: 'training_level' })],
      ['培训单位:', 'departName', text(typed)],
      ['授\u2002课\u2002人:', 'lecturerId', person({ hint: '请选择授课人', names: 'lecturerName' })],
      ['参与领导:', 'leaders', text({ star: true, hint: '请输入参与领导,没有填无', tall: true, show: needsLeaders })],
      ['参加人数:', 'drillPepole', number({ hint: '请输入', whole: true })],
    ],
    [
      ['开始签到:', 'signInStartTime', minute({ ...optional, changed: (form) => (form.signInByDefault = false) })],
      ['截止签到:', 'signInEndTime', minute(optional)],
    ],
    [
      ['考试试卷:', 'testPaperName', picker({ star: needsPaper, hint: '请选择考试试卷', ask: choosePaper })],
      ['考试次数:', 'examNumber', number({ hint: '不填为无限次', whole: true, show })],
      ['开始考试:', 'examStartTime', minute({ ...optional, show })],
      ['截止考试:', 'examEndTime', minute({ ...optional, show })],
    ],
  ]
}

/**
 * The two function checks name their field in third place. They pass at once when the type doesn't
 * need the field, so leaders hidden by the same predicate can't block saving.
 */
export const validations: Validation<CourseForm>[] = [
  ['trainingTitle', '请输入培训标题'],
  ['trainingContent', '请输入培训内容'],
  ['trainingStartTime', '请选择培训开始时间'],
  ['trainingEndTime', '请选择培训结束时间'],
  ['trainingHours', '请输入培训学时'],
  ['trainingLocation', '请输入培训地点'],
  ['departName', '请输入培训单位'],
  ['trainingType', '请选择培训类型'],
  ['trainingLevel', '请选择培训级别'],
  [(form) => !needsLeaders(form) || isFilled(form.leaders), '请输入参与领导', 'leaders'],
  [(form) => !needsPaper(form) || isFilled(form.testPaperId), '请选择试卷', 'testPaperName'],
]

const times = [
  'trainingStartTime',
  'trainingEndTime',
  'signInStartTime',
  'signInEndTime',
  'examStartTime',
  'examEndTime',
] as const

/** The form as the back end takes it. What the form does not show goes back as it came. */
export function courseToSave({ signInByDefault, ...course }: CourseForm): CourseToSave {
  // The rest pattern made course a shallow copy, so these writes leave the form itself untouched.
  for (const field of times) {
    const time = course[field]
    // A bare date has 10 characters and a full time 19, so '2026-03-06' becomes '2026-03-06
    // 00:00:00'. Empty times are skipped.
    if (time && time.length < 12) course[field] = `${time} 00:00:00`
  }
  // Runs after the padding, so the conversion gets a full time.
  return signInByDefault ? { ...course, signInStartTime: toMilliseconds(course.signInStartTime!) } : course
}
