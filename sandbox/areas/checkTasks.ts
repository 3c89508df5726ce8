/*
 * Keeps a small table of four tasks for today, one for each taskSource, and answers a single one
 * by its id. The rows are built from items when seed is called, and show puts dictionary words to
 * their codes.
 */
import type { CheckTask } from '@/areas/checkTask/records'
import { on } from '../core/answers'
import { at } from '../core/clock'
import { dictionaries } from '../core/dictionaries'
import { idOf } from '../core/ids'
import { records } from '../core/records'

dictionaries({
  hiddenTroubleCheckTaskSource: '1 岗位排查|2 设备点检|3 重大危险源|4 季节性检查',
  checkTaskStatus: '01 待排查|02 已排查',
  period: '01 班|02 日|03 周|07 旬|04 月|05 季|06 年',
})

/**
 * The last column is the taskSource and must be a key of hiddenTroubleCheckTaskSource above.
 */
const items = [
  ['热风炉助燃风机防护罩', '防护罩齐全、固定牢靠', '防护罩缺失或松动', '1'],
  ['煤气除尘间报警仪', '在校验期内，显示正常', '报警仪失灵或超期未校验', '2'],
  ['氧气球罐区消防通道', '畅通无占用', '通道被占用，消防车无法通行', '3'],
  ['变电所应急照明', '断电后自动点亮', '断电后应急灯不亮', '4'],
] as const

const tasks = records<CheckTask>({
  search: ['checkItem'],
  texts: { status: 'checkTaskStatus', period: 'period', taskSource: 'hiddenTroubleCheckTaskSource' },
  // The id is derived from checkItem, so each item needs its own text. Both dates use offset 0,
  // which makes the period exactly one day.
  seed: () =>
    items.map(([checkItem, checkStandard, outControlSituation, taskSource]) => ({
      id: idOf(`check ${checkItem}`),
      status: '01',
      checkItem,
      checkStandard,
      outControlSituation,
      taskSource,
      period: '02',
      frequency: 1,
      startDate: at(0, '00:00'),
      endDate: at(0, '23:59'),
      taskHour: '白班',
      firstHiddenTroubleType: '现场管理',
      secondHiddenTroubleType: '设备设施',
      hiddenTroubleLevel: '3',
    })),
})

on('GET /dc/checkTask/getOneById', ({ query }) => tasks.show(tasks.need(query.id ?? '')))
