/*
 * Checks the tree helpers on small trees written as text, where a letter is a node and the
 * brackets after it hold what lies below. `tree` turns such a text into nodes and `names` turns
 * nodes back into letters, so that an expectation is a short string. Several tests share `plant`,
 * which works because the helpers leave the tree they are given unchanged.
 */
import { expect, test } from 'vitest'
import { childrenOf, find, keyOf, markOf, membersOf, openRows, pathTo, sift, type TreeNode } from './tree'

interface Node extends TreeNode {
  name: string
}

/** "a(b c(d))" as a tree; capitals are people. */
function tree(text: string): Node[] {
  const top: Node[] = []
  // The last entry is the list being filled. "(" pushes the child list of the node just added, so
  // it must follow a letter; ")" goes back to the list above.
  const stack = [top]
  for (const sign of text.replaceAll(' ', '')) {
    const level = stack[stack.length - 1]!
    if (sign === '(') stack.push((level[level.length - 1]!.children = []))
    else if (sign === ')') stack.pop()
    else level.push({ id: sign, name: sign, user: /[A-Z]/.test(sign) || undefined })
  }
  return top
}

const names = (nodes: Node[]) => nodes.map(({ name }) => name).join('')
const plant = tree('a(b(c d) e) f(g)')

test.each([
  ['d', 'ab'],
  ['e', 'a'],
  ['a', ''],
  ['x', ''],
])('the way to %s is "%s"', (id, path) => expect(names(pathTo(plant, id))).toBe(path))

test('finds nodes at any depth, with what stands above them', () => {
  const rows = find(plant, ({ name }) => 'dg'.includes(name))
  expect(rows.map(({ node, above = [] }) => names([...above, node]))).toEqual(['abd', 'fg'])
  expect(names(find(plant, () => true).map(({ node }) => node))).toBe('abcdefg')
})

test.each([
  ['d', 'abd', 'a deep one with the way to it'],
  ['b', 'ab', 'a group, closed'],
  ['x', '', 'nothing'],
])('a search for %s leaves "%s" in sight: %s', (text, shown) => {
  const { kept, ways } = sift(plant, ({ name }) => name === text)
  // Only the nodes in `ways` are open. For "b" that is "a" alone, so "b" is seen but its "c" and
  // "d" are not.
  expect(names(openRows(kept, (node) => ways.has(keyOf(node))).map(({ node }) => node))).toBe(shown)
  // a group that was found can still be opened
  if (text === 'b') expect(names(childrenOf(childrenOf(kept[0]!)[0]!))).toBe('cd')
})

test.each([
  ['people below a group', 'a(X b(Y c) Z)', 'XYZ'],
  ['without people, the lowest groups', 'a(b(c d) e)', 'cde'],
])('a tick on a group stands for %s', (_, text, members) => {
  const [group] = tree(text) as [Node]
  expect(names(membersOf(group))).toBe(members)
  const mark = (ticked: string) => markOf(group, ({ name }) => ticked.includes(name))
  expect([mark(''), mark(members[0]!), mark(members)]).toEqual([false, 'half', true])
})
