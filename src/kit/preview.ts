/** Shows pictures over the whole screen, beginning with one of them. */
export async function previewImages(addresses: string[], start = 0) {
  const { showImagePreview } = await import('vant/es/image-preview')
  showImagePreview({ images: addresses, startPosition: start, closeable: true, teleport: '#app' })
}
