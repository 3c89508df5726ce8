/*
 * Builds the editor of one kind of special work from its entry in `specialEditors`. The entry's
 * sections become cards, with the gas analysis of a new permit after the first, then the measures
 * and the staffing. Rows and validations are made from the same rules, so a field's star and its
 * check agree.
 */
import type { Group } from '@/kit/form/useForm'
import { kindNamed, type SpecialFormName } from '../catalogue'
import { isOxygenValueRequired } from '../life/analysis'
import { specialMeasures } from '../measureLists'
import { serialsOf } from '../measures'
import { isHandedIn, type Editor, type Opening } from './editor'
import { validationsOf, measuresGroup, rowOf, type EditorField } from './fields'
import { specialEditors } from './specialEditors'
import { samplingBody, samplingValidations, samplingGroup, type SampledDraft } from './sampling'

const usualStaffing: EditorField[] = ['skipProcess', 'measureVerifierName', 'belongClassPersonName']

/** The editor of a kind of special work. */
export function specialEditor(name: SpecialFormName, { isAdd, disabled, stored }: Opening): Editor<SampledDraft> {
  const { title, sections, staffing = usualStaffing, analysis, start } = specialEditors[name]
  // Both forms for confined spaces share one kind, and with it the levels and the measures.
  const kind = kindNamed(name === 'limitZd' ? 'limit' : name)
  const rules = { ...specialEditors[name], kind }
  // Locks only the rows marked `signed`, and the measures; other rows stay open.
  const signed = disabled || isHandedIn(stored)
  const measures = specialMeasures[kind.name]
  const group = ([heading, fields]: [string, EditorField[]]): Group<SampledDraft> => ({
    title: heading,
    fold: 'open',
    rows: fields.map((field) => rowOf(rules, field, signed)),
  })
  const [first, ...others] = Object.entries(sections).map(group)
  // An 'optional' analysis is offered too, but gets neither stars nor validations.
  const isRequired = isAdd && analysis === 'ruled' && isOxygenValueRequired()
  return {
    kind,
    company: name === 'limitZd' ? 'zd' : 'tx',
    title,
    rows: [
      first!,
      ...(isAdd && analysis ? [samplingGroup(isRequired, analysis === 'ruled')] : []),
      ...others,
      measuresGroup(measures, signed),
      group(['人员配置', staffing]),
    ],
    validations: [...validationsOf(rules), ...(isRequired ? samplingValidations : [])],
    measures,
    // The kind's own values come last, so they win over these defaults.
    start: (applyDate) => ({ skipProcess: 0, serials: serialsOf(measures), ...start?.(applyDate) }),
    body: analysis && samplingBody,
  }
}
