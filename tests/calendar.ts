import { onTestFinished, vi } from 'vitest'
import type { User } from './user'

/** Opens a phone's pages on another day. */
function setClock(ahead: number): void {
  const scope = window as unknown as { trueDate?: DateConstructor; Date: DateConstructor }
  const trueDate = (scope.trueDate ??= Date)
  scope.Date = class extends trueDate {
    constructor(...given: []) {
      if (given.length) super(...given)
      else super(trueDate.now() + ahead)
    }
    static now = () => trueDate.now() + ahead
  } as DateConstructor
}

/** The shop's calendar, for the service and all phones: the hours pass as they do, the days when they are told. */
export function calendar() {
  const start = performance.timeOrigin
  vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  const phones: User[] = []
  return {
    phones,
    async day(day: number) {
      const morning = Date.parse(`2026-03-${String(day).padStart(2, '0')}T09:00:00+08:00`)
      vi.setSystemTime(morning)
      const ahead = morning - (start + performance.now())
      for (const { page } of phones) {
        await page.addInitScript(setClock, ahead)
        await page.reload()
      }
    },
  }
}
