/*
 * Turns the tables of the purge sheet into cards for three screens: the ticket, the approval and
 * the editor. A variant holds the wording and the columns of a screen; `stagesOf` sorts the tables
 * into the two stages and has each one made into a card. A column becomes an input where the sheet
 * can be edited and a line of text where it is locked, so both forms come from the same
 * declaration.
 */
import { entries, photos, pills, text } from '@/kit/controls'
import type { Group, Input } from '@/kit/form/useForm'
import { asMinute } from '@/kit/record/formats'
import type { Option, Row, Tone } from '@/kit/types'
import { stepPhoto } from '@/kit/media/upload'
import type { PurgeRecordRow } from './records'
import {
  AFTER,
  BEFORE,
  DETECTION,
  EXPLOSION,
  ISOLATION,
  NITROGEN,
  nextRow,
  tables,
  VENT,
  type Sheet,
  type Table,
} from './sheet'

/** Beside the fields: `valve` is both entries under one header, `verdict` the choice of a `qualifiedFlag`. */
type Column = [
  header: string,
  holds: 'targetName' | 'targetName2' | 'measureValue' | 'qualifiedFlag' | 'valve' | 'verdict',
  hint?: string,
]

/** How one screen draws the sheet. */
interface Variant {
  title?: string
  /**
   * Headings only. Tables are assigned by their own `stageName`, so this wording can change
   * without moving a table.
   */
  stages: [before: string, after: string]
  /**
   * Every table needs its columns here, even one that looks the same on all screens; hence the
   * variants below spread those of `ticket` first and then override single tables.
   */
  columns: Record<Table['key'], Column[]>
  /** The button that adds a row, for the items that have one. Only their rows can be removed. */
  adds: Record<string, string>
  /** The work is planned here: every row has to name its target, and nobody has done it yet. */
  plans?: true
}

const verdict: Column = ['是否合格', 'verdict']
const detected: Column[] = [
  ['检测取样点', 'targetName', '请输入检测取样点'],
  ['数值*', 'measureValue', '请输入数值'],
]
const toDetect: Column[] = [['检测取样点', 'targetName', '取样点'], ['数值', 'measureValue', '数值'], verdict]
const toPurge: Column[] = [
  ['阀门', 'targetName', '阀门'],
  ['开或关', 'targetName2', '开或关'],
]

const ticket: Variant = {
  title: 'Brantor煤气系统检修停气吹扫及送气置换记录表',
  stages: ['一、停气吹扫（检修前）', '二、送气置换（检修后）'],
  adds: { [DETECTION]: '添加检测行' },
  columns: {
    purgeBefore: [
      ['封水封*', 'targetName'],
      ['关阀门（盲板）*', 'targetName2'],
    ],
    nitrogen: [['阀门', 'valve']],
    ventBefore: [['阀门', 'targetName']],
    gasDetectBefore: [...detected, verdict],
    nitrogen2: [['阀门（开或关）', 'valve']],
    gasDetectAfter: [...detected, verdict],
    isolationAfter: [
      ['开水封*', 'targetName'],
      ['开阀门*', 'targetName2'],
    ],
    explosionTest: [
      ['取样试验点', 'targetName', '取样试验点'],
      ['是否合格', 'qualifiedFlag', '是否合格'],
    ],
    ventAfter: [['阀门', 'targetName']],
  },
}

/**
 * With `adds` empty, no table can gain or lose a row here, even when the sheet is not locked.
 */
const approval: Variant = {
  stages: ['停气吹扫 (检修前)', AFTER],
  adds: {},
  columns: {
    ...ticket.columns,
    ventBefore: [['阀门', 'valve']],
    nitrogen2: [['阀门', 'valve']],
    gasDetectAfter: detected,
  },
}

/**
 * The keys of `adds` are item names, not table keys, so each table with that item name gets the
 * button.
 */
const editor: Variant = {
  stages: [BEFORE, AFTER],
  plans: true,
  adds: {
    [ISOLATION]: '添加隔断操作行',
    [NITROGEN]: '添加氮气吹扫行',
    [VENT]: '添加放散操作行',
    [DETECTION]: '添加检测行',
    [EXPLOSION]: '添加爆发实验行',
  },
  columns: {
    ...ticket.columns,
    purgeBefore: [
      ['封水封', 'targetName', '封水封'],
      ['关盲板（盲板）', 'targetName2', '关盲板（盲板）'],
    ],
    nitrogen: toPurge,
    ventBefore: [['开阀门', 'targetName']],
    gasDetectBefore: toDetect,
    nitrogen2: toPurge,
    gasDetectAfter: toDetect,
    ventAfter: [['关阀门', 'targetName', '阀门']],
  },
}

export const variants = { ticket, approval, editor }

/**
 * The words are the stored values of `qualifiedFlag` as well as the labels, and their order here
 * is the order of the choices.
 */
const tones: Record<string, Tone> = { 合格: 'done', 不合格: 'danger' }
const verdicts = Object.keys(tones).map((word): Option => [word, word])

function inputsOf([header, holds, hint = '请输入']: Column, plans?: true): Input<PurgeRecordRow>[] {
  if (holds === 'verdict') return [[header, 'qualifiedFlag', pills({ options: verdicts })]]
  // One column becomes two inputs. The calls pass neither hint nor `plans`, so both show the
  // default hint and get no star.
  if (holds === 'valve') return [...inputsOf([header, 'targetName']), ...inputsOf(['开或关', 'targetName2'])]
  // A header that ends in "*" carries its own mark and gets no second one: when planning, "封水封" is
  // starred but "开水封*" is not.
  const star = (plans && holds === 'targetName' && !header.endsWith('*')) || undefined
  return [[header, holds, text({ hint, star, tall: true })]]
}

function lineOf([header, holds]: Column): Row<PurgeRecordRow> {
  // A row without a verdict looks up the empty word, finds no tone and stays uncoloured.
  if (holds === 'verdict')
    return [header, ({ qualifiedFlag }) => ({ text: qualifiedFlag, tone: tones[qualifiedFlag ?? ''] })]
  // "V1" and "开" read "V1 · 开"; if one is missing, the other stands without the dot.
  if (holds === 'valve') return [header, (row) => [row.targetName, row.targetName2].filter(Boolean).join(' · ')]
  return [header, holds]
}

/**
 * Shown with the rows of every screen that does not plan; until somebody has done the step, both
 * say that the system fills them in.
 */
const stamps: Row<PurgeRecordRow>[] = [
  ['操作人', ({ operator }) => operator || '系统识别', { half: true }],
  ['时间', ({ operateTime }) => asMinute(operateTime) || '系统识别', { half: true }],
]

/** A table as a card with an entry for each row. Its photos can be changed even where it is `locked`. */
function groupOf({ columns, adds, plans }: Variant, table: Table, locked: boolean): Group<Sheet> {
  const { key, list, itemName } = table
  const add = adds[itemName] ?? ''
  // Locking moves the columns from `rows` to `shown`, but the photos stay in `rows` either way.
  // The control's own `locked` is also set where there is no add button, which fixes the number of
  // rows while their fields can still be written.
  const control = entries<Sheet, PurgeRecordRow>({
    shown: [...(locked ? columns[key].map(lineOf) : []), ...(plans ? [] : stamps)],
    rows: [
      ...(locked ? [] : columns[key].flatMap((column) => inputsOf(column, plans))),
      ['操作记录', 'operatePhoto', photos({ by: stepPhoto, per: plans && key === 'purgeBefore' ? 3 : 1 })],
    ],
    add,
    next: (rows) => nextRow(table, rows, plans ? undefined : rows[0]),
    least: 1,
    locked: locked || !add || undefined,
  })
  // Only the displayed title differs for detection; the item name itself must stay as it is, since
  // `adds` is looked up by it.
  return { title: itemName === DETECTION ? '气体检测分析' : itemName, fold: 'open', rows: [['', list, control]] }
}

/** The two stages of the work, each with its tables. */
export const stagesOf = (variant: Variant, locked: boolean) =>
  [BEFORE, AFTER].map((stage, at) => ({
    header: variant.stages[at]!,
    groups: tables.filter(({ stageName }) => stageName === stage).map((table) => groupOf(variant, table, locked)),
  }))
