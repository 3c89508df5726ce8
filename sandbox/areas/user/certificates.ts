/*
 * Keeps people's certificates and other personal files, with the kinds that a certificate can be
 * filed under. Everything about kinds derives from one table: tree is the nested form that clients
 * get, and allKinds the flat one that seeds and new certificates are matched against. Certificates
 * are read through certificatesOf, which works out their status for today, while changes go to the
 * stored rows. A filed certificate, new or changed, goes back to status 0.
 */
import type { Certificate } from '@/areas/persons/records'
import { certificateState } from '@/areas/persons/states'
import type { CertTypeNode, UserAdditionalFile } from '@/areas/user/records'
import { onPublic, on } from '../../core/answers'
import { at, day } from '../../core/clock'
import { dictionaries } from '../../core/dictionaries'
import { picture, readFile, seedFile } from '../../core/files'
import { idOf } from '../../core/ids'
import { people, who } from '../../core/plant'
import { cut, records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'

/** The papers that people keep with their accounts: certificates, and files of any kind. */

const kinds: Record<string, Record<string, string>> = {
  特种作业: {
    电工作业: '高压电工作业 低压电工作业',
    焊接与热切割作业: '熔化焊接与热切割作业 压力焊作业',
    高处作业: '登高架设作业 高处安装、维护、拆除作业',
    冶金生产安全作业: '煤气作业',
  },
  特种设备作业: {
    起重机作业: '起重机司机 起重机指挥',
    场内机动车辆作业: '叉车司机',
    压力容器作业: '快开门式压力容器操作',
  },
  安全管理: { 金属冶炼: '主要负责人 安全生产管理人员' },
  其他: { 应急救援: '急救员' },
}

/**
 * Items are parted at spaces, so the name of an item must not contain one: '高压电工作业 低压电工作业' becomes
 * two leaves.
 */
const tree: CertTypeNode[] = Object.entries(kinds).map(([category, types]) => ({
  typeName: category,
  child: Object.entries(types).map(([workType, items]) => ({
    typeName: workType,
    child: items.split(' ').map((typeName) => ({ typeName })),
  })),
}))

/**
 * The type is the place of the category in kinds, counted from 1, so a category put in front would
 * renumber the rest. 叉车司机 comes out with type '2' and workType 场内机动车辆作业.
 */
const allKinds = tree.flatMap(({ child }, nth) =>
  child!.flatMap((work) =>
    work.child!.map(({ typeName }) => ({ type: String(nth + 1), workType: work.typeName, workItem: typeName })),
  ),
)

type Held = Certificate & Kept

/**
 * Builds a seeded certificate backwards from the days it has left. With 700, it was issued 1491
 * days ago and expires in 700 days; with -40, it ran out 40 days ago. The workItem must be one of
 * allKinds, or the certificate ends up without type, workType and workItem.
 */
function held(username: string, workItem: string, status: number, daysLeft: number, more?: Partial<Held>): Held {
  const { realname, identifyCode } = who(username)
  // The time of filing is the day after the issue, but at least one day back. The review falls
  // 1095 days before the end while that is still ahead, and otherwise on the last day: 1500 days
  // left give a review in 405 days, 700 give one in 700.
  return {
    ...allKinds.find((kind) => kind.workItem === workItem)!,
    id: idOf(`certificate ${workItem} of ${username}`),
    createBy: username,
    createTime: at(Math.min(-1, daysLeft - 2190)),
    userRealName: realname,
    idNumber: `T${identifyCode}`,
    licenseDate: day(daysLeft - 2191),
    expirationDate: day(daysLeft),
    firstDate: day(daysLeft - 2191),
    reviewDate: day(daysLeft > 1095 ? daysLeft - 1095 : daysLeft),
    frontPic: picture('certificate', '特种作业操作证', ['#0b8062', '#12453a']),
    backPic: '',
    status,
    ...more,
  }
}

/**
 * The stored status stays as it is; only the shown copy turns to 2. The last day itself is still
 * valid, because the date has to be earlier than today. A status of 0 or -1 does not change with
 * time.
 */
const certificates = records<Held>({
  // an approved one expires by itself
  add: ({ status, expirationDate }) => ({ status: [1, 3].includes(+status) && expirationDate! < day() ? 2 : status }),
  // The seeds cover the different states: 1 and 0, a 3 whose review date is five days past, a -1
  // with its reason, and a 1 that ran out 40 days ago and so shows as 2.
  seed: () => [
    held('1001', '安全生产管理人员', 1, 700),
    held('1001', '急救员', 0, 2185),
    held('1002', '高处安装、维护、拆除作业', 1, 1500),
    held('1002', '煤气作业', 1, 400),
    held('1004', '低压电工作业', 1, 1300, { backPic: picture('certificate-back', '复审记录', ['#4a6076', '#25313f']) }),
    held('1004', '高压电工作业', 3, 1090, { reviewDate: day(-5) }),
    held('1005', '熔化焊接与热切割作业', 1, -40),
    held('1005', '叉车司机', -1, 2170, {
      certNumber: 'N1-420106-0381',
      reason: '照片模糊，看不清证书编号，请重新拍摄',
    }),
    held('1007', '熔化焊接与热切割作业', 1, 1700),
  ],
})

/** The certificates of the person with an id, as they stand today. */
export const certificatesOf = (userId = '') =>
  certificates.rows.filter(({ createBy }) => createBy === people.get(userId)?.username).map(certificates.show)

onPublic('GET /ce/specialOperationCertType/queryList', () => tree)
on('GET /ce/specialOperationCert/listByUserId', ({ user }) => certificatesOf(user.id))
onPublic('GET /ce/specialOperationCert/listByOneUserId', ({ query }) => certificatesOf(query.userId))
onPublic('GET /sys/userInfo/getLicensePage', (call) =>
  cut(certificatesOf(call.query.userId), call, (one) => ({ ...one, statusName: certificateState(one)?.text })),
)

on('POST /ce/specialOperationCert/addCert', ({ body, user }) => {
  const { userRealName, idNumber, licenseDate, expirationDate, firstDate, reviewDate, frontPic } = body
  // These seven have to be filled in; backPic and certNumber may be missing and are added
  // afterwards.
  const needed = { userRealName, idNumber, licenseDate, expirationDate, firstDate, reviewDate, frontPic }
  if (!Object.values(needed).every(Boolean)) refuse('证件信息不完整')
  // Dates in the form year-month-day sort as text. The same day for both passes.
  if (expirationDate! < licenseDate!) refuse('有效截止日期不能早于开始日期')
  // whatever status comes along, it goes to be reviewed
  const filed = { ...needed, backPic: body.backPic ?? '', certNumber: body.certNumber, status: 0, reason: '' }

  // An update replaces the papers but not the kind, since filed carries no type, workType or
  // workItem. Even a valid certificate loses its 1 by it.
  if (body.id) {
    if (certificates.need(body.id).createBy !== user.username) refuse('只能更新自己的证件')
    certificates.edit(body.id, filed)
    return null
  }
  // All three fields must match the same entry, so a known item under the wrong category finds
  // nothing.
  const kind = allKinds.find((one) =>
    Object.entries(one).every(([key, value]) => body[key as keyof typeof one] === value),
  )
  if (!kind) refuse('作业项目不存在')
  // One that has expired or been turned down counts as well: it is renewed by sending its id, not
  // by filing another.
  if (certificatesOf(user.id).some(({ workItem }) => workItem === kind.workItem)) refuse('相同作业证不支持多次提交')
  certificates.add({ ...filed, ...kind }, user.username)
  return null
})

on('DELETE /ce/specialOperationCert/delete', ({ query: { id = '' }, user }) => {
  // The status is today's, so a certificate stored with 1 can be deleted once it has run out.
  // Somebody else's id is not found here and goes on to removeOwn, which refuses it.
  if (certificatesOf(user.id).some((one) => one.id === id && one.status === 1)) refuse('有效的证件不能删除')
  certificates.removeOwn(id, user.username)
  return null
})

/**
 * The key under which the types are registered and by which files looks up their names; both have
 * to use the same text.
 */
const FILE_TYPES = 'tbd_file_types,file_type_name,id'
const fileTypes = ['体检报告', '保险凭证', '劳动合同', '学历证明', '其他']
dictionaries({ [FILE_TYPES]: () => fileTypes.map((name) => [idOf(`file type ${name}`), name]) })

/**
 * The type is stored as the id that dictionaries makes from the same words, so a type outside
 * fileTypes would have no name to show.
 */
const kept = (createBy: string, type: string, description: string, filePath: string): UserAdditionalFile & Kept => ({
  id: idOf(`file ${type} of ${createBy}`),
  createBy,
  createTime: at(-30),
  fileType: idOf(`file type ${type}`),
  description,
  filePath,
})

/**
 * Rows know their owner by username, while mainId is a person's id, so the filter has to go
 * through people.
 */
const files = records<UserAdditionalFile & Kept>({
  texts: { fileType: FILE_TYPES },
  filters: { mainId: ({ createBy }, id) => createBy === people.get(id)?.username },
  seed: () => {
    const report = picture('health-report', '职业健康体检报告')
    const policy = seedFile('/group1/korvane/seed/policy.txt', 'text/plain', '意外伤害保险凭证')
    return [
      kept('1001', '体检报告', '年度职业健康体检，未见异常', report),
      kept('1005', '体检报告', '煤气岗位在岗期间体检', report),
      kept('1007', '体检报告', '入厂前体检，可从事高处作业', report),
      kept('1007', '保险凭证', '意外伤害保险，保期一年', policy),
    ]
  },
})

on('GET /bd/userAdditionalFiles/listUserAdditionalFiles', (call) =>
  call.query.mainId === call.user.id ? files.page(call) : refuse('只能查看本人的文件'),
)

on('POST /bd/userAdditionalFiles/saveMyFile', ({ body: { id, fileType, description, filePath }, user }) => {
  // The path has to lead to a file that can be read, so the upload must come before this request.
  if (!fileType || !description || !filePath || !readFile(filePath)) refuse('请填写所有字段')
  if (!id) files.add({ fileType, description, filePath }, user.username)
  else if (files.need(id).createBy === user.username) files.edit(id, { fileType, description, filePath })
  else refuse('只能修改自己的文件')
  return null
})
