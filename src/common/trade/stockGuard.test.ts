// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { modal } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { getLoseInvertor } from './stockGuard'

vi.mock('@/shell/feedback', () => ({ modal: vi.fn(async () => false), toast: vi.fn() }))
beforeEach(() => {
  storage.clear()
  vi.clearAllMocks()
})

test.each([
  ['enough of everything', [{ saleCount: '10', avalidCount: '95' }], false],
  ['exactly what is there', [{ saleCount: '2.5', avalidCount: 2.5 }], false],
  ['more than there is, as texts', [{ saleCount: '10', avalidCount: '9' }], true],
  ['nothing there, nothing taken', [{ saleCount: 0, avalidCount: 0 }], true],
  [
    'two short lines',
    [
      { saleCount: 3, avalidCount: 1 },
      { saleCount: 2, avalidCount: -4 },
    ],
    true,
  ],
  ['no lines', [], false],
])('%s', (_, lines, blocked) => {
  expect(getLoseInvertor(lines, 'saleCount')).toBe(blocked)
  expect(modal).toHaveBeenCalledTimes(blocked ? 1 : 0)
})

test('a company that allows negative stock is never stopped', () => {
  storage.set('setParasList', [{ paramCode: 'LoseInvertory', paramStatus: 0, paramValue: '' }])
  expect(getLoseInvertor([{ saleCount: 3, avalidCount: 1 }], 'saleCount')).toBe(false)
})
