import type { Draft } from '@/areas/hidden/records'

/** The kinds of reports that can wait unfinished. All share one draft box. */
const kinds: ((username: string) => Draft[])[] = []

export const drafts = (of: (username: string) => Draft[]) => kinds.push(of)

/** What somebody has not finished yet, the newest first. */
export const draftsOf = (username: string): Draft[] =>
  kinds.flatMap((of) => of(username)).sort((one, other) => other.createTime.localeCompare(one.createTime))
