import { isPhone, platform } from './system'

const toBase64 = (content: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(String(reader.result).split(',')[1] ?? ''))
    reader.addEventListener('error', () => reject(reader.error))
    reader.readAsDataURL(content)
  })

/** Keeps a file on the device under its name. A phone then opens it with whatever reads such files there. */
export async function saveFile(content: Blob, name: string) {
  if (!isPhone) {
    const link = document.createElement('a')
    link.href = URL.createObjectURL(content)
    link.download = name
    link.click()
    // the browser still reads it after the click
    return void setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
  }
  const [{ Directory, Filesystem }, { FileViewer }] = await Promise.all([
    import('@capacitor/filesystem'),
    import('@capacitor/file-viewer'),
  ])
  const data = await toBase64(content)
  const { uri } = await Filesystem.writeFile({ path: name, data, directory: Directory.Data, recursive: true })
  await FileViewer.openDocumentFromLocalPath({ path: uri })
}

/** The name to upload a file by. Android sends only the low byte of each character, so it gets one for each byte. */
export const uploadName = (name: string) =>
  platform === 'android' ? String.fromCharCode(...new TextEncoder().encode(name)) : name
