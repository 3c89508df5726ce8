/*
 * Feeds the app records whose values are null and checks that pages still work, that the word null
 * is not drawn, and that nothing is lost or invented on saving. The broad tests hand lists of
 * stops to `tourWithNulls` and expect an empty list of findings. The narrower ones change the
 * answers first, through the sandbox or the page, and then open the form, since a page already
 * drawn keeps its old data. Where a form is sent, `bodyTo` starts listening before the tap and the
 * body is compared with `nullsOf`.
 */
import { bodyTo, changeResult, expect, test, top, type App } from '../support/app'
import { said, tab, tap } from '../support/form'
import { tourWithNulls } from '../support/nulls'
import { openTask } from '../support/permit'
import { startTour } from '../support/tour'
import { permit, tours } from '../support/stops'

for (const [what, username, stops] of tours) {
  test(`null breaks no page and is never drawn: ${what}`, async ({ app }) => {
    expect(await tourWithNulls(app, username, stops)).toEqual([])
  })
}

/** Tasks by their `kind`. Of forms that one component draws, one or two stand for all. */
const taskTours: [what: string, kinds: string[], pastMeasures?: true][] = [
  ['hidden troubles and supervision', ['task1003 rectify', 'task1003 accept', 'hazardP2 chief', 'hazardP2 confirm']],
  ['quality', ['quality1001 report', 'quality1001 plan', 'quality1001 rectify', 'quality1001 accept']],
  ['permits', ['fire', 'gas', 'process_dhzy measure_confirm']],
  ['special work', ['fireForm', 'limitForm'], true],
  ['reports and online forms', ['zeroAccidentForm', 'violateReportForm', 'detail', 'flowedit']],
  ['plans', ['dailyPlanForecast', 'planForm', 'ConstructionSafetyPermitApplyForm', 'constructionSafetyEntryApproval']],
]

for (const [what, kinds, pastMeasures] of taskTours) {
  test(`null breaks no task and is never drawn: ${what}`, async ({ app }) => {
    const tasks = app.sandbox.sampleTasks({ pastMeasures }).filter(({ kind }) => kinds.includes(kind))
    // Guards the filter: a misspelt or vanished kind would otherwise drop out silently and the
    // tour would pass without visiting it.
    expect(tasks).toHaveLength(kinds.length)
    const found: string[] = []
    // The set yields each user once, so tasks of the same user share one tour. Findings are
    // gathered over all users before the check, and one failure shows them together.
    for (const username of new Set(tasks.map((task) => task.username))) {
      const own = tasks.filter((task) => task.username === username)
      found.push(...(await tourWithNulls(app, username, own)))
    }
    expect(found).toEqual([])
  })
}

test('a draft whose record comes as null is no blank form, and is not saved', async ({ app }) => {
  const page = await app.visit('1001')
  // The pattern needs `?` or `&` right before `id`, so `tid=7` in a page address does not match.
  // The answer reports success and still holds no record.
  await page.route(/[?&]id=7$/, (route) => route.fulfill({ json: { success: true, code: 200, result: null } }))
  const written: string[] = []
  // Records each POST, whatever its address, from before the first form until the end; a single
  // one fails the test.
  page.on('request', (request) => request.method() === 'POST' && written.push(request.url()))
  for (const form of ['checkTask/checkTaskSubmission', 'supervise/superviseSubmission']) {
    // The query differs per form, which makes the browser load a new document. A change of the
    // hash alone would keep the running app and its state.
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
  await changeResult(page, /\/queryById/, (record) => ({ ...record, dwWorkType: null }))
  await page.goto(`${app.origin}/#${permit('/subPages/specialWork/fireDetail', 'fire tx approved')[0]}`)
  await expect(top(page).getByText('动火方式')).toBeVisible()
  await expect(top(page).locator('.strip .done').first()).toBeVisible()

  await changeResult(page, /\/statusRecord\//, () => null)
  // The page stays open, so it has to be told to ask again. The event imitates a return to the
  // app, and the steps were seen drawn before, so the failure shown is a new one.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(top(page).getByText('获取作业状态失败').first()).toBeVisible()
})

/** Lets these columns be null in every record that has them, or in those that `where` picks. */
function nullIn(app: App, columns: string[], where = (_record: any) => true) {
  // Works on a copy made through JSON, so the record passed in is left as it was.
  app.sandbox.changeResults((result) =>
    JSON.parse(JSON.stringify(result), function (key, value) {
      // The reviver is a plain function because `this` is then the object that holds the key,
      // which is what `where` judges. Returning null keeps the column; undefined would remove it.
      return columns.includes(key) && where(this) ? null : value
    }),
  )
}

/**
 * For example, `['age', 'home']` gives `{ age: null, home: null }`.
 */
const nullsOf = (columns: string[]) => Object.fromEntries(columns.map((column) => [column, null]))

/** Editors, the columns that their record lacks, where they send it, and the taps that do so. */
const editors: [what: string, username: string, address: string, columns: string[], to: string, taps: string[]][] = [
  ['a profile', '1001', '/pages/user/personalEdit', ['age', 'home', 'sex', 'joinTime'], '/userNameEdit', ['提交']],
  [
    'a coal-gas permit',
    '1002',
    permit('/subPages/specialWork/gasAddEdit', 'gas tx written')[0],
    ['gasClean', 'skipProcess'],
    '/editRecord',
    ['提交', '确定'],
  ],
]

for (const [what, username, address, columns, to, taps] of editors) {
  test(`a stored null goes back as null: ${what}`, async ({ app }) => {
    // The columns are emptied before the tour starts, so the editor is filled from nulls.
    nullIn(app, columns)
    const tour = await startTour(app, username)
    await tour.go(address)
    const sent = bodyTo(tour.page, to)
    for (const name of taps) await tap(tour.page, name)
    // The match demands a real null: a column that is missing, or sent as an empty text or 0,
    // fails. Other columns of the body are not looked at.
    expect(await sent).toMatchObject(nullsOf(columns))
  })
}

test('of a hidden trouble’s causes, those that nobody wrote go back as null', async ({ app }) => {
  const page = await openTask(app, '1011', '空压机房噪声超标未设警示', '/pages/activity/myTaskDetail')
  await tab(page, '隐患信息')
  await tap(page, '填写隐患原因')
  await page.getByRole('textbox', { name: '隐患根本原因分析：' }).fill('未评估噪声')
  const sent = bodyTo(page, '/hiddenTroubleManageInf/edit')
  await tap(page.getByRole('dialog'), '提交')
  // One of four causes is filled in; the three untouched ones must not turn into empty texts.
  expect(await sent).toMatchObject({
    troubleReason2: '未评估噪声',
    ...nullsOf(['troubleReason', 'ycOperation', 'ycOperation2']),
  })
})

test('a department without a name hides no other from the picker or its search', async ({ app }) => {
  // The condition still sees the original name, as each key is visited before it is replaced. Just
  // this one department loses its name.
  nullIn(app, ['departName'], ({ departName }) => departName === '炼铁厂')
  const page = await app.open('/pages/component/chooseDepart?type=2', '1001')
  await top(page).getByRole('switch', { name: '选择所有部门' }).click()
  await top(page).getByPlaceholder('输入搜索的关键词').fill('车间')
  await tap(page, '搜索')
  // the first lies below the nameless one
  for (const name of ['高炉车间', '转炉车间']) await expect(top(page).getByRole('radio', { name })).toBeVisible()
  await expect(top(page)).not.toContainText('null')
})

test('a quality acceptance is not offered while its record comes as null', async ({ app }) => {
  const { username, row } = app.sandbox.sampleTasks().find(({ kind }) => kind === 'quality1001 accept')!
  const tour = await startTour(app, username)
  const addresses = [
    `/pages/quality/myTaskDetail?entity=${encodeURIComponent(JSON.stringify(row))}`,
    `/pages/quality/myTaskHandle?taskId=${row.taskId}&businessKey=${row.businessKey}`,
  ]
  for (const address of addresses) {
    // Without a function, the change of the previous round is dropped, so the second address also
    // starts with its record present.
    app.sandbox.changeResults()
    // Shows first that the verdict and the submit button do appear with a record; their absence
    // later would prove little otherwise. The `s` flag lets the dot run across line breaks.
    expect(await tour.go(address)).toMatch(/验收结论.*确认提交/s)
    app.sandbox.changeResults((result, path) => (path.endsWith('/getInfoById') ? null : result))
    const words = await tour.go(address)
    expect(words).toContain('暂无相关数据')
    expect(words).not.toContain('确认提交')
  }
})
