import { randomBytes } from 'node:crypto'
import { cbc } from '@noble/ciphers/aes.js'
import type { Login, User } from '@/service/records'
import { withNulls } from './nulls'
import { people, type Person } from './plant'
import { refuse } from './refusal'

/** The password of all made-up people, for this server alone. */
export const PASSWORD = 'Korvane@2026'

/** Made anew at every start; the client learns them from its settings. */
export const secrets = {
  encryptKey: randomBytes(8).toString('hex'),
  encryptIv: randomBytes(8).toString('hex'),
}

/** What a password is reset to. Made anew at every start too, and too weak to be kept. */
export const initialPasswords = {
  staffInitialPassword: randomBytes(4).toString('hex'),
  partyInitialPassword: randomBytes(4).toString('hex'),
}

export function decrypt(text: string): string {
  const bytes = new TextEncoder()
  try {
    const cipher = cbc(bytes.encode(secrets.encryptKey), bytes.encode(secrets.encryptIv))
    return new TextDecoder().decode(cipher.decrypt(Uint8Array.from(Buffer.from(text, 'base64'))))
  } catch {
    return refuse('用户名或密码错误')
  }
}

const sessions = new Map<string, string>()

export const endSession = (token: string) => sessions.delete(token)
export const endAllSessions = () => sessions.clear()

/** The person behind a token. */
export function findSession(token: string): Person | undefined {
  const id = sessions.get(token)
  return id === undefined ? undefined : people.get(id)
}

/** A person's record as clients get it. */
export function userInfo({ perms: _perms, account: _account, password: _password, ...user }: Person): User {
  return user
}

export function signIn(person: Person): Login {
  const token = randomBytes(24).toString('hex')
  sessions.set(token, person.id)
  return { token, userInfo: withNulls(userInfo(person)) }
}

export const accountOf = ({ account, username }: Person) => account ?? username
export const byAccount = (account: string) => people.rows.find((one) => accountOf(one) === account)

export const hasPassword = (person: Person, secret: string) => decrypt(secret) === (person.password ?? PASSWORD)

export function checkPassword(username: string, secret: string): Person {
  const person = byAccount(username)
  if (!person) refuse('该用户不存在，请注册')
  if (!hasPassword(person, secret)) refuse('用户名或密码错误')
  return person
}
