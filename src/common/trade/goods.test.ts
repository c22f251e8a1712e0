import { expect, test } from 'vitest'
import { unitFormat } from './units'

test.each([
  [25, '2箱1个'],
  ['24', '2箱0个'],
  [0, '0箱0个'],
  [0.3, '0箱0个'],
  [-25, '-2箱-1个'],
])('%s 个 over 箱 of 12 is %s', (quantity, text) => {
  const units = [
    { unitName: '个', ratio: '1', isMain: 1 },
    { unitName: '箱', ratio: 12, isMain: 0 },
  ]
  expect(unitFormat(quantity, units)).toBe(text)
})
