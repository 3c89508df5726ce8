/*
 * Checks what a refused login leads to, by the way of login and the server's message.
 */
import { expect, test } from 'vitest'
import { replyTo } from './replies'

// A rule given as a string must equal the whole message, so 用户名或密码错误次数过多 misses the shorter rule
// and is shown as it came.
test.each([
  ['password', '该用户不存在，请注册', { alert: '账号不存在' }],
  ['password', 'iam密码错误', { alert: '密码错误(9月11日起所有Brantor用户必须重置一次密码)', milliseconds: 2500 }],
  ['password', '密码已过期，请前往iam重置密码后登录', { page: 'iam' }],
  ['password', '用户名或密码错误次数过多', { alert: '用户名或密码错误次数过多' }],
  ['wecom', 'please iamRest', { page: 'iam' }],
  ['wecom', 'korvaneRest', { page: 'forget' }],
  ['wecom', 'iam密码错误', { alert: 'iam密码错误' }],
] as const)('a %s login refused with "%s"', (way, message, reply) => {
  expect(replyTo(way, message)).toEqual(reply)
})
