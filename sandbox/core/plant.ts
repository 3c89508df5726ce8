/*
 * Holds the people, places and equipment of the made-up plant and looks up their names. People are
 * a record store, made anew from the seed after a reset, whereas places and equipment are plain
 * lists that a reset does not restore. They are tied together by ids only: a place names the one
 * above it, and equipment names its place and the equipment above it.
 */
import type { User } from '@/service/records'
import { depart } from './departs'
import { seedFile } from './files'
import { idOf } from './ids'
import { records } from './records'

/** One plant for all areas: the same departments, people, places and equipment everywhere. */

/** A person as the server keeps one; clients never see the password. */
export interface Person extends User {
  /** What the person may do, as codes. */
  perms: string[]
  /** What the person signs in with, once that was changed. Records go on naming people by `username`. */
  account?: string
  /** Absent: the password that all made-up people share. */
  password?: string
}

const officerPerms = [
  'dw:add:hv',
  'dw:add:rw',
  'dw:add:zd',
  'dw:add:tx',
  'submission:isPartol',
  'submission:isSafeProvement',
]

const portrait = seedFile(
  '/group1/korvane/seed/portrait.svg',
  'image/svg+xml',
  '<svg xmlns="http://www.w3.org/2000/svg" width="400" height="500"><path fill="#438edb" d="M0 0h400v500H0z"/><path fill="#25313f" d="M30 500c0-120 80-150 170-150s170 30 170 150z"/><ellipse cx="200" cy="220" rx="90" ry="115" fill="#eec39a"/><path fill="#25313f" d="M106 210C90 50 310 50 294 210c-20-80-168-80-188 0z"/></svg>',
)

/**
 * The id depends on the username alone, so it is the same in every run. For 1001 the phone ends in
 * 01001 and the identify code in 10011001, which makes eleven and eighteen digits. Whatever is
 * given in more replaces the defaults.
 */
export function person(username: string, realname: string, departName: string, more: Partial<Person> = {}): Person {
  return {
    id: idOf(`person ${username}`),
    username,
    realname,
    avatar: '',
    relTenantIds: '3',
    orgCode: depart(departName).orgCode,
    sex: '1',
    phone: `138000${username.padStart(5, '0')}`,
    identifyCode: `4201061985${username.padStart(4, '0').slice(-4)}${username.padStart(4, '0').slice(-4)}`,
    userType: '1',
    userTypeDetail: '正式员工',
    perms: ['dw:add:tx', 'submission:isSafeProvement'],
    identifyAvatar: portrait,
    ...more,
  }
}

/**
 * The order matters, since the position gives both account and department: the first is 1021 in
 * 转炉车间, the second 1022 in 原料车间, the fourth 1024 in 转炉车间 again. The posts name 1021 and 1024 as
 * holders of a job there.
 */
const extras = '马俊 刘洋 张敏 王磊 李强 黄伟 徐静 高飞 宋佳 唐勇 韩梅 冯涛 曹阳 彭辉 邓超'

export const people = records<Person>({
  search: ['username', 'realname', 'phone'],
  seed: () => [
    person('1001', '林晓峰', '安全环保部', { perms: officerPerms }),
    person('1002', '周建国', '高炉车间'),
    person('1003', '陈立新', '炼铁厂', { perms: officerPerms }),
    person('1004', '吴敏', '能源动力厂', { sex: '2' }),
    person('1005', '赵海涛', '高炉车间'),
    person('1006', '孙丽', '人力资源部', { sex: '2' }),
    person('1007', '何志强', '相关方', { userType: '2', userTypeDetail: '相关方人员' }),
    person('1008', '郑伟', '高炉车间', { identifyAvatar: '' }),
    person('1011', '沈雪', '气体公司', { sex: '2', relTenantIds: '11', perms: ['dw:add:hv'] }),
    person('1012', '许文博', '燃料公司', { relTenantIds: '12', perms: ['dw:add:rw', 'dw:add:tx'] }),
    person('admin', '系统管理员', 'Brantor集团', { perms: ['switch:user'] }),
    ...extras
      .split(' ')
      .map((name, at) => person(String(1021 + at), name, ['转炉车间', '原料车间', '钳工班'][at % 3]!)),
  ],
})

/** A person by account. */
export function who(username: string): Person {
  // Finds by username, not by a changed sign-in name, and throws for an unknown one, where namesOf
  // lets it stand as it is.
  const found = people.rows.find((one) => one.username === username)
  if (!found) throw new Error(`No person "${username}"`)
  return found
}

/** The full names of several accounts, in their order. */
export const namesOf = (usernames?: string | null) =>
  (usernames ?? '')
    .split(',')
    .filter(Boolean)
    .map((one) => people.rows.find(({ username }) => username === one)?.realname ?? one)
    .join(',')

export interface Place {
  id: string
  /** The digits on the place's QR code. */
  code: string
  placeName: string
  /**
   * The id of the place above, absent at the top. The digits alone do not tell it: 1002 lies in
   * 1001.
   */
  parent?: string
}

const place = (code: string, placeName: string, parent?: string): Place => ({ id: code, code, placeName, parent })

export const places: Place[] = [
  place('1001', '炼铁厂'),
  place('1002', '2号高炉', '1001'),
  place('100201', '热风炉平台', '1002'),
  place('100202', '煤气除尘间', '1002'),
  place('1003', '能源动力厂'),
  place('100301', '1号变电所', '1003'),
  place('100302', '氧气球罐区', '1003'),
  place('1005', '炼钢厂'),
  place('100501', '转炉炉前平台', '1005'),
]

/** A place's name with those above it. */
export function placePath(id: string): string {
  const found = places.find((one) => one.id === id)
  if (!found) return ''
  // Climbs to the top first, so 100201 gives 炼铁厂/2号高炉/热风炉平台. The climb ends at a place without a
  // parent or at an unknown id, so parents must not form a circle.
  return (found.parent ? `${placePath(found.parent)}/` : '') + found.placeName
}

export interface Equipment {
  id: string
  equipmentCode: string
  equipmentName: string
  pid?: string
  /**
   * A place's id, which may differ from that of the equipment above: 200101 stands at 100201, its
   * parent 2001 at 1002.
   */
  place: string
}

const equipment = (code: string, equipmentName: string, at: string, pid?: string): Equipment => ({
  id: code,
  equipmentCode: code,
  equipmentName,
  place: at,
  pid,
})

export const equipmentList: Equipment[] = [
  equipment('2001', '2号高炉风机', '1002'),
  equipment('200101', '2号助燃风机', '100201', '2001'),
  equipment('200102', '除尘风机', '100202', '2001'),
  equipment('2002', '变电所设备', '100301'),
  equipment('200201', '低压开关柜', '100301', '2002'),
]
