/*
 * Follows the ways into the app's pages (tiles, the to-do list, scanner codes) and checks that a
 * page with content waits at the end. The first two tests walk as several users in turn: a tour
 * opens pages, taps and looks, and what it gathers in tour.found must be empty before its page is
 * closed. The scanner tests instead keep one phone and feed it one code after another through a
 * stubbed scanner. Checks inside the loops are soft, so one bad page does not hide those after it.
 */
import { idOf } from '../../sandbox/core/ids'
import type { RuleName } from '../../src/areas/scan/rules'
import { expect, test, top, type App } from '../support/app'
import { tap } from '../support/form'
import { permit, special } from '../support/permit'
import { startTour, TO_DO, withOnlyTask, type Tour } from '../support/tour'

const HOME = '/pages/index/index'

const tiles = (tour: Tour) => top(tour.page).locator('.tiles button')
/** Titles without their badges and hints. */
const tileTitles = (tour: Tour) =>
  tiles(tour).evaluateAll((all) => all.map((tile) => tile.querySelector('img')!.nextSibling!.textContent!.trim()))

/** A scanner has its codes below, and the plant's menu holds one entry for which the app has no page. */
const withoutPage = new Set(['扫一扫', '职业健康'])
/** It lists what the radio finds. */
const beginsEmpty = '蓝牙锁'

test('every tile of the home and of the hubs behind it leads to a page that has something for somebody', async ({
  app,
}) => {
  /** What was amiss behind each tile; '' once somebody has found it filled. */
  const amiss = new Map<string, string>()
  // A Set being iterated also yields what is added meanwhile, so a hub found behind a tile is
  // walked in the same round. It also stays for the users that follow, who are taken there by its
  // address.
  const hubs = new Set([HOME])
  for (const username of ['1002', '1001', '1003', '1004', '1005', '1006', '1007', '1021', 'admin']) {
    const tour = await startTour(app, username)
    for (const hub of hubs) {
      await tour.go(hub)
      for (const [nth, title] of (await tileTitles(tour)).entries()) {
        const tile = `${hub} > ${title}`
        // A missing entry is undefined and not '', so an untried tile is opened. One that failed
        // for an earlier user is tried again with the next, and one success settles it for good.
        if (withoutPage.has(title) || amiss.get(tile) === '') continue
        // Only needed once a tap has led away. The position nth comes from the titles read at the
        // start, so the hub must show its tiles in the same order on return.
        if (tour.path !== hub) await tour.go(hub)
        await tour.tapNth('.tiles button', nth)
        await tour.look(tile)
        const reached = tour.path
        const lacks = title === beginsEmpty ? [] : await tour.lacks()
        // An empty list joins to '', which is the mark for filled; two lacks 'a' and 'b' would
        // give 'a,b'. A later user's result replaces the earlier one, so a failure reports the
        // last attempt.
        amiss.set(tile, reached === hub ? 'leads nowhere' : lacks.join())
        if (await tiles(tour).count()) hubs.add(reached)
      }
    }
    expect.soft(tour.found).toEqual([])
    await tour.page.close()
  }
  // Shows that hubs were really discovered. If the home had no tiles, nothing would be amiss and
  // the next check would pass by itself.
  expect([...hubs]).toContain('/pages/energyLocking/energyLocking')
  expect([...amiss].filter(([, what]) => what)).toEqual([])
})

for (const pastMeasures of [false, true]) {
  test(`every kind of task opens with its record${pastMeasures ? ': the forms of special work' : ''}`, async ({
    app,
  }) => {
    const first = app.sandbox.sampleTasks()
    // Leaves only the kinds that the first sampling lacks, so the two tests do not open the same
    // kind twice.
    const later = () =>
      app.sandbox.sampleTasks({ pastMeasures }).filter(({ kind }) => first.every((one) => one.kind !== kind))
    // the members of a supervision change it at a computer, and are told so
    const tasks = (pastMeasures ? later() : first).filter(({ kind }) => kind !== 'hazardP2 correct')
    // With no tasks the loops below would not run, and the test would pass without opening a page.
    expect(tasks).not.toEqual([])
    for (const username of new Set(tasks.map((task) => task.username))) {
      const tour = await startTour(app, username)
      for (const { kind, row } of tasks.filter((task) => task.username === username)) {
        // Must come before the list is opened: the click below expects a single article, and
        // Playwright refuses to click when a locator matches several.
        app.sandbox.changeResults(withOnlyTask(row))
        await tour.go(TO_DO)
        await top(tour.page).getByRole('article').click()
        await tour.look(kind)
        expect.soft(tour.path, kind).not.toBe(TO_DO)
        expect.soft(await tour.lacks(), kind).toEqual([])
        // a form without its record has labels too
        expect.soft(await tour.settled(kind), kind).toContain(row.htDescribe!.slice(0, 4))
      }
      expect.soft(tour.found).toEqual([])
      await tour.page.close()
    }
  })
}

/** What a code says, and words of the seeded record on the page that it opens. */
type Code = [text: string, shows: string]

const web = (address: string) => `https://plant.example/#${address}`
/**
 * JSON.stringify drops a key that is undefined, so json('hiddenTroubleReport') gives
 * {"type":"hiddenTroubleReport"}.
 */
const json = (type: string, key?: string) => JSON.stringify({ type, key })
const course = idOf('course 动火作业监护人培训')

/**
 * Asks the back end directly, past the browser, with a fresh token for that user. This gives the
 * tests ids and words of records that they could not write down beforehand.
 */
async function ask(app: App, username: string, address: string) {
  const { token } = app.sandbox.signIn(app.sandbox.who(username))
  const answer = await fetch(`${app.origin}/korvane${address}`, { headers: { 'x-access-token': token } })
  return (await answer.json()).result
}

const firstRow = async (app: App, username: string, address: string) => (await ask(app, username, address)).records[0]

/** A phone inside DingTalk, whose scanner answers without a camera. Returns what checks one code on it. */
async function scannerOn(app: App, username: string, address: string, button: string) {
  const tour = await startTour(app, username, { userAgent: 'DingTalk' })
  return async (name: string, [text, shows]: Code) => {
    await tour.go(address)
    // Stands in for DingTalk's scanner: ready runs its callback at once, and scan hands over the
    // text of this code. It is set anew for each code, and before the button is tapped.
    await tour.page.evaluate((scanned) => {
      const scan = ({ onSuccess }: { onSuccess(answer: object): void }) => onSuccess({ text: scanned })
      Object.assign(window, { dd: { ready: (run: () => void) => run(), biz: { util: { scan } } } })
    }, text)
    await tap(top(tour.page), button)
    // Waits until the start page is no longer on top; otherwise the words read next could still be
    // those of the start page.
    await expect.soft(top(tour.page), name).not.toHaveAttribute('data-page', address)
    const words = await tour.settled(name)
    tour.note(name, words)
    expect.soft(words, name).toContain(shows)
    expect.soft(await tour.lacks(), name).toEqual([])
    // splice(0) empties the list while handing it over, so what one code caused is not reported
    // again under the next.
    expect.soft(tour.found.splice(0)).toEqual([])
  }
}

test('every rule of the scanner leads to a seeded record', async ({ app }) => {
  // Its user also holds the phone below, so the workTask code names a task that is waiting for the
  // one who scans it.
  const task = app.sandbox.sampleTasks().find(({ kind }) => kind === 'process_dhzy measure_confirm')!
  const plan = await firstRow(app, '1007', '/om/dailyPlan/myTodayPlanListBegin')
  const briefing = `${special('acceptSafetyBriefing')}?id=${idOf('permit fire tx working')}&workType=3&accept=true`
  // a rule without a row here does not compile
  const codes: Record<RuleName, Code> = {
    work: [web(`${permit('fire', 'approved')}&dwWorkDetail=1`), '动火方式'],
    briefing: [web(briefing), '安全交底'],
    signature: ['korvane://mobile/signature', '签名'],
    outsourcing: ['korvane://mobile/outsourcing', '承诺'],
    hazardAddress: [web('/pages/checkTask/scanCodeMajorHazard?hazardNumber=MH-001'), 'MH-001'],
    education: [web('/pages/co/TcoSafetyEducationSignH5?id=7001'), '钢结构防腐'],
    permit: [web('/pages/co/ConstructionSafetyPermitDetail?permitId=7101'), '施工安全许可'],
    permitOfDesktop: [web('/dw/special/ConstructionSafetyPermitH5?id=7101'), '施工安全许可'],
    entry: [web('/pages/co/ConstructionSafetyEntryApprovalDetail?id=7201'), '进场'],
    entryOfDesktop: [web('/dw/special/ConstructionSafetyEntryApprovalH5?id=7201'), '进场'],
    workTask: [
      JSON.stringify({ type: 'dw', function: 'processHandling', taskId: task.row.taskId }),
      task.row.htDescribe!,
    ],
    exam: [web(`/pages/training/trainingExam?recordId=${course}`), '动火作业监护人培训'],
    course: [json('unified', course), '动火作业监护人培训'],
    courseRecord: [web(`/?recordId=${course}`), '动火作业监护人培训'],
    person: [JSON.stringify({ userId: app.sandbox.who('1002').id }), '周建国'],
    violation: [json('violateReportQrCode'), '举报'],
    hiddenTrouble: [json('hiddenTroubleReport'), '隐患'],
    hazard: [json('nrccMajorHazard', 'MH-001'), 'MH-001'],
    dayPlan: [json('dayPlan', plan.id), plan.workItem],
    customTask: [json('customCheckTask', idOf('冬季防寒防冻检查')), '冬季防寒防冻检查'],
    training: [json('training', course), '动火作业监护人培训'],
    placeEquipment: [web('/?placeEmId=100202'), '正压式空气呼吸器'],
    emergencyPlace: [web('/?locationId=1003'), '氧含量检测仪'],
    supplies: [web(`/?suppliesId=${idOf('supplies 0')}`), '正压式空气呼吸器'],
    meeting: [web(`/?meetingId=${idOf('炼铁厂安全生产月度例会')}`), '炼铁厂安全生产月度例会'],
    drill: [web(`/?drillPlanId=${idOf('drill 0')}`), '煤气泄漏应急演练'],
    place: ['200101', '2号助燃风机'],
  }
  const scan = await scannerOn(app, task.username, HOME, '扫码')
  for (const [rule, code] of Object.entries(codes)) await scan(rule, code)
})

test('every code of the lock-out’s scanner leads to a seeded record', async ({ app }) => {
  const record = await firstRow(app, '1002', '/el/energyLock/queryList?equipment=炉前天车')
  const task = await firstRow(app, '1002', '/el/maintenanceTask/list')
  const scan = await scannerOn(app, '1002', '/pages/energyLocking/energyLocking', '扫一扫')
  await scan('a record', [json('energyLock', record.id), '炉前天车'])
  await scan('a task', [json('maintenanceTask', task.id), task.equipmentName])
  // The same number that the other scanner takes as plain text, here wrapped with a type; both
  // must show the same equipment.
  await scan('equipment', [json('elEquipment', '200101'), '2号助燃风机'])
})
