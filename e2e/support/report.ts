import type { Page } from './app'
import { chooseDepart, row, write } from './form'

export const FORM = '/pages/checkTask/checkTaskSubmission'
export const BACK_END = '/dc/hiddenTroubleManageInf'

/** Asks the back end for a list as whoever uses the phone. */
export const ask = (page: Page, address: string) =>
  page.evaluate(async (path) => {
    const headers = { 'X-Access-Token': JSON.parse(localStorage['Access-Token']) }
    const answer = await fetch(`/korvane${path}`, { headers })
    return (await answer.json()).result.records
  }, address)

/** The reported hidden troubles with such a description. */
export const known = (page: Page, described: string) =>
  ask(page, `${BACK_END}/getListForAppOnPage?hiddenTroubleDescribe=${encodeURIComponent(described)}`)

/** The least that a report needs. */
export async function fillIn(page: Page, describe: string) {
  await write(page, '隐患描述', describe)
  await chooseDepart(page, '高炉车间')
  await write(page, '整改要求', '加装护栏')
  await row(page, '操作类型').getByText('自查自改').click()
}
