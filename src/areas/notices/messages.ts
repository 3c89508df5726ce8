import type { NoticeMessage } from './records'

export const isMail = ({ openType, openPage }: NoticeMessage) =>
  openType === 'component' && !!openPage?.includes('email')

/** Cut after twelve characters, so that each title keeps to its line. */
export const titleOf = (message: NoticeMessage) => {
  const title = (isMail(message) && message.emailTitle) || message.titile || ''
  return title.length < 12 ? title : `${title.slice(0, 12)}...`
}

/** The formatted text under the title, or a fixed text where there is none. */
export function abstractOf(message: NoticeMessage): string {
  if (isMail(message)) return message.msgContent ?? ''
  return message.msgAbstract || (message.busType === 'hiddenTrouble' ? '隐患描述：' : '无摘要')
}
