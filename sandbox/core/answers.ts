import type { Answer, Api } from '@/service/api'
import type { User } from '@/service/records'
import { findSession } from './accounts'

export type Line = keyof Api & string

/** One call, as an answer sees it. */
export class Call {
  constructor(
    readonly method: string,
    readonly path: string,
    /** What stands behind an address that ends in "*". */
    readonly rest: string,
    readonly query: Record<string, string>,
    // what a client sends is checked by each answer, not by the compiler
    readonly body: any,
    readonly file: File | undefined,
    readonly token: string,
  ) {}

  /** Whoever calls. A call without a session ends here. */
  get user(): User {
    const user = findSession(this.token)
    if (!user) throw new NoSession()
    return user
  }

  /** Whoever calls, if anybody is known. */
  get visitor(): User | undefined {
    return findSession(this.token)
  }
}

export class NoSession extends Error {}

/** An answer whose message says more than "操作成功": uploads tell the stored path there. */
export class Said<T> {
  constructor(
    readonly message: string,
    readonly result: T,
    readonly code = 200,
  ) {}
}

export const say = <T>(message: string, result: T, code?: number) => new Said(message, result, code)

/** An answer that is a file of its own, such as a picture that a page shows by its address. */
export class Sheet {
  constructor(
    readonly type: string,
    readonly content: string,
  ) {}
}

export type Handler<L extends string> = (
  call: Call,
) => Answer<L> | Said<Answer<L>> | Sheet | Promise<Answer<L> | Said<Answer<L>> | Sheet>

interface Entry {
  line: string
  handler: (call: Call) => unknown
  free: boolean
}

const exact = new Map<string, Entry>()
const open: Entry[] = []

function register(line: string, handler: (call: Call) => unknown, free: boolean) {
  const entry = { line, handler, free }
  if (line.endsWith('*')) open.push(entry)
  else if (exact.has(line)) throw new Error(`"${line}" is answered twice`)
  else exact.set(line, entry)
}

/** Answers an address for people with a session. `*` at its end stands for anything. */
export const on = <L extends Line>(line: L, handler: Handler<L>) => register(line, handler, false)

/** Answers an address for anybody. */
export const free = <L extends Line>(line: L, handler: Handler<L>) => register(line, handler, true)

export function find(method: string, path: string): { entry: Entry; rest: string } | undefined {
  const line = `${method} ${path}`
  const entry = exact.get(line) ?? open.find((other) => line.startsWith(other.line.slice(0, -1)))
  return entry && { entry, rest: entry.line.endsWith('*') ? line.slice(entry.line.length - 1) : '' }
}
