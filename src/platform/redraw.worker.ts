import { paint, type Redrawing } from './redraw'

/** Redraws pictures beside the page, which stays quick meanwhile. Returns undefined if it cannot. */
addEventListener('message', async ({ data }: MessageEvent<{ photo: Blob; of: Redrawing }>) => {
  try {
    const picture = await createImageBitmap(data.photo)
    const canvas = new OffscreenCanvas(1, 1)
    paint(canvas, picture, picture, data.of)
    const { type, quality } = data.of
    postMessage(await canvas.convertToBlob({ type, quality }))
  } catch {
    postMessage(undefined)
  }
})
