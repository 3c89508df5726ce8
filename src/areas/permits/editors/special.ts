import type { Group } from '@/kit/form'
import { kindNamed } from '../catalogue'
import { isOxygenValueRequired } from '../life/analysis'
import { specialMeasures } from '../measureLists'
import { serialsOf } from '../measures'
import type { Editor, Opening } from './editor'
import { gatesOf, measuresGroup, rowOf, type Known } from './fields'
import { members, type MemberName } from './members'
import { samplingBody, samplingGates, samplingGroup, type Sampled } from './sampling'

const usualStaffing: Known[] = ['skipProcess', 'measureVerifierName', 'belongClassPersonName']

/** The editor of a kind of special work. */
export function specialEditor(name: MemberName, { isAdd, disabled }: Opening): Editor<Sampled> {
  const { title, sections, staffing = usualStaffing, analysis, start } = members[name]
  const kind = kindNamed(name === 'limitZd' ? 'limit' : name)
  const sheet = { ...members[name], kind }
  const measures = specialMeasures[kind.name]
  const group = ([heading, fields]: [string, Known[]]): Group<Sampled> => ({
    title: heading,
    fold: 'open',
    rows: fields.map((field) => rowOf(sheet, field, disabled)),
  })
  const [first, ...others] = Object.entries(sections).map(group)
  const isRequired = isAdd && analysis === 'ruled' && isOxygenValueRequired()
  return {
    kind,
    company: name === 'limitZd' ? 'zd' : 'tx',
    title,
    rows: [
      first!,
      ...(isAdd && analysis ? [samplingGroup(isRequired, analysis === 'ruled')] : []),
      ...others,
      measuresGroup(measures, disabled),
      group(['人员配置', staffing]),
    ],
    gates: [...gatesOf(sheet), ...(isRequired ? samplingGates : [])],
    measures,
    start: (applyDate) => ({ skipProcess: 0, serials: serialsOf(measures), ...start?.(applyDate) }),
    body: analysis && samplingBody,
  }
}
