import { settings } from './settings'

/** Where a stored file is read: an address of its own as it is, a path on the file store. */
export const getFileAccessHttpUrl = (path?: string) =>
  path?.startsWith('http') ? path : settings.staticDomainURL + (path ?? '')

export const isURL = (text: string) => /^https?:\/\//.test(text)

export type FileKind = 'image' | 'video' | 'text' | 'office' | 'pdf' | 'other'

const endings: Partial<Record<FileKind, string>> = {
  image: 'jpg jpeg png gif bmp webp svg',
  video: 'mp4 avi rmvb mov wmv flv webm mkv 3gp',
  text: 'txt log md json xml html css js csv',
  office: 'doc docx xls xlsx ppt pptx',
  pdf: 'pdf',
}

export function fileKind(path: string): FileKind {
  const ending = path.split(/[?#]/)[0]!.split('.').pop()!.toLowerCase()
  const found = Object.entries(endings).find(([, all]) => all.split(' ').includes(ending))
  return (found?.[0] as FileKind | undefined) ?? 'other'
}
