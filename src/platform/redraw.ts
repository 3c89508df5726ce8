export interface Size {
  width: number
  height: number
}

export interface Redrawing {
  /** 1 keeps the size. */
  scale: number
  type: string
  quality: number
  /** Drawn on the result, so far from its upper edge. */
  over?: { drawing: ImageBitmap; top: number }
}

/** The size of a picture at a scale. */
export const scaled = ({ width, height }: Size, scale: number): Size => ({
  width: Math.round(width * scale) || 1,
  height: Math.round(height * scale) || 1,
})

export function paint(
  canvas: HTMLCanvasElement | OffscreenCanvas,
  picture: CanvasImageSource,
  size: Size,
  { scale, over }: Redrawing,
) {
  Object.assign(canvas, scaled(size, scale))
  const pen = canvas.getContext('2d') as CanvasRenderingContext2D
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
  if (over) pen.drawImage(over.drawing, 0, over.top)
}
