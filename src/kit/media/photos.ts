import { reactive, watch, type Ref } from 'vue'
import { top } from '@/host/stack'
import { getPhotos, isForbidden, type PhotoSource } from '@/platform/camera'
import { isPhone, openAppSettings } from '@/platform/system'
import { unsentFiles } from '@/platform/unsentFiles'
import type { Address, BodyOf } from '@/service/api'
import { getFileAccessHttpUrl } from '@/service/files'
import { failureText, http } from '@/service/http'
import { pickOption } from '@/kit/pickers/pickOption'
import { join, split } from '@/kit/texts'
import { tip } from '@/kit/action/tip'
import type { Option } from '@/kit/types'
import { shrink } from './upload'

const sources: Option[] = [
  ['camera', '拍照'],
  ['album', '从相册选择'],
]

/** File choosers also return files that are no pictures, or empty. A phone may give a picture no type. */
const isPicture = ({ type, size }: File) =>
  size > 0 && !/^(text|audio|video|application(?!\/octet-stream))\//.test(type)

/** Lets the user take photos or pick some. None where the user cancelled. */
export async function pickPhotos({ per = 1, cameraOnly = false } = {}): Promise<File[]> {
  const source = cameraOnly ? 'camera' : isPhone ? await askSource() : undefined
  if (isPhone && !source) return []
  const page = top.value
  try {
    const files = await getPhotos(source, per)
    const pictures = files.filter(isPicture)
    if (pictures.length < files.length) tip.toast('所选文件不是图片，未添加')
    else if (pictures.length > per) tip.toast(`一次最多选择${per}张图片`)
    return pictures.slice(0, per)
  } catch (failure) {
    const name = source === 'camera' ? '相机' : '相册'
    if (!isForbidden(failure)) tip.error('无法打开相机或相册')
    else if (await tip.confirm(`没有${name}权限，是否前往设置打开`, { page })) await openAppSettings()
    return []
  }
}

const askSource = () => pickOption<PhotoSource>('添加照片', sources)

interface Recognition<P extends string> {
  fields?: BodyOf<`POST ${P}`>
  tenant?: boolean
  cameraOnly?: boolean
  offlineText?: string
  /** Learns of the photo before it is sent, to show it. */
  picked?: (photo: File) => unknown
}

/** Takes a photo for the back end to read: a face, a card. Nothing where there is no photo, or no answer to it. */
export async function recognise<P extends Address<'POST'>>(
  to: P,
  { fields, tenant, cameraOnly, picked, offlineText = '失败,请检查网络' }: Recognition<P> = {},
) {
  const [photo] = await pickPhotos({ cameraOnly })
  if (!photo) return undefined
  picked?.(photo)
  try {
    const sending = shrink(photo).then((file) => http.upload(to, file, { fields, tenant }))
    return { photo, answer: await tip.busy('正在上传中...', sending) }
  } catch (failure) {
    tip.error(failureText(failure, offlineText))
    return undefined
  }
}

/** A picture in a field: uploading, stored, or marked as failed. */
export interface Photo {
  id: string
  state: 'sending' | 'stored' | 'failed'
  /** The address that the screen shows it from. */
  address: string
  path: string
  file?: File
  /** The file has its watermark already, which must show when it was taken, not when it was retried. */
  marked?: boolean
  /** After a reload, its file is read from the device. */
  reading?: Promise<void>
  /** Ends the wait for its upload. */
  drop?: () => void
}

/**
 * The model of a photo field. It is called directly, not through an event: the form may have been left while its submit
 * waits for a photo, and an unmounted component emits nothing.
 */
export interface PhotosModel {
  modelValue?: string | null
  'onUpdate:modelValue'?: (value: string | null | undefined) => void
}

export interface PhotosOf {
  /** Stored paths joined by ",": what the record keeps. */
  value: Ref<string | null | undefined>
  send: (file: File) => Promise<string>
  /** Draws something on a photo before it is sent. */
  mark?: (photo: File) => Promise<File>
  /** The ids of those that are not stored yet, where they are to outlast a reload. */
  waiting?: Ref<string[]>
  /** Is given each upload, and a function that retries it. */
  sending?: (work: Promise<void>, again: () => void) => void
  /** A new photo takes the place of the former one. */
  single?: boolean
  /** New ones stand before the others. */
  newest?: boolean
  /** Changes whenever the form is cleared: what is not stored yet goes, too. */
  cleared?: () => unknown
}

/**
 * Keeps the pictures of a field in step with the record. Only stored pictures are in the record; a failed one stays
 * here, marked, until it is retried or removed. An upload's answer goes to its own picture, wherever that is by then.
 */
export function usePhotos({ value, waiting, send, mark, sending, single, newest, cleared }: PhotosOf) {
  const photos = reactive<Photo[]>([])
  let closed = false
  /** The field is hidden while its form is still open, so the user could not remove a failed picture. */
  let hidden = false
  const paths = () => join(photos.map(({ path }) => path))

  watch(
    value,
    (now) => {
      if ((now ?? '') === paths()) return
      // an emptied field starts afresh; a record that loaded late keeps what was picked meanwhile
      const picked = now ? photos.filter(({ path }) => !path) : []
      const stored = split(now).map(
        (path): Photo =>
          photos.find((photo) => photo.path === path) ?? {
            id: unsentFiles.newId(),
            state: 'stored',
            path,
            address: getFileAccessHttpUrl(path),
          },
      )
      replaceAll(newest ? [...picked, ...stored] : [...stored, ...picked])
    },
    { immediate: true, flush: 'sync' },
  )

  watch(
    () => cleared?.(),
    () => replaceAll(photos.filter(({ path }) => path)),
    { flush: 'sync' },
  )

  function replaceAll(next: Photo[]) {
    for (const photo of photos) if (!next.includes(photo)) forget(photo)
    photos.splice(0, photos.length, ...next)
  }

  function forget({ id, drop, file, address, path }: Photo) {
    drop?.()
    if (file) URL.revokeObjectURL(address)
    if (waiting && !path) unsentFiles.remove(id)
  }

  function hold(photo: Photo, file: File, marked = false) {
    if (photo.file) URL.revokeObjectURL(photo.address)
    Object.assign(photo, { file, marked, address: closed ? '' : URL.createObjectURL(file) })
  }

  const keep = ({ id, file, marked }: Photo) => waiting && !closed && unsentFiles.set(id, { file: file!, marked })

  function place(id: string, state: Photo['state']) {
    const photo: Photo = reactive({ id, state, address: '', path: '' })
    if (newest) photos.unshift(photo)
    else photos.push(photo)
    return photo
  }

  async function read(photo: Photo) {
    const kept = await unsentFiles.get(photo.id)
    photo.reading = undefined
    if (kept) return hold(photo, kept.file, kept.marked)
    replaceAll(photos.filter((other) => other !== photo))
    tip.error('未上传的照片或文件已丢失，请重新添加')
  }

  if (waiting) {
    for (const id of newest ? [...waiting.value].reverse() : waiting.value) {
      const photo = place(id, 'failed')
      photo.reading = read(photo)
    }
    const ids = () => photos.filter(({ path }) => !path).map(({ id }) => id)
    watch(
      () => ids().join(),
      () => (waiting.value = ids()),
      { flush: 'sync' },
    )
  }

  async function upload(photo: Photo) {
    photo.state = 'sending'
    try {
      if (photo.reading) await photo.reading
      if (mark && photo.file && !photo.marked) {
        hold(photo, await mark(photo.file), true)
        if (photos.includes(photo)) keep(photo)
      }
      if (!photos.includes(photo)) return
      const path = await send(photo.file!)
      if (!photos.includes(photo)) return
      Object.assign(photo, { path, state: 'stored' })
      if (single) replaceAll([photo])
      value.value = paths()
      if (waiting && !closed) unsentFiles.remove(photo.id)
    } catch (failure) {
      if (!photos.includes(photo)) return
      photo.state = 'failed'
      if (hidden) return
      if (!closed) tip.error((failure as Error).message)
      throw failure
    }
  }

  /** Tells the form of an upload, and how its next submit starts that again. */
  function announce(photo: Photo, work: Promise<void>) {
    work.catch(() => undefined) // the picture itself is marked
    sending?.(work, () => !hidden && photo.state === 'failed' && photos.includes(photo) && start(photo))
  }

  function start(photo: Photo) {
    const work = new Promise<void>((resolve, reject) => {
      photo.drop = resolve
      upload(photo).then(resolve, reject)
    })
    announce(photo, work)
  }

  return {
    photos,
    add(files: File[]) {
      for (const file of files) {
        const photo = place(unsentFiles.newId(), 'sending')
        hold(photo, file)
        keep(photo)
        start(photo)
      }
    },
    retry: start,
    remove(photo: Photo) {
      replaceAll(photos.filter((other) => other !== photo))
      value.value = paths()
    },
    /** The field was hidden: its failed pictures stay, but do not block the submit. */
    hide: () => void (hidden = true),
    /** The field is shown again: its failed pictures are retried by the next submit. */
    show() {
      hidden = false
      for (const photo of photos) if (photo.state === 'failed') announce(photo, Promise.reject(new Error('上传失败')))
    },
    /** Frees what the screen held. Uploads go on. */
    close() {
      closed = true
      for (const { file, address } of photos) if (file) URL.revokeObjectURL(address)
    },
  }
}
