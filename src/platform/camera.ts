import { isPhone } from './system'

export type PhotoSource = 'camera' | 'album'

/**
 * Takes a photo, or lets the user pick up to so many from the album; without a source a browser offers both. None where
 * the user cancelled. Fails where the phone forbids it.
 */
export async function getPhotos(source: PhotoSource | undefined, most: number): Promise<File[]> {
  if (!isPhone) return chooseFiles({ accept: 'image/*', many: most > 1, camera: source === 'camera' })
  const { Camera } = await import('@capacitor/camera')
  try {
    const taken =
      source === 'camera'
        ? [await Camera.takePhoto({ quality: 90 })]
        : (await Camera.chooseFromGallery({ allowMultipleSelection: most > 1, limit: most })).results
    return await Promise.all(taken.flatMap(({ webPath }) => (webPath ? readLocal(webPath) : [])))
  } catch (failure) {
    // the plugin's codes for a user who went back: from the camera, from the album
    if (['OS-PLUG-CAMR-0006', 'OS-PLUG-CAMR-0020'].includes((failure as { code?: string }).code ?? '')) return []
    throw failure
  }
}

async function readLocal(path: string): Promise<File> {
  const content = await (await fetch(path)).blob()
  return new File([content], path.split('/').pop()!.split('?')[0]!, { type: content.type })
}

/** The file chooser of the phone or the browser. Where it tells of no cancelling, the promise stays open. */
export const chooseFiles = ({ accept = '', many = false, camera = false } = {}) =>
  new Promise<File[]>((resolve) => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept, multiple: many, hidden: true })
    if (camera) input.setAttribute('capture', 'environment')
    const end = () => {
      input.remove()
      resolve(Array.from(input.files ?? []))
    }
    input.addEventListener('change', end)
    input.addEventListener('cancel', end)
    // an iPhone may clear away what stands in no document, and the choice with it
    document.body.append(input)
    input.click()
  })
