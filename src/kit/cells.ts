/*
 * Turns a record into labelled contents by a list of rows, leaving out those whose `show` says no
 * and filling in or dropping the empty ones.
 */
import type { Content, Look, Row, Shown } from './types'

export interface Cell<T> extends Omit<Look<T>, 'as' | 'show' | 'empty'> {
  label: string
  content: Content
}

const isEmpty = ({ text, images, files, html }: Content) => !text && !images?.length && !files?.length && !html

/**
 * Null and undefined become an empty text, but 0 and false become "0" and "false", which count as
 * content.
 */
const toContent = (shown: Shown): Content =>
  typeof shown === 'object' && shown !== null ? shown : { text: String(shown ?? '') }

/** What a record shows of itself by its rows. */
export function cellsOf<T extends object>(rows: Row<T>[], of: T): Cell<T>[] {
  return rows.flatMap(([label, value, look = {}]) => {
    const { as, show, empty, ...rest } = typeof look === 'function' ? { as: look } : (look as Look<T>)
    if (show && !show(of)) return []
    const raw = typeof value === 'function' ? value(of) : (of[value] as Shown)
    const content = toContent(as ? as(raw, of) : raw)
    if (!isEmpty(content)) return [{ label, content, ...rest }]
    return empty === 'hide' ? [] : [{ label, content: { text: empty ?? '' }, ...rest }]
  })
}
