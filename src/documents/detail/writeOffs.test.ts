// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { storage } from '@/shell/storage'
import { all, openPage } from '@/testing'

test('a sale lists the money and the goods that settled it', async () => {
  storage.set('setParasList', [{ paramCode: 'setFinance', paramValue: '1,0' }])
  const sale = {
    saleId: 's',
    isWriteBack: 0,
    hxStatus: 2,
    offerCode: null,
    orderCode: null,
    sysSaleDetailList: [],
  }
  // The service stub below uses queryType as an index into this list, so a query of type 0 is
  // answered with the receipt and type 1 with the return.
  const settledBy = [
    { receiveId: 'r', receiveCode: 'SK1', hxAmt: 110 },
    { returnId: 'b', returnCode: 'XT1', hxAmt: 205 },
  ]
  const service = {
    'Sale/Detail': () => sale,
    'CustomReceive/PageQuerForHx': ({ queryType }: { queryType: number }) => ({
      list: [settledBy[queryType]],
      total: 1,
    }),
  }
  await openPage('/pages/saleModule/sale/Detail', { saleId: 's' }, { service })
  const page = () => all('#app')[0]!.innerText
  // The pattern spans line breaks and fixes the order: the receipt with its amount, then the
  // return with its own, both with two decimals.
  await expect.poll(page).toMatch(/SK1[^]*110\.00[^]*XT1[^]*205\.00/)
})
