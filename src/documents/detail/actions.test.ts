// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { modal } from '@/shell/feedback'
import { makeVoid } from './actions'
import type { SavedDocument } from './kind'

// The question is answered with no, so makeVoid stops before `change` and only the text that was
// asked is tested.
vi.mock('@/shell/feedback', () => ({ modal: vi.fn(async () => false) }))

// The sign picks the word and the amount is shown without it: -40 reads as 减少￥40.00. Null and
// false entries are dropped before the lines are joined, so a document without consequences gives
// an empty text.
test.each<[string, Partial<SavedDocument>, tells: string | false, content: string]>([
  ['nothing where nothing follows', { accountChanges: [], cameBack: null }, false, ''],
  [
    'which accounts change, by how much',
    {
      accountChanges: [
        { accountName: '现金', changeAmt: -40 },
        { accountName: '银行卡', changeAmt: 1234.5 },
      ],
    },
    false,
    '【现金】余额将减少￥40.00\n【银行卡】余额将增加￥1,234.50',
  ],
  [
    'no sum that he may not see',
    { accountChanges: [{ accountName: '现金', changeAmt: null }] },
    false,
    '【现金】余额将变动–',
  ],
  [
    'of goods that went back, and what only his kind of document does',
    { cameBack: '衬衫' },
    '重新待发货',
    '衬衫已退货，作废会再退一次商品和货款\n重新待发货',
  ],
])('who makes a document void reads %s', async (_, doc, tells, content) => {
  const saved = { doc: doc as SavedDocument, change: vi.fn(), changed: vi.fn() }
  await makeVoid('sale.void', '/', { tells: () => tells }).run(saved)
  // The mock keeps the calls of earlier cases, so the last one is read.
  expect(vi.mocked(modal).mock.lastCall?.[0].content).toBe(content)
})
