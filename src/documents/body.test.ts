// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/shell/storage'
import { saveBody } from './body'
import { newDocument } from './document'
import { sale } from './kinds/sale'
import { stockIn } from './kinds/stockIn'
import type { DocumentKind } from './kind'
import type { Line } from './line'
import { testLine } from './testLine'

/**
 * The whole list is replaced, so each call turns off what an earlier one turned on, and a call
 * without codes turns off everything.
 */
const turnOn = (...codes: string[]) =>
  storage.set(
    'setParasList',
    codes.map(paramCode => ({ paramCode, paramValue: '13', paramStatus: 0 })),
  )
beforeEach(() => turnOn('Batch', 'Serial'))

/**
 * `more` is assigned last and sets fields of the document itself; `outStatus` takes the part of
 * what the pressed button says.
 */
function bodyOf(kind: DocumentKind, lines: Partial<Line>[], more = {}) {
  const doc = newDocument(kind)
  Object.assign(doc, { lines: lines.map(testLine), ...more })
  return saveBody(doc, { outStatus: 1 }, []) as Record<string, unknown>
}

test('a sale names the batches and serial numbers that leave, a stock-in writes down those that come', () => {
  const serials = ['1', '2']
  const tracked = { isSerial: 1, isExpiry: 1, count: 2, serials }
  // The second line has goods with expiry but no batch chosen, so it must yield neither a batch
  // row nor a `detailId`.
  const sold = bodyOf(sale, [{ ...tracked, batch: { expiryId: 'b', expiryNo: 'B1' } }, { isExpiry: 1 }])
  // The id is made anew with the line, so it is read from the answer; it must be the same in both
  // lists, as it ties a batch to its line.
  const [{ detailId }] = sold.sysExpiryDetailList as [{ detailId: string }]
  expect(sold.sysExpiryDetailList).toEqual([{ detailId, saleCount: 2, expiryId: 'b', expiryNo: 'B1' }])
  expect(sold.sysSaleDetailList).toMatchObject([{ detailId, serialIdArray: serials }, { saleCount: 1 }])
  expect((sold.sysSaleDetailList as object[])[1]).not.toHaveProperty('detailId')

  // Three days from 27 February 2026 pass the month's end: 28 February, 1 March, 2 March. The
  // typed `'3'` must go out as a number.
  const batch = { expiryNo: 'B2', productDate: '2026-02-27', validDayNum: '3' }
  expect(bodyOf(stockIn, [{ ...tracked, batch }])).toMatchObject({
    sysInstorageDetailList: [{ inCount: 2, serialNoArray: serials }],
    sysExpiryDetailList: [{ ...batch, validDayNum: 3, inCount: 2, overdueDate: '2026-03-02' }],
  })

  // With both settings off, the line still holds its serials and batch, but `isTracked` keeps them
  // out of the body.
  turnOn()
  const plain = bodyOf(sale, [{ ...tracked, batch: { expiryId: 'b', expiryNo: 'B1' } }])
  expect(plain.sysExpiryDetailList).toEqual([])
  expect((plain.sysSaleDetailList as object[])[0]).not.toHaveProperty('serialIdArray')
})

test('a bill is sent with tax, discount and fee; what a kind does not have is not sent', () => {
  turnOn('SaleTax')
  const typed = { typed: 'discountRate', discountRate: '90', otherFee: '', paid: '0.5' }
  // 2 × 10.5 = 21, plus 13% tax of 2.73 makes 23.73. At a rate of 90 that leaves 21.357, rounded
  // to 21.36, and the discount is the difference, 2.37.
  const sold = bodyOf(sale, [{ price: '10.5', count: 2, taxRate: '13' }], typed)
  expect(sold).toMatchObject({
    saleAmt: 23.73,
    discountRate: 90,
    discountAmt: 2.37,
    otherFee: 0,
    handleAmt: 21.36,
  })
  expect(sold).toMatchObject({ receiveAmt: 0.5, remark: null, saleType: 0, outStatus: 1 })
  expect(sold.sysSaleDetailList).toMatchObject([
    { saleAmt: 21, taxAmt: 2.73, realAmt: 23.73, discountAmt: null },
  ])
  expect(sold).not.toHaveProperty('sendName')

  const found = Object.keys(bodyOf(stockIn, [{}]))
  // The name `undefined` is looked for because a computed key without a name would turn into just
  // that; `called` filters such fields out.
  for (const field of ['customId', 'saleType', 'accountId', 'handleAmt', 'undefined'])
    expect(found).not.toContain(field)
})

test('a transfer names both warehouses and counts its goods; a turned bill names the pre-order and its lines', () => {
  // Taking the money names out leaves `called` nothing to write those amounts under.
  const { price: _price, amt: _amt, goodsAmt: _sum, due: _due, paid: _paid, ...names } = sale.names
  const transfer: DocumentKind = {
    ...sale,
    names,
    partner: undefined,
    saleType: undefined,
    warehouses: [
      { caption: '出库仓库', field: 'outWarehouseId' },
      { caption: '入库仓库', field: 'inWarehouseId', to: true },
    ],
    settlement: { fee: true, explained: [] },
  }
  // The price 82 is there only to be searched for in the text below.
  const moved = bodyOf(transfer, [{ count: 3, price: 82 }], {
    warehouseId: 'a',
    toWarehouseId: 'b',
    otherFee: '5',
  })
  expect(moved).toMatchObject({ outWarehouseId: 'a', inWarehouseId: 'b', otherFee: 5 })
  expect(moved.sysSaleDetailList).toMatchObject([{ saleCount: 3 }])
  // The small `w` matters: the pattern hits a plain `warehouseId` key, but not `outWarehouseId` or
  // `inWarehouseId`.
  expect(JSON.stringify(moved)).not.toMatch(/:82|undefined|warehouseId"|discountRate/)

  const line = { count: 2, price: 10, sends: { offerDetailId: 7 } }
  const names2 = { ...sale.names, deposit: 'depositAmt' }
  // The goods come to 2 × 10 = 20; the deposit of 5 leaves 15 due.
  const turned = bodyOf({ ...sale, names: names2 }, [line], { sends: { offerId: 'o' }, depositAmt: '5' })
  expect(turned).toMatchObject({ offerId: 'o', depositAmt: 5, handleAmt: 15 })
  expect(turned.sysSaleDetailList).toMatchObject([{ offerDetailId: 7 }])
})
