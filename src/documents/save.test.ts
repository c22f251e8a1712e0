// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { toast } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { saveBody } from './body'
import { newDocument } from './document'
import { purchase } from './kinds/purchase'
import { sale } from './kinds/sale'
import { saveDocument } from './save'
import { testLine } from './testLine'

// Each test gives `post` its own implementation, which replaces that of the test before.
vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({
  toast: vi.fn(),
  showLoading: vi.fn(),
  hideLoading: vi.fn(),
  // A bare `vi.fn()` would never call the work it is given; this one runs it and hands back its
  // promise.
  whileSaving: (work: () => Promise<unknown>) => work(),
}))

/** A sale, or another bill, that nothing speaks against. */
const saleOf = (given: object, kind = sale) =>
  Object.assign(newDocument(kind), {
    warehouseId: 'w',
    accountId: 'a',
    paid: '0',
    lines: [testLine({ count: 5, avalidCount: 6, price: 2 })],
    ...given,
  })

test('a document that got no number when it was opened takes one, and keeps it when the first reply is lost', async () => {
  const doc = saleOf({})
  const sent: unknown[] = []
  vi.mocked(post).mockImplementation(async (url, body) => {
    // The number depends on how many bills were sent: asked again before the second save, the
    // generator would give XS2.
    if (url === $appUrl.URL_Billno_Generator) return { invStaus: true, returnData: `XS${sent.length + 1}` }
    sent.push((body as { saleCode: string }).saleCode)
    return { invStaus: false, invMessage: '网络连接失败', returnData: undefined }
  })
  await saveDocument(doc, {}, async () => [])
  await saveDocument(doc, {}, async () => [])
  expect(sent).toEqual(['XS1', 'XS1'])
})

test('when a colleague has sold the goods meanwhile, the lines say what is left', async () => {
  const doc = saleOf({ code: 'XS1' })
  const unit = { unitId: 'u', unitName: '个', ratio: 1 }
  // Its only unit is taken whatever its name, and with the ratio unchanged `unitToday` leaves the
  // count alone.
  const left = { skuId: 's', avalidCount: 2, sysProductUnitList: [unit] }
  vi.mocked(post).mockImplementation(async url =>
    url === sale.save
      ? { invStaus: false, invMessage: '库存不足，无法开单！', invEdition: 1 }
      : ({ invStaus: true, returnData: { list: [left], total: 1 } } as never),
  )
  await saveDocument(doc, {}, async () => [])
  // `refreshLines` copies the stock from the goods but not the count, so the 5 that the user typed
  // stay beside the 2 that are left.
  expect(doc.lines).toMatchObject([{ count: 5, avalidCount: 2 }])
})

test('what is put back to what it was, after an order was saved without an answer, is sent', async () => {
  const doc = saleOf({ code: 'XS1' })
  // The document now counts as opened with a fee of 0, so `says` sends what `changedBody` makes of
  // the whole.
  doc.opened = saveBody(doc, {}, [])
  const sent: Record<string, unknown>[] = []
  vi.mocked(post).mockImplementation(async (_, body) => {
    sent.push(body as Record<string, unknown>)
    // Nobody knows whether the fee of 5 was kept. Compared with `opened` alone, the 0 of the
    // second round would look unchanged and the 5 might stay.
    return { invStaus: false, isUnanswered: true }
  })
  for (const otherFee of [5, 0]) {
    doc.otherFee = otherFee
    await saveDocument(doc, {}, async () => [])
  }
  expect(sent).toMatchObject([{ otherFee: 5 }, { otherFee: 0, sysSaleDetailList: [{ saleCount: 5 }] }])
})

test('a price that the owner changed while a seller was writing is taken over, and he is told', async () => {
  // Nothing here takes this setting back, so a test added below would run with it.
  storage.set('pricePerm', '000000001')
  const doc = saleOf({ code: 'JH1' }, purchase)
  // Both goods cost 9 by now. The first line has its price from the goods and follows from 8 to 9;
  // the second was given 7 outright and keeps it.
  doc.lines = [testLine({ doc, buyPrice: 8 }), testLine({ skuId: 'agreed', price: 7 })]
  const unit = { unitId: 'u', unitName: '个', ratio: 1 }
  const list = ['s', 'agreed'].map(skuId => ({ skuId, buyPrice: 9, sysProductUnitList: [unit] }))
  vi.mocked(post).mockImplementation(async url =>
    url === purchase.save
      ? { invStaus: false, invMessage: '矿泉水：无修改价格权限！', invEdition: 1 }
      : ({ invStaus: true, returnData: { list, total: 2 } } as never),
  )
  await saveDocument(doc, {}, async () => [])
  expect(doc.lines.map(({ price }) => price)).toEqual([9, 7])
  // `readCosts` ran before the lines were refreshed, so the changed cost is noticed and this text
  // takes the place of the service's own message.
  expect(toast).toHaveBeenLastCalledWith('矿泉水：单价已更新，请核对后再保存', 3000)
})
