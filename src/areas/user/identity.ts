import { decode } from '@/host/address'
import { today } from '@/kit/dates'
import { defaultKind } from './certificates'
import type { CardRead, CertTypeNode } from './records'

/** What a photo of the card changes in a form: what could not be read stays as it was. The photo goes with the number. */
export const fieldsFrom = ({ name, idCard, savePath }: CardRead, photoField: 'savePath' | 'frontPic') => ({
  ...(name && { name }),
  ...(idCard && { idCard }),
  // who registers may type the number himself
  ...((idCard || photoField === 'frontPic') && { [photoField]: savePath ?? '' }),
})

/** An identity card is sent as a certificate, so its form has a certificate's fields. */
export const blankIdCard = () => ({
  name: '',
  idCard: '',
  phone: '',
  licenseDate: today(),
  expirationDate: today(),
  frontPic: '',
  avatar: '',
})

/** The kind under which an identity card is stored: the first in the tree. What the tree doesn't have is left out. */
export function firstKind(tree?: CertTypeNode[] | null) {
  const { type, workType, workItem } = defaultKind(tree ?? [], '1')
  return { type, workType: workType || undefined, workItem: workItem || undefined }
}

/** The id of the person whom a public address shows. It stands before the page, under any key: "?userId=1/#/…". */
export function userIdIn(address: string): string {
  const [asked, page] = [address.indexOf('?'), address.indexOf('/#/')]
  return asked >= 0 && asked < page ? decode(address.slice(asked, page).split('=')[1] ?? '') : ''
}
