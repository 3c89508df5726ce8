import { openOutside, platform } from './system'

/** The address of the package that lies on the phone, whole: whoever cancels the installation need not fetch it again. */
let fetched = ''

/** Fetches a new version of the app and hands it to the phone. `report` hears how many percent have come. */
export async function installPackage(url: string, report: (percent: number) => void) {
  // an iPhone takes apps from web pages and stores alone
  if (platform === 'ios') return openOutside(url)
  const [{ FileTransfer }, { Filesystem, Directory }, { FileOpener }] = await Promise.all([
    import('@capacitor/file-transfer'),
    import('@capacitor/filesystem'),
    import('@capacitor-community/file-opener'),
  ])
  const { uri: path } = await Filesystem.getUri({ directory: Directory.Cache, path: 'korvane.apk' })
  if (fetched !== url) {
    fetched = ''
    const listener = await FileTransfer.addListener('progress', ({ bytes, contentLength }) =>
      report(Math.floor((bytes / Math.max(contentLength, bytes, 1)) * 100)),
    )
    try {
      await FileTransfer.downloadFile({ url, path, progress: true, readTimeout: 200_000 })
    } finally {
      await listener.remove()
    }
  }
  fetched = '' // a package that cannot be opened is fetched anew
  // the system checks that the package comes from the app's own makers, replaces the app and starts it again
  await FileOpener.open({ filePath: path, contentType: 'application/vnd.android.package-archive' })
  fetched = url
}
