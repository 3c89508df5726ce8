import type { Rolldown } from 'vite'

/** What everybody comes to first. */
const START = /\/src\/pages\/index\/index\.vue$/
const LOGIN = /\/src\/pages\/login\/login\.vue$/
const PAGE = /\/src\/(?:pages|subPages)\/(.*)\/[^/]+\.vue$/
/** Our own code that knows no business. Libraries and areas lie in files of their own, with whoever needs them. */
const COMMON = /\/src\/(kit|service|host|platform)\/[^?]+\.(ts|vue)(\?|$)/

/** So many of all pages, in so many folders, make a module one that many share. */
const SHARE = 1 / 25
const FOLDERS = 3
/** A module of fewer letters weighs less than the request for it. */
const SMALL = 1000

const areaOf = (id: string) => /\/src\/areas\/([^/]+)\//.exec(id)?.[1]
/** So many pages make a module part of its area's file. */
const AREA_PAGES = 25

/**
 * Cuts the app by who needs what, whatever pages there are. "app" is what starts it and shows the first page. "kit" is
 * what many pages share, with the table of all pages: one file that comes in the quiet, so that a tap fetches little
 * more than its page. An area of very many pages has such a file of its own, which comes with the first of them.
 */
export function chunks(): Rolldown.Plugin {
  const files = new Map<string, string>()
  return {
    name: 'chunks',
    buildEnd() {
      const ids = [...this.getModuleIds()]
      /** Modules with all that they cannot run without. */
      const needed = (...roots: string[]) => {
        const found = new Set(roots)
        for (const id of found) for (const other of this.getModuleInfo(id)?.importedIds ?? []) found.add(other)
        return [...found]
      }
      const named = (name: RegExp) => ids.filter((id) => name.test(id))

      const pages = named(PAGE)
      const users = new Map<string, string[]>()
      for (const page of pages) {
        for (const id of needed(page)) users.set(id, [...(users.get(id) ?? []), PAGE.exec(page)![1]!])
      }

      // what another area imports goes into a second file, or the whole area's file would come with it
      const lent = new Set(
        ids.filter(areaOf).flatMap((id) => {
          const imported = this.getModuleInfo(id)!.importedIds
          return needed(...imported.filter((other) => areaOf(other) && areaOf(other) !== areaOf(id)))
        }),
      )

      files.clear()
      for (const [id, folders] of users) {
        const shared = folders.length >= pages.length * SHARE && new Set(folders).size >= FOLDERS
        if (shared && COMMON.test(id)) files.set(id, 'kit')
        const area = areaOf(id)
        if (area && folders.length >= AREA_PAGES) files.set(id, lent.has(id) ? `${area}-lent` : area)
      }
      for (const id of named(/\/src\/app\/pageFiles\.ts$/)) files.set(id, 'kit')

      const [main, ...started] = needed(...named(/\/src\/app\/main\.ts$/))
      const login = needed(...named(LOGIN))
      const early = login.filter((id) => files.get(id) === 'kit')
      for (const id of needed(...started, ...named(START), ...early)) files.set(id, 'app')
      for (const id of users.keys()) {
        if (files.has(id) || login.includes(id) || !COMMON.test(id) || !id.endsWith('.ts')) continue
        const { code, importedIds } = this.getModuleInfo(id)!
        const bringsNothing = importedIds.every((other) => ['app', 'kit'].includes(files.get(other)!))
        if (code!.length < SMALL && bringsNothing) files.set(id, 'kit')
      }
      // a page beside the app, such as the form designer's, loads neither
      const beside = ids.filter((id) => this.getModuleInfo(id)?.isEntry && !needed(id).includes(main!))
      for (const id of needed(...beside)) files.delete(id)
    },
    outputOptions: (options) => ({
      ...options,
      codeSplitting: {
        groups: [{ debugName: 'chunks', name: (id) => files.get(id) ?? null, includeDependenciesRecursively: false }],
      },
    }),
  }
}
