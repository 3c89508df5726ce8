import { expect, test, type App } from '../support/app'
import { tile } from '../support/form'
import { tours, type Stop } from '../support/stops'
import { startTour } from '../support/tour'

/** A result in which every short code is a number, as some columns of a real server have them. */
const withNumbers = (result: unknown) =>
  JSON.parse(JSON.stringify(result), (key, value) =>
    /^(0|[1-9]\d{0,2})$/.test(value) && !/^id$|Id$/.test(key) ? Number(value) : value,
  )

/** What each stop and its tabs show, without times. The app's own answers are there again each time. */
async function readAll(app: App, username: string, stops: Stop[], change?: typeof withNumbers) {
  app.sandbox.reset()
  app.sandbox.changeResults(change)
  const tour = await startTour(app, username)
  const read: Record<string, string[]> = {}
  async function note(where: string) {
    read[where] = (await tour.settled(where)).replace(/\d+([-:]\d+)+/g, '').split('\n')
  }
  for (const [address, row] of stops) {
    const where = [address, row].join(' > ')
    await tour.go(address)
    if (row !== undefined) await tour.openRow(row)
    await note(where)
    for (let nth = 1; await tour.tapNth('[role=tab]', nth); nth++) await note(`${where}, tab ${nth + 1}`)
  }
  await tour.page.close()
  return read
}

for (const [what, username, stops] of tours) {
  test(`codes that come as numbers change nothing that is shown or offered: ${what}`, async ({ app }) => {
    const usual = await readAll(app, username, stops)
    expect(await readAll(app, username, stops, withNumbers)).toEqual(usual)
  })
}

test('counts that come as texts are added up all the same', async ({ app }) => {
  app.sandbox.changeResults((result, path) =>
    path === '/sys/annountCement/listByUser' ? { anntMsgTotal: '2', sysMsgTotal: '1' } : result,
  )
  const page = await app.open('/pages/index/index', '1001')
  await expect(tile(page, '公告消息').locator('.badge')).toHaveText('3')
})
