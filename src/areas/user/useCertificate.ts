import { usePage } from '@/host/page'
import { useLoaded } from '@/kit/record/useLoaded'
import { http } from '@/service/http'

/**
 * The certificate that the page's address names. The server has no address for a single one, so it is looked for among
 * its holder's. It is not handed over, because the browser would keep the card's number in its history.
 */
export function useCertificate() {
  const page = usePage()
  const id = page.entityId()
  const userId = page.id('userId')
  return useLoaded(async () => {
    const answer = await (userId
      ? http.get('/ce/specialOperationCert/listByOneUserId', { userId })
      : http.get('/ce/specialOperationCert/listByUserId'))
    return { ...answer, result: answer.result?.find((one) => one.id == id) ?? null! }
  })
}
