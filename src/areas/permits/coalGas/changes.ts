import { join, split } from '@/kit/texts'
import { WAITING, type Waiting } from '@/platform/unsent'
import { getFileAccessHttpUrl } from '@/service/files'
import type { PurgeRecordRow } from './records'
import { hasSheet } from './rules'
import { tables, type Purge, type Table } from './sheet'

/** A sheet is saved whole, and has several operators. So it is compared table by table; its switch counts as one. */
export const parts = ['gasClean' as const, ...tables.map(({ list }) => list)]

type Part = (typeof parts)[number]

/** What each part says, without what the back end adds to its rows. */
export type Wording = Record<Part, string>

const entriesOf = (row: PurgeRecordRow) =>
  [row.targetName, row.targetName2, row.measureValue, row.qualifiedFlag].map((entry) => String(entry ?? ''))

const saidIn = (row: PurgeRecordRow & Waiting) => [
  ...entriesOf(row),
  ...split(row.operatePhoto).map((path) => getFileAccessHttpUrl(path)),
  ...(row[WAITING]?.operatePhoto ?? []),
]

export const wordingOf = (purge: Purge) =>
  Object.fromEntries(
    parts.map((part) => [part, JSON.stringify(part === 'gasClean' ? hasSheet(purge) : purge[part].map(saidIn))]),
  ) as Wording

/** A sheet in an operator's hands, and the saved one that he has `seen` and started from. */
export interface Changes {
  own: Purge
  seen: Wording
}

const differing = (one: Wording, other: Wording) => parts.filter((part) => one[part] !== other[part])

export const isChanged = ({ own, seen }: Changes) => differing(wordingOf(own), seen).length > 0

/** The parts in which saving would undo what has been saved meanwhile. */
export function overwritten({ own, seen }: Changes, saved: Purge): Part[] {
  const now = wordingOf(saved)
  return differing(now, wordingOf(own)).filter((part) => now[part] !== seen[part])
}

/** The saved sheet with his changes on it. A table that both have changed stays his, and stays `overwritten`. */
export function carriedOver(changes: Changes | undefined, saved: Purge): Changes {
  const next = { own: { ...saved }, seen: wordingOf(saved) }
  if (!changes) return next
  const mine = wordingOf(changes.own)
  for (const part of differing(mine, changes.seen)) {
    if (mine[part] === next.seen[part]) continue
    Object.assign(next.own, { [part]: changes.own[part] })
    next.seen[part] = changes.seen[part]
  }
  return next
}

const inWords = (rows: PurgeRecordRow[]) =>
  rows.map((row) => {
    const photos = split(row.operatePhoto).length
    return [...entriesOf(row), photos ? `${photos}张照片` : ''].filter(Boolean).join(' ')
  })

/** A table as it was saved and as he has it, for him to choose. */
export function clashText({ stageName, itemName, list }: Table, saved: Purge, own: Purge): string {
  const by = join([...new Set(saved[list].map(({ operator }) => operator))]) || '他人'
  return [
    `${stageName}${itemName}`,
    `\n${by}已保存：`,
    ...inWords(saved[list]),
    '\n您填写的：',
    ...inWords(own[list]),
  ].join('\n')
}
