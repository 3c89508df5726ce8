/*
 * Builds the account menu for four owners and compares the labels whose `show` is truthy. Entries
 * without a `show` drop out too, so only the two conditional pledges can appear.
 */
import { expect, test } from 'vitest'
import type { User } from '@/service/records'
import { centreMenu } from './menu'

test.each([
  ['3', '1', '电工', ['安全承诺书']],
  ['3', '1', '', []],
  ['3,11', '1', '电工', []],
  ['11', '2', '', ['零违章承诺书']],
])('tenant %s, user type %s with post "%s" signs %j', (relTenantIds, userType, post, letters) => {
  const entries = centreMenu({ user: { relTenantIds } as User, personal: { userType }, post })
  expect(entries.filter(({ show }) => show).map(({ label }) => label)).toEqual(letters)
})
