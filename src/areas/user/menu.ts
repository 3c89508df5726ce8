import type { Route } from '@/host/pages'
import type { IconName } from '@/kit/icons'
import type { User } from '@/service/records'

/** A line of a menu: it opens a page, does something, or only shows a value. */
export interface MenuEntry {
  label: string
  icon: IconName
  /** A route name or an address, or what it does. */
  open?: Route | (() => unknown)
  /** Shown at the end of the line. */
  value?: string
  /** Whether the phone or face that it leads to is confirmed already. */
  identified?: boolean
  show?: boolean
}

interface Owner {
  /** The stored record of the session. */
  user?: User
  /** What the server says of the person now; nothing until it has answered. */
  personal?: Partial<User>
  /** The names of the posts held. */
  post: string
}

/** Everything about one's own account and records. */
export const centreMenu = ({ user, personal, post }: Owner): MenuEntry[] => [
  { label: '个人二维码', icon: 'code', open: 'userQrCode' },
  { label: '证件', icon: 'medal', open: 'certificate' },
  {
    label: '个人文件',
    icon: 'file',
    open: `/pages/user/userAdditionalFiles?userId=${encodeURIComponent(user?.id ?? '')}`,
  },
  { label: '个人请假', icon: 'calendar', open: 'applyVacation' },
  { label: '切换部门', icon: 'swap', open: 'departModal' },
  { label: '手机认证', icon: 'phone', open: 'identify', identified: personal && !!personal.phone },
  { label: '人脸认证', icon: 'face', open: 'faceIdentify', identified: personal && !!personal.identifyAvatar },
  { label: '身份证认证', icon: 'card', open: 'identifyCardRegister' },
  { label: '安全承诺书', icon: 'shield', open: 'safePromise', show: !!post && user?.relTenantIds == '3' },
  { label: '零违章承诺书', icon: 'shield', open: 'violatePromise', show: personal?.userType == '2' },
  { label: '账号信息修改', icon: 'pen', open: 'personalEdit' },
]
