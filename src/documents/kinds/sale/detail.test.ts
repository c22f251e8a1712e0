// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { storage } from '@/shell/storage'
import { saleDetail, type SavedSale } from './detail'
import { saleList, type SaleRow } from './list'

/**
 * By default 0.3 is owed, 100.3 less 100, yet openAmt is 0: nothing here derives it, so a case
 * sets it itself. The cast allows leaving out the fields that these checks don't need.
 */
const sale = (given: Partial<SavedSale>) =>
  ({
    isWriteBack: 0,
    saleType: 0,
    outStatus: 1,
    handleAmt: 100.3,
    receiveAmt: 100,
    hxStatus: 0,
    hxAmount: 0,
    openAmt: 0,
    depositAmt: null,
    warehouseName: null,
    ...given,
  }) as SavedSale

/** What the page says of a sale's state and of what is still open, and the list's "未结清". */
function told(doc: SavedSale) {
  // The false entries must go first, as taking a caption out of one would throw.
  const facts = saleDetail.facts(doc).filter(fact => fact !== false)
  const settled = facts.find(([caption]) => caption === '核销状态')?.[1]
  const open = saleDetail.figures!(doc).find(([caption]) => caption === '本单欠款')?.[1]
  return [saleDetail.stamp!(doc)?.[0], settled, open, saleList.card(doc as unknown as SaleRow).open]
}

test('a sale says that it is open as long as the service tells so', () => {
  // The setting lives in storage that the whole test shares, so the order of the cases matters.
  storage.set('setParasList', [{ paramCode: 'setFinance', paramValue: '1,0', paramStatus: 0 }])
  expect(told(sale({ openAmt: 0.3 }))).toEqual(['未结清', '未核销', 0.3, '未结清'])
  expect(told(sale({ hxStatus: 1, hxAmount: 0.1, openAmt: 0.2 }))).toEqual([
    '未结清',
    '部分核销',
    0.2,
    '未结清',
  ])
  expect(told(sale({ hxStatus: 2, hxAmount: 0.3 }))).toEqual(['已结清', '已全部核销', 0, false])
  // Paid in full at once, it has nothing to write off and so tells no write-off state.
  expect(told(sale({ receiveAmt: 100.3 }))).toEqual(['已结清', undefined, 0, false])
  expect(told(sale({ isWriteBack: 1 }))).toEqual(['已作废', undefined, 0, false])
  // A pick-up has no figures at all, hence undefined and not 0.
  expect(told(sale({ saleType: 2 }))).toEqual(['已提货', undefined, undefined, false])

  // With the setting off, stamp and list fall silent while the figure still tells 0.3.
  storage.set('setParasList', [])
  expect(told(sale({ openAmt: 0.3 }))).toEqual([undefined, undefined, 0.3, false])
})
