import { decode } from '@/host/address'
import { saveFile } from '@/platform/files'
import { fileKind, fileServerUrl, getFileAccessHttpUrl } from '@/service/files'
import { http } from '@/service/http'
import { previewImages } from './preview'
import { openSheet } from '@/kit/page/sheets'
import { tip } from '@/kit/action/tip'

/** Shows a stored picture over the whole screen. */
export const previewImage = (path: string) => previewImages([getFileAccessHttpUrl(path)])

/** Fetches a file and hands it to the device. */
export async function saveStored(path: string) {
  const address = getFileAccessHttpUrl(path)
  const name = decode(address.split('?')[0]!).split('/').pop()!
  try {
    await tip.busy(
      '加载中...',
      http.download(address).then((content) => saveFile(content, name)),
    )
  } catch {
    tip.error('文件识别失败!')
  }
}

/** Opens a stored file for the user: a picture here, anything else with whatever the device reads it with. */
export const downloadFile = (path: string) => (fileKind(path) === 'image' ? previewImage(path) : saveStored(path))

/** Plays a film over the page. */
export const playFilm = (src: string) => openSheet(() => import('./VideoSheet.vue'), { src })

const isFilm = (path: string) => /\.(avi|mp4|rmvb)$/.test(path)

/** Opens a file of a list that holds films too: these are played, from the file server. */
export const openFile = (path: string) => (isFilm(path) ? playFilm(fileServerUrl(path)) : downloadFile(path))

/** The same where films lie with all other stored files, as those of permits do. */
export const openStaticFile = (path: string) =>
  isFilm(path) ? playFilm(getFileAccessHttpUrl(path)) : downloadFile(path)
