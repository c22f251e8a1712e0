// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { markChanged } from '@/common/page/refreshFlag'
import { getCurrentPages, navigateBack, navigateTo } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { all, openPage, press, type } from '@/testing'
import { saveBody } from './body'
import { newDocument } from './document'
import { sale } from './kinds/sale'
import { salePreOrder } from './kinds/salePreOrder'
import { stockIn } from './kinds/stockIn'
import { stockOut } from './kinds/stockOut'
import type { DocumentKind } from './kind'
import { testLine } from './testLine'

/** Only the main account sees every price. */
beforeEach(() => storage.set('isAdmin', 1))

const unit = { unitId: 'u', unitName: '瓶', ratio: 1, isMain: 1, barCode: null, pfPrice: 82, buyPrice: 82 }
/**
 * Every price is 82, so a single pattern can tell whether any price is visible at all, whichever
 * one a page shows.
 */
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
/**
 * The answers are functions, looked up by path. A test can replace a single one by spreading this
 * object, or let an answer change while a page is open.
 */
const service = {
  'Product/PageQuery': () => ({ list: [water], total: 1 }),
  'Product/SpuDetail': () => ({ ...water, sysProductSkuList: [{ ...water, skuId: 's', upStatus: 1 }] }),
  'ProductClass/RootQuery': () => [],
}

test('what a customer brings back and what he gets for it are picked on the same pages and saved together', async () => {
  // The names come from the sale, so that both sides write their rows into the same list of one
  // body; only the name for batches is its own.
  const back: DocumentKind = {
    ...stockIn,
    names: { ...sale.names, batches: 'sysExpiryDetailInList' },
    warehouses: [{ caption: '退回仓库', field: 'inWarehouseId' }],
    lineSends: () => ({ exchaType: 0 }),
  }
  // The two sides differ in the warehouse field and in exchaType. That is how a saved row can
  // still be told to be coming back (0) or going out (1).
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
  // The first page stays in the document beneath the second, so there are now two steppers and the
  // one at index 1 belongs to the page just opened.
  await navigateTo('/pages/other/sale/SaleProduct')
  await expect.poll(plus).toHaveLength(2)
  plus()[1]!.click()
  await expect.poll(() => documents.sale.lines).toHaveLength(1)
  // One call saves both: the document passed last puts its rows first, and each side fills its own
  // warehouse field.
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
      // The check below may expect that something is missing, which an empty page would satisfy
      // too. So it first waits until the goods or their stock are drawn.
      await expect.poll(() => document.body.innerText).toMatch(/库存|矿泉水/)
      expect(/￥|82/.test(document.body.innerText), page).toBe(!!isAdmin)
    }
})

test('who ticks no serial number has chosen none yet: the goods still count', async () => {
  const doc = newDocument(sale)
  doc.lines.push(testLine({ count: 1, price: 82, isSerial: 1 }))
  const numbers = { 'SerialNo/SeriList': () => [{ serialId: '7', serialNo: 'SN7' }] }
  await openPage(sale.routes.cart, {}, { below: { documents: { sale: doc } }, service: numbers })
  // Opens the numbers, ticks the given names and confirms. It waits until the sheet is gone, or
  // the next round would find the old SN7 still on the page.
  const choose = async (...names: string[]) => {
    await press('SN')
    await expect.poll(() => document.body.innerText).toContain('SN7')
    for (const name of [...names, '选好了']) await press(name)
    await expect.poll(() => document.body.innerText).not.toContain('SN7')
  }
  await choose()
  // Confirming without a tick leaves null and not an empty list, and the count stays 1 instead of
  // dropping to 0.
  expect(doc.lines).toMatchObject([{ count: 1, serials: null }])
  await choose('SN7')
  // What is stored is the serialId '7', not the number 'SN7' that the user sees.
  expect(doc.lines).toMatchObject([{ count: 1, serials: ['7'] }])
})

/** What the stepper shows that was drawn last. */
const count = () => all('[role=spinbutton]').at(-1)?.getAttribute('aria-valuenow')

test('specifications begin with what the bill has of them, and a piece that is scanned meanwhile stays on it', async () => {
  const doc = newDocument(sale)
  doc.lines.push(testLine({ skuId: 's', unitId: 'u', count: 3 }))
  // Without this answer the page cannot load its specifications. The rest is a copy, so the shared
  // service stays whole for the other tests.
  const { 'Product/SpuDetail': answer, ...busy } = service
  await openPage(sale.routes.matrix!, { data: water }, { below: { documents: { sale: doc } }, service: busy })
  await expect.poll(() => document.body.innerText).toContain('重新加载')
  expect(document.body.innerText).toContain('总库存：–')
  await press('选好了')
  // Confirming before anything has loaded must not leave the page: both it and the one below are
  // still open.
  expect(getCurrentPages()).toHaveLength(2)

  // The answer is added to the very object the page was opened with, so the next attempt to load
  // finds it.
  Object.assign(busy, { 'Product/SpuDetail': answer })
  await press('重新加载')
  await expect.poll(count).toBe('3')
  all('.van-stepper__minus').at(-1)!.click()
  await expect.poll(count).toBe('2')
  doc.lines[0]!.count = 4
  await press('选好了')
  // The page hands over the change and not the number it shows. It went from 3 to 2, which is one
  // less, while the bill rose to 4 meanwhile: 4 - 1 = 3. Writing the 2 would lose the scanned
  // piece.
  expect(doc.lines).toMatchObject([{ skuId: 's', count: 3 }])
})

test.each(['确定', '选套餐'])(
  'so they do in the sheet over the goods, and “%s” takes them over once',
  async way => {
    const doc = newDocument(salePreOrder)
    doc.lines.push(testLine({ skuId: 's', unitId: 'u', count: 3 }))
    await openPage(
      salePreOrder.routes.goods,
      {},
      {
        below: { documents: { salePreOrder: doc } },
        service: {
          ...service,
          'Product/PageQuery': () => ({ list: [{ ...water, skuSwitch: 1 }], total: 1 }),
          'ProductCombo/ComboPageQueryByProduct': () => ({ list: [{ comboId: 'c', name: '夏日组合' }] }),
        },
      },
    )
    await expect.poll(() => document.body.innerText).toContain('选规格')
    await press('选规格')
    await expect.poll(count).toBe('3')
    all('.van-stepper__plus').at(-1)!.click()
    await expect.poll(count).toBe('4')
    doc.lines[0]!.count = 5
    if (way === '选套餐') all('.van-tab')[0]!.click()
    await expect.poll(() => document.body.innerText).toContain(way)
    await press(way)
    // The second press must add nothing. The sheet went from 3 to 4 and the bill meanwhile to 5,
    // so one press gives 5 + 1 = 6; taking the change over twice would give 7.
    await press(way)
    expect(doc.lines).toMatchObject([{ skuId: 's', count: 6 }])
  },
)

test('goods that are entered while they are picked are there at once, and what was counted or looked for stays', async () => {
  const doc = newDocument(sale)
  let avalidCount = 0
  const stocked = {
    ...service,
    'Product/PageQuery': ({ searchKey = '' }) => ({
      list: searchKey === 'SP1' ? [{ ...water, avalidCount }] : [],
      total: 1,
    }),
    'Product/SpuDetail': () => ({ sysProductSkuList: [{ ...water, avalidCount, skuId: 's', upStatus: 1 }] }),
  }
  await openPage(sale.routes.goods, {}, { below: { documents: { sale: doc } }, service: stocked })
  await type(all('input[type=search]').at(-1)!, 'SP1')
  const text = () => document.body.innerText
  await expect.poll(text).toContain('库存：0瓶')
  await navigateTo(sale.routes.matrix!, { data: water })
  await expect.poll(text).toContain('总库存：0瓶')
  all('.van-stepper__plus').at(-1)!.click()

  await navigateTo(stockIn.routes.goods)
  avalidCount = 7
  // The flag is set before going back, so it already stands when the page with the specifications
  // is shown again. That page then reads the stock of 7 but keeps the counted 1.
  markChanged('isDorefreshInstorage')
  navigateBack()
  await expect.poll(text).toContain('总库存：7瓶')
  expect(count()).toBe('1')
  await press('选好了')
  await expect.poll(text).toContain('SP1　库存：7瓶')
  expect(doc.lines).toMatchObject([{ count: 1 }])
})

test('a count that is refused is told until it was read, and the former one stays', async () => {
  const doc = newDocument(sale)
  doc.lines.push(testLine({ productName: '散装绿豆', count: 3, isDecimal: 0 }))
  await openPage(sale.routes.cart, {}, { below: { documents: { sale: doc } }, service })
  // The same refusal is tried in both places where a count can be typed: the stepper in the cart,
  // then the field that appears once the line is opened.
  for (const field of ['[role=spinbutton]', '[placeholder=填出售量]']) {
    if (!all(field).length) all('article.line')[0]!.click()
    await expect.poll(() => all(field)).toHaveLength(1)
    const [input] = all(field)
    input!.focus()
    // The 1 on the way to 1.85 would be a valid count by itself. Still neither may reach the line,
    // which has to keep its 3.
    await type(input!, '1')
    await type(input!, '1.85')
    input!.blur()
    // A closed dialog may stay in the page with display none, so only those that are not hidden
    // count as told.
    const told = () => all('.van-dialog:not([style*=none])').map(dialog => dialog.innerText.trim())
    await expect
      .poll(told)
      .toEqual([expect.stringMatching(/散装绿豆：数量1.85不对\s*此单位不允许小数，现在是3/)])
    expect(doc.lines).toMatchObject([{ count: 3 }])
    await press('知道了')
    await expect.poll(told).toEqual([])
  }
})
