// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { markWritten } from '@/common/page/refreshFlag'
import { navigateBack, navigateTo } from '@/shell/pages'
import { openPage } from '@/testing'

test('a list of this month is one of the next month after the night, and shows a payment that was just dated back', async () => {
  // Only `Date` is faked, as `expect.poll` needs real timers to keep trying.
  vi.useFakeTimers({ now: new Date('2026-11-30T23:50'), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const asked: string[] = []
  const service = {
    'SupplierPay/PageQuery': ({ busiDateStart }: { busiDateStart: string }) => {
      asked.push(busiDateStart)
      return { list: [], total: 0 }
    },
  }
  await openPage('/pages/financeModule/supplierPay/List', {}, { service })
  await expect.poll(() => asked).toEqual(['2026-11-01'])

  vi.setSystemTime(new Date('2026-12-01T08:00'))
  // The first payment lies within December, so the period holds and its start moves on. The second
  // lies before 2026-12-01, so `load` switches to "所有时间", whose start is empty. That switch stays
  // in the filter, so this case has to come last.
  for (const [written, begin] of [
    ['2026-12-01 08:00:00', '2026-12-01'],
    ['2026-11-20 10:00:00', ''],
  ] as const) {
    await navigateTo('/pages/opener')
    markWritten(written, 'isSupplierPayAdd')
    await navigateBack()
    await expect.poll(() => asked.at(-1)).toBe(begin)
  }
})
