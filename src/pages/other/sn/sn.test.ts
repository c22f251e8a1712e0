// @vitest-environment happy-dom
import { createApp, nextTick } from 'vue'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import App from '@/App.vue'
import { getCurrentPages, navigateTo, reLaunch } from '@/shell/pages'

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
const byText = (selector: string, text: string) => all(selector).find(node => node.innerText.includes(text))!
const press = async (name: string) => {
  byText('button, .van-cell', name).click()
  await nextTick()
}
const type = async (field: Element, text: string) => {
  ;(field as HTMLInputElement).value = text
  field.dispatchEvent(new Event('input'))
  await nextTick()
}
const ticked = () => all('.choice:has(.icon)').map(row => row.innerText.trim())

let app: ReturnType<typeof createApp>
beforeEach(async () => {
  document.body.innerHTML = '<div id="app"></div>'
  app = createApp(App)
  app.mount('#app')
  await reLaunch('/pages/cart')
})
afterEach(() => app.unmount())
// Vant still measures a bar 100 ms after it was drawn; the window must outlive that.
afterAll(() => new Promise(resolve => setTimeout(resolve, 150)))

test('entered numbers stand once each, without blanks around them, and the emptied ones are gone', async () => {
  await navigateTo('/pages/other/sn/SetSn', { data: { productName: '电饭煲', serialNoArray: ['A1'] } })
  await nextTick()
  await press('手动录入')
  await type(document.querySelector('textarea')!, 'A2， A3,,A1\nA4,')
  await press('添加')
  const fields = all('.van-field__control').filter(field => field.tagName === 'INPUT')
  expect(fields.map(field => (field as HTMLInputElement).value)).toEqual(['A1', 'A2', 'A3', 'A4'])

  await type(fields[1]!, '')
  await type(fields[3]!, 'A1')
  await press('确定')
  expect(getCurrentPages()).toHaveLength(1)
  expect(getCurrentPages()[0]!.state.serialNoArray).toEqual(['A1', 'A3'])
})

test('what is ticked survives a search; what another document took meanwhile does not', async () => {
  const stock = ['A1', 'A2', 'B1'].map(serialNo => ({ serialNo, serialId: serialNo }))
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    const { searchKey } = JSON.parse(body) as { searchKey: string }
    // A shorter search takes longer, so that its reply comes after the one that overtook it.
    await new Promise(resolve => setTimeout(resolve, searchKey === 'A' ? 50 : 5))
    const returnData = stock.filter(({ serialNo }) => serialNo.includes(searchKey))
    return Response.json({ invStaus: true, returnData })
  })
  await navigateTo('/pages/other/sn/SelectSn', {
    data: { skuId: 's', warehouseId: 'w', serialIdArray: ['A2', 'sold'] },
  })
  await expect.poll(ticked).toEqual(['A2'])

  const search = document.querySelector('input[type=search]')!
  await type(search, 'A')
  await type(search, 'B')
  await expect.poll(() => all('.choice').length).toBe(1)
  await press('B1')
  await new Promise(resolve => setTimeout(resolve, 60))
  expect(all('.choice')).toHaveLength(1)
  await type(search, '')
  await expect.poll(ticked).toEqual(['A2', 'B1'])
  await press('选好了')
  expect(getCurrentPages()[0]!.state.serialIdArray).toEqual(['A2', 'B1'])
})
