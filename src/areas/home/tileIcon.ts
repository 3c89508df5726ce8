export { tileIcon, type TileIcon } from '@/kit/tileIcon'
