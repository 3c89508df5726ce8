/*
 * Gives every kind of field that stores keys the same two abilities: letting the user pick, and
 * finding the names for keys already stored. People share `accounts`, trees are built by `nodes`,
 * and departments start from `nodes` but replace both functions. `keyed` then maps each kind to
 * its entry, so a form need not know which picker or request lies behind it.
 */
import { http, resultOf } from '@/service/http'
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
  /**
   * Only the tree and department kinds pass this on; `query` reaches the picker for `person`
   * alone.
   */
  leafOnly?: boolean
  query?: PeopleQuery
}

interface Keyed {
  hint: string
  /** The fields that keys and names stand in. */
  key: string
  name: string
  pick(choice: Choice): Promise<object[] | undefined>
  /** What stored keys are called, as far as the server knows them. Throws if it cannot be asked. */
  namesOf(keys: string): Promise<[key: string, name: string][]>
}

const accounts = {
  key: 'username',
  name: 'realname',
  namesOf: async (usernames: string) =>
    (await peopleOf(split(usernames))).map((one): [string, string] => [one.username, nameOf(one)]),
}

const nodes = (kind: Kind): Keyed => {
  const { hint, name } = trees[kind]
  return {
    hint,
    key: 'id',
    name,
    pick: ({ many, leafOnly, start }) => pickNodes(kind, { many, leafOnly, start }),
    async namesOf() {
      // The keys are not used here: the whole tree is fetched and flattened, so the result also
      // holds nodes that nobody asked for, and the caller has to look up its own.
      const all = allOf<TreeNode>((await resultOf(askTree(kind))) ?? [])
      // The cast only satisfies the compiler; at run time `name` is whichever field `trees` gives
      // for this kind.
      return all.map((node) => [keyOf(node), String(node[name as 'id'] ?? '')])
    },
  }
}

const departs = (by: DepartWay): Keyed => ({
  ...nodes('depart'),
  pick: ({ many, leafOnly, start }) => pickDeparts(by, { many, leafOnly, start }),
  async namesOf(id) {
    // Unlike the other trees, departments are asked for by the stored keys.
    const found = await resultOf(http.get('/sys/sysDepart/listAll', { id }))
    return (found ?? []).map((one) => [one.id, one.departName])
  },
})

export const keyed: Record<keyof KeyedRecord, Keyed> = {
  person: {
    ...accounts,
    hint: '请选择',
    // `query` is spread last, so a `userType` or `selected` in it wins over the values derived
    // from the choice.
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
