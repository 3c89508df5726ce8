import { newId } from './ids'

export interface StoredFile {
  name: string
  type: string
  bytes: Uint8Array
}

const uploaded = new Map<string, StoredFile>()
const seeded = new Map<string, StoredFile>()

/** Stores an uploaded file and returns its path. */
export async function keepFile(file: File | undefined): Promise<string> {
  const ending = file?.name.match(/\.\w+$/)?.[0] ?? '.jpg'
  const path = `/group1/korvane/${newId()}${ending}`
  if (file) uploaded.set(path, { name: file.name, type: file.type, bytes: new Uint8Array(await file.arrayBuffer()) })
  return path
}

/** Stores a file that exists from the start, under a fixed path. Returns the path. */
export function seedFile(path: string, type: string, content: string | Uint8Array): string {
  const name = path.split('/').pop()!
  seeded.set(path, { name, type, bytes: typeof content === 'string' ? new TextEncoder().encode(content) : content })
  return path
}

/** A drawn picture with a line of text, in place of a photo. */
export function picture(name: string, words: string, [from, to] = ['#51677f', '#25313f']): string {
  return seedFile(
    `/group1/korvane/seed/${name}.svg`,
    'image/svg+xml',
    `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600"><defs><linearGradient id="g" x2=".4" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs><path fill="url(#g)" d="M0 0h800v600H0z"/><path d="M80 470V270l130-80v80l130-80v80l130-80v280M560 470V90h55v380M650 470V160h55v310M60 470h680" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="7"/><text x="400" y="550" fill="#fff" font-size="38" font-family="sans-serif" text-anchor="middle">${words}</text></svg>`,
  )
}

export const readFile = (path: string) => uploaded.get(path) ?? seeded.get(path)

export const forgetFiles = () => uploaded.clear()
