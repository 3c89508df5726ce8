import { tag } from '@/kit/record/formats'
import type { Row } from '@/kit/types'
import type { WithDictText } from '@/service/api'

/** A safety-improvement card: what a check found, what was done on the spot, and what is still to do. */
export interface SafetyCard {
  id: string
  /** The month that it is reported for: "2026-12". */
  month?: string | null
  problem?: string | null
  fixed?: string | null
  toDo?: string | null
  location?: string | null
  /** 2 for a card made on the phone. */
  terminal: number
  belong?: string | null
  status: string
  createTime?: string | null
  /** Stored paths joined by ",". */
  problemImg?: string | null
  fixImg?: string | null
}

export const cardState: Row<WithDictText<SafetyCard>> = [
  '状态：',
  'status',
  { as: tag({ 1: 'due', 3: 'done' }, 'status'), tag: true, show: ({ status_dictText }) => !!status_dictText },
]

/** Keys of a hidden trouble that go with every new card, always empty. */
export const emptyTrouble = {
  id: '',
  placeId: '',
  rectifyDate: '',
  rectifyPersonId: '',
  planId: '',
  rectifyRequirement: '',
  controlMeasure: '',
  rectifyMeasure: '',
  hiddenTroubleDescribe: '',
  hiddenTroubleOrgId: '',
  hiddenTroubleOrgName: '',
  hiddenTroubleType: '',
}

declare module '@/service/api' {
  interface Api {
    'GET /dc/safeProvement/listSafeProvementSubByMe': Paged<WithDictText<SafetyCard>>
    'GET /dc/safeProvement/getOneById': WithDictText<SafetyCard>
    'POST /dc/safeProvement/addSafeProvementSub': Write<
      typeof emptyTrouble & Pick<SafetyCard, 'month' | 'problem' | 'fixed' | 'toDo' | 'location' | 'terminal'>
    >
    'DELETE /dc/safeProvement/deleteSafeProvementSub': null
  }
}
