import { readId } from '@/host/address'
import { store } from '@/platform/store'

const KEY = 'operationDesk'

/** The desk that was chosen on the hub; '' for none. It is kept as JSON text, but plain text counts too. */
export function chosenDesk(): string {
  const kept = store.get<unknown>(KEY)
  return typeof kept === 'string' ? readId(kept) : ''
}

export const chooseDesk = (desk: string) => store.set(KEY, JSON.stringify(desk))
