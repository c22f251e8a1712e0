// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { getCurrentPages } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { all, openPage, press } from '@/testing'
import type { OpenDocument } from '../document'
import { testLine } from '../testLine'

test('a bill that was left open on 31 December has the new year’s date once its row is tapped', async () => {
  // Only Date is faked. Real timers keep running, so opening the page and polling still make
  // progress.
  vi.useFakeTimers({ now: new Date('2026-12-31T23:50'), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  storage.set('isAdmin', 1)
  await openPage('/pages/saleModule/sale/Add')
  const { documents } = getCurrentPages().at(-1)!.state as { documents: { sale: OpenDocument } }
  documents.sale.lines = [testLine({ price: 1 })]
  const shown = () => all('.van-cell').find(row => row.innerText.startsWith('业务日期'))?.innerText
  await expect.poll(shown).toContain('2026-12-31')
  await press('业务日期')
  await press('关闭')

  // Nothing is scrolled in the picker before it is confirmed, so 08:00 can only come from the
  // clock as it stands at the second opening. A value kept from the first one would still be
  // 2026-12-31 23:50.
  vi.setSystemTime(new Date('2027-01-01T08:00'))
  await press('业务日期')
  await press('确定')
  expect(shown()).toContain('2027-01-01 08:00')
})
