// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { selectSerials, writeSerials } from '@/components/pickers/pages'
import { all, openPage, press, type } from '@/testing'
import './SelectSn.vue'
import './SetSn.vue'

/**
 * The texts of the ticked rows: an icon in a row is what shows the tick.
 */
const ticked = () => all('.choice:has(.icon)').map(row => row.innerText.trim())

test('entered numbers stand once each, without blanks around them, and the emptied ones are gone', async () => {
  await openPage('/pages/opener')
  const goods = { productName: '电饭煲', productCode: 'SP1', specification: null, serialNoArray: ['A1'] }
  const written = writeSerials.open({ data: goods })
  await expect.poll(() => document.body.innerText).toContain('手动录入')
  await press('手动录入')
  // Mixes a full-width comma, blanks, a doubled comma, a line break, a comma at the end, and A1,
  // which is there already.
  await type(document.querySelector('textarea')!, 'A2， A3,,A1\nA4,')
  await press('添加')
  // The text area is left out by its tag, so that one field for each number remains.
  const fields = all('.van-field__control').filter(field => field.tagName === 'INPUT')
  expect(fields.map(field => (field as HTMLInputElement).value)).toEqual(['A1', 'A2', 'A3', 'A4'])

  await type(fields[1]!, '')
  // The fields now hold A1, nothing, A3 and A1 again, so confirming has to clean the numbers once
  // more, not just adding them.
  await type(fields[3]!, 'A1')
  await press('确定')
  expect(await written).toEqual(['A1', 'A3'])
})

test('what is ticked survives a search; what another document took meanwhile does not', async () => {
  const stock = ['A1', 'A2', 'B1'].map(serialNo => ({ serialNo, serialId: serialNo }))
  const find = async ({ searchKey }: { searchKey: string }) => {
    // A shorter search takes longer, so that its reply comes after the one that overtook it.
    await new Promise(resolve => setTimeout(resolve, searchKey === 'A' ? 50 : 5))
    return stock.filter(({ serialNo }) => serialNo.includes(searchKey))
  }
  await openPage('/pages/opener', {}, { service: { 'SerialNo/SeriList': find } })
  // 'sold' is not in the stock that the service gives, so it must be gone from the ticks and from
  // the result.
  const chosen = selectSerials.open({ data: { skuId: 's', warehouseId: 'w', serialIdArray: ['A2', 'sold'] } })
  await expect.poll(ticked).toEqual(['A2'])

  const search = document.querySelector('input[type=search]')!
  await type(search, 'A')
  // 'B' is answered after 5 ms and 'A' after 50, so the older reply would come last.
  await type(search, 'B')
  await expect.poll(() => all('.choice').length).toBe(1)
  await press('B1')
  // Outlasts the 50 ms of 'A'. If its reply were still taken, A1 and A2 would stand here instead
  // of one row.
  await new Promise(resolve => setTimeout(resolve, 60))
  expect(all('.choice')).toHaveLength(1)
  await type(search, '')
  // A2 was out of sight while B1 was ticked, and has kept its tick.
  await expect.poll(ticked).toEqual(['A2', 'B1'])
  await press('选好了')
  expect(await chosen).toEqual(['A2', 'B1'])
})
