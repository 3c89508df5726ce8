/** A node of a tree as the back end sends it: whole, with everything below it. */
export interface TreeNode {
  id: string | number | null
  children?: TreeNode[] | null
  /** Somebody in a tree of groups, who never has anything below. */
  user?: boolean
}

const unnamed = new WeakMap<TreeNode, string>()
let made = 0

/** What tells a node from the others: its id, or a key of its own where that is null. */
export function keyOf(node: TreeNode): string {
  if (node.id !== null) return String(node.id)
  if (!unnamed.has(node)) unnamed.set(node, `#${++made}`)
  return unnamed.get(node)!
}

export const childrenOf = <N extends TreeNode>(node: N) => (node.user ? [] : (node.children ?? [])) as N[]

/** All nodes, each before those below it. */
export const allOf = <N extends TreeNode>(tree: N[]): N[] => tree.flatMap((node) => [node, ...allOf(childrenOf(node))])

/** Those above a node, from the top down; none for a node at the top or one that is not there. */
export function pathTo<N extends TreeNode>(tree: N[], id: string): N[] {
  for (const node of tree) {
    const below = childrenOf(node)
    if (below.some((one) => keyOf(one) === id)) return [node]
    const path = pathTo(below, id)
    if (path.length) return [node, ...path]
  }
  return []
}

export interface TreeRow<N> {
  node: N
  depth: number
  /** Those above it, where the row stands without them. */
  above?: N[]
}

/** The nodes that are looked for, as rows without their tree. */
export const find = <N extends TreeNode>(tree: N[], sought: (node: N) => boolean, above: N[] = []): TreeRow<N>[] =>
  tree.flatMap((node) => [
    ...(sought(node) ? [{ node, depth: 0, above }] : []),
    ...find(childrenOf(node), sought, [...above, node]),
  ])

/** The rows of a tree whose nodes open in place: those below an open node follow it. */
export const openRows = <N extends TreeNode>(tree: N[], isOpen: (node: N) => boolean, depth = 0): TreeRow<N>[] =>
  tree.flatMap((node) => [{ node, depth }, ...(isOpen(node) ? openRows(childrenOf(node), isOpen, depth + 1) : [])])

/**
 * What is left of a tree after a search: the nodes found with all below them, and the way to each. `ways` are the
 * nodes to be opened for the found ones to be seen.
 */
export function sift<N extends TreeNode>(tree: N[], sought: (node: N) => boolean, ways = new Set<string>()) {
  const kept = tree.flatMap((node): N[] => {
    const { kept: below } = sift(childrenOf(node), sought, ways)
    if (below.length) ways.add(keyOf(node))
    if (sought(node)) return [node]
    return below.length ? [{ ...node, children: below }] : []
  })
  return { kept, ways }
}

/** What a tick on a group stands for: the people below it, or the lowest groups in a tree without people. */
export function membersOf<N extends TreeNode>(node: N): N[] {
  const all = allOf([node])
  return all.some(({ user }) => user) ? all.filter(({ user }) => user) : all.filter((one) => !childrenOf(one).length)
}

/** How much of a group is ticked. */
export function markOf<N extends TreeNode>(node: N, isTicked: (node: N) => boolean): boolean | 'half' {
  const members = membersOf(node)
  const ticked = members.filter(isTicked).length
  return ticked === members.length || (ticked > 0 && 'half')
}
