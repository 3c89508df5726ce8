import { decode } from '@/host/address'
import { today } from '@/kit/dates'
import { firstBelow } from './certificates'
import type { CardRead, CertTypeNode } from './records'

/** What a photo of the card changes in a form: what could not be read stays as it was. The photo goes with the number. */
export const takenFrom = ({ name, idCard, savePath }: CardRead, photoField: 'savePath' | 'frontPic') => ({
  ...(name && { name }),
  ...(idCard && { idCard }),
  // who registers may type the number himself
  ...((idCard || photoField === 'frontPic') && { [photoField]: savePath ?? '' }),
})

/** The server takes an identity card in the shape of a certificate. */
export const asCertificate = () => ({
  name: '',
  idCard: '',
  phone: '',
  licenseDate: today(),
  expirationDate: today(),
  frontPic: '',
  avatar: '',
})

/** Of the first kind that there is; what the tree doesn't have is left out. */
export function firstKind(tree?: CertTypeNode[] | null) {
  const { type, workType, workItem } = firstBelow(tree ?? [], '1')
  return { type, workType: workType || undefined, workItem: workItem || undefined }
}

/** Whom a public address is about: it says so before its page, as "?userId=1/#/pages/…", under any key. */
export function userIdIn(address: string): string {
  const [asked, page] = [address.indexOf('?'), address.indexOf('/#/')]
  return asked >= 0 && asked < page ? decode(address.slice(asked, page).split('=')[1] ?? '') : ''
}
