import { settings } from './settings'

/** A file's name may hold what an address reads otherwise, as "2#高炉.png" does. A query after its ending stays one. */
export const escapeFile = (path: string) =>
  path.replace(isURL(path) ? /(\?.*)|#|%(?![\da-f]{2})/gi : /(\.\w+\?.*)|[#?]|%(?![\da-f]{2})/gi, (sign, query) =>
    query ? sign : encodeURIComponent(sign),
  )

/** Where a stored file is read: at an address of its own, or under its path on the file store. */
export const getFileAccessHttpUrl = (path?: string | null) =>
  (/^(http|blob:)/.test(path ?? '') ? '' : settings.staticDomainURL) + escapeFile(path ?? '')

/** Where the file server has a film. An absolute address stays as it is. */
export const fileServerUrl = (path: string) => (isURL(path) ? '' : settings.fileUrl) + escapeFile(path)

/** Said in place of a document where there is no server to draw it. */
export const noPreviewText = '文件预览未配置，请联系管理员（缺少 filePreviewUrl）'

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
  const ending = escapeFile(path).split('?')[0]!.split('.').pop()!.toLowerCase()
  const found = Object.entries(endings).find(([, all]) => all.split(' ').includes(ending))
  return (found?.[0] as FileKind | undefined) ?? 'other'
}
