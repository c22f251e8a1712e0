import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { ask, openApp, signIn } from './app'
import { holdBeforeCamera } from './camera'

interface Goods {
  productName: string
  barCode: string
  avalidCount: number
}

/** Signed in, with three goods of the shelf at hand. */
async function atTheCounter() {
  const { page, service } = await openApp()
  const run = await ask(service)
  const { list } = await run<{ list: Goods[] }>('Product/PageQuerySKU', { pageSize: 200, searchKey: '啤' })
  holdBeforeCamera()
  await signIn(page, service.account)
  return { page, run, goods: list.filter(({ avalidCount }) => avalidCount > 20).slice(0, 3) }
}

const card = (page: Page, name: string) => page.locator('.line:visible', { hasText: name })
const count = (page: Page, name: string) => card(page, name).getByRole('spinbutton').inputValue()

test('retail by scanning: three goods, one of them twice, are sold in six taps', async () => {
  const { page, run, goods } = await atTheCounter()
  await page.getByText('零售开单').click()
  await page.getByText('散客').waitFor()
  await page.getByRole('button', { name: '扫码录入' }).click()
  for (const { barCode, productName } of goods) {
    holdBeforeCamera(barCode)
    await card(page, productName).waitFor()
  }
  const last = goods[2]!.productName
  await expect.poll(() => count(page, last), { timeout: 5000 }).toBe('2')
  holdBeforeCamera()

  await page.getByRole('button', { name: '已选' }).click()
  await page.getByRole('button', { name: '结算' }).click()
  await page.getByText('代入应收').click()
  await page.getByRole('button', { name: '保存' }).click()
  await page.getByRole('button', { name: '保存' }).waitFor({ state: 'hidden' })

  interface Sale {
    saleId: string
    saleType: number
    outStatus: number
    sysSaleDetailList: { productName: string; saleCount: number }[]
  }
  const { list } = await run<{ list: Sale[] }>('Sale/PageQuery', { pageSize: 1 })
  const sale = await run<Sale>('Sale/Detail', { saleId: list[0]!.saleId })
  expect(sale).toMatchObject({ saleType: 1, outStatus: 1 })
  expect(sale.sysSaleDetailList.map(line => [line.productName, line.saleCount])).toEqual(
    goods.map(({ productName }, i) => [productName, i === 2 ? 2 : 1]),
  )
})

test('a code counts once for each time it is read, asks which SKU is meant, and nothing is lost on the way', async () => {
  const { page, run, goods } = await atTheCounter()
  const hoodie = '6901234567892'
  const { classId } = await run<{ classId: string }>('ProductClass/RootQuery')
  const { list } = await run<{ list: { unitId: string }[] }>('Unit/PageQuery', { pageSize: 1 })
  const sizes = ['S', 'M'].map(size => ({
    specId: 'size',
    specValId: size,
    specValName: size,
    skuId: `hoodie-${size}`,
  }))
  await run('Product/Save', {
    ...{ productCode: hoodie, productName: '连帽卫衣', classId, skuOpen: 1 },
    unitList: [{ unitId: list[0]!.unitId, isMain: 1, ratio: 1 }],
    skuList: sizes.map(({ skuId }) => ({ skuId, upStatus: 1, pfPrice: 80 })),
    specList: [{ specId: 'size', specName: '尺码' }],
    specValList: sizes,
    skuSepcValList: sizes,
  })
  await run('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  await page.getByText('3.销售').click()
  await page.getByText('散客').waitFor()
  await page.getByRole('button', { name: '扫码录入' }).click()

  holdBeforeCamera('6900000000007')
  await page.getByText('没有此商品').waitFor()

  // The first answer comes after the second reading.
  const [beer] = goods
  let asked = 0
  await page.route('**/SmartMatchSku', async route => {
    if (route.request().postDataJSON().searchKey === beer!.barCode && ++asked === 2) holdBeforeCamera()
    await new Promise(resolve => setTimeout(resolve, 2000))
    await route.continue()
  })
  holdBeforeCamera(beer!.barCode)
  await expect.poll(() => asked, { timeout: 5000 }).toBe(2)
  await expect.poll(() => count(page, beer!.productName), { timeout: 5000 }).toBe('2')
  await page.unroute('**/SmartMatchSku')
  expect(await page.locator('.line:visible').count()).toBe(1)

  holdBeforeCamera(hoodie)
  await page.getByText('选择销售规格').waitFor()
  holdBeforeCamera()
  await page.locator('.row:visible', { hasText: 'M' }).getByRole('button').click()
  await page.getByRole('button', { name: '选好了' }).click()
  await expect.poll(() => count(page, '连帽卫衣')).toBe('1')

  await card(page, beer!.productName).click()
  await page.getByPlaceholder('请填写单价').fill('1')
  await page.goBack()
  expect(await card(page, beer!.productName).innerText()).not.toContain('1.00 *')
  await card(page, beer!.productName).click()
  await page.getByPlaceholder('请填写单价').fill('1.5')
  await page.getByRole('button', { name: '确定' }).click()
  await expect.poll(() => card(page, beer!.productName).innerText()).toContain('1.50 * 2')

  await page.goBack()
  await page.getByText('商品总数：3/件').waitFor()
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  })
  await page.getByRole('button', { name: '扫码录入' }).click()
  await page.getByText('没有相机权限').waitFor()
  expect(await count(page, beer!.productName)).toBe('2')
})
