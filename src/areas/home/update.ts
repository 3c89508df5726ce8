import { settings } from '@/service/settings'

/** A newer version of the app. */
export interface NewVersion {
  /** What has changed, separated by ",". */
  content?: string | null
  /** The package's path on the file server. */
  url: string
  /** 2 and 3 must be installed, and 3 has a notice of its own; any other can wait. */
  ver: number
}

declare module '@/service/api' {
  interface Api {
    /** Has the code 200 for a newer version alone. */
    'GET /bd/appVersion/queryAppVersion': NewVersion
  }
}

/** The changes, a line each, numbered from the second on. */
export const changesOf = ({ content }: NewVersion) =>
  (content ?? '')
    .split(',')
    .map((part, at) => (at ? `${at}、${part}` : part))
    .join('\n')

/** Where the package lies. The phone installs what comes from there, so it must be on the file server. */
export function packageAddress({ url }: NewVersion): string | undefined {
  const base = `${settings.fileUrl.replace(/\/+$/, '')}/`
  const address = new URL(base + url.replace(/^\/+/, '')).href
  return address.startsWith(new URL(base).href) ? address : undefined
}
