/*
 * Draws a text as a barcode and returns it in the shape of an uploaded PNG file.
 */
import { readFile } from 'node:fs/promises'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'

/** A picture of a code, for a journey to scan. */
export async function codePicture(text: string, format: 'QRCode' | 'EAN13' = 'QRCode') {
  // The path is relative to the working directory, so the run has to start where node_modules
  // lies.
  const binary = await readFile('node_modules/zxing-wasm/dist/writer/zxing_writer.wasm')
  prepareZXingModule({ overrides: { wasmBinary: binary.buffer as ArrayBuffer } })
  const { image, error } = await writeBarcode(text, { format, scale: 6 })
  if (!image) throw new Error(error)
  return { name: 'code.png', mimeType: 'image/png', buffer: Buffer.from(await image.arrayBuffer()) }
}
