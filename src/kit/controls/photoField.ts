import { computed, effectScope, onScopeDispose, toRaw } from 'vue'
import { usePage } from '@/host/page'
import { WAITING, type Waiting } from '@/platform/unsent'
import { useFormAround, useRowAround } from '@/kit/form/useForm'
import { usePhotos, type PhotosModel, type PhotosOf } from '@/kit/media/photos'

type Field = ReturnType<typeof usePhotos>

/** By the record or entry that they belong to, and their field in it. */
const fields = new WeakMap<object, Map<string, Field>>()

/**
 * The photos or files that a control shows. Those of a row are its form's: the row may go and come back, and the page be
 * loaded anew, while one is on its way or waits for another try.
 */
export function usePhotoField(model: PhotosModel, of: Pick<PhotosOf, 'send' | 'mark' | 'single' | 'newest'>): Field {
  const page = usePage()
  const form = useFormAround()
  const around = useRowAround()
  const common = { ...of, cleared: () => form?.cleared }

  if (!around?.row()[2].uploads) {
    const value = computed({ get: () => model.modelValue, set: (paths) => model['onUpdate:modelValue']?.(paths) })
    // no row of the form tells that its photo is on the way, so it has to come before the form is validated
    const alone = usePhotos({ ...common, sending: form?.waitFor, value })
    onScopeDispose(() => {
      if (page.isOpen) alone.hide()
      alone.close()
    })
    return alone
  }

  const data: Record<string, string | null | undefined> & Waiting = around.form.data
  const [, name] = around.row()
  const known = fields.get(toRaw(data)) ?? new Map<string, Field>()
  fields.set(toRaw(data), known)

  function begin() {
    // in a scope of its own: what is on its way when the page closes still has to reach the form
    const made = effectScope(true).run(() =>
      usePhotos({
        ...common,
        sending: form?.waitForUpload ?? form?.waitFor,
        value: computed({ get: () => data[name], set: around!.change }),
        waiting: computed({
          get: () => data[WAITING]?.[name] ?? [],
          set: (ids) => (data[WAITING] = { ...data[WAITING], [name]: ids }),
        }),
      }),
    )!
    void page.gone.then(made.close)
    known.set(name, made)
    return made
  }

  const field = known.get(name) ?? begin()
  field.show()
  onScopeDispose(() => page.isOpen && field.hide())
  return field
}
