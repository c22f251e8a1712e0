// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { navigateTo } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { all, openPage, press } from '@/testing'
import { saveBody } from './body'
import { newDocument } from './document'
import { sale } from './kinds/sale'
import { stockIn } from './kinds/stockIn'
import { stockOut } from './kinds/stockOut'
import type { DocumentKind } from './kind'
import { testLine } from './testLine'

/** Only the main account sees every price. */
beforeEach(() => storage.set('isAdmin', 1))

const unit = { unitId: 'u', unitName: '瓶', ratio: 1, isMain: 1, barCode: null, pfPrice: 82, buyPrice: 82 }
const water = {
  productId: 'p',
  productName: '矿泉水',
  productCode: 'SP1',
  skuSwitch: 0,
  unitId: 'u',
  unitName: '瓶',
  avalidCount: 9,
  pfPrice: 82,
  salePrice: 82,
  buyPrice: 82,
  sysProductUnitList: [unit],
  sysProductSkuList: [{ skuId: 's', specification: null }],
}
const service = {
  'Product/PageQuery': () => ({ list: [water], total: 1 }),
  'Product/SpuDetail': () => ({ sysProductSkuList: [{ ...water, skuId: 's', upStatus: 1 }] }),
  'ProductClass/RootQuery': () => [],
}

test('what a customer brings back and what he gets for it are picked on the same pages and saved together', async () => {
  const back: DocumentKind = {
    ...stockIn,
    names: { ...sale.names, batches: 'sysExpiryDetailInList' },
    warehouses: [{ caption: '退回仓库', field: 'inWarehouseId' }],
    lineSends: () => ({ exchaType: 0 }),
  }
  const issued: DocumentKind = {
    ...sale,
    warehouses: [{ caption: '出售仓库', field: 'outWarehouseId' }],
    lineSends: () => ({ exchaType: 1 }),
  }
  const documents = { stockIn: newDocument(back), sale: newDocument(issued) }
  Object.assign(documents.stockIn, { warehouseId: 'returns' })
  Object.assign(documents.sale, { warehouseId: 'shop' })

  const plus = () => all('.van-stepper__plus')
  await openPage('/pages/other/otherGo/OtherGoProduct', {}, { below: { documents }, service })
  await expect.poll(plus).toHaveLength(1)
  plus()[0]!.click()
  await navigateTo('/pages/other/sale/SaleProduct')
  await expect.poll(plus).toHaveLength(2)
  plus()[1]!.click()
  await expect.poll(() => documents.sale.lines).toHaveLength(1)
  expect(saveBody(documents.sale, {}, [], documents.stockIn)).toMatchObject({
    inWarehouseId: 'returns',
    outWarehouseId: 'shop',
    sysSaleDetailList: [
      { exchaType: 0, saleCount: 1 },
      { exchaType: 1, saleCount: 1 },
    ],
    sysExpiryDetailInList: [],
  })
})

test('what leaves without a price has its worth beside it where it is picked, for those who may see purchase prices', async () => {
  const doc = newDocument(stockOut)
  doc.lines.push(testLine({ price: 82, count: 3 }))
  const pages = ['otherOut/OtherOutProduct', 'otherOut/OtherOutSpec', 'otherOutBarcode/Scan']
  for (const isAdmin of [1, 0])
    for (const page of pages) {
      storage.set('isAdmin', isAdmin)
      await openPage(
        `/pages/other/${page}`,
        { data: water },
        { below: { documents: { stockOut: doc } }, service },
      )
      await expect.poll(() => document.body.innerText).toMatch(/库存|矿泉水/)
      expect(/￥|82/.test(document.body.innerText), page).toBe(!!isAdmin)
    }
})

test('who ticks no serial number has chosen none yet: the goods still count', async () => {
  const doc = newDocument(sale)
  doc.lines.push(testLine({ count: 1, price: 82, isSerial: 1 }))
  const numbers = { 'SerialNo/SeriList': () => [{ serialId: '7', serialNo: 'SN7' }] }
  await openPage(sale.routes.cart, {}, { below: { documents: { sale: doc } }, service: numbers })
  const choose = async (...names: string[]) => {
    await press('SN')
    await expect.poll(() => document.body.innerText).toContain('SN7')
    for (const name of [...names, '选好了']) await press(name)
    await expect.poll(() => document.body.innerText).not.toContain('SN7')
  }
  await choose()
  expect(doc.lines).toMatchObject([{ count: 1, serials: null }])
  await choose('SN7')
  expect(doc.lines).toMatchObject([{ count: 1, serials: ['7'] }])
})

test('specifications begin with what the bill has of them, and a piece that is scanned meanwhile stays on it', async () => {
  const doc = newDocument(sale)
  doc.lines.push(testLine({ skuId: 's', unitId: 'u', count: 3 }))
  await openPage(sale.routes.matrix!, { data: water }, { below: { documents: { sale: doc } }, service })
  const count = () => all('[role=spinbutton]').at(-1)?.getAttribute('aria-valuenow')
  await expect.poll(count).toBe('3')
  all('.van-stepper__minus').at(-1)!.click()
  await expect.poll(count).toBe('2')
  doc.lines[0]!.count = 4
  await press('选好了')
  expect(doc.lines).toMatchObject([{ skuId: 's', count: 3 }])
})
