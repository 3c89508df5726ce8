import { shallowRef } from 'vue'
import { http } from './http'

/** Asks what the user may do, and answers it by code. Until the answer has come, and without one, nothing. */
export function usePermissions(): (code: string) => boolean {
  const codes = shallowRef<string[]>([])
  http
    .get('/customSys/user/getPermisList')
    .then(({ success, result }) => {
      if (success) codes.value = result.map(({ perms }) => perms)
    })
    .catch(() => undefined)
  return (code) => codes.value.includes(code)
}
