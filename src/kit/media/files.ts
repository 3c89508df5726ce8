import { decode } from '@/host/address'
import { saveFile } from '@/platform/files'
import { escapeFile, fileKind, getFileAccessHttpUrl } from '@/service/files'
import { http } from '@/service/http'
import { settings } from '@/service/settings'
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

/** The same for lists that hold films too: these are played, from the file server. */
export const openFile = (path: string) =>
  /\.(avi|mp4|rmvb)$/.test(path) ? playFilm(settings.fileUrl + escapeFile(path)) : downloadFile(path)
