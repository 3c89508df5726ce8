/*
 * Sets up training courses in different stages, from finished ones with scores to ones still to
 * come. `plan` creates a course, `book` enrols people in it, and `attend` books them, signs them
 * in and hands in their exams, each under a clock set to a fitting moment. Dates are counted from
 * the time of the run, so the courses keep their stages whenever it starts. Courses are numbered
 * in the order they are planned here.
 */
import type { TrainingCourse } from '@/areas/training/records'
import { at, clock, now, stamp } from '../../core/clock'
import { picture, seedFile } from '../../core/files'
import { idOf } from '../../core/ids'
import { who } from '../../core/plant'
import { seed } from '../../core/seeds'
import { seedSignature } from '../../core/signatures'
import { addCourse, enrol } from './courses'
import { evaluations, questions } from './evaluations'
import { handIn } from './exams'
import entryFilm from './films/entry.mp4?inline'
import gasFilm from './films/gas.mp4?inline'
import { papers } from './papers'
import { signIn } from './students'

/**
 * A data URL has its content after the comma, in base64.
 */
const film = (name: string, dataUrl: string) =>
  seedFile(`/group1/korvane/seed/${name}.mp4`, 'video/mp4', Buffer.from(dataUrl.split(',')[1]!, 'base64'))

const entry = film('入厂安全须知', entryFilm)
const gas = film('煤气区域安全', gasFilm)
const handout = seedFile('/group1/korvane/seed/安全告知书.txt', 'text/plain; charset=utf-8', '戴好安全帽，走人行通道。')
const routes = picture('厂区疏散路线', '厂区疏散路线')

const inHours = (hours: number) => stamp(new Date(now().getTime() + hours * 3_600_000))
/**
 * The space becomes "T" to make the text an ISO local time that Date can read. Hours may be
 * negative or fractional: -0.2 is twelve minutes earlier.
 */
const later = (time: string, hours: number) =>
  stamp(new Date(new Date(time.replace(' ', 'T')).getTime() + hours * 3_600_000))
const exam = (nth: number) => ({ testPaperId: papers[nth]!.id, testPaperName: papers[nth]!.examName })

/** A course of two hours that 孙丽 planned some days ahead. Its id is the same in every run. */
function plan(trainingTitle: string, trainingContent: string, start: string, more: Partial<TrainingCourse> = {}) {
  const body = {
    trainingTitle,
    trainingContent,
    trainingType: '2',
    trainingLevel: '2',
    trainingHours: 2,
    trainingLocation: '安全教育中心 201 教室',
    trainingStartTime: start,
    trainingEndTime: later(start, 2),
    signInStartTime: later(start, -1),
    signInEndTime: later(start, 0.5),
    signInType: 2,
    departName: '人力资源部',
    lecturerId: '1006',
  }
  // Sorting the texts puts the earlier time first. A course five days ahead would otherwise be
  // created tomorrow, so it takes the time a day ago instead.
  const createTime = [later(start, -96), inHours(-24)].sort()[0]
  // `more` is applied after the checks and derived columns of `addCourse`, so its values are
  // stored as they are given.
  return addCourse(body, '1006', { id: idOf(`course ${trainingTitle}`), createTime, ...more })
}

function book(course: TrainingCourse, accounts: string) {
  // Three hours after creation, which lies in the past because a course was created at least a day
  // ago.
  clock.during(later(course.createTime!, 3), () => accounts.split(' ').forEach((one) => enrol(course, who(one))))
  return course
}

/** They sign in on time. Of an exam, the first `failing` get the first question wrong. */
function attend(course: TrainingCourse, accounts: string, failing = 0) {
  book(course, accounts)
  const paper = papers.find(({ id }) => id === course.testPaperId)
  for (const [nth, account] of accounts.split(' ').entries()) {
    const signInPic = course.signInType === 2 ? seedSignature(account) : null
    // Twelve minutes before the start, inside the sign-in window that opens an hour ahead.
    clock.during(later(course.trainingStartTime, -0.2), () => {
      signIn(course, who(account), { address: '武汉市青山区厂前街道工人大道', reSignFlag: 0, signInPic })
    })
    // With `failing` 2, the first two accounts miss question 0 and get 67 on a paper of three,
    // below the pass mark. Without a paper there are no marks and no exam is handed in.
    const marks = paper?.questions.map((_, question) => question > 0 || nth >= failing)
    if (marks) clock.during(course.trainingEndTime, () => handIn(course, who(account), marks, 180 + 17 * nth))
  }
  return course
}

seed(() => {
  const regulars = '1002 1004 1005 1007'
  // The name has to be cleared along with the id, because `addCourse` has already filled it in
  // from the default lecturer.
  const lockOut = { status: 3, signInType: 1, lecturerId: null, lecturerName: null }
  attend(plan('能量锁定操作', '检修前停电、上锁、挂牌和验证的步骤。', at(-29, '14:00'), lockOut), regulars)

  const gasCourse = plan('煤气区域安全', '煤气的危害、报警仪的使用和中毒急救。', at(-20, '14:00'), {
    ...exam(0),
    status: 3,
    trainingType: '10',
    examNumber: 3,
    examStartTime: at(-20, '15:00'),
    trainingFile: `${gas},${handout}`,
    scenePic: picture('煤气培训现场', '煤气区域安全培训'),
  })
  attend(gasCourse, `1021 1022 ${regulars} 1023 1024 1025 1026 1027 1028`, 2)
  // Ratings alternate 4, 3, 4, 3. Each is assigned into a fresh object, which leaves the shared
  // questions unchanged.
  const effectRecord = questions.map((question, nth) => Object.assign({ rating: 4 - (nth % 2) }, question))
  evaluations.add({ trainingRecordId: gasCourse.id, effectRecord }, '1004')

  const dumper = { ...exam(2), status: 3, trainingType: '3', trainingLevel: '3' }
  attend(plan('翻车机操作', '翻车机的联锁、操作顺序和异常处理。', at(-12, '09:00'), dumper), '1005 1022')

  // nobody has closed it, and 周建国 can still make up for his sign-in
  const heat = plan('高温熔融金属安全', '铁水、钢水的吊运和防喷溅。', at(-1, '09:00'), { status: 2, signInType: 1 })
  // One person is only booked and the other attends, which leaves one sign-in open.
  attend(book(heat, '1002'), '1005')

  // sign-in is open for both, at whatever hour the server starts
  const open = () => ({ signInEndTime: inHours(11), trainingEndTime: inHours(12) })
  // The start is half an hour away, so sign-in opened half an hour ago, and the exam start is set
  // back to match.
  plan('动火作业监护人培训', '动火分级、气体分析和监护人的职责。', inHours(0.5), {
    ...open(),
    ...exam(0),
    trainingType: '10',
    drillPepole: 40,
    examStartTime: inHours(-0.5),
    trainingFile: `${gas},${handout}`,
  })
  const daily = { ...open(), status: 2, signInType: 1, locationFlag: 1, trainingLevel: '4' }
  book(plan('班前安全学习', '本周的事故案例和当班的风险。', inHours(-0.5), daily), '1002 1005')

  // The lecturer's name is given as well as the id, since the default lecturer's name would
  // otherwise stay.
  const leaders = {
    trainingType: '6',
    trainingLevel: '1',
    leaders: '陈立新',
    lecturerId: '1003',
    lecturerName: '陈立新',
  }
  book(plan('厂长安全课', '全员安全生产责任制。', at(3, '09:00'), leaders), '1002 1004')
  book(plan('空气呼吸器实操', '正压式空气呼吸器的检查和佩戴。', at(5, '14:00'), { drillPepole: 2 }), '1004 1005')

  // Runs for a year, from 30 days ago to 335 days ahead, with no sign-in window; the end time
  // replaces the usual two hours.
  plan('外来人员入厂安全教育', '进入厂区之前须看完视频和文件，并通过考试。', at(-30), {
    ...exam(1),
    status: 2,
    trainingType: '1',
    trainingLevel: '1',
    trainingForm: '在线自学',
    trainingLocation: '线上',
    trainingEndTime: at(335, '18:00'),
    signInStartTime: null,
    signInEndTime: null,
    trainingFile: [entry, gas, handout, routes].join(','),
  })
})
