import type { NoticeMessage } from './records'

export const isMail = ({ openType, openPage }: NoticeMessage) => openType === 'component' && openPage.includes('email')

/** Cut after twelve characters, so that each title keeps to its line. */
export const titleOf = (message: NoticeMessage) => {
  const title = (isMail(message) && message.emailTitle) || message.titile || ''
  return title.length < 12 ? title : `${title.slice(0, 12)}...`
}

/** What stands under the title: formatted text, or words of our own where there is none. */
export function abstractOf(message: NoticeMessage): { html: string } | { text: string } {
  const html = isMail(message) ? message.msgContent : message.msgAbstract
  if (html || isMail(message)) return { html }
  return { text: message.busType === 'hiddenTrouble' ? '隐患描述：' : '无摘要' }
}
