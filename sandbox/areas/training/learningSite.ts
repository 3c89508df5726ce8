/*
 * Serves the learning pages under one root: the exam, the explanation of an attempt and a user's
 * exam records. The entry page moves the address after "#" into a real one, and `screenAt` then
 * picks the screen and finds the user from the token in the query. An exam in progress lives
 * wholly in its links, as the letters chosen and the starting time. Nothing is stored until the
 * page after the last question hands the paper in.
 */
import type { User } from '@/service/records'
import { findSession } from '../../core/accounts'
import { now } from '../../core/clock'
import { escape, page, playSite } from '../../outside'
import { courses } from './courses'
import { attempts, handIn, PASS_MARK, whyNoExam } from './exams'
import { papers } from './papers'

/** The e-learning site's stand-in. Every question is a page of its own, so an exam fills the browser's history. */

const ROOT = '/learning'

/** A browser keeps what follows "#" to itself, so the entry page turns that into an address that reaches the server. */
const entry = `<script>
  const [path, query] = location.hash.slice(1).split('?')
  const given = new URLSearchParams(query)
  const target = new URL('${ROOT}' + (given.get('page') || path || '/pages/index/index'), location.origin)
  for (const [key, value] of given) if (key !== 'page') target.searchParams.set(key, value)
  location.replace(target)
</script>`

type Query = Record<string, string>
type Screen = [title: string, body: string]

/**
 * The query is encoded first and the finished address escaped after that, because its "&" stands
 * inside an attribute.
 */
const link = (text: string, path: string, query: Query) =>
  `<a href="${escape(`${ROOT}${path}?${new URLSearchParams(query)}`)}">${escape(text)}</a>`

function exam(query: Query, user: User): Screen {
  const course = courses.rows.find((one) => one.tempPeriodId === query.periodId && one.testPaperId === query.id)
  const paper = papers.find(({ id }) => id === query.id)
  if (!course || !paper || query.examType !== '2') return ['考试不存在', '']
  // Asked again on each page of the exam, so an exam whose time runs out midway stops at the next
  // question.
  const why = whyNoExam(course, user)
  if (why) return ['不能考试', `<p>${why}</p>`]
  // Carries the whole query along, since each page needs the token, the course and the paper
  // again.
  const next = (text: string, more: Query) => link(text, '/pages/exam/startExam', { ...query, ...more })

  // one letter for each answer so far
  const { answers, began } = query
  // An empty string means that the exam has begun with nothing answered; only an absent value
  // shows the rules.
  if (answers === undefined) {
    const rules = `<p>共 ${paper.questions.length} 题，${PASS_MARK} 分合格。</p>`
    return [paper.examName, rules + next('开始考试', { answers: '', began: String(now().getTime()) })]
  }
  // The right choice alternates by position, so a paper of three questions is answered right by
  // "ABA".
  const rightLetter = (at: number) => (at % 2 ? 'B' : 'A')
  // The number of letters is the index of the next question: "AB" leads to the third. Past the
  // last one there is no question, and the marking below runs.
  const question = paper.questions[answers.length]
  if (question) {
    const [text, right, wrong] = question
    const choices = ['A', 'B'].map((letter) =>
      next(`${letter}. ${letter === rightLetter(answers.length) ? right : wrong}`, { answers: answers + letter }),
    )
    return [`第 ${answers.length + 1} 题`, `<p>${text}</p>${choices.join('')}`]
  }
  const marks = paper.questions.map((_, at) => answers[at] === rightLetter(at))
  // Time taken is in whole seconds, rounded up: 61.2 seconds count as 62.
  const { id, score } = handIn(course, user, marks, Math.ceil((now().getTime() - Number(began)) / 1000))
  const result = `<p>${score} 分，${score >= PASS_MARK ? '合格' : '不合格'}</p>`
  return ['考试结果', result + link('查看解析', '/pages/exam/explain', { recordId: id })]
}

function explanation({ recordId = '' }: Query): Screen {
  const attempt = attempts.get(recordId)
  if (!attempt) return ['记录不存在', '']
  const { questions } = papers.find(({ id }) => id === attempt.examId)!
  // Marks were stored in the order of the paper, so they are matched to its questions by position.
  const lines = questions.map(
    ([text, right], at) => `<p>${attempt.marks[at] ? '✓' : '✗'} ${text}<br>答案：${right}</p>`,
  )
  return ['答案解析', `<p>${attempt.examName}，${attempt.score} 分</p>${lines.join('')}`]
}

function examRecords({ username }: User): Screen {
  const links = attempts.rows
    .filter(({ createBy }) => createBy === username)
    .map(({ id, examName, score }) => link(`${examName} ${score} 分`, '/pages/exam/explain', { recordId: id }))
  return ['考试记录', links.join('') || '<p>暂无考试记录</p>']
}

function screenAt(path: string, query: Query): Screen {
  // Has to come before the session check: what the entry page was given is still behind "#", so
  // the server sees no token yet.
  if (path === '/') return ['在线学习', entry]
  if (path === '/pages/exam/explain') return explanation(query)
  const user = query.src === 'korvane' && findSession(query.token ?? '')
  if (!user) return ['请先登录', '<p>登录信息无效，请从应用重新进入。</p>']
  if (path === '/pages/exam/startExam') return exam(query, user)
  if (path === '/package/account/exam/record') return examRecords(user)
  return ['在线学习', `<p>${escape(user.realname)}，您好</p>${link('考试记录', '/package/account/exam/record', query)}`]
}

// The root is cut off, so "/learning/" arrives as "/".
playSite(ROOT, (url, response) =>
  page(response, ...screenAt(url.pathname.slice(ROOT.length), Object.fromEntries(url.searchParams))),
)
