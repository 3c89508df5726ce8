import { shallowRef } from 'vue'
import { http } from './http'

/** Fetches the user's permissions and returns them by code. Until they have loaded, or if that fails, there are none. */
export function usePermissions(): (code: string) => boolean {
  const codes = shallowRef<string[]>([])
  http
    .get('/customSys/user/getPermisList')
    .then(({ success, result }) => {
      if (success) codes.value = (result ?? []).map(({ perms }) => perms)
    })
    .catch(() => undefined)
  return (code) => codes.value.includes(code)
}
