import type { PersonQuery, ProjectJoined, TrainingTaken } from '@/areas/persons/records'
import { accountOf } from '../../core/accounts'
import { onPublic, reply, type Call } from '../../core/answers'
import { readFile } from '../../core/files'
import { idOf } from '../../core/ids'
import { people, type Person } from '../../core/plant'
import { cut, records } from '../../core/records'
import { refuse } from '../../core/refusal'
import { courses, students } from '../training/courses'
import { studentRow } from '../training/students'

interface Of {
  /** Whose it is, by account. */
  of: string
}

const projects = records<ProjectJoined & Of>({
  seed: () => [
    {
      id: idOf('project 1'),
      of: '1007',
      projectName: '2号高炉热风炉检修',
      contractName: '热风炉区域检修服务',
      contractCode: 'HT-2026-018',
      ownerUnitNameTxt: '炼铁厂',
      companyFlag: '是',
      factoryFlag: '否',
      classFlag: '',
    },
  ],
})

/** What belongs to the person with an id. */
const ofPerson = <T extends Of>(rows: T[], id = '') => {
  const username = people.get(id)?.username
  return rows.filter(({ of }) => of === username)
}

/** The courses that these people took part in, the latest first. A booking alone is no training. */
const trainingsOf = (ids: (string | undefined)[]) =>
  students.rows
    .filter(({ userId, signStatus, score }) => ids.includes(userId) && (signStatus || score !== null))
    .map((student): TrainingTaken => {
      const results: Record<string, string> = { 1: '合格', 0: '不合格' }
      const noResult = courses.need(student.trainingRecordId).testPaperId ? '未考试' : '无需考试'
      const trainingStuRecordStatus = results[String(student.passStatus)] ?? noResult
      return Object.assign(studentRow(student), { trainingStuRecordStatus })
    })
    .sort((one, other) => (other.trainingStartTime ?? '').localeCompare(one.trainingStartTime ?? ''))

/** These addresses take the page in their body. */
const paged = (rows: TrainingTaken[], { pageNo = 1, pageSize = 100 }: Partial<PersonQuery> = {}) =>
  cut(rows, { query: { pageNo: String(pageNo), pageSize: String(pageSize) } } as unknown as Call)

onPublic('POST /customSys/user/id2Info', ({ body }) => paged(trainingsOf([body.id]), body))

// a name finds all who bear it, even where an id is given beside it
onPublic('POST /customSys/user/name2Info', ({ body }) => {
  const { id, realname, username, identifyCode } = body
  const fits = (one: Person) =>
    realname || username || identifyCode
      ? (!realname || one.realname === realname) &&
        (!username || [accountOf(one), one.phone].includes(username)) &&
        (!identifyCode || one.identifyCode === identifyCode)
      : one.id === id
  const found = people.rows.filter(fits)
  if (!found.length) refuse('未找到该用户')
  return paged(trainingsOf(found.map((one) => one.id)), body)
})

/** No faces are compared here: a person is found by the very photo that they gave for their face identification. */
onPublic('POST /customSys/user/face2Info', async ({ file }) => {
  const photo = Buffer.from((await file?.arrayBuffer()) ?? refuse('未检测到人脸，请重新拍摄'))
  const found = people.rows.find(({ identifyAvatar }) => {
    const known = readFile(identifyAvatar ?? '')
    return known && photo.equals(known.bytes)
  })
  return reply('识别成功', paged(trainingsOf([found?.id ?? refuse('未匹配到人员')])))
})

onPublic('GET /om/contract/listUserProject', (call) => cut(ofPerson(projects.rows, call.query.mainId), call))
onPublic('GET /sys/userInfo/getUserTrainingRecordPage', (call) => cut(trainingsOf([call.query.userId]), call))
onPublic('GET /sys/userInfo/getProjectPage', (call) => cut(ofPerson(projects.rows, call.query.userId), call))
