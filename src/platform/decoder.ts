import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'

// served beside the app: a plant's network may reach no other server
prepareZXingModule({ overrides: { locateFile: () => wasm } })

/** The kinds of codes, as callers number them. */
const kinds = ['qr_code', 'ean_13', 'ean_8'] as const

/**
 * Returns a function that reads the first code in a picture. The app brings its own decoder, since the web views of few
 * phones have one. "0,1,2" names the kinds of codes.
 */
export function makeDecoder(wanted: string) {
  const detector = new BarcodeDetector({ formats: wanted.split(',').map((nth) => kinds[Number(nth)] ?? 'qr_code') })
  return async (picture: Blob | HTMLVideoElement): Promise<string | undefined> =>
    (await detector.detect(picture))[0]?.rawValue
}
