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

/** The line of a POST or PUT in `Api`: the body that it takes, and the result that it answers. */
export interface Write<Body, Result = null> {
  $body: Body
  $result: Result
}

/** The body of a write that says all by its address, or of an upload that is only its file. */
export type NoFields = Record<string, never>

/**
 * Every address of the back end, as 'GET /address': its result, or 'POST /address': Write<body, result>. Each area adds
 * its lines beside its record types. The local back end is typed by the same lines, so the two cannot drift apart.
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface Api {}

/** The lines that declare a body. */
type WriteLine = keyof { [Line in keyof Api as Api[Line] extends Write<unknown, unknown> ? Line : never]: true }

/** The addresses that take a method. A POST or PUT line counts only once it declares its body. */
export type Address<Method extends string> = (Method extends 'POST' | 'PUT' ? WriteLine : keyof Api) extends infer Line
  ? Line extends `${Method} ${infer Path}`
    ? Path
    : never
  : never

type ResultOf<T> = T extends Write<unknown, infer Result> ? Result : T

export type Answer<Line extends string> = Line extends keyof Api ? ResultOf<Api[Line]> : never

export type BodyOf<Line extends string> = Line extends keyof Api
  ? [Api[Line]] extends [Write<infer Body, unknown>]
    ? Body
    : never
  : never

/** The rows of an address that answers a list, paged or not. */
export type RowOf<Path extends string> =
  Answer<`GET ${Path}`> extends Paged<infer T> ? T : Answer<`GET ${Path}`> extends (infer T)[] ? T : never

/** Adds to a record the text fields that the server sends beside its codes. */
export type WithDictText<T> = T & { [K in keyof T & string as `${K}_dictText`]?: string | null }

/** A refusal of the app's own, for a `send` or a load that finds that it must not go on. It is shown like the server's. */
export const refusal = (message: string): Envelope<never> => ({
  success: false,
  code: 500,
  message,
  result: null as never,
})

/** Some addresses put the words for a success into `result`. */
export const withResultAsMessage = (answer: Envelope<string | null>) =>
  answer.success ? { ...answer, message: answer.result ?? '' } : answer
