/** A person as an entry of a list. */
export interface ListedUser {
  id: string
  username: string
  realname?: string | null
  /** A stored path. */
  avatar?: string | null
  /** The department's name. */
  orgCodeTxt?: string | null
  userTypeDetail?: string | null
}

export interface DepartNode {
  id: string
  title?: string | null
  departName?: string | null
  orgCode: string
  children?: DepartNode[] | null
}

export interface PlaceNode {
  id: string
  title?: string | null
  placeName?: string | null
  children?: PlaceNode[] | null
}

export interface EquipmentNode {
  id: string
  pid?: string | null
  equipmentName?: string | null
  equipmentCode?: string | null
  /** Where the equipment is locked out. */
  lockingPoint?: string | null
  children?: EquipmentNode[] | null
}

declare module './api' {
  interface Api {
    'GET /customSys/user/listById': Paged<ListedUser>
    'GET /customSys/user/getHistory': ListedUser[]
    'GET /sys/user/appUserList': Paged<ListedUser>
    'GET /sys/user/userDepartList': { title: string }[]
    /** The posts that the user holds. */
    'GET /bd/userPost/getPost': { postName?: string | null }[]
    'GET /bd/post/queryById': { postName?: string | null }
    'GET /sys/sysDepart/listAll': { id: string; departName: string }[]
    'GET /customSys/depart/queryMeLevelDeptTreeList': { departId: string; departName: string }[]
    'GET /customSys/depart/queryMeDeptTreeList': DepartNode[]
    'GET /customSys/depart/queryDeptTreeListForAddHt': DepartNode[]
    'GET /bd/place/queryPlaceTreeList': PlaceNode[]
    'GET /el/equipmentInfo/queryEquipmentTreeList': EquipmentNode[]
  }
}
