import type { Group } from '@/kit/form/useForm'
import { kindNamed } from '../catalogue'
import { isOxygenValueRequired } from '../life/analysis'
import { specialMeasures } from '../measureLists'
import { serialsOf } from '../measures'
import type { Editor, Opening } from './editor'
import { validationsOf, measuresGroup, rowOf, type Known } from './fields'
import { specialEditors, type MemberName } from './members'
import { samplingBody, samplingValidations, samplingGroup, type Sampled } from './sampling'

const usualStaffing: Known[] = ['skipProcess', 'measureVerifierName', 'belongClassPersonName']

/** The editor of a kind of special work. */
export function specialEditor(name: MemberName, { isAdd, disabled }: Opening): Editor<Sampled> {
  const { title, sections, staffing = usualStaffing, analysis, start } = specialEditors[name]
  const kind = kindNamed(name === 'limitZd' ? 'limit' : name)
  const sheet = { ...specialEditors[name], kind }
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
    validations: [...validationsOf(sheet), ...(isRequired ? samplingValidations : [])],
    measures,
    start: (applyDate) => ({ skipProcess: 0, serials: serialsOf(measures), ...start?.(applyDate) }),
    body: analysis && samplingBody,
  }
}
