/*
 * Answers requests for people, posts, departments, places and equipment. Department codes carry
 * the hierarchy, with three characters for each level, so a code begins with that of the
 * department above. The scopes of a people search and the department trees both rest on this,
 * mostly through reach, which shortens the code of a company-wide department to that of its
 * company. Places and equipment name their parent by id instead, and treeOf builds the tree in
 * either case.
 */
import type { DepartNode, ListedUser } from '@/service/directory'
import type { User } from '@/service/records'
import { on, type Call } from '../../core/answers'
import { departs, departTexts } from '../../core/departs'
import { equipmentList, people, placePath, places } from '../../core/plant'
import { posts, postsOf } from '../../core/posts'
import { cut } from '../../core/records'
import { refuse } from '../../core/refusal'

const listed = ({ id, username, realname, avatar = '', orgCode, userTypeDetail = '' }: User): ListedUser => ({
  id,
  username,
  realname,
  avatar,
  orgCodeTxt: departTexts(orgCode),
  userTypeDetail,
})

/** Departments in charge of their whole company, not only of their own people. */
const companyWide = new Set(['A01A01A01', 'A01A01A03'])

/** The codes of all departments in somebody's charge begin with this. */
const reach = ({ orgCode }: User) => (companyWide.has(orgCode) ? orgCode.slice(0, -3) : orgCode)

/** Those who sign for a permit's approval. */
const approvers = new Set(['1001', '1003', '1004'])

/** The company-wide departments report to him too. */
const DIRECTOR = '1003'

/** Whether a scope includes somebody, for the user who asks. */
const scopes: Record<string, (other: User, me: User) => boolean> = {
  '01': (other, me) =>
    other !== me &&
    (other.username === DIRECTOR || (me.orgCode.startsWith(reach(other)) && reach(other).length < reach(me).length)),
  '02': (other, me) => other.orgCode.startsWith(reach(me)),
  '04': (other, me) => other.orgCode === me.orgCode,
  '06': ({ username }) => approvers.has(username),
}

/**
 * Finds the people in the asked scope whose account, name or department contains the keyword; an
 * empty keyword matches everybody. A missing or empty scope counts as '02', and a code that scopes
 * doesn't know lets everybody through, since ?? true replaces undefined but not false. For a user
 * in A01A01A03 reach gives A01A01, so '02' covers that whole company, while '01' leaves out
 * colleagues from A01A01A01, whose reach is just as long, unless one of them is the DIRECTOR.
 */
function inScope({ query, user }: Call): User[] {
  const scope = query.optionType === '' || query.optionType === undefined ? '02' : query.optionType
  const text = query.keyWord ?? ''
  return people.rows.filter(
    (other) =>
      (scopes[scope]?.(other, user) ?? true) &&
      [other.username, other.realname, departTexts(other.orgCode)].some((own) => own.includes(text)),
  )
}

/** People by account, in the order in which they were named. */
const named = (usernames = '') =>
  usernames.split(',').flatMap((username) => people.rows.filter((other) => other.username === username))

on('GET /customSys/user/listById', (call) => cut(inScope(call), call, listed))
// some forms remember accounts, others names
on('GET /customSys/user/getHistory', ({ query }) =>
  (query.history ?? '')
    .split(',')
    .flatMap((entry) => people.rows.filter(({ username, realname }) => [username, realname].includes(entry)))
    .map(listed),
)
// Unknown accounts drop out, so total counts the people found and not the accounts asked for. An
// account named twice is listed twice.
on('GET /sys/user/appUserList', (call) => {
  const found = named(call.query.username)
  return { records: found.map(listed), total: found.length, pages: 1 }
})

on('GET /sys/user/userDepartList', ({ query }) => [{ title: departTexts(people.need(query.userId ?? '').orgCode) }])
on('GET /bd/userPost/getPost', ({ user }) => postsOf(user.username).map(({ id, postName }) => ({ id, postName })))
on('GET /bd/post/queryById', ({ query }) => {
  const { id, postName } = posts.find((post) => post.id === query.id) ?? refuse('该数据不存在')
  return { id, postName }
})

/** Rows that name the one above them, as a tree of their own. */
function treeOf<T, N>(rows: T[], above: (row: T) => T | undefined, show: (row: T, children: N[]) => N): N[] {
  // Parents are compared by identity, so above has to return one of the very rows given. A row
  // whose parent isn't among them counts as a root. Rows that name each other in a circle hang
  // below no root and stay out of the tree.
  const below = (parent?: T): N[] => rows.filter((row) => above(row) === parent).map((row) => show(row, below(row)))
  return below()
}

function departTree(from = ''): DepartNode[] {
  // With from 'A01A01' a department A01 is filtered out, so A01A01 finds no parent and becomes the
  // root, with A01A01A02 below it. An empty from keeps all departments.
  const rows = departs.filter(({ orgCode }) => orgCode.startsWith(from))
  return treeOf(
    rows,
    ({ orgCode }) => rows.find((other) => other.orgCode === orgCode.slice(0, -3)),
    ({ id, departName, orgCode }, children: DepartNode[]) => ({ id, title: departName, departName, orgCode, children }),
  )
}

on('GET /customSys/depart/queryMeDeptTreeList', ({ query, user }) =>
  departTree(query.selectAll === 'true' ? '' : reach(user)),
)
// a hidden trouble may lie with any department of one's company
on('GET /customSys/depart/queryDeptTreeListForAddHt', ({ user }) => departTree(user.orgCode.slice(0, 6)))
// A flat list of what the user's reach names and the level right below it: with reach A01A01,
// codes of up to 6 + 3 = 9 characters pass.
on('GET /customSys/depart/queryMeLevelDeptTreeList', ({ user }) =>
  departs
    .filter(({ orgCode }) => orgCode.startsWith(reach(user)) && orgCode.length <= reach(user).length + 3)
    .map(({ id, departName }) => ({ departId: id, departName })),
)
on('GET /sys/sysDepart/listAll', ({ query }) =>
  (query.id ?? '').split(',').flatMap((id) => departs.filter((depart) => depart.id === id)),
)

on('GET /bd/place/queryPlaceTreeList', () =>
  treeOf(
    places,
    ({ parent }) => places.find(({ id }) => id === parent),
    ({ id, placeName }, children) => ({ id, title: placeName, placeName, children }),
  ),
)
// Equipment without a pid is a root and goes out with an empty text as its pid.
on('GET /el/equipmentInfo/queryEquipmentTreeList', () =>
  treeOf(
    equipmentList,
    ({ pid }) => equipmentList.find(({ id }) => id === pid),
    ({ id, pid = '', equipmentName, equipmentCode, place }, children) => ({
      id,
      pid,
      equipmentName,
      equipmentCode,
      lockingPoint: placePath(place),
      children,
    }),
  ),
)
