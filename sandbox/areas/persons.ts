/*
 * Answers three requests about a person's trainings, certificates and projects from small seeded
 * lists. The rows are keyed by account, while the requests bring a user id, so ofPerson looks up
 * the account first and filters by it afterwards.
 */
import type { Certificate, ProjectJoined, TrainingTaken } from '@/areas/persons/records'
import { free } from '../core/answers'
import { at } from '../core/clock'
import { picture } from '../core/files'
import { idOf } from '../core/ids'
import { people } from '../core/plant'
import { records } from '../core/records'

interface Of {
  /** Whose it is, by account. */
  of: string
}

/**
 * Two trainings for each of four accounts. The first (nth 0) lies 20 days back, is passed and
 * names a lecturer; the second lies 20 + 9 = 29 days back, has no exam yet and null for the
 * lecturer.
 */
const trainings = records<TrainingTaken & Of>({
  seed: () =>
    ['1002', '1004', '1005', '1007'].flatMap((of) =>
      ['煤气区域安全', '能量锁定操作'].map((trainingTitle, nth) => ({
        id: idOf(`training ${nth} of ${of}`),
        of,
        trainingTitle,
        trainingStuRecordStatus: nth ? '未考试' : '合格',
        lecturerName: nth ? null : '孙丽',
        trainingStartTime: at(-20 - 9 * nth, '14:00'),
        trainingEndTime: at(-20 - 9 * nth, '16:00'),
        trainingType_dictText: '日常培训',
        trainingLevel_dictText: '厂级',
      })),
    ),
})

/**
 * The work item is part of the id, which keeps the two certificates of '1004' apart.
 */
const certificate = (of: string, workItem: string, status: number): Certificate & Of => ({
  id: idOf(`certificate ${workItem} of ${of}`),
  of,
  workItem,
  status,
  frontPic: picture('certificate', '特种作业操作证', ['#0b8062', '#12453a']),
})
const certificates = records<Certificate & Of>({
  seed: () => [
    certificate('1002', '高处作业', 1),
    certificate('1004', '低压电工作业', 1),
    certificate('1004', '高压电工作业', 3),
    certificate('1005', '焊接与热切割作业', 2),
    certificate('1007', '焊接与热切割作业', 1),
  ],
})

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
  // An unknown id leaves username undefined, which equals no row's account, so the answer is an
  // empty list and not an error.
  const username = people.get(id)?.username
  return rows.filter(({ of }) => of === username)
}

// Trainings and projects go out wrapped in records, certificates as a bare list.
free('POST /customSys/user/id2Info', ({ body }) => ({ records: ofPerson(trainings.rows, body.id) }))
free('GET /ce/specialOperationCert/listByOneUserId', ({ query }) => ofPerson(certificates.rows, query.userId))
free('GET /om/contract/listUserProject', ({ query }) => ({ records: ofPerson(projects.rows, query.mainId) }))
