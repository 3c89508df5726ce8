import type { DepartNode, EquipmentNode, PlaceNode } from '@/service/directory'
import { http } from '@/service/http'
import { openPicker } from './pick'
import { openSheet } from './sheets'

export interface NodeOf {
  depart: DepartNode
  place: PlaceNode
  equipment: EquipmentNode
}

export type Kind = keyof NodeOf

/** The trees that a sheet can show: where each comes from, what it is called, and the fields of its names. */
export const trees = {
  depart: {
    path: '/customSys/depart/queryMeDeptTreeList',
    title: '选择部门',
    hint: '请选择部门',
    shown: 'title',
    name: 'departName',
  },
  place: { path: '/bd/place/queryPlaceTreeList', title: '选择场所', hint: '请选择', shown: 'title', name: 'placeName' },
  equipment: {
    path: '/el/equipmentInfo/queryEquipmentTreeList',
    title: '选择设备',
    hint: '请选择',
    shown: 'equipmentName',
    name: 'equipmentName',
  },
} as const

export interface NodesQuery {
  /** Several; otherwise one. */
  many?: boolean
  /** Only what has nothing below it can be chosen. */
  leafOnly?: boolean
  /** What is ticked from the start: ids are enough. */
  start?: { id: string }[]
}

/** Lets the user choose departments, places or equipment; answers nothing where the sheet was closed. */
export const pickNodes = <K extends Kind>(kind: K, query: NodesQuery = {}) =>
  openSheet<NodeOf[K][]>(() => import('./TreeSheet.vue'), { kind, ...query })

/** The departments that a report may name, or all of them. */
export const reportableDeparts = (all: boolean) =>
  all
    ? http.get('/customSys/depart/queryMeDeptTreeList', { selectAll: true })
    : http.get('/customSys/depart/queryDeptTreeListForAddHt')

/** Lets the user choose a department on a page of its own; answers nothing where the user went back. */
export const pickDepart = async (picker: 'chooseDepart' | 'chooseDepartSubmission') =>
  (await openPicker<DepartNode>(picker, { arr: [], type: 2 }))?.[0]
