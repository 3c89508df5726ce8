/*
 * Answers the client's requests about safety cards from one seeded store, which every route here
 * goes through. Listing keeps only the cards whose createBy is the caller, and adding and deleting
 * hand the caller's username to the store. A new card takes its unit from the caller's
 * organisation code and starts in the first status.
 */
import type { SafetyCard } from '@/areas/hidden/safetyCards'
import { on } from '../../core/answers'
import { day, past } from '../../core/clock'
import { dictionaries } from '../../core/dictionaries'
import { picture } from '../../core/files'
import { depart, departTexts } from '../../core/departs'
import { idOf } from '../../core/ids'
import { records } from '../../core/records'

dictionaries({ safe_provement_status: '1 待处理|2 已采纳|3 已完成' })

interface Card extends SafetyCard {
  createBy: string
}

const seeds = [
  ['炉前平台通道堆放杂物', '已清理通道并划定堆放区', '每班交接时检查通道', '2号高炉热风炉平台'],
  ['除尘风机地脚螺栓松动', '停机紧固并做防松标记', '列入每周点检', '煤气除尘间'],
  ['变电所应急灯不亮', '更换电池', '按季度做放电试验', '1号变电所'],
] as const

const cards = records<Card>({
  search: ['problem', 'location'],
  texts: { status: 'safe_provement_status' },
  // The unit is held by its name, so its display text is that same value and needs no dictionary.
  add: ({ belong }) => ({ belong_dictText: belong }),
  seed: () =>
    Array.from({ length: 23 }, (_, nth): Card => {
      // The position decides everything: card 4 takes template 1, status '2', an after-picture,
      // author 1001 and a date 16 days back. Cards in status '1' are those with nth % 3 equal to
      // 0, which is why just these lack fixImg.
      const [problem, fixed, toDo, location] = seeds[nth % seeds.length]!
      return {
        id: idOf(`safety card ${nth}`),
        month: day(-nth * 4).slice(0, 7),
        problem,
        fixed,
        toDo,
        location,
        terminal: 2,
        belong: depart('高炉车间').departName,
        status: String((nth % 3) + 1),
        problemImg: picture('card-problem', '整改前'),
        fixImg: nth % 3 ? picture('card-fixed', '整改后', ['#8fa1b3', '#2a3542']) : '',
        createBy: nth % 2 ? '1002' : '1001',
        createTime: past(-nth * 4, '09:20'),
      }
    }),
})

on('GET /dc/safeProvement/listSafeProvementSubByMe', (call) =>
  cards.page(call, ({ createBy }) => createBy === call.user.username),
)
on('GET /dc/safeProvement/getOneById', ({ query }) => cards.show(cards.need(query.id ?? '')))
on('POST /dc/safeProvement/addSafeProvementSub', ({ body, user }) => {
  const { month, problem, fixed, toDo, location } = body
  const belong = departTexts(user.orgCode)
  // Five fields come from the body. Status and terminal are set here, so a sender cannot choose
  // them.
  const card = { month, problem, fixed, toDo, location, belong, terminal: 2, status: '1', problemImg: '', fixImg: '' }
  cards.add(card, user.username)
  return null
})
on('DELETE /dc/safeProvement/deleteSafeProvementSub', ({ query, user }) => {
  cards.removeOwn(query.id ?? '', user.username)
  return null
})
