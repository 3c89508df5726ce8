import { idOf } from '../../sandbox/core/ids'
import { expect, top, type Page } from './app'

/** The address of a page about a seeded course. */
export const coursePage = (name: string, title: string) => `/pages/training/${name}?recordId=${idOf(`course ${title}`)}`

/** Answers the three questions of the exam in the frame rightly: four steps within the other site. */
export async function passExam(page: Page) {
  const site = top(page).frameLocator('iframe')
  await site.getByRole('link', { name: '开始考试' }).click()
  for (const [at, letter] of ['A', 'B', 'A'].entries()) {
    await expect(site.getByRole('heading')).toHaveText(`第 ${at + 1} 题`)
    await site.getByRole('link', { name: `${letter}. ` }).click()
  }
  await expect(site.getByText('100 分，合格')).toBeVisible()
}
