import { computed, ref, watch, type Ref } from 'vue'
import { onReturn } from '@/host/page'
import { tip } from '@/kit/action/tip'
import { draftOf } from '@/kit/form/drafts'
import { useLoadedAfter, type Loaded } from '@/kit/record/useLoaded'
import { captureSession, failureText, http, isNoResponse, resultOf } from '@/service/http'
import type { User } from '@/service/records'
import type { CourseMaterialEntry, TrainingCourse } from '../records'
import { convertToDataList, isFinished, mergeData, statusCode, tenantOf } from './materials'

/** What the player knew at a video's end; nothing for a file. */
type Played = Partial<Pick<CourseMaterialEntry, 'totalTime' | 'playedTime' | 'initialTime' | 'videoProgress'>>

/**
 * How far the trainee is with a course's materials. Only what the back end has saved counts as finished. What it has not
 * saved yet stays on the phone, also over a restart, so that nobody has to watch a video twice.
 */
export function useProgress(courseId: string, course: Loaded<TrainingCourse>, trainee: Ref<User | undefined>) {
  const saved = useLoadedAfter(
    course,
    ({ trainingFile }) => {
      const query = { courseId, tenantId: tenantOf(trainee.value), username: trainee.value?.username }
      return !!trainingFile && !!trainee.value && http.get('/st/tstCourseVideoRecording/allList', query)
    },
    { nullable: true },
  )

  const entriesWith = (records?: CourseMaterialEntry[] | null) =>
    mergeData(course.data ? convertToDataList(course.data, trainee.value) : [], records ?? [])
  const entries = computed(() => entriesWith(saved.data))

  const draft = () => draftOf<Record<string, Played>>(`study ${courseId} ${trainee.value?.username}`)
  /** By stored path. */
  const unsaved = computed(() => (trainee.value && draft().get()) || {})
  const saving = ref(0)

  function note(url: string, played?: Played) {
    const { [url]: _former, ...others } = unsaved.value
    const all = played ? { ...others, [url]: played } : others
    if (Object.keys(all).length) draft().set(all)
    else draft().remove()
  }

  const readEntry = async (url: string) => entriesWith(await saved.read()).find((entry) => entry.url === url)

  async function saveOrUpdate(url: string, played: Played) {
    const isSameSession = captureSession()
    // a save answers no id, and an entry without its id would make a second record
    const before = await readEntry(url)
    if (!isSameSession()) throw new Error('The trainee has signed out')
    if (!before) return // the course no longer has it
    const entry = { ...before, ...played, status: statusCode.已完成 }
    try {
      await resultOf(http.post('/st/tstCourseVideoRecording/saveOrUpdate', entry))
      saved.data = [...(saved.data ?? []), entry]
    } catch (failure) {
      if (!isNoResponse(failure) || !isFinished((await readEntry(url))!)) throw failure
    }
  }

  async function saveEach() {
    try {
      for (const [url, played] of Object.entries(unsaved.value)) {
        await saveOrUpdate(url, played)
        note(url)
      }
      return true
    } catch (failure) {
      tip.error(`学习进度未保存：${failureText(failure, '网络错误,请稍后重试')}`)
      return false
    }
  }

  let turn = Promise.resolve(true)

  /** Saves what is unsaved, one save after the other, and returns whether all of it is saved now. */
  function save(): Promise<boolean> {
    saving.value++
    turn = turn.then(saveEach).finally(() => saving.value--)
    return turn
  }

  function finish({ url }: CourseMaterialEntry, played: Played = {}) {
    note(url, played)
    void save()
  }

  watch(() => trainee.value?.id, saved.reload)
  watch(() => course.ready, save)
  onReturn(() => course.ready && void save())

  return { saved, entries, unsaved, saving, save, finish }
}
