export interface Size {
  width: number
  height: number
}

export interface Redrawing {
  /** Of the width and of the height. */
  share: number
  type: string
  quality: number
  /** Drawn on the result, so far from its upper edge. */
  over?: { drawing: ImageBitmap; top: number }
}

/** What a picture measures at a share of its size. */
export const scaled = ({ width, height }: Size, share: number): Size => ({
  width: Math.round(width * share) || 1,
  height: Math.round(height * share) || 1,
})

export function paint(
  canvas: HTMLCanvasElement | OffscreenCanvas,
  picture: CanvasImageSource,
  size: Size,
  { share, over }: Redrawing,
) {
  Object.assign(canvas, scaled(size, share))
  const pen = canvas.getContext('2d') as CanvasRenderingContext2D
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
  if (over) pen.drawImage(over.drawing, 0, over.top)
}
