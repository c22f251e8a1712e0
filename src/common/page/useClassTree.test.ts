/*
 * Runs the class tree against a mocked service with three classes, one below the other. Each test
 * makes a new tree, which asks for its root at once, and then unfolds it through `openAll`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { useClassTree } from './useClassTree'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))

beforeEach(() => {
  const root = { classId: 'all', className: '全部', isLeaf: 0 }
  const food = { classId: 'food', parentId: 'all', className: '食品', isLeaf: 0 }
  const rice = { classId: 'rice', parentId: 'food', className: '大米', isLeaf: 1 }
  vi.mocked(post).mockImplementation(async (url, body) => {
    const { isDeep } = body as { isDeep?: number }
    // Without `isDeep` only 食品 comes, its own children still unknown; so `openAll` asks once more,
    // deep, and gets 大米 as well.
    const returnData = url === 'root' ? root : isDeep ? [food, rice] : [food]
    return { invStaus: true, returnData } as never
  })
})

const newTree = () => useClassTree({ RootQuery: 'root', SubNodeQuery: 'below' })

test('a class is found at any depth, also by who types its name before the first classes have come', async () => {
  const tree = newTree()
  tree.searchKey = '大米'
  await tree.openAll()
  expect(tree.rows.map(({ node }) => node.className)).toEqual(['全部', '食品', '大米'])
})

test('a class that somebody has tapped stays the same one when all are unfolded', async () => {
  const tree = newTree()
  // Waits for the root and 食品, so that the deep load reads anew a class that the tree already
  // holds.
  await vi.waitFor(() => expect(tree.rows).toHaveLength(2))
  const food = tree.rows[1]!.node
  await tree.openAll()
  expect(tree.rows[1]!.node).toBe(food)
  expect(food.children).toHaveLength(1)
})
