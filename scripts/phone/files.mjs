import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

/** Leaves a file alone that has this content already, so that the phone makers' tools don't build it again. */
export function write(file, content) {
  if (existsSync(file) && readFileSync(file).equals(Buffer.from(content))) return
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, content)
}

export const edit = (file, change) => write(file, change(readFileSync(file, 'utf8')))

/** The files in a folder and below it, by their paths from there. */
export const filesIn = (folder) =>
  readdirSync(folder, { recursive: true }).filter((name) => statSync(join(folder, name)).isFile())

export function copyFiles(from, to) {
  for (const name of filesIn(from)) write(join(to, name), readFileSync(join(from, name)))
}

/** As `String.replace`, but fails where the tool's template no longer has the place. */
export function replace(text, place, replacement) {
  if (text.search(place) < 0) throw new Error(`The project has no ${place}: it is not the one that this script knows`)
  return text.replace(place, replacement)
}
