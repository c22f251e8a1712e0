/*
 * Checks how typed text is cut into search words, and that the lists find records by them.
 */
import { expect, test } from 'vitest'
import { shop } from './documents/testShop.ts'
import { wordsOf } from './words.ts'

test.each([
  ['炒锅28', ['炒锅', '28']],
  ['HB铅笔', ['HB', '铅笔']],
  ['红色炒锅', ['红色', '炒锅']],
  ['5号电池', ['5号', '电池']],
  ['红牛', ['红牛']],
  ['不粘炒锅', ['不粘', '炒锅']],
  ['油', ['油']],
])('%s is typed for %j', (typed, words) => {
  expect(wordsOf(typed)).toEqual(words)
})

test('partners and documents are found by every word, wherever it stands', () => {
  const { db, ask, sell, line, customId } = shop()
  // The name contains a space and brackets that the searches below leave out.
  db.update('Custom', { customName: '老周 烟酒（东门店）', phone: '13800138000' }, { customId })
  sell([line(1, 3)], { remark: '周五送' })
  const found = (path: string, searchKey: string) => ask(path, { searchKey }).total
  // `138 老周` finds one word in the phone and the other in the name.
  for (const typed of ['老周烟酒', '东门老周', '138 老周'])
    expect(found('Custom/PageQuery', typed), typed).toBe(1)
  for (const typed of ['矿泉水 老周', '周五 烟酒 XS']) expect(found('Sale/PageQuery', typed), typed).toBe(1)
  // One word that matches nothing is enough to find nothing.
  expect(found('Sale/PageQuery', '老周 汽水')).toBe(0)
})
