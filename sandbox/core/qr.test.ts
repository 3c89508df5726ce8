/*
 * Draws two texts as QR codes, reads the stored pictures back with the decoder and expects the
 * same texts, one of them with Chinese characters.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import { readFile } from './files'
import { qrPicture } from './qr'

const binary = readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm')
// The reader takes its binary from here, so this comes before the first read.
prepareZXingModule({ overrides: { wasmBinary: Uint8Array.from(binary).buffer } })

test('each stored code reads as its own text', async () => {
  const texts = ['{"type":"energyLock","key":"1700000000001000003"}', 'https://plant.example/?place=热风炉平台']
  const paths = texts.map(qrPicture)
  const read = await Promise.all(paths.map(async (path) => (await readBarcodes(readFile(path)!.bytes))[0]?.text))
  expect(read).toEqual(texts)
})
