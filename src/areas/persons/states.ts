import type { Tone } from '@/kit/types'
import type { Certificate } from './records'

const states: Record<string, { text: string; tone: Tone }> = {
  0: { text: '待审核', tone: 'act' },
  1: { text: '有效', tone: 'done' },
  2: { text: '已过期', tone: 'danger' },
  3: { text: '待复审', tone: 'due' },
  '-1': { text: '审核不通过', tone: 'danger' },
}

/** How a certificate stands; nothing for a status that is not known here. */
export const certificateState = ({ status }: Pick<Certificate, 'status'>) => states[status]
