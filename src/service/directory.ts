/** A person as the lists tell one. */
export interface ListedUser {
  id: string
  username: string
  realname: string
  /** A stored path, or ''. */
  avatar: string
  /** The department's name. */
  orgCodeTxt: string
  userTypeDetail: string
}

export interface DepartNode {
  id: string
  title: string
  departName: string
  orgCode: string
  children: DepartNode[]
}

export interface PlaceNode {
  id: string
  title: string
  placeName: string
  children: PlaceNode[]
}

export interface EquipmentNode {
  id: string
  pid: string
  equipmentName: string
  equipmentCode: string
  /** Where the equipment is locked out. */
  lockingPoint: string
  children: EquipmentNode[]
}

declare module './api' {
  interface Api {
    'GET /customSys/user/listById': Paged<ListedUser>
    'GET /customSys/user/getHistory': ListedUser[]
    'GET /sys/user/appUserList': Paged<ListedUser>
    'GET /sys/user/userDepartList': { title: string }[]
    /** The posts that the user holds. */
    'GET /bd/userPost/getPost': { postName: string }[]
    'GET /bd/post/queryById': { postName: string }
    'GET /sys/sysDepart/listAll': { id: string; departName: string }[]
    'GET /customSys/depart/queryMeLevelDeptTreeList': { departId: string; departName: string }[]
    'GET /customSys/depart/queryMeDeptTreeList': DepartNode[]
    'GET /customSys/depart/queryDeptTreeListForAddHt': DepartNode[]
    'GET /bd/place/queryPlaceTreeList': PlaceNode[]
    'GET /el/equipmentInfo/queryEquipmentTreeList': EquipmentNode[]
  }
}
