import { ref } from 'vue'
import { usePage } from '@/host/page'
import { getCoordinateSystem, getPosition, openLocationSettings, type Position } from '@/platform/location'
import { posToCity } from '@/service/geocoder'
import { http } from '@/service/http'
import { tip } from '@/kit/action/tip'
import { sameCode } from '@/kit/texts'

/** An address without its first level: the province, or the city where there is none. */
export const withoutRegion = (address: string) => address.replace(/^.+?(省|市|自治区|自治州|县|区)/, '')

interface LocationOf {
  system?: ReturnType<typeof getCoordinateSystem>
  /** Whether a place is wanted so much that the user is offered the phone's settings; the server can switch it on. */
  wanted?: boolean
  /** The question that offers those settings. */
  offerText?: string
}

/** Where something is done, as a short address that goes with its record: '' until it is found. */
export function useLocation({
  system = getCoordinateSystem(),
  wanted = false,
  offerText = '获取定位失败,是否授权打开定位',
}: LocationOf = {}) {
  const page = usePage()
  const address = ref('')
  const position = ref<Position>()

  async function getLocation() {
    try {
      position.value = await getPosition(system)
    } catch (failure) {
      console.warn('No position:', (failure as Error).message)
      position.value = undefined
      address.value = ''
      if (wanted && (await tip.confirm(offerText, { page }))) await openLocationSettings()
      return
    }
    const { latitude, longitude } = position.value
    if (!latitude && !longitude) return
    try {
      const found = await posToCity(position.value)
      if (found) address.value = withoutRegion(found)
    } catch (failure) {
      console.warn('No address:', (failure as Error).message)
    }
  }

  /** Begins, without waiting for what the server says of it. */
  function initLocation(readSetting = false) {
    if (readSetting) {
      http
        .get('/bd/config/getConfigValue', { configKey: 'location_set' })
        .then(({ success, result }) => success && (wanted = sameCode(result, 1)))
        .catch(() => undefined)
    }
    return getLocation()
  }

  return { address, position, initLocation, getLocation, isWanted: () => wanted }
}
