/** A message as one person has it. */
export interface NoticeMessage {
  /** The person's own copy: by this it is deleted. */
  id: string
  /** What was announced: by this it is marked read. */
  anntId: string
  titile?: string | null
  emailTitle?: string | null
  /** Formatted text. */
  msgAbstract?: string | null
  msgContent?: string | null
  /** "1" a notice, "2" a system message. */
  msgCategory: '1' | '2'
  /** "0" unread */
  readFlag: string
  sendTime?: string | null
  sender?: string | null
  /** "hiddenTrouble" leads to that record. */
  busType?: string | null
  busId?: string | null
  /** "file": `openPage` holds attachments; "component" with "email" in `openPage`: a mail. */
  openType?: string | null
  openPage?: string | null
}

declare module '@/service/api' {
  interface Api {
    'GET /sys/announcementSend/getMyAnnouncementSend': Paged<NoticeMessage>
    'PUT /sys/sysAnnouncementSend/editByAnntIdAndUserId': Write<{ anntId: string }>
    'PUT /sys/sysAnnouncementSend/readAll': Write<NoFields>
    'DELETE /sys/sysAnnouncementSend/delete': null
  }
}
