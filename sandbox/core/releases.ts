/*
 * Keeps a row for each published app version, with a stored package file whose content is merely
 * the version string.
 */
import type { NewVersion } from '@/areas/home/update'
import { seedFile } from './files'
import { records } from './records'

interface Release extends NewVersion {
  id: string
  version: string
}

export const releases = records<Release>({})

/** Brings out a new version of the app for phones. */
export function publish(version: string, level: number, content: string) {
  const url = seedFile(`/group1/korvane/app/korvane-${version}.apk`, 'application/vnd.android.package-archive', version)
  // The version doubles as the row's id.
  releases.rows.push({ id: version, version, ver: level, content, url })
}
