/*
 * Loads the safety briefings of a permit with the acceptances of the first one, and offers two
 * pickers of ready briefing texts. The loading runs in two steps, because the acceptances are
 * asked for by the id of a briefing. In the pickers, departmental texts can be viewed, while the
 * user's templates can be edited and deleted.
 */
import { useAct } from '@/kit/action/useAct'
import { viewDetails } from '@/kit/record/details'
import { pickRows } from '@/kit/pickers/pickRows'
import { openSheet } from '@/kit/page/sheets'
import type { Envelope } from '@/service/api'
import { http, resultOf } from '@/service/http'
import { isGone } from '@/service/paging'
import { me } from '@/service/session'
import type { BriefingAcceptRecord, BriefingRecord, BriefingTemplate } from './records'
import { ALL } from './steps'

export interface SafetyBriefingData {
  safetyArr: BriefingRecord[]
  /** Of the first briefing, which is the one that workers accept. Missing where they failed to load: one can sign without. */
  acceptsafetyArr?: BriefingAcceptRecord[]
}

export const askBriefings = (mainId: string) => http.get('/dw/safetyBriefingRecord/list', { mainId, ...ALL })
/**
 * Takes the id of a briefing, not of the permit.
 */
export const askAcceptances = (tdwSafetyBriefingRecordId: string) =>
  http.get('/dw/acceptBriefingRecord/list', { tdwSafetyBriefingRecordId, ...ALL })

/**
 * A failure of the first request is passed on to the caller; only the acceptances may fail
 * quietly.
 */
export async function getSafetyBriefingData(mainId: string): Promise<Envelope<SafetyBriefingData>> {
  const answer = await askBriefings(mainId)
  const safetyArr = answer.result?.records ?? []
  // Without a briefing there is no id to ask with. The list of acceptances is then empty, not
  // undefined, since undefined stands for a failed load.
  if (!safetyArr[0])
    return { ...answer, message: answer.message || '获取安全交底数据失败', result: { safetyArr, acceptsafetyArr: [] } }
  // The second handler turns a failure into undefined, so the briefings are still shown. An answer
  // without records gives an empty list instead.
  const acceptsafetyArr = await resultOf(askAcceptances(safetyArr[0].id)).then(
    (accepted) => accepted?.records ?? [],
    () => undefined,
  )
  return { ...answer, result: { safetyArr, acceptsafetyArr } }
}

const pickerOptions = { search: (typed: string) => ({ keyWord: typed.trim() }), need: '数据不能为空，请选择数据！' }

/** The two lists of ready texts for a kind of work. Each answers the chosen text, or nothing. */
export function useReadyTexts(workType: string) {
  const deletion = useAct<BriefingTemplate>({
    ask: { title: '提示信息', text: '确认删除该安全交底吗？' },
    mask: '正在删除',
    send: ({ id }) => http.delete('/dw/safetyBriefingTemplate/delete', { id }),
    // A deletion is judged by the list itself: the id must be gone from the templates of this kind
    // of work.
    hasArrived: ({ id }) =>
      isGone(id, (paging) => http.get('/dw/safetyBriefingTemplate/queryList', { workType, ...paging })),
    doneText: '删除成功',
  })

  /** What the departments above the user keep. */
  async function safetyBriefingSelect() {
    // For a code A01A02A03 the range runs from A01 to A01A02A03. Without a code neither bound is
    // sent.
    const orgCode = me()?.orgCode
    const chosen = await pickRows({
      ...pickerOptions,
      title: '安全交底引用',
      path: '/dw/tdwSafetyDisclosure/queryList',
      query: { riskType: workType, ...(orgCode && { departCode_begin: orgCode.slice(0, 3), departCode_end: orgCode }) },
      rows: [
        ['', 'riskType_dictText', { head: true, lines: 1 }],
        ['内容：', 'text', { lines: 2 }],
      ],
      view: ({ riskType_dictText, text }) => viewDetails({ title: riskType_dictText, content: text }),
    })
    // These records keep their wording in text, the user's templates in content. Going back gives
    // undefined.
    return chosen?.[0]?.text
  }

  async function mySafetyBriefingSelect() {
    const chosen = await pickRows({
      ...pickerOptions,
      title: '我的安全交底引用',
      path: '/dw/safetyBriefingTemplate/queryList',
      query: { workType },
      rows: [
        ['', 'workType_dictText', { head: true, lines: 1 }],
        ['内容：', 'content', { lines: 2 }],
      ],
      // The sheet is imported only when a template is edited, and gets the kind of work along with
      // it.
      edit: (template) =>
        openSheet<Partial<BriefingTemplate>>(() => import('./TemplateSheet.vue'), { template, workType }),
      remove: deletion.run,
    })
    return chosen?.[0]?.content
  }

  return { safetyBriefingSelect, mySafetyBriefingSelect }
}
