import type { ProjectJoined, TrainingTaken } from '@/areas/persons/records'
import { onPublic } from '../../core/answers'
import { at } from '../../core/clock'
import { idOf } from '../../core/ids'
import { people } from '../../core/plant'
import { cut, records } from '../../core/records'

interface Of {
  /** Whose it is, by account. */
  of: string
}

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
        signStatus_dictText: '是',
        passStatus_dictText: nth ? '否' : '是',
        score: nth ? null : 92,
      })),
    ),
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
  const username = people.get(id)?.username
  return rows.filter(({ of }) => of === username)
}

onPublic('POST /customSys/user/id2Info', ({ body }) => ({ records: ofPerson(trainings.rows, body.id) }))
onPublic('GET /om/contract/listUserProject', ({ query }) => ({ records: ofPerson(projects.rows, query.mainId) }))
onPublic('GET /sys/userInfo/getUserTrainingRecordPage', (call) =>
  cut(ofPerson(trainings.rows, call.query.userId), call),
)
onPublic('GET /sys/userInfo/getProjectPage', (call) => cut(ofPerson(projects.rows, call.query.userId), call))
