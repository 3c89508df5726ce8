import { draftOf, hasDrafts } from '@/kit/form/drafts'
import type { Changes } from './changes'

const NAME = 'purge'

/** Hours lie between the two stages, and only both together can be saved. Until then the sheet stays on the phone. */
export const unsavedSheet = (id: string) => draftOf<Changes>(`${NAME} ${id}`)

export const hasUnsavedSheets = () => hasDrafts(NAME)
