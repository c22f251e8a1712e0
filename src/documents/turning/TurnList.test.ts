// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { getCurrentPages, navigateTo, pressBack } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { all, openPage, press } from '@/testing'
import type { OpenDocument } from '../document'
import { ofCustomers } from '../kinds/salePreOrder/side'
import { turnedSale } from '../kinds/salePreOrder/turned'

beforeEach(() => storage.set('isAdmin', 1))

const line = { skuId: 's', productName: '不粘炒锅', unitName: '口', ratio: 1, giftFlag: 0, offerPrice: 30 }
const order = {
  offerId: 'o',
  customId: 'c',
  otherFee: 5,
  sysSaleOfferDetailList: [{ ...line, detailId: '1', offerCount: 8, turnSaleCount: 0 }],
}

test('a bill that is turned keeps its pictures when goods are chosen again, and is not left with what was written on it', async () => {
  const { turn } = ofCustomers.pages
  await openPage(turn, { offerId: 'o' }, { service: { 'SaleOffer/Detail': () => order } })
  const top = () => getCurrentPages().at(-1)!
  await expect.poll(() => top().state.documents).toBeTruthy()
  // The test keeps hold of the bill that the page itself has in its state, so pictures can be
  // added and removed without a file dialog.
  const doc = Object.values(top().state.documents)[0] as OpenDocument
  await expect.poll(() => all('.row, article').length).toBeGreaterThan(0)
  const { route } = top()
  // Pages below stay in the DOM, so only the pictures on the last page host are counted.
  const pictures = () => all('.page-host:last-of-type .shot img').length

  await navigateTo(turnedSale.routes.form!)
  await expect.poll(() => all('.shots').length).toBe(1)
  doc.pictures!.add([new File([], 'a.jpg')])
  await expect.poll(pictures).toBe(1)
  await pressBack()
  expect(top().route).toBe(route)
  // The form is opened a second time: the picture shows again only if it belongs to the bill and
  // not to the form page that was left.
  await navigateTo(turnedSale.routes.form!)
  await expect.poll(pictures).toBe(1)
  await pressBack()

  // Not awaited yet, as going back waits for the answer to the question; awaiting it here would
  // keep the test from ever pressing the button.
  const asked = pressBack()
  await expect.poll(() => document.body.innerText).toContain('当前单据未保存')
  await press('取消')
  await asked
  expect(top().route).toBe(route)
  // Without its only picture the bill has nothing left to lose, so the same step back now leaves
  // the page, with no question to answer.
  doc.pictures!.remove(0)
  await pressBack()
  expect(top().route).not.toBe(route)
})
