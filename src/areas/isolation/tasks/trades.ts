import type { Option } from '@/kit/types'

const trades = ['机械', '电气', '仪表', '工艺', '其他']
const OTHER = '5'

export const professionalTypeList = trades.map((trade, at): Option => [String(at + 1), `${trade}专业`])
export const dangerousWorkTypeList = trades.map((trade, at): Option => [String(at + 1), `${trade}检修`])

/** The work type that a trade suggests: it has the same code. */
export const workTypeOf = (professionalType: string) => (professionalType === OTHER ? '' : professionalType)
