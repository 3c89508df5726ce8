import type { Answer, Api, BodyOf } from '@/service/api'
import type { User } from '@/service/records'
import { findSession } from './accounts'

export type Line = keyof Api & string

/** A request, as its handler sees it. */
export class Call<Body = any> {
  constructor(
    readonly method: string,
    readonly path: string,
    /** What stands behind an address that ends in "*". */
    readonly rest: string,
    readonly query: Record<string, string>,
    readonly body: Body,
    readonly file: File | undefined,
    readonly token: string,
  ) {}

  /** The same request once more, with a body of its own. */
  copy(): Call<Body> {
    const { method, path, rest, query, body, file, token } = this
    return new Call(method, path, rest, { ...query }, structuredClone(body), file, token)
  }

  /** The signed-in caller. Throws if the request has no session. */
  get user(): User {
    const user = findSession(this.token)
    if (!user) throw new NoSession()
    return user
  }

  /** The caller, if signed in. */
  get visitor(): User | undefined {
    return findSession(this.token)
  }
}

export class NoSession extends Error {}

/** An answer whose message says more than "操作成功": uploads tell the stored path there. */
export class Reply<T> {
  constructor(
    readonly message: string,
    readonly result: T,
    readonly code = 200,
  ) {}
}

export const reply = <T>(message: string, result: T, code?: number) => new Reply(message, result, code)

/** An answer that is a file of its own, such as a picture that a page shows by its address. */
export class FileReply {
  constructor(
    readonly type: string,
    readonly content: string,
  ) {}
}

export type Handler<L extends string> = (
  call: Call<BodyOf<L>>,
) => Answer<L> | Reply<Answer<L>> | FileReply | Promise<Answer<L> | Reply<Answer<L>> | FileReply>

interface Entry {
  line: string
  handler: (call: Call) => unknown
  isPublic: boolean
}

const exact = new Map<string, Entry>()
const wildcards: Entry[] = []

function register(line: string, handler: (call: Call) => unknown, isPublic: boolean) {
  const entry = { line, handler, isPublic }
  if (line.endsWith('*')) wildcards.push(entry)
  else if (exact.has(line)) throw new Error(`"${line}" is answered twice`)
  else exact.set(line, entry)
}

/** Registers the handler of an address that needs a session. A `*` at its end matches anything. */
export const on = <L extends Line>(line: L, handler: Handler<L>) => register(line, handler, false)

/** Registers the handler of an address that needs no session. */
export const onPublic = <L extends Line>(line: L, handler: Handler<L>) => register(line, handler, true)

export function find(method: string, path: string): { entry: Entry; rest: string } | undefined {
  const line = `${method} ${path}`
  const entry = exact.get(line) ?? wildcards.find((other) => line.startsWith(other.line.slice(0, -1)))
  return entry && { entry, rest: entry.line.endsWith('*') ? line.slice(entry.line.length - 1) : '' }
}
