import { computed, reactive, ref, type Ref } from 'vue'
import type { CourseMaterialEntry } from '../records'
import { isFinished } from './materials'

/** Which of a course's videos is played, and how far each has come on this visit. */
export function usePlayer(videos: Ref<CourseMaterialEntry[]>) {
  const videoIndex = ref<number>()
  /** By stored path, in seconds. */
  const reached = reactive(new Map<string, { playedTime: number; totalTime: number }>())

  const current = computed(() => (videoIndex.value === undefined ? undefined : videos.value[videoIndex.value]))
  const times = computed(() => reached.get(current.value?.url ?? '') ?? { playedTime: 0, totalTime: 0 })

  const player = reactive({
    videoIndex,
    current,
    times,
    /** 'idle' before the first video and after one that could not be played. */
    state: 'idle' as 'idle' | 'shown' | 'ended',
    isPlay: false,
    /** Where the shown video started, in seconds. */
    initialTime: 0,

    /** A video goes on where it was left. One that was watched to its end starts anew. */
    open(index = videoIndex.value ?? 0) {
      const entry = videos.value[index]!
      const left = reached.get(entry.url)
      if (left) player.initialTime = left.playedTime < left.totalTime ? left.playedTime : 0
      else player.initialTime = isFinished(entry) ? 0 : Number(entry.initialTime) || 0
      videoIndex.value = index
      player.state = 'shown'
      player.isPlay = true
    },

    timeupdate({ currentTime, duration }: HTMLVideoElement) {
      if (duration > 0) reached.set(current.value!.url, { playedTime: currentTime, totalTime: duration })
    },
  })
  return player
}

export type Player = ReturnType<typeof usePlayer>
