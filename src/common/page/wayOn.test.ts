/*
 * Checks that `goOn` leaves only while its own page is still the one shown, by changing the mocked
 * page before the answer is in.
 */
import { expect, test, vi } from 'vitest'
import { useWayOn } from './wayOn'

/**
 * Hoisted, because `vi.mock` is moved above the imports and needs it there.
 */
const shell = vi.hoisted(() => ({ shownPage: { value: 'goods' }, thisPage: () => 'goods' }))
vi.mock('@/shell/pages', () => shell)

test('a late answer takes nobody away from where he went meanwhile', async () => {
  const leave = vi.fn()
  const { goOn, waits } = useWayOn()
  const going = goOn(async () => true, leave)
  expect(waits.value).toBe(true)
  shell.shownPage.value = 'customers'
  await going
  expect(leave).not.toHaveBeenCalled()
  shell.shownPage.value = 'goods'
  await goOn(() => true, leave)
  expect(leave).toHaveBeenCalledOnce()
  expect(waits.value).toBe(false)
})
