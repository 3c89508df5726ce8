/*
 * Stores system messages and notices, one copy for each receiver, so that every copy has a read
 * flag of its own. The copies of one sending share an anntId, and tell is called once, after the
 * last copy is stored.
 */
import type { NoticeMessage } from '@/areas/notices/records'
import { tell } from './channel'
import { stamp } from './clock'
import { newId } from './ids'
import { people } from './plant'
import { records } from './records'

interface Sent extends NoticeMessage {
  sendTime: string
  /** Whose copy it is. */
  to: string
}

export const notices = records<Sent>({ search: ['titile'] })

type Words = Pick<NoticeMessage, 'titile'> & Partial<Omit<Sent, 'to'>>

/** Sends people a system message, or, without names, everybody a notice. */
export function sendNotice({ titile, msgAbstract = '', ...more }: Words, usernames?: string[]) {
  const anntId = newId()
  // Only a missing list means everybody; an empty one stores no copy.
  for (const to of usernames ?? people.rows.map(({ username }) => username)) {
    notices.add(
      {
        anntId,
        titile,
        msgAbstract,
        msgContent: msgAbstract,
        msgCategory: usernames ? '2' : '1',
        readFlag: '0',
        sendTime: stamp(),
        sender: '系统管理员',
        busType: '',
        busId: '',
        openType: '',
        openPage: '',
        ...more,
        to,
      },
      'admin',
    )
  }
  tell(usernames)
}
