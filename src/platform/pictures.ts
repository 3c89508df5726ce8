import { paint, type Redrawing, type Size } from './redraw'
import { platform } from './system'

export { scaled, type Size } from './redraw'

/** Reads a picture the right way up. */
export async function readPicture(address: string): Promise<HTMLImageElement> {
  const image = new Image()
  image.src = address
  await new Promise((resolve, reject) => {
    image.addEventListener('load', resolve)
    image.addEventListener('error', reject)
  })
  return image
}

async function withPicture<T>(photo: Blob, use: (image: HTMLImageElement) => T): Promise<T> {
  const address = URL.createObjectURL(photo)
  try {
    return use(await readPicture(address))
  } finally {
    URL.revokeObjectURL(address)
  }
}

export const measurePicture = (photo: Blob) =>
  withPicture(photo, ({ naturalWidth, naturalHeight }): Size => ({ width: naturalWidth, height: naturalHeight }))

/** An iPhone draws no larger pictures reliably. */
export const drawableScale = ({ width, height }: Size) =>
  platform === 'ios' ? Math.min(1, 2048 / Math.max(width, height)) : 1

/** Writes a drawing into a file. */
export const writePicture = (canvas: HTMLCanvasElement, type = 'image/png', quality?: number) =>
  new Promise<Blob>((resolve, reject) => {
    canvas.toBlob((content) => (content ? resolve(content) : reject(new Error('Nothing drawn'))), type, quality)
  })

/** Draws a photo anew: beside the page, which stays quick meanwhile, or in it where the browser is too old for that. */
export async function redrawPicture(photo: Blob, of: Redrawing): Promise<Blob> {
  const drawn = typeof OffscreenCanvas === 'undefined' ? undefined : await redrawBeside(photo, of)
  if (drawn) return drawn
  const canvas = document.createElement('canvas')
  await withPicture(photo, (image) => {
    paint(canvas, image, { width: image.naturalWidth, height: image.naturalHeight }, of)
  })
  return writePicture(canvas, of.type, of.quality)
}

const redrawBeside = (photo: Blob, of: Redrawing) =>
  new Promise<Blob | undefined>((resolve) => {
    const worker = new Worker(new URL('redraw.worker.ts', import.meta.url), { type: 'module' })
    const end = (picture?: Blob) => {
      worker.terminate()
      resolve(picture)
    }
    worker.addEventListener('message', ({ data }) => end(data))
    worker.addEventListener('error', () => end())
    // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a worker has none
    worker.postMessage({ photo, of })
  })
