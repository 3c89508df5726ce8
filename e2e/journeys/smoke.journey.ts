import { allPages } from '../../src/host/pages'
import { expect, test } from '../support/app'
import { startTour } from '../support/tour'

// the exit page does what it is called for: nobody is signed in after it
const addresses = allPages().filter((address) => address !== '/pages/common/exit')
// in groups, so that the browser's windows share the work
const groups = 4

for (let group = 0; group < groups; group++) {
  test(`every address opens its page, whole and without a stray null (${group + 1} of ${groups})`, async ({ app }) => {
    const tour = await startTour(app, '1001')
    for (const address of addresses.filter((_, at) => at % groups === group)) {
      tour.note(address, await tour.go(address))
      if (tour.path !== address) tour.found.push(`${address} leads to ${tour.path}`)
    }
    expect(tour.found).toEqual([])
  })
}
