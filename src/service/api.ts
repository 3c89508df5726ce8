/** What every answer of the back end looks like. */
export interface Envelope<T = unknown> {
  success: boolean
  /** Words for the user; after an upload, the stored path. */
  message: string
  /** 200, as a number or as text. */
  code: number | string
  result: T
}

/** One page of a list. */
export interface Paged<T> {
  records: T[]
  total: number
  pages: number
}

/**
 * What each address answers, as 'GET /address': its result. Every area adds its own lines beside its record types, and
 * the local back end answers by the same lines, so the two cannot drift apart.
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface Api {}

/** The addresses that take a method. */
export type Address<Method extends string> = keyof Api extends infer Line
  ? Line extends `${Method} ${infer Path}`
    ? Path
    : never
  : never

export type Answer<Line extends string> = Line extends keyof Api ? Api[Line] : never

/** The rows of an address that answers a list, paged or not. */
export type RowOf<Path extends string> =
  Answer<`GET ${Path}`> extends Paged<infer T> ? T : Answer<`GET ${Path}`> extends (infer T)[] ? T : never

/** Adds to a record the text fields that the server sends beside its codes. */
export type Shown<T> = T & { [K in keyof T & string as `${K}_dictText`]?: string }
