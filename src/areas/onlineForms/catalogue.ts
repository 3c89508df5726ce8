import type { Tile } from '@/kit/page/Tiles.vue'
import { tileIcon, type TileIcon } from '@/kit/page/tileIcon'
import type { DesignFormFlow, OnlineFormEntry } from './records'

export interface FormTile extends Tile {
  /** The page that the form is filled in on, and what it is opened with. */
  page: 'designForm' | 'onlineFormAdd'
  item: OnlineFormEntry
}

const procTypeObj = { test: '测试流程', business: '业务办理', oa: 'OA办公' }

const icons: TileIcon[] = ['form', 'card', 'check', 'draft', 'lock', 'danger']

const toTile =
  (page: FormTile['page']) =>
  (item: OnlineFormEntry): FormTile => ({
    page,
    item,
    title: (item.desformName ?? '').slice(0, 4),
    icon: tileIcon(icons[Math.floor(Math.random() * icons.length)]!),
  })

/** The designer forms by the kind of their process, in a fixed order. Forms of any other kind are not offered. */
export const designGroups = (forms: DesignFormFlow[]): [title: string, tiles: FormTile[]][] =>
  Object.entries(procTypeObj)
    .map(([type, title]): [string, FormTile[]] => [
      title,
      forms.filter(({ procType }) => procType === type).map(toTile('designForm')),
    ])
    .filter(([, tiles]) => tiles.length)

export const onlineTiles = (forms: OnlineFormEntry[]): FormTile[] => forms.map(toTile('onlineFormAdd'))
