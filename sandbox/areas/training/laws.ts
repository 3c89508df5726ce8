/*
 * Holds a small library of safety rules and serves it as a searchable list. The rows are built
 * from a short table, and most of their other fields are worked out from the position in it.
 */
import type { LawStandard } from '@/areas/training/records'
import { on } from '../../core/answers'
import { dictionaries } from '../../core/dictionaries'
import { picture, seedFile } from '../../core/files'
import { idOf } from '../../core/ids'
import { records } from '../../core/records'

dictionaries({ law_type: '1 综合|2 冶金|3 消防|4 特种设备|5 职业健康' })

/**
 * Several files are kept in one field, joined by commas.
 */
const gasFiles = [
  seedFile('/group1/korvane/seed/煤气安全管理规定条文与适用说明.txt', 'text/plain', '进入煤气区域须两人同行。'),
  picture('煤气区域分布图', '煤气区域分布图'),
].join(',')

const library = [
  ['煤气安全管理规定', '2', '第四章 煤气设施检修', gasFiles],
  ['安全生产责任制', '1', '全文'],
  ['危险作业许可管理办法', '1', '第二章至第五章'],
  ['高温熔融金属吊运安全规程', '2', '第三章'],
  ['消防安全管理规定', '3', '第十二条至第二十条'],
  ['起重机械使用管理规则', '4', '全文'],
  ['劳动防护用品配备标准', '5', '附录A'],
  ['相关方安全管理办法', '1', '全文'],
]

const laws = records<LawStandard & { lawType: string }>({
  texts: { lawType: 'law_type' },
  // The first entry is number 101 of 2025 and the eighth 108 of 2018; the declared dates use the
  // same year. Reordering the library therefore renumbers the rules, while the ids follow the
  // names.
  seed: () =>
    library.map(([name, lawType = '', clause, file = null], at) => ({
      id: idOf(`law ${name}`),
      lawTypeName: `Brantor集团${name}`,
      lawType,
      declareUnit: at % 3 ? '安全环保部' : '集团安全生产委员会',
      lawNumber: `Q/BR ${101 + at}-${2025 - at}`,
      declareDay: `${2025 - at}-03-01发布，${2025 - at}-06-01实施`,
      lawVersion: at % 2 ? null : '第2版',
      clause,
      remarks: null,
      file,
    })),
})

on('GET /lr/lawStandard/list', (call) => laws.page(call))
