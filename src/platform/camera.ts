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
    if (hasCode(failure, CANCELLED)) return []
    throw failure
  }
}

// the plugin's codes, for the camera and for the album
const CANCELLED = ['OS-PLUG-CAMR-0006', 'OS-PLUG-CAMR-0020']
const FORBIDDEN = ['OS-PLUG-CAMR-0003', 'OS-PLUG-CAMR-0005']

const hasCode = (failure: unknown, codes: string[]) => codes.includes((failure as { code?: string }).code ?? '')

/** Whether no photo came because the user has forbidden it to the app. Only the phone's settings change that. */
export const isForbidden = (failure: unknown) => hasCode(failure, FORBIDDEN)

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
