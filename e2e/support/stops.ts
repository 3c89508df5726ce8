/*
 * Lists the pages to visit as data: each tour has a label, the username to visit as, and its stops
 * in order. The helpers only build stops and touch no page. `listed` gives two stops for each
 * address, the list itself and then row 0 of it, while the others give one. Many addresses carry
 * an id that `idOf` works out from the same words as a sandbox seed: the special check and the
 * safety meeting in the checks tour are found by their seeded titles, so changing a title there
 * means changing it here too.
 */
import { idOf } from '../../sandbox/core/ids'
import { TO_DO } from './tour'
import { coursePage } from './training'

/** A page by its address, or the page behind one of its rows: the row by its position, or by words that it shows. */
export type Stop = [address: string, row?: string | number]

/** A list, and the record of its first row. */
const listed = (...addresses: string[]) => addresses.flatMap((address): Stop[] => [[address], [address, 0]])
/**
 * One stop for each address, with no row to open: two addresses give two stops of one element. The
 * return type is written out because an array literal would otherwise be inferred as string[] and
 * not fit the tuple. A row of 0 means the first row, so code that asks whether a stop has a row
 * must compare with undefined and not test for truth. A page may come both ways: the certificate
 * page is opened by itself and also through the row that shows 急救员.
 */
const alone = (...addresses: string[]) => addresses.map((address): Stop => [address])
const course = (...pages: string[]) => pages.map((page): Stop => [coursePage(page, '煤气区域安全')])
/**
 * The words must match those under which the permit was seeded, letter for letter, because the id
 * is worked out from them with the word permit in front: 'fire tx approved' asks for the id of
 * 'permit fire tx approved'. The page must come without a query of its own, since '?id=' is
 * appended to it as it stands. `Tour.go` then sees that question mark and joins its visit number
 * with '&'.
 */
export const permit = (page: string, seed: string): Stop => [`${page}?id=${idOf(`permit ${seed}`)}`]

/** Stops in every area, each tour as somebody who finds something there. */
export const tours: [what: string, username: string, stops: Stop[]][] = [
  [
    'hidden troubles',
    '1001',
    [
      ...listed('/pages/activity/processHisList', '/pages/hiddentrouble/hiddentrouble', '/pages/draftBox/draftList'),
      ...listed('/pages/activity/myApplyProcessList', '/pages/checkTask/SafeProvementList'),
      ...alone('/pages/report/hiddentroubleReport', '/pages/checkTask/checkTaskSubmission', TO_DO),
    ],
  ],
  [
    'checks',
    '1002',
    [
      ...listed('/pages/checkTask/checkTaskList'),
      ...listed('/pages/customCheckTask/checkTaskList'),
      ...listed('/pages/checkTask/checkRecordList?placeEquipmentId=200101'),
      ...alone('/pages/checkTask/scanCodeTask?id=200101', '/pages/checkTask/scanCodeTaskDetail?id=200101'),
      ...alone('/pages/checkTask/checkTaskDetailLearning?id=200101', '/pages/checkTask/HiddenCheckStatisticsList'),
      ...alone('/pages/checkTask/scanCodeMajorHazard?hazardNumber=MH-001', '/pages/checkTask/myCheckEquipmentList'),
      ...alone(`/pages/checkTask/safeMeetingDetail?id=${idOf('炼铁厂安全生产月度例会')}`),
      ...alone(`/pages/customCheckTask/specialCheckDetail?id=${idOf('重大危险源季度专项检查')}`),
    ],
  ],
  [
    'supervision and quality',
    '1001',
    [
      ...listed('/pages/supervise/superviseList', '/pages/quality/qualityList', '/pages/quality/checkTasksList'),
      ...listed('/pages/accident/zeroAccidentList'),
      ...alone('/pages/supervise/superviseSubmission', '/pages/quality/myApplyVacation/myApplyVacation'),
    ],
  ],
  [
    'permits',
    '1002',
    [
      ...listed('/pages/dangerWork/fireLicenseList', '/pages/dangerWork/gasLicenseList'),
      permit('/subPages/specialWork/fireDetail', 'fire tx approved'),
      permit('/subPages/specialWork/limitDetail', 'limit tx approved'),
      permit('/subPages/specialWork/limitAddEdit', 'limit tx written'),
      permit('/subPages/specialWork/gasAddEdit', 'gas tx written'),
      permit('/subPages/dangerWorkPermit/highPermit', 'high kb written'),
      permit('/pages/applyform/fire', 'fire kb approved'),
    ],
  ],
  [
    'people and pickers',
    '1001',
    [
      ...listed('/pages/annotation/noticeList'),
      ['/pages/user/certificate', '急救员'],
      ...alone('/pages/user/certificate', '/pages/user/safePromise', '/pages/check/onlineForm/onlineForm'),
      ...alone('/pages/index/index', '/pages/index/index?pageCur=people', '/pages/user/personalEdit'),
      ...alone('/pages/user/userAdditionalFiles', '/pages/user/departModal', '/pages/user/userDetail'),
      ...alone('/pages/component/chooseUser', '/pages/component/chooseUserBatch', '/pages/component/chooseDepart'),
    ],
  ],
  [
    'lock-out',
    '1002',
    [
      ...alone('/pages/energyLocking/energyLocking'),
      ...listed('/pages/el/dataBoard', '/pages/el/dataBoard?dataType=trialRun', '/pages/el/maintenanceTaskList'),
      ...listed('/pages/el/allowUnlockList', '/pages/el/startUnlockList', '/pages/el/lockingPointLockedList'),
      ...listed('/pages/el/mechanicalEnergyUnlockList', '/pages/el/historyTasks', '/pages/el/shiftChangeList'),
      ...listed('/pages/el/trialRun/trialRunApplicationList', '/pages/el/trialRun/trialRunConfirmList'),
      ...listed('/pages/el/trialRun/trialRunUnlockList'),
      ['/pages/el/completedList', 0],
    ],
  ],
  [
    'daily plans',
    '1007',
    [
      ...listed('/pages/dailyPlan/listBegin', '/pages/dailyPlan/mySignList'),
      ...alone(
        '/pages/dailyPlan/listView',
        '/pages/dailyPlan/listForecast',
        '/pages/dailyPlan/modules/planForm/planForm',
      ),
    ],
  ],
  ['the duty staff of daily plans', '1005', listed('/pages/dailyPlan/list', '/pages/dailyPlan/historyList')],
  [
    'emergency and construction',
    '1003',
    [
      ...listed('/pages/emengency/emengencyList', '/pages/emengency/emengencyPlanList'),
      ...listed('/pages/emengency/drillPlanList', '/pages/emengency/emengencyDrillPlanList'),
      ...listed('/pages/emengency/organizationList'),
      ...alone('/pages/emengency/emengencyOperationList', '/pages/emengency/emengencyPlaceList?id=1003'),
      [`/pages/emengency/emengencySubmission?id=${idOf('supplies 0')}`],
      [`/pages/emengency/emengencyDetail?drillPlanId=${idOf('drill 0')}`],
      ['/pages/co/TcoSafetyEducationSignH5?safetyEducationId=7001'],
      ['/pages/co/ConstructionSafetyPermitDetail?permitId=7101'],
    ],
  ],
  [
    'isolation',
    '1002',
    [
      ...listed('/pages/energyLocking/unlockedConfirmList', '/pages/energyLocking/dataBoard'),
      ...listed('/pages/energyLocking/overhaulTasksList', '/pages/energyLocking/equipmentList'),
    ],
  ],
  [
    'a trainee’s courses',
    '1002',
    [
      ...listed(
        '/pages/training/trainingList',
        '/pages/training/myAppointmentRecord',
        '/pages/training/LawStandardList',
      ),
      ...alone('/pages/training/myTrainingRecord', '/pages/training/myExamRecord'),
      ...course('trainingStudent', 'trainingExam', 'evaluation', 'joinTraining', 'courseVideo'),
    ],
  ],
  [
    'an organiser’s courses',
    '1006',
    [...listed('/pages/training/myCourseRecord'), ...course('trainingUpdate', 'trainingUploadPic')],
  ],
]
