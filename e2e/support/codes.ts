import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'
import { top } from './app'

/** A picture of a code, for a journey to scan. */
export async function codePicture(text: string, format: 'QRCode' | 'EAN13' = 'QRCode') {
  const binary = await readFile('node_modules/zxing-wasm/dist/writer/zxing_writer.wasm')
  prepareZXingModule({ overrides: { wasmBinary: binary.buffer as ArrayBuffer } })
  const { image, error } = await writeBarcode(text, { format, scale: 6 })
  if (!image) throw new Error(error)
  return { name: 'code.png', mimeType: 'image/png', buffer: Buffer.from(await image.arrayBuffer()) }
}

/** From now on the phone's camera looks at a code: that of a text, or a PNG picture of one. */
export async function holdUp(page: Page, code: string | Buffer) {
  const buffer = typeof code === 'string' ? (await codePicture(code)).buffer : code
  await page.evaluate(
    (picture) => {
      navigator.mediaDevices.getUserMedia = async () => {
        const image = new Image()
        image.src = picture
        await image.decode()
        const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
        const drawing = canvas.getContext('2d')!
        drawing.fillStyle = '#fff'
        setInterval(() => {
          drawing.fillRect(0, 0, 640, 480)
          drawing.drawImage(image, 200, 120, Math.min(image.width, 340), Math.min(image.height, 340))
        }, 50)
        return canvas.captureStream(10)
      }
    },
    `data:image/png;base64,${buffer.toString('base64')}`,
  )
}

/** Scans a code with the start page's scanner. */
export async function scanAtHome(page: Page, code: string | Buffer) {
  await holdUp(page, code)
  await top(page).getByRole('button', { name: '扫码' }).click()
}
