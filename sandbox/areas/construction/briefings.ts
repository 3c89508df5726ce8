/*
 * Serves a safety briefing and collects the signatures under it. Both routes find the briefing
 * through briefingOf, which refuses an unknown id; signatures go to a table of their own and point
 * back by safetyId.
 */
import type { Briefing, BriefingSignOff } from '@/areas/construction/records'
import { on } from '../../core/answers'
import { readFile } from '../../core/files'
import { records, type Kept } from '../../core/records'
import { refuse } from '../../core/refusal'

const briefings = records<Briefing & Kept>({
  seed: () => [
    {
      id: '7001',
      workContent: '2号高炉热风炉平台钢结构防腐',
      workLocation: '炼铁厂 2号高炉 热风炉平台',
      constructionUnit: '江城防腐安装工程队',
      safetyEducationLeader: '周建国',
      safetyContent:
        '<p><b>主要风险：</b>煤气中毒、高处坠落、油漆火灾。</p><ol><li>进入平台须两人同行，佩戴一氧化碳报警仪。</li>' +
        '<li>2 米以上作业系挂安全带，高挂低用。</li><li>油漆当日领用，现场<b>严禁烟火</b>。</li>' +
        '<li>报警仪报警时，立即向上风向撤离并报告值班室。</li></ol>',
    },
  ],
})

/**
 * Starts empty and is filled by saveSignature alone.
 */
const signOffs = records<BriefingSignOff & Kept>({})

const briefingOf = (id = '') => briefings.get(id) ?? refuse('安全教育记录不存在')

on('GET /SafetyEducation/tcoSafetyEducation/getSafetyEducationDetail', ({ query }) =>
  briefingOf(query.safetyEducationId),
)
on('POST /SafetyEducation/tcoSafetyEducation/saveSignature', ({ body, user }) => {
  const { id } = briefingOf(body.safetyId)
  if (!body.recipientName) refuse('签字人不能为空')
  // The picture must have been stored before signing, as only its path comes with the body.
  if (!readFile(body.signatureFileUrl)) refuse('签名图片不存在')
  // The account counts, not recipientName: one user can't sign the same briefing twice under two
  // names.
  if (signOffs.rows.some((one) => one.safetyId === id && one.createBy === user.username)) refuse('您已签字确认')
  signOffs.add(body, user.username)
  return null
})
