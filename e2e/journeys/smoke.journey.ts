import { allRoutes } from '../../src/host/pages'
import { expect, test, top } from '../support/app'

// the exit page does what it is called for: nobody is signed in after it
const routes = allRoutes().filter(([name]) => name !== 'exit')
// in groups, so that the browser's windows share the work
const groups = 8

for (let group = 0; group < groups; group++) {
  test(`every route name opens its page (${group + 1} of ${groups})`, async ({ app }) => {
    const page = await app.open('/pages/home/more', '1001')
    await expect(top(page)).toBeVisible()
    for (const [name, path] of routes.filter((_, at) => at % groups === group)) {
      await page.evaluate((address) => (location.hash = address), path)
      await expect(top(page), name).toHaveAttribute('data-page', path)
    }
  })
}
