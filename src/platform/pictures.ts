/** Reads a picture the right way up, decoded beside the main thread. */
export async function readPicture(source: Blob | string): Promise<HTMLImageElement> {
  const address = typeof source === 'string' ? source : URL.createObjectURL(source)
  const image = new Image()
  image.crossOrigin = 'anonymous'
  image.src = address
  try {
    await image.decode()
    return image
  } finally {
    if (address !== source) URL.revokeObjectURL(address)
  }
}

/** Writes a drawing into a file. */
export const writePicture = (canvas: HTMLCanvasElement, type: string, quality?: number) =>
  new Promise<Blob>((resolve, reject) => {
    canvas.toBlob((content) => (content ? resolve(content) : reject(new Error('Nothing drawn'))), type, quality)
  })

/** The same picture at a share of its width and height. */
export async function scalePicture(source: Blob, share: number, quality: number): Promise<Blob> {
  const image = await readPicture(source)
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(image.naturalWidth * share))
  canvas.height = Math.max(1, Math.round(image.naturalHeight * share))
  canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height)
  return writePicture(canvas, source.type === 'image/png' ? source.type : 'image/jpeg', quality)
}
