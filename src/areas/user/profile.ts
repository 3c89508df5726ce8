import { day, number, pills, text } from '@/kit/controls'
import { addYears, today } from '@/kit/dates'
import type { Group, Input } from '@/kit/form/useForm'
import type { Account, Profile } from './records'

export interface ProfileForm extends Profile {
  /** A new account name; nothing leaves it as it is. */
  username: string | null
  identifyCode: string | null
  sex: number | null
}

export const blankProfile = (): ProfileForm => ({
  username: null,
  identifyCode: null,
  sex: 1,
  home: '',
  age: 0,
  cultrue: '',
  joinTime: today(),
  source: '',
  profession: '',
  educationTime: '',
  ownerUnit: '',
  workUnit: '',
})

/**
 * The form as a stored person fills it. The account name stays empty: sending it would reset the password. Whoever reads
 * it again gives the same `start`, so that no day moves on overnight.
 */
export function profileOf(stored: Partial<Account & Profile>, start = blankProfile()): ProfileForm {
  const fields = Object.entries(start).map(([key, blank]) => [
    key,
    key in stored ? stored[key as keyof Profile] : blank,
  ])
  return {
    ...Object.fromEntries(fields),
    username: null,
    sex: stored.sex === null ? null : stored.sex == '2' ? 2 : 1,
    joinTime: stored.joinTime === null ? null : stored.joinTime || start.joinTime,
  }
}

const accountRows: Input<ProfileForm>[] = [
  ['新的账号', 'username', text({ hint: '输入新的账号', help: '新的账号修改后重置密码为初始密码,留空则不进行修改' })],
  ['身份证号', 'identifyCode', text({ tall: true, hint: '请输入身份证号', help: '身份证号留空则不进行修改' })],
  [
    '性　　别:',
    'sex',
    pills({
      options: [
        [1, '男'],
        [2, '女'],
      ],
    }),
  ],
]

/** Only the steel company keeps personnel files here, and it asks related parties in other words than its staff. */
export function profileRows(tenant?: string, userType?: string | null): Group<ProfileForm>[] {
  if (tenant != '3') return [accountRows]
  const staff = userType == '1'
  const party = userType == '2'
  const from = addYears(today(), -100)
  return [
    accountRows,
    [
      ['年　　龄:', 'age', number({ whole: true, hint: '请输入年龄', help: '(优先以身份证出生日期为准）' })],
      ['籍　　贯:', 'home', text({ hint: '请输入籍贯' })],
      ['文化程度:', 'cultrue', text({ hint: '请输入文化程度' })],
      [party ? '进厂时间:' : '工作时间:', 'joinTime', day({ from, help: staff ? '参加工作时间' : undefined })],
      ['施工单位:', 'workUnit', text({ hint: '请输入施工单位', show: () => party })],
      ['单位院校: ', 'source', text({ hint: '请输入单位、院校', help: '从何单位、院校分配来', show: () => staff })],
      [party ? '工种名称:' : '工种专业:', 'profession', text({ hint: '请输入对应名称' })],
      [party ? '业主单位:' : '分配单位:', 'ownerUnit', text({ hint: '请输入单位名称', help: '分配至何单位工作' })],
      ['教育时间:', 'educationTime', day({ from, hint: '请输入教育时间' })],
    ],
  ]
}
