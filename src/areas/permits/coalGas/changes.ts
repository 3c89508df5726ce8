import { join, split } from '@/kit/texts'
import { WAITING, type Waiting } from '@/platform/unsent'
import { getFileAccessHttpUrl } from '@/service/files'
import type { PurgeRecordRow } from './records'
import { hasSheet } from './rules'
import { tables, type Purge, type Table } from './sheet'

/** A sheet is saved whole, and has several operators. So it is compared table by table; its switch counts as one. */
export const parts = ['gasClean' as const, ...tables.map(({ list }) => list)]

type Part = (typeof parts)[number]

/** What was entered in each part, as text to compare. What the back end adds to the rows is left out. */
export type Contents = Record<Part, string>

const entriesOf = (row: PurgeRecordRow) =>
  [row.targetName, row.targetName2, row.measureValue, row.qualifiedFlag].map((entry) => String(entry ?? ''))

const rowContents = (row: PurgeRecordRow & Waiting) => [
  ...entriesOf(row),
  ...split(row.operatePhoto).map((path) => getFileAccessHttpUrl(path)),
  ...(row[WAITING]?.operatePhoto ?? []),
]

export const contentsOf = (purge: Purge) =>
  Object.fromEntries(
    parts.map((part) => [part, JSON.stringify(part === 'gasClean' ? hasSheet(purge) : purge[part].map(rowContents))]),
  ) as Contents

/** An operator's own sheet, and the saved one that he has `seen` and started from. */
export interface Changes {
  own: Purge
  seen: Contents
}

const differing = (one: Contents, other: Contents) => parts.filter((part) => one[part] !== other[part])

export const isChanged = ({ own, seen }: Changes) => differing(contentsOf(own), seen).length > 0

/** The parts in which saving would undo what has been saved meanwhile. */
export function overwritten({ own, seen }: Changes, saved: Purge): Part[] {
  const now = contentsOf(saved)
  return differing(now, contentsOf(own)).filter((part) => now[part] !== seen[part])
}

/** The saved sheet with his changes on it. A table that both have changed stays his, and stays `overwritten`. */
export function carriedOver(changes: Changes | undefined, saved: Purge): Changes {
  const next = { own: { ...saved }, seen: contentsOf(saved) }
  if (!changes) return next
  const mine = contentsOf(changes.own)
  for (const part of differing(mine, changes.seen)) {
    if (mine[part] === next.seen[part]) continue
    Object.assign(next.own, { [part]: changes.own[part] })
    next.seen[part] = changes.seen[part]
  }
  return next
}

const rowTexts = (rows: PurgeRecordRow[]) =>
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
    ...rowTexts(saved[list]),
    '\n您填写的：',
    ...rowTexts(own[list]),
  ].join('\n')
}
