import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { defaultWriterOptions, prepareZXingModule } from 'zxing-wasm/writer'
import { seedFile } from './files'
import { idOf } from './ids'

const binary = readFileSync(createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm'))
// waited for here, once, so that seeds can draw without waiting
const writer = await prepareZXingModule({
  overrides: { wasmBinary: Uint8Array.from(binary).buffer },
  fireImmediately: true,
})

/** A QR code that reads `text`, as a PNG. */
export function drawQr(text: string): Uint8Array {
  const { image, error } = writer.writeBarcodeFromText(text, { ...defaultWriterOptions, format: 'QRCode', scale: 12 })
  if (!image) throw new Error(error)
  return Uint8Array.from(image)
}

/** Stores a QR code that reads `text` and returns its path, which is the same for the same text. */
export const qrPicture = (text: string) => seedFile(`/group1/korvane/qr/${idOf(text)}.png`, 'image/png', drawQr(text))
