import { usePage } from '@/host/page'
import { open } from '@/host/stack'
import { tip } from '@/kit/action/tip'
import { useAct } from '@/kit/action/useAct'
import { useLocation } from '@/kit/media/location'
import { recognise } from '@/kit/media/photos'
import type { Loaded } from '@/kit/record/useLoaded'
import { withResultAsMessage } from '@/service/api'
import { http, resultOf } from '@/service/http'
import { courseQuery } from './course'
import type { ReSignFlag, TrainingCourse } from './records'

/** The user's sign-in to a course; null if there is none. */
export const askSignIn = (trainingRecordId: string) =>
  http.get('/st/trainingStuRecord/validSignIn', { trainingRecordId })

/**
 * The ways to sign in to a course, with the position that goes along. `standing` is what the page knows of the user's
 * sign-in: it is loaded again after one.
 */
export function useSignIn(
  course: Loaded<TrainingCourse>,
  standing: Loaded<any>,
  location: Parameters<typeof useLocation>[0] = {},
) {
  const page = usePage()
  const offerText = '获取定位失败,是否授权打开定位；如已授权,请重启APP'
  const { address, initLocation, getLocation, isWanted } = useLocation({ ...location, offerText })
  void initLocation(true)

  /** Looks for the position again while it is missing. Only a course or a plant that demands one makes the user wait. */
  function passesPosition() {
    if (address.value) return true
    void getLocation()
    if (course.data!.locationFlag != 1 && !isWanted()) return true
    tip.alert('获取定位失败或定位中,请确认手机设置是否授权或等待定位完成再试', 2000)
    return false
  }

  const byTap = useAct<ReSignFlag>({
    needs: [course, standing],
    async send(reSignFlag) {
      const body = { trainingRecordId: course.data!.id, address: address.value, reSignFlag }
      return withResultAsMessage(await http.post('/st/trainingStuRecord/signIn', body))
    },
    hasArrived: async () => !!(await resultOf(askSignIn(course.data!.id))),
    next: () => standing.reload(),
    offlineText: '网络错误',
  })

  async function passesFaceCheck() {
    if (!(await tip.confirm('签到前需要进行人脸认证'))) return false
    const checked = await recognise('/customSys/user/validUserface', { cameraOnly: true, tenant: false })
    if (!checked) return false
    if (checked.answer.code == 200) return true
    await tip.tell(checked.answer.message || '人脸认证失败', '提示')
    return false
  }

  async function signIn(way: 'tap' | 'signature' | 'faceAndSignature', reSignFlag: ReSignFlag) {
    if (!passesPosition()) return
    if (way === 'tap') return void (await byTap.run(reSignFlag))
    if (way === 'faceAndSignature' && !(await passesFaceCheck())) return
    // beside the address: a link that carried the position would sign in whoever is not there
    const query = { ...courseQuery(course.data!.id), reSignFlag }
    page.later(0, () => open('/pages/training/written', query, { address: address.value }))
  }

  /** Signs in as an act for the foot of a page, which waits while a sign-in is under way. */
  const signInAct = (way: () => Parameters<typeof signIn>[0], reSignFlag: ReSignFlag) => ({
    get busy() {
      return byTap.busy
    },
    run: () => signIn(way(), reSignFlag).then(() => true),
  })

  return { address, signInAct }
}
