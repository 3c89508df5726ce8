import { Call, find } from './core/answers'
import { signIn, who } from './index'

/** For tests: asks the back end as somebody; a refusal answers its words. */
export async function ask(username: string, line: string, values: object = {}) {
  const [method = '', path = ''] = line.split(' ')
  const found = find(method, path)!
  const { token } = signIn(who(username))
  const query = method === 'GET' || method === 'DELETE' ? (values as Record<string, string>) : {}
  try {
    return (await found.entry.handler(new Call(method, path, found.rest, query, values, undefined, token))) as any
  } catch (refusal) {
    return (refusal as Error).message
  }
}
