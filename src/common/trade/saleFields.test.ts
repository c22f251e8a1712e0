// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { storage } from '@/shell/storage'
import { shownSaleFields } from './saleFields'

test.each([
  ['without a setting the form shows every field', undefined, []],
  ['a flag hides the field of its place', '0,0,0,0,0,0,0,0,0,0,1,1', ['annexList', 'remark']],
  ['what an older setting does not know yet is shown', '1,0,0', ['saleType']],
])('%s', (_, paramValue, hidden) => {
  // With no value the list is stored empty, so no "Sale" entry exists at all, which differs from
  // an entry without flags.
  storage.set('setParasList', paramValue ? [{ paramCode: 'Sale', paramStatus: 0, paramValue }] : [])
  const fields = Object.entries(shownSaleFields())
  expect(fields).toHaveLength(12)
  // '1,0,0' hides only position 0; the nine positions past its end read undefined, which is not
  // '1', so those fields are shown.
  expect(fields.filter(([, isShown]) => !isShown).map(([field]) => field)).toEqual(hidden)
})
