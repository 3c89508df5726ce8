import { Call, find } from './core/answers'
import { signIn, who } from './index'

/** For tests: calls the back end as a user. Returns the result, or the message of a refusal. */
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
