import type { Fault } from '@/kit/form/faults'
import { join, split } from '@/kit/texts'
import { getFileAccessHttpUrl } from '@/service/files'
import type { GasPermit, PurgeRecordRow } from './records'

export const BEFORE = '停气吹扫（检修前）'
export const AFTER = '送气置换（检修后）'

export const ISOLATION = '隔断设施操作'
export const NITROGEN = '氮气吹扫操作'
export const VENT = '放散设施操作'
export const DETECTION = '气体检测分析数据'
export const EXPLOSION = '爆发试验'

const table = <Key extends string>(key: Key, stageName: string, itemName: string, messageName: string) => ({
  key,
  list: `${key}List` as const,
  stageName,
  itemName,
  /** Its name in the message about a row that is not filled in. */
  messageName,
})

/** The tables of the purge and replacement record, in the order of the work and of the screen. */
export const tables = [
  table('purgeBefore', BEFORE, ISOLATION, '隔断设施操作（封水封）'),
  table('nitrogen', BEFORE, NITROGEN, '氮气吹扫（阀门）'),
  table('ventBefore', BEFORE, VENT, '放散设施操作（开阀门）'),
  table('gasDetectBefore', BEFORE, DETECTION, '气体检测分析（检测取样点）'),
  table('nitrogen2', AFTER, NITROGEN, '送气氮气吹扫（阀门）'),
  table('gasDetectAfter', AFTER, DETECTION, '送气后气体检测（检测取样点）'),
  table('isolationAfter', AFTER, ISOLATION, '隔断设施操作（开水封）'),
  table('explosionTest', AFTER, EXPLOSION, '爆发试验（取样试验点）'),
  table('ventAfter', AFTER, VENT, '放散设施操作（关阀门）'),
]

export type Table = (typeof tables)[number]

/** The back end keeps them in another order. */
const storedOrder: Table['key'][] = [
  'purgeBefore',
  'nitrogen',
  'nitrogen2',
  'ventBefore',
  'gasDetectBefore',
  'ventAfter',
  'gasDetectAfter',
  'isolationAfter',
  'explosionTest',
]

/** The record as a form holds it: a list for each table, none of them empty. */
export interface Sheet extends Record<Table['list'], PurgeRecordRow[]> {
  /** Rows of no table that is known here. Nobody sees them, and they go back as they came. */
  unknownList: PurgeRecordRow[]
}

/** The row to follow `rows`. Of a row that it is `like`, it keeps what the back end has added, but for the id. */
export function nextRow({ stageName, itemName }: Table, rows: unknown[], like?: PurgeRecordRow): PurgeRecordRow {
  return {
    ...Object.fromEntries(Object.entries(like ?? {}).filter(([field]) => field !== 'id')),
    stageName,
    itemName,
    seqNo: rows.length + 1,
    targetName: '',
    ...((itemName === ISOLATION || itemName === NITROGEN) && { targetName2: '' }),
    ...(itemName === DETECTION && { measureValue: '', qualifiedFlag: '' }),
    ...(itemName === EXPLOSION && { qualifiedFlag: '', isQualified: '' }),
    operator: '',
    operateTime: '',
    operatePhoto: '',
  }
}

type RowPhoto = string | { url?: string; path?: string } | undefined

/** Photos come as one text or as a list, and under the name of their column too. Here they are one text. */
function withPhotos({ operate_photo: column, ...row }: PurgeRecordRow & { operate_photo?: string }): PurgeRecordRow {
  const photos: RowPhoto[] = [row.operatePhoto || column].flat()
  const paths = photos.flatMap((one) => split(typeof one === 'string' ? one : one?.url || one?.path))
  return { ...row, operatePhoto: join(paths) }
}

const isIn = (one: Table, row: PurgeRecordRow) => row.stageName === one.stageName && row.itemName === one.itemName

/** Sorts a permit's rows into their tables. */
export function sheetOf(appendixList?: PurgeRecordRow[] | null): Sheet {
  const stored = appendixList ?? []
  const sheet = { unknownList: stored.filter((row) => !tables.some((one) => isIn(one, row))) } as Sheet
  for (const one of tables) {
    const rows = stored.filter((row) => isIn(one, row))
    sheet[one.list] = rows.length ? rows.map(withPhotos) : [nextRow(one, [])]
  }
  return sheet
}

/** The sheet with the switch that says whether it counts. */
export type Purge = Sheet & Pick<GasPermit, 'gasClean'>

export const purgeOf = (permit?: Partial<GasPermit> | null): Purge => ({
  gasClean: permit?.gasClean === undefined ? 0 : permit.gasClean,
  ...sheetOf(permit?.appendixList),
})

/** The sheet alone, of a form that holds more. */
export const sheetIn = (form: Purge) =>
  Object.fromEntries(Object.keys(purgeOf()).map((part) => [part, form[part as keyof Purge]])) as unknown as Purge

/** The rows as the permit keeps them. */
export function flatten(sheet: Sheet): PurgeRecordRow[] {
  const known = storedOrder.flatMap((appendixType) =>
    sheet[`${appendixType}List`].map((row) =>
      Object.assign({}, row, {
        appendixType,
        operatePhoto: join(split(row.operatePhoto).map((path) => getFileAccessHttpUrl(path))),
      }),
    ),
  )
  return [...known, ...sheet.unknownList]
}

const isBlank = (value: unknown) => !String(value ?? '').trim()

function detectionFault({ measureValue, qualifiedFlag }: PurgeRecordRow): Fault | undefined {
  if (isBlank(measureValue)) return ['请填写数值', 'measureValue']
  if (isBlank(qualifiedFlag)) return ['请选择是否合格', 'qualifiedFlag']
  return qualifiedFlag === '不合格' ? ['气体分析不合格，请重新吹扫', 'qualifiedFlag'] : undefined
}

/** The first thing that keeps a sheet from being saved. Every row names its target; once it is `measured`, the gas has to pass. */
export function faultOf(sheet: Sheet, measured: boolean): Fault | undefined {
  for (const { list, messageName } of tables) {
    const at = sheet[list].findIndex(({ targetName }) => isBlank(targetName))
    if (at >= 0) return [`请填写${messageName}第${at + 1}行的必填项`, `${list}.${at}.targetName`]
  }
  if (!measured) return undefined
  for (const [list, name] of [
    ['gasDetectBeforeList', '气体检测分析（检修前）'],
    ['gasDetectAfterList', '气体检测分析（检修后）'],
  ] as const) {
    for (const [at, row] of sheet[list].entries()) {
      const [text, field] = detectionFault(row) ?? []
      if (text) return [`${name}第${at + 1}行：${text}`, `${list}.${at}.${field}`]
    }
  }
  return undefined
}
