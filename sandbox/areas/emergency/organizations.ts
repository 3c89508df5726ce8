/*
 * Lists the emergency organizations with their rescue teams, seeded with sample documents,
 * pictures and a film; null stands for a team or file that an organization lacks.
 */
import type { Organization } from '@/areas/emergency/records'
import { on } from '../../core/answers'
import { at } from '../../core/clock'
import { picture, seedFile } from '../../core/files'
import { idOf } from '../../core/ids'
import { records } from '../../core/records'
import film from '../checkTask/film.mp4?inline'

const leaders = seedFile(
  '/group1/korvane/seed/关于成立炼铁厂应急管理领导小组的通知.txt',
  'text/plain',
  '组长：陈立新\n副组长：周建国\n成员：赵海涛、刘洋、郑伟',
)
const roster = picture('救援队名册', '煤气防护救援队名册')
/**
 * The film is imported inline as a data URL, so the part after its comma is the base64 content.
 */
const exercise = seedFile(
  '/group1/korvane/seed/救援队训练.mp4',
  'video/mp4',
  Buffer.from(film.split(',')[1]!, 'base64'),
)

/**
 * A file field can hold several files joined by ",", as the first team's does with its roster and
 * film.
 */
const founded = [
  ['炼铁厂应急管理领导小组', '煤气防护救援队', '陈立新', leaders, `${roster},${exercise}`],
  ['能源动力厂应急管理领导小组', '电气抢修队', '吴敏', null, picture('抢修队名册', '电气抢修队名册')],
  ['炼钢厂应急管理领导小组', null, '林晓峰', null, null],
]

const organizations = records<Organization & { createTime: string }>({
  seed: () =>
    founded.map(([emOrgName, emTeamName, createRealName, emOrgFile, emTeamFile], nth) => ({
      id: idOf(`organization ${nth}`),
      emOrgName,
      emTeamName,
      createRealName,
      emOrgFile,
      emTeamFile,
      createTime: at(-90 * (nth + 1), '09:20'),
    })),
})

on('GET /em/organization/list', (call) => organizations.page(call))
