/** What the login page does about a refusal. */
export type LoginReply =
  | { alert: string; milliseconds?: number }
  /** Opens a page for a new password: our own, or the identity provider's. */
  | { page: 'forget' | 'iam' }

type Rule = [message: string | RegExp, reply: LoginReply]

const sharedRules: Rule[] = [
  ['该用户不存在，请注册', { alert: '账号不存在' }],
  ['用户名或密码错误', { alert: '密码错误' }],
]

const rules: Record<'password' | 'wecom', Rule[]> = {
  password: [
    ...sharedRules,
    ['iam密码错误', { alert: '密码错误(9月11日起所有Brantor用户必须重置一次密码)', milliseconds: 2500 }],
    [/请前往iam重置密码/, { page: 'iam' }],
  ],
  wecom: [...sharedRules, [/iamRest/, { page: 'iam' }], [/korvaneRest/, { page: 'forget' }]],
}

/** The server tells by its message why a login failed. The first rule that fits decides. */
export function replyTo(way: 'password' | 'wecom', message: string): LoginReply {
  const rule = rules[way].find(([text]) => (typeof text === 'string' ? text === message : text.test(message)))
  return rule?.[1] ?? { alert: message }
}
