// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { companySettings } from './companySettings'
import { changeSetting } from './settings'

vi.mock('@/common/request/request', () => ({ post: vi.fn(async () => ({ invStaus: false })) }))

test('a setting in a new place of its record can be switched on', async () => {
  // Place 7 counts from zero, so inRecord needs a list of eight; nothing is cached, so knownValue
  // fills the other seven places with "0" before the last one becomes "1".
  companySettings.LineWarehouses.shares = ['setExamine', 7]
  await changeSetting('LineWarehouses', true)
  expect(post).toHaveBeenCalledWith(
    expect.any(String),
    expect.objectContaining({ paramValue: '0,0,0,0,0,0,0,1' }),
  )
})
