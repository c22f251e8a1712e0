/*
 * Checks which menu entries a user's codes open, and how a stored shortcut list is turned back
 * into entries.
 */
import { expect, test } from 'vitest'
import { $menuAll, shortcuts, type Menu } from './menuAll'

/**
 * Empty groups are dropped, since menuEvent keeps them; undefined, the answer for no permission,
 * becomes an empty object.
 */
const titles = (menu: Menu | undefined) =>
  Object.fromEntries(
    Object.entries(menu ?? {})
      .filter(([, items]) => items.length)
      .map(([group, items]) => [group, items.map(item => item.title)]),
  )

test.each([
  [
    'a customer clerk',
    ['10005V'],
    { saleList: ['客户', '会员价'], visitList: ['拜访', '拜访记录', '拜访标签'] },
  ],
  ['who may only write sales', ['10002A'], { saleList: ['零售开单', '销售开票'] }],
  ['who holds no permission', [], {}],
])('%s sees the entries of his codes', (_, permission, visible) => {
  expect(titles($menuAll.menuEvent(0, permission))).toEqual(visible)
})

test('the main account sees all entries, and every id, which stored shortcuts hold, is one entry', () => {
  const ids = Object.values($menuAll.menuEvent(1)!).flatMap(items => items.map(item => item.id))
  expect(ids).toHaveLength(43)
  expect(new Set(ids).size).toBe(43)
  // Ids rise through the groups, so a new entry needs an id that fits its position.
  expect(ids).toEqual(ids.toSorted())
})

test('shortcuts keep the order in which they were stored, without those that the user may not see', () => {
  const clerk = $menuAll.menuEvent(0, ['10005V', '10002A'])
  // 3010 needs a stock right that the clerk lacks, 9999 is no entry, and the last ";" leaves an
  // empty piece that matches nothing.
  expect(shortcuts(clerk, '1202;3010;9999;1010;').map(item => item.title)).toEqual(['拜访记录', '零售开单'])
})
