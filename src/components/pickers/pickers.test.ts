// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/shell/storage'
import { kvoAccount, kvoBusiUser, kvoWarehouse, kvoWarehouseInventory, kvoWarehousePart } from '.'

/**
 * Id and name are the same, so a warning that shows the name can be checked by id. All stand in
 * store `b`, which `signIn` also uses.
 */
const warehouse = (warehouseId: string, isDefault = 0, isLock = 0) => ({
  warehouseId,
  warehouseName: warehouseId,
  isDefault,
  isLock,
  branchId: 'b',
  branchName: '总店',
})

/** Who is signed in; `pricePerm` position 7 lets him write documents for others. */
function signIn(user: Record<string, unknown>) {
  // Otherwise a `warehousePerm` from an earlier sign-in would still count in the next one.
  storage.clear()
  const session = { productType: 1, isAdmin: 0, branchAdmin: 0, branchId: 'b', currentUserId: 'me', ...user }
  for (const [key, value] of Object.entries(session)) storage.set(key, value)
}
beforeEach(() => signIn({ isAdmin: 1 }))

test('a sub-account finds its own warehouses in its own order, a store manager all of his store', () => {
  const all = ['a', 'b', 'c', 'd', 'e'].map(id => warehouse(id))
  const seen = () => kvoWarehouse.visible!(all).map(({ warehouseId }) => warehouseId)
  expect(seen()).toEqual(['a', 'b', 'c', 'd', 'e'])
  // `permitted` walks the granted ids, not the rows: `d` comes before `b`, and `gone`, which
  // matches no row, drops out.
  signIn({ warehousePerm: 'd,b,gone' })
  expect(seen()).toEqual(['d', 'b'])
  signIn({ warehousePerm: '' })
  expect(seen()).toEqual([])
  // No `warehousePerm` is stored now, so the ids would yield no rows; five can only come from the
  // branch that returns the list whole.
  signIn({ productType: 4, branchAdmin: 1 })
  expect(seen()).toHaveLength(5)
})

test('a document begins with a warehouse that it can use at once, and says where that is not the usual one', () => {
  type Begins = { document?: string; stocktaking?: string; told?: string }
  // Of several defaults the last one wins, but only among warehouses in the fitting lock state. In
  // the third case `b` is the usual one and locked: a document falls back to `a`, a count begins
  // with `b`, and the warning names `b`. With no default, as in the fourth, the first row passes
  // for the usual one.
  const cases: [ReturnType<typeof warehouse>[], Begins][] = [
    [[warehouse('a', 1), warehouse('b', 1)], { document: 'b' }],
    [[warehouse('a', 1), warehouse('b', 0, 1)], { document: 'a', stocktaking: 'b' }],
    [[warehouse('a', 1), warehouse('b', 1, 1)], { document: 'a', stocktaking: 'b', told: 'b' }],
    [[warehouse('a', 0, 1), warehouse('b')], { document: 'b', stocktaking: 'a', told: 'a' }],
    [[warehouse('a', 0, 1), warehouse('b', 1, 1)], { stocktaking: 'b', told: 'b' }],
  ]
  for (const [rows, begins] of cases) {
    expect(kvoWarehouse.preset!(rows)?.warehouseId).toBe(begins.document)
    expect(kvoWarehouseInventory.preset!(rows)?.warehouseId).toBe(begins.stocktaking)
    expect(kvoWarehouse.presetWarning!(rows)).toBe(begins.told && `默认仓库已锁定盘点中：${begins.told}`)
  }
  // A locked warehouse still serves for looking at stock: no free default is found, so the first
  // one of the user's own store is taken.
  expect(kvoWarehousePart.preset!([warehouse('a', 0, 1)])?.warehouseId).toBe('a')
})

test('whoever may not write documents for others finds only himself, and handles his own', () => {
  const people = ['boss', 'me', 'lin'].map(userId => ({ userId, userName: userId }))
  const handlers = () => kvoBusiUser.visible!(people).length
  signIn({ pricePerm: '000000000' })
  expect(handlers()).toBe(1)
  // Positions count from 0, so position 7 is the eighth character.
  signIn({ pricePerm: '000000010' })
  expect(handlers()).toBe(3)
  // The preset ignores that right: it is still his own row, not `boss`, the first one.
  expect(kvoBusiUser.preset!(people)?.userId).toBe('me')
})

test('of several stores the main account writes for its own and filters over all', () => {
  signIn({ productType: 4, isAdmin: 1 })
  for (const { query } of [kvoAccount, kvoWarehouse, kvoBusiUser]) {
    expect(query!(true)).toMatchObject({ queryBranchId: 'b' })
    expect(query!(false)).not.toHaveProperty('queryBranchId')
  }
  // Two stores may call their accounts alike.
  const account = { accountId: 'a', accountName: '现金', isDefault: 1 }
  const stores = [
    { branchId: 'b', branchName: '总店' },
    { branchId: 'c', branchName: '江边店' },
  ]
  expect(stores.map(store => kvoAccount.note!({ ...account, ...store }))).toEqual([undefined, '江边店'])
})
