import { usePage } from '@/host/page'
import { photos } from '@/kit/controls'
import { useForm, type Input } from '@/kit/form/useForm'
import type { PhotosOptions } from '@/kit/media/upload'

interface Scene {
  /** Stored paths joined by ",". */
  scenePic: string
}

/** Photos of the scene. They stay on their page, and go along with whatever is confirmed there. */
export function useScenePhotos(needed: boolean, how: PhotosOptions) {
  const page = usePage()
  let missing = ''
  const form = useForm<Scene>({
    start: () => ({ scenePic: '' }),
    validations: [({ scenePic }) => !needed || !!scenePic || [missing, 'scenePic']],
  })
  const rows: Input<Scene>[] = [['现场照片:', 'scenePic', photos({ ...how, star: () => needed })]]

  return {
    form,
    rows,
    /** Waits for running uploads and returns whether to go on. Says so where a photo is required and missing. */
    async checkPhotos(text = '请上传现场照片') {
      missing = text
      return (await form.check!()) && page.isOpen
    },
  }
}
