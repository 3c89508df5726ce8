import { http } from '@/service/http'
import { nameOf, peopleOf, pickPeople, type PeopleQuery, type PickedUser } from './people'
import { openSheet } from '@/kit/page/sheets'
import { split } from '@/kit/texts'
import { allOf, keyOf, type TreeNode } from './tree'
import { askTree, pickDeparts, pickNodes, trees, type DepartWay, type Kind, type NodeOf } from './trees'

/** What fields can hold as keys joined by ",". */
export interface KeyedRecord extends NodeOf, Record<DepartWay, NodeOf['depart']> {
  person: PickedUser
  user: PickedUser
}

interface Choice {
  many: boolean
  /** What the field holds now. */
  start: any[]
  leafOnly?: boolean
  query?: PeopleQuery
}

interface Keyed {
  hint: string
  /** The fields that keys and names stand in. */
  key: string
  name: string
  pick(choice: Choice): Promise<object[] | undefined>
  /** What stored keys are called. */
  namesOf(keys: string): Promise<(string | number | null)[]>
}

const accounts = {
  key: 'username',
  name: 'realname',
  namesOf: async (usernames: string) => (await peopleOf(split(usernames))).map(nameOf),
}

const nodes = (kind: Kind): Keyed => {
  const { hint, name } = trees[kind]
  return {
    hint,
    key: 'id',
    name,
    pick: ({ many, leafOnly, start }) => pickNodes(kind, { many, leafOnly, start }),
    async namesOf(ids) {
      const all = allOf<TreeNode>((await askTree(kind)).result ?? [])
      return split(ids).flatMap((id) => all.filter((node) => keyOf(node) === id).map((node) => node[name as 'id']))
    },
  }
}

const departs = (by: DepartWay): Keyed => ({
  ...nodes('depart'),
  pick: ({ many, leafOnly, start }) => pickDeparts(by, { many, leafOnly, start }),
  async namesOf(id) {
    const { result } = await http.get('/sys/sysDepart/listAll', { id })
    return (result ?? []).map(({ departName }) => departName)
  },
})

export const keyed: Record<keyof KeyedRecord, Keyed> = {
  person: {
    ...accounts,
    hint: '请选择',
    pick: ({ many, start, query }) => pickPeople({ userType: many ? 1 : 0, selected: start, ...query }),
  },
  user: {
    ...accounts,
    hint: '请选择用户',
    pick: ({ many, start }) =>
      openSheet(() => import('./popupSelectUser.vue'), { userType: many ? 1 : 0, selected: start }),
  },
  depart: departs('depart'),
  reported: departs('reported'),
  any: departs('any'),
  chooseDepart: departs('chooseDepart'),
  chooseDepartSubmission: departs('chooseDepartSubmission'),
  place: nodes('place'),
  equipment: nodes('equipment'),
}
