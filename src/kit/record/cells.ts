import type { Content, Empty, Look, Row, Displayed } from '@/kit/types'

export interface Cell<T> extends Omit<Look<T>, 'as' | 'show' | 'empty'> {
  label: string
  content: Content
}

const isEmpty = ({ text, images, signatures, files, links }: Content) =>
  !text && !images?.length && !signatures?.length && !files?.length && !links?.length

const toContent = (shown: Displayed): Content =>
  typeof shown === 'object' && shown !== null ? shown : { text: String(shown ?? '') }

/** What a record shows of itself by its rows. What becomes of empty values can be said for all of them. */
export function cellsOf<T>(rows: Row<T>[], of: T, empties?: Empty): Cell<T>[] {
  return rows.flatMap(([label, value, look = {}]) => {
    const { as, show, empty = empties, ...rest } = typeof look === 'function' ? { as: look } : (look as Look<T>)
    let content: Content
    try {
      if (show && !show(of)) return []
      const raw = typeof value === 'function' ? value(of) : (of[value] as Displayed)
      content = toContent(as ? as(raw, of) : raw)
    } catch (error) {
      // an odd value says so, and the others are shown
      console.error(error)
      content = { text: '无法显示' }
    }
    if (!isEmpty(content)) return [{ label, content, ...rest }]
    return empty === 'hide' ? [] : [{ label, content: { text: empty ?? '' }, ...rest }]
  })
}
