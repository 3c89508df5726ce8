/*
 * Draws training certificates as SVG pictures and registers one report for each of two course
 * types. A report is asked for by the id of a student's record, from which the course is reached,
 * and nothing is drawn unless the type fits and the student has passed.
 */
import { escape } from '../../outside'
import { playReport } from '../../reportServer'
import { courses, students } from './courses'

/** Draws the certificate of a student who passed a course of this type. */
const certificate = (trainingType: string, heading: string) => (mainId: string) => {
  const student = students.get(mainId)
  const course = student && courses.get(student.trainingRecordId)
  // An unknown student leaves `course` undefined too, so this one test covers both lookups.
  if (!course || course.trainingType !== trainingType || student.passStatus !== '1') return undefined
  // The lines stand 70 apart from y 270, so the sixth is at 620. They hold entered text and are
  // escaped; the heading is a literal from the calls below.
  const lines = [
    `姓名：${student.realName}`,
    `单位：${student.departName ?? ''}`,
    `课程：${course.trainingTitle}`,
    `成绩：${student.score} 分`,
    `编号：${course.number}`,
    `日期：${course.trainingEndTime.slice(0, 10)}`,
  ].map((line, at) => `<text x="70" y="${270 + 70 * at}" font-size="28">${escape(line)}</text>`)
  return (
    '<svg xmlns="http://www.w3.org/2000/svg" width="600" height="840" viewBox="0 0 600 840" font-family="serif">' +
    '<path fill="#fffdf6" d="M0 0h600v840H0z"/><path fill="none" stroke="#a15400" stroke-width="6" d="M24 24h552v792H24z"/>' +
    `<text x="300" y="150" font-size="42" fill="#a15400" text-anchor="middle">${heading}</text>${lines.join('')}` +
    '<circle cx="460" cy="720" r="64" fill="none" stroke="#c62828" stroke-width="4"/>' +
    '<text x="460" y="729" font-size="24" fill="#c62828" text-anchor="middle">培训合格</text></svg>'
  )
}

playReport('dangerousWorkCertificate', {
  file: '危险作业人员合格证.cpt',
  image: certificate('10', '危险作业人员合格证'),
})
playReport('carDumperCertificate', {
  file: '翻车机操作合格证.cpt',
  ref: '7d1c02aa-5b3e-4f6a-9c41-2e8b6d90f317.cpt',
  image: certificate('3', '翻车机操作合格证'),
})
