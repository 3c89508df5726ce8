/*
 * Offers ready texts for the safety briefing, a fixed list for each kind of permit and templates
 * that users write for themselves. The fixed texts are built from briefingOf, which the seeds also
 * use for the briefings they give. Templates belong to whoever added them: the list shows a user
 * his own, and an edit by somebody else is refused.
 */
import { kinds, type PermitKindName } from '@/areas/permits/catalogue'
import type { BriefingTemplate, BriefingText } from '@/areas/permits/life/records'
import { on, reply } from '../../core/answers'
import { idOf } from '../../core/ids'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'

/** What a briefer can say without writing it: the texts of the departments, and his own. */

export const briefingOf: Record<PermitKindName, string> = {
  fire: '1. 动火点周围10米内清除可燃物，孔洞、地沟已封盖。\n2. 灭火器放在手边，监护人不得离开。\n3. 中断超过30分钟，重新分析合格后再动火。',
  limit:
    '1. 先通风、再检测、后作业，随身佩戴气体报警仪。\n2. 进出清点人数和工器具，监护人守在入口。\n3. 报警或身体不适立即撤出，严禁盲目施救。',
  high: '1. 安全带高挂低用，挂点牢固。\n2. 工具放入工具袋，严禁上下抛掷。\n3. 五级以上大风停止作业。',
  lift: '1. 先试吊，确认吊索具完好。\n2. 听从一人指挥，信号不明不起吊。\n3. 吊物下方和回转半径内严禁站人。',
  gas: '1. 佩戴空气呼吸器和一氧化碳报警仪。\n2. 站在上风侧，使用铜制工具。\n3. 40米内禁止一切火源。',
  electric: '1. 由持证电工接线，一机一闸一漏保。\n2. 电缆架空或穿管，不得泡水。\n3. 收工后断电上锁。',
  dig: '1. 先探明地下电缆和管线，附近只许人工开挖。\n2. 沟边1米内不堆土。\n3. 设围栏，夜间挂警示灯。',
  blind: '1. 按盲板图核对位置和编号。\n2. 确认管道已泄压，佩戴空气呼吸器。\n3. 同一管道不得同时两处抽堵。',
  block: '1. 路口设挡杆和绕行标志。\n2. 穿反光背心，专人指挥车辆。\n3. 留出消防通道，完工后清理路面。',
}

const plantWide = '进入炼铁区域须两人同行并携带一氧化碳报警仪；听到撤离信号，沿上风向撤到2号高炉东路集合点。'

const texts = records<BriefingText>({
  search: ['text'],
  texts: { riskType: 'dangerous_work' },
  // Two texts for each kind, its own and the one for the whole plant. The code is part of the id
  // because the plant's text repeats under each kind and would otherwise get the same id every
  // time.
  seed: () =>
    kinds.flatMap(({ name, code }) =>
      [briefingOf[name], plantWide].map((text) => ({ id: idOf(code + text), riskType: code, departCode: 'A01', text })),
    ),
})

const templates = records<BriefingTemplate & Kept>({ search: ['content'], texts: { workType: 'dangerous_work' } })

/**
 * A text of nothing but spaces is refused; any other is kept as written, with its outer spaces.
 */
const needContent = (content?: string) => (content?.trim() ? content : refuse('请输入安全交底内容'))

on('GET /dw/tdwSafetyDisclosure/queryList', (call) => texts.page(call))
// Filtered by the caller's account, so the templates of others do not show up.
on('GET /dw/safetyBriefingTemplate/queryList', (call) =>
  templates.page(call, ({ createBy }) => createBy === call.user.username),
)
// The account stored here as the creator is what the list and the edit go by.
on('POST /dw/safetyBriefingTemplate/add', ({ body, user }) => {
  templates.add({ workType: body.workType, content: needContent(body.content) }, user.username)
  return reply('添加成功', null)
})
on('PUT /dw/safetyBriefingTemplate/edit', ({ body, user }) => {
  // Checked before the edit, so a refused change leaves the template as it was. Only the content
  // can be changed; the type of work stays.
  if (templates.need(body.id).createBy !== user.username) refuse('只能修改自己的数据')
  templates.edit(body.id, { content: needContent(body.content) })
  return reply('编辑成功', null)
})
on('DELETE /dw/safetyBriefingTemplate/delete', ({ query, user }) => {
  templates.removeOwn(query.id ?? '', user.username)
  return reply('删除成功', null)
})
