import { idOf } from '../../sandbox/core/ids'
import { expect, test, top } from '../support/app'
import { said, submit } from '../support/form'
import { changeResults, expectNullsBorne, type Stop } from '../support/nulls'
import { coursePage } from '../support/training'

/** A list, and the record of its first row. */
const listed = (...addresses: string[]) => addresses.flatMap((address): Stop[] => [[address], [address, 0]])
const alone = (...addresses: string[]) => addresses.map((address): Stop => [address])
const tasks = (...rows: number[]) => rows.map((row): Stop => ['/pages/activity/myWaitProcess', row])
const permit = (page: string, seed: string): Stop => [`${page}?id=${idOf(`permit ${seed}`)}`]

const course = (...pages: string[]) => pages.map((page): Stop => [coursePage(page, '煤气区域安全')])

const tours: [what: string, username: string, stops: Stop[]][] = [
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
  [
    'hidden troubles',
    '1001',
    [
      ...listed('/pages/activity/processHisList', '/pages/hiddentrouble/hiddentrouble', '/pages/draftBox/draftList'),
      ...listed('/pages/activity/myApplyProcessList', '/pages/checkTask/SafeProvementList'),
      ...alone('/pages/report/hiddentroubleReport', '/pages/checkTask/checkTaskSubmission'),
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
  ['tasks', '1003', [['/pages/activity/myWaitProcess'], ...tasks(0, 1, 2, 3, 5, 7, 9)]],
  ['tasks of permits', '1004', tasks(8, 9)],
  ['confirmations of measures', '1005', tasks(9)],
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
    'lock-out',
    '1002',
    [
      ...alone('/pages/energyLocking/energyLocking'),
      ...listed('/pages/el/dataBoard', '/pages/el/dataBoard?dataType=trialRun', '/pages/el/maintenanceTaskList'),
      ...listed('/pages/el/allowUnlockList', '/pages/el/shiftChangeList', '/pages/el/historyTasks'),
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
]

for (const [what, username, stops] of tours) {
  test(`null breaks no page and is never drawn: ${what}`, ({ app }) => expectNullsBorne(app, username, stops))
}

test('a draft whose record comes as null is no blank form, and is not saved', async ({ app }) => {
  const page = await app.visit('1001')
  await page.route(/[?&]id=7$/, (route) => route.fulfill({ json: { success: true, code: 200, result: null } }))
  const written: string[] = []
  page.on('request', (request) => request.method() === 'POST' && written.push(request.url()))
  for (const form of ['checkTask/checkTaskSubmission', 'supervise/superviseSubmission']) {
    await page.goto(`${app.origin}/?${form}#/pages/${form}?tid=7`)
    await expect(top(page).getByText('暂无相关数据')).toBeVisible()
    await top(page).getByRole('button', { name: '暂存' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: '保存', exact: true }).click()
    await said(page, '未查询到该数据')
  }
  expect(written).toEqual([])
})

test('a permit keeps its form without a kind, and says so when the states of its steps turn null', async ({ app }) => {
  const page = await app.visit('1002')
  await changeResults(page, '/queryById', (record) => ({ ...record, dwWorkType: null }))
  await page.goto(`${app.origin}/#${permit('/subPages/specialWork/fireDetail', 'fire tx approved')[0]}`)
  await expect(top(page).getByText('动火方式')).toBeVisible()
  await expect(top(page).locator('.strip .done').first()).toBeVisible()

  await changeResults(page, '/statusRecord/', () => null)
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(top(page).getByText('获取作业状态失败').first()).toBeVisible()
})

test('a stored null goes back as null', async ({ app }) => {
  const page = await app.visit('1001')
  await changeResults(page, '/getUserInfoById', (person) => ({ ...person, age: null, home: null }))
  await page.goto(`${app.origin}/#/pages/user/personalEdit`)
  await expect(top(page).getByRole('textbox', { name: '籍' })).toBeVisible()
  const sent = page.waitForRequest('**/userNameEdit')
  await submit(page)
  expect((await sent).postDataJSON()).toMatchObject({ age: null, home: null })
})
