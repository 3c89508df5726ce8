import type { Address, Envelope } from '@/service/api'
import type { DepartNode, EquipmentNode, PlaceNode } from '@/service/directory'
import { http, type Query } from '@/service/http'
import { openPicker } from './pick'
import { openSheet } from '@/kit/page/sheets'

export interface NodeOf {
  depart: DepartNode
  /** The departments that a report may name. */
  reported: DepartNode
  /** All departments, whoever asks. */
  any: DepartNode
  place: PlaceNode
  equipment: EquipmentNode
}

export type Kind = keyof NodeOf

interface Tree {
  path: Address<'GET'>
  query?: Query
  title: string
  hint: string
  /** The fields that the tree shows, and that it searches and fills in. */
  shown: string
  name: string
  /** Shown level by level. */
  drill?: true
}

const departs = { title: '选择部门', hint: '请选择部门', shown: 'departName', name: 'departName' }

/** The trees that a sheet can show. */
export const trees: Record<Kind, Tree> = {
  depart: { ...departs, path: '/customSys/depart/queryMeDeptTreeList', shown: 'title' },
  reported: { ...departs, path: '/customSys/depart/queryDeptTreeListForAddHt', drill: true },
  any: { ...departs, path: '/customSys/depart/queryMeDeptTreeList', query: { selectAll: true }, drill: true },
  place: { path: '/bd/place/queryPlaceTreeList', title: '选择场所', hint: '请选择', shown: 'title', name: 'placeName' },
  equipment: {
    path: '/el/equipmentInfo/queryEquipmentTreeList',
    title: '选择设备',
    hint: '请选择',
    shown: 'equipmentName',
    name: 'equipmentName',
  },
}

/** A whole tree, for whoever asks. */
export const askTree = <K extends Kind>(kind: K) =>
  http.get(trees[kind].path, trees[kind].query) as Promise<Envelope<unknown>> as Promise<Envelope<NodeOf[K][]>>

export interface NodesQuery {
  /** Several; otherwise one. */
  many?: boolean
  /** Only what has nothing below it can be chosen. */
  leafOnly?: boolean
  /** What is ticked from the start: ids are enough. */
  start?: { id: string }[]
}

/** Lets the user choose departments, places or equipment; returns undefined if the sheet was closed. */
export const pickNodes = <K extends Kind>(kind: K, query: NodesQuery = {}) =>
  openSheet<NodeOf[K][]>(() => import('./TreeSheet.vue'), { kind, ...query })

/**
 * Where departments are chosen. In a sheet: the user's own tree, those that a report may name, or any. Or on one of the
 * two pages for it.
 */
export type DepartWay = 'depart' | 'reported' | 'any' | 'chooseDepart' | 'chooseDepartSubmission'

/** Lets the user choose departments; returns undefined if the user chose none. */
export async function pickDeparts(by: DepartWay, query: NodesQuery = {}): Promise<DepartNode[] | undefined> {
  if (by !== 'chooseDepart' && by !== 'chooseDepartSubmission') return pickNodes(by, query)
  const { many, start = [] } = query
  const chosen = await openPicker<DepartNode>(by, { arr: many ? start : [], type: many ? 0 : 2 })
  return many || chosen?.length ? chosen : undefined
}
