import { onBackKey, top } from '@/host/stack'
import { nameWindow } from '@/host/title'

/** Shows pictures over the whole screen, beginning with one of them. The back key closes them, not the page. */
export async function previewImages(addresses: string[], start = 0) {
  const { showImagePreview } = await import('vant/es/image-preview')
  const preview = showImagePreview({
    images: addresses,
    startPosition: start,
    closeable: true,
    closeOnPopstate: false,
    teleport: '#app',
    onClose() {
      forget?.()
      unname?.()
    },
  })
  const forget = top.value && onBackKey(top.value, () => preview?.close())
  const unname = top.value && nameWindow(top.value, () => '图片预览')
}
