// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { getCurrentPages } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { all, openPage, type } from '@/testing'
import type { OpenDocument } from '../document'
import { testLine } from '../testLine'

const pages = {
  sale: '/pages/saleModule/sale/Add',
  purchase: '/pages/stockModule/purchaseOrder/Add',
  saleReturn: '/pages/saleModule/saleReturn/Add',
}

/** Goods of 110 yuan on a new bill, whose company may have the paid amount filled in. */
async function bill(kind: keyof typeof pages, ...settings: string[]) {
  // The settings must be stored before the page opens, because a new document reads them as it is
  // made: its paid amount begins as null where the setting is on, and as an empty string
  // otherwise.
  storage.set(
    'setParasList',
    settings.map(paramCode => ({ paramCode, paramValue: '', paramStatus: 0 })),
  )
  await openPage(pages[kind])
  const { documents } = getCurrentPages().at(-1)!.state as { documents: Record<string, OpenDocument> }
  const doc = documents[kind]!
  const field = (name = '') => document.querySelector<HTMLInputElement>(`input[name=${name}]`)!
  const link = (text: string) => all('.form-link').find(({ innerText }) => innerText.startsWith(text))
  doc.lines = [testLine({ price: 110 })]
  // The inputs are looked up afresh on each call, and a test may type only once the form has
  // rendered them.
  await expect.poll(() => field('otherFee')).toBeTruthy()
  return {
    doc,
    link,
    paid: () => field(doc.kind.names.paid).value,
    types: (paid: string) => type(field(doc.kind.names.paid), paid),
    adds: (fee: string) => type(field('otherFee'), fee),
  }
}

test.each([
  ['sale', 'SalePaid'],
  ['purchase', 'BuyPay'],
  ['saleReturn', 'SalePaid'],
] as const)('on a %s, a payment stays as it was typed', async (kind, setting) => {
  // Without the setting the amount is filled in by hand: the link puts in 110.00, and 50 typed
  // over it outlasts a fee of 20.
  const filled = await bill(kind)
  filled.link('代入')!.click()
  await expect.poll(filled.paid).toBe('110.00')
  await filled.types('50')
  await filled.adds('20')
  expect(filled.paid()).toBe('50')

  // With the setting, paid is null from the start and follows what is due: 110 and a fee of 20
  // make 130.00. Typing 50 ends that, so the next fee changes nothing.
  const automatic = await bill(kind, setting)
  await automatic.adds('20')
  expect(automatic.paid()).toBe('130.00')
  await automatic.types('50')
  await automatic.adds('30')
  expect(automatic.paid()).toBe('50')
})

test('what was filled in follows a sale, and can be taken back after other goods were chosen; so on a purchase', async () => {
  const { doc, link, paid, adds } = await bill('sale')
  link('代入')!.click()
  await adds('20')
  expect(paid()).toBe('130.00')
  // Without goods the link to take the amount back goes away, but the document still follows what
  // is due. With new goods of 7 and the fee of 20 that stayed, it shows 27.00.
  doc.lines = []
  await expect.poll(() => link('取消代入')).toBeUndefined()
  doc.lines = [testLine({ price: 7 })]
  await expect.poll(() => link('取消代入')).toBeTruthy()
  expect(paid()).toBe('27.00')

  const purchase = await bill('purchase')
  purchase.link('代入')!.click()
  await purchase.adds('20')
  expect(purchase.paid()).toBe('130.00')
})
