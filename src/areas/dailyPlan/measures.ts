import type { Code, MeasureGroup, PlanMeasure } from './records'

/** The titles of measure groups. 5 and 6 are the other way round than in the codes of permits. */
const titles: Record<string, string> = {
  0: '通常危险作业',
  1: '高空作业',
  2: '有限空间作业',
  3: '动火作业',
  4: '起重吊装作业',
  5: '煤气作业',
  6: '临时用电作业',
  7: '动土作业',
  8: '盲板抽堵作业',
  12: '动火作业',
}

export const titleOf = ({ workType }: MeasureGroup): string | undefined => titles[workType ?? '']

export const involveText = ({ involve }: PlanMeasure) => (involve === 1 ? '是' : involve === 0 ? '否' : '')

/** The form field that holds the answer to one measure. */
export type AnswerField = `measure ${string}`

/** What the user has chosen, "1" or "0". A measure that is missing here keeps its stored answer. */
export type Answers = Record<AnswerField, string | undefined>

export interface ListedMeasure {
  field: AnswerField
  measure: PlanMeasure
}

/**
 * The measures of one of the groups. An answer holds for the words that were read. Ids count within their group only, and
 * groups of one work type may be alike: their order tells them apart, for as long as there are no more or fewer of them.
 */
export function listMeasures({ workType, measureList }: MeasureGroup, groupAt: number, groups: MeasureGroup[]) {
  const ofThisType = (one: MeasureGroup) => one.workType === workType
  const place = `${groups.slice(0, groupAt).filter(ofThisType).length}/${groups.filter(ofThisType).length}`
  return (measureList ?? []).map((measure, at): ListedMeasure => {
    const name = `${workType ?? ''} ${place} ${measure.id ?? ''} ${measure.measure ?? `#${at}`}`
    return { field: `measure ${name.replaceAll('.', '')}`, measure } // a dot would part an entry from its row
  })
}

export const answerOf = ({ field, measure }: ListedMeasure, answers: Answers): Code =>
  answers[field] ?? measure.involve ?? null

export const firstUnanswered = (groups: MeasureGroup[], answers: Answers) =>
  groups.flatMap(listMeasures).find((one) => !['0', '1'].includes(String(answerOf(one, answers))))?.field

const withAnswer = (one: ListedMeasure, answers: Answers) => ({ ...one.measure, involve: answerOf(one, answers) })

/** The groups as they are saved: with the answers, and everything else as it came. */
export const withAnswers = (groups: MeasureGroup[], answers: Answers): MeasureGroup[] =>
  groups.map((group, at) => ({
    ...group,
    measureList: group.measureList && listMeasures(group, at, groups).map((one) => withAnswer(one, answers)),
  }))
