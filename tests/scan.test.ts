/*
 * Drives the scanning page with codes held before a simulated camera and checks what lands in a
 * retail sale, an ordinary sale and a stock count. Each test starts its own service through
 * atTheCounter, which also picks goods with enough stock, and signs a user in to that same
 * service. Products are prepared, and the finished sale is read, through direct service calls
 * beside the user interface.
 */
import { expect, test } from 'vitest'
import { ask, startService } from './app'
import { holdBeforeCamera } from './camera'
import { aUser } from './user'

interface Goods {
  productName: string
  barCode: string
  avalidCount: number
}

/** With three goods of the shelf at hand. */
async function atTheCounter() {
  const service = await startService()
  const run = await ask(service)
  const { list } = await run<{ list: Goods[] }>('Product/PageQuerySKU', { pageSize: 200, searchKey: '啤' })
  holdBeforeCamera()
  // More than 20 pieces in stock leaves room for selling a few of each; the first three matches
  // are taken, in the order of the list.
  return { service, run, goods: list.filter(({ avalidCount }) => avalidCount > 20).slice(0, 3) }
}

test('retail by scanning: three goods, one of them twice, are sold in six taps', async () => {
  const { service, run, goods } = await atTheCounter()
  const user = await aUser({ service })
  await user.taps('零售开单')
  await user.sees('散客')
  await user.taps('扫码录入')
  await user.sees(/条码对准/)
  for (const { barCode, productName } of goods) await user.scans(barCode, productName)

  // The first goods come before the camera once more after the other two, so this reading must
  // raise the count of an existing line from 1 to 2.
  const [first] = goods
  holdBeforeCamera(first!.barCode)
  await expect.poll(() => user.at(first!.productName).countsPieces(), { timeout: 5000 }).toBe(2)
  holdBeforeCamera()

  await user.taps('已选')
  await user.taps('结算')
  await user.taps('代入应收')
  await user.saves()

  interface Sale {
    saleId: string
    saleType: number
    outStatus: number
    sysSaleDetailList: { productName: string; saleCount: number }[]
  }
  const { list } = await run<{ list: Sale[] }>('Sale/PageQuery', { pageSize: 1 })
  const sale = await run<Sale>('Sale/Detail', { saleId: list[0]!.saleId })
  expect(sale).toMatchObject({ saleType: 1, outStatus: 1 })
  // The lines must stand in the order of scanning, with the counts 2, 1, 1.
  expect(sale.sysSaleDetailList.map(line => [line.productName, line.saleCount])).toEqual(
    goods.map(({ productName }, i) => [productName, i === 0 ? 2 : 1]),
  )

  // The next customer waits.
  await user.taps('新增')
  await user.sees('零售开单')
})

test('an unknown code is told until the next reading, a SKU is asked for, and nothing is lost on the way', async () => {
  const { service, run, goods } = await atTheCounter()
  const hoodie = '6901234567892'
  const { classId } = await run<{ classId: string }>('ProductClass/RootQuery')
  const { list } = await run<{ list: { unitId: string }[] }>('Unit/PageQuery', { pageSize: 1 })
  // The same two entries serve below as the values of the specification and as the link from SKU
  // to value; the SKU list takes its ids, hoodie-S and hoodie-M, from them.
  const sizes = ['S', 'M'].map(size => ({
    specId: 'size',
    specValId: size,
    specValName: size,
    skuId: `hoodie-${size}`,
  }))
  await run('Product/Save', {
    productCode: hoodie,
    productName: '连帽卫衣',
    classId,
    skuOpen: 1,
    unitList: [{ unitId: list[0]!.unitId, isMain: 1, ratio: 1 }],
    skuList: sizes.map(({ skuId }) => ({ skuId, upStatus: 1, pfPrice: 80 })),
    specList: [{ specId: 'size', specName: '尺码' }],
    specValList: sizes,
    skuSepcValList: sizes,
  })
  await run('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  const user = await aUser({ service })
  await user.taps('3.销售')
  await user.sees('散客')
  await user.taps('扫码录入')

  const beer = goods[0]!
  await user.scans('6900000000007', '没有此商品')
  await user.scans(beer.barCode, beer.productName)
  await user.noLongerSees('没有此商品')

  // The code belongs to the product and not to one of its sizes, so the reading cannot add a line
  // until M is chosen.
  await user.scans(hoodie, '选择销售规格')
  await user.at(/^M$/).adds()
  await user.taps('选好了')
  expect(await user.at('连帽卫衣').countsPieces()).toBe(1)

  // A price that is typed and left by going back is dropped, while one that is confirmed is kept:
  // 1 leaves no trace, 1.5 shows as 1.50.
  await user.taps(beer.productName)
  await user.types('请填写单价', 1)
  await user.goesBack()
  await user.at(beer.productName).noLongerSees('1.00 *')
  await user.taps(beer.productName)
  await user.types('请填写单价', 1.5)
  await user.taps('确定')
  await user.at(beer.productName).sees('1.50 * 1')

  await user.goesBack()
  // One beer and one hoodie make two; the unknown code has added nothing.
  await user.sees('商品总数：2件')
  // From here on the page's own request for the camera is refused, and the beer picked before must
  // outlast that.
  await user.page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  })
  await user.taps('扫码录入')
  await user.sees('没有相机权限')
  expect(await user.at(beer.productName).countsPieces()).toBe(1)
})

test('what the goods form takes as a barcode is read in a count, too', async () => {
  const { service, run } = await atTheCounter()
  const { classId } = await run<{ classId: string }>('ProductClass/RootQuery')
  const { list } = await run<{ list: { unitId: string }[] }>('Unit/PageQuery', { pageSize: 1 })
  // The kind also becomes product code, SKU id and part of the name, so the name on the screen
  // proves which code was read. The UPC-A code is saved with one more leading zero, 0036000291452,
  // but held before the camera as 036000291452, and both must find the same product.
  const codes = Object.entries({ itf14: '16901234567899', code39: 'AB-12', upca: '036000291452' })
  for (const [kind, barCode] of codes)
    await run('Product/Save', {
      productCode: kind,
      productName: `茶叶${kind}`,
      classId,
      // As some scanners tell it.
      unitList: [{ unitId: list[0]!.unitId, isMain: 1, ratio: 1, barCode: barCode.replace(/^03/, '003') }],
      skuList: [{ skuId: kind, upStatus: 1 }],
    })
  const user = await aUser({ service })
  await user.opens('应用', '盘点')
  await user.taps('新增')
  await user.taps('扫码录入')
  for (const [kind, barCode] of codes) {
    holdBeforeCamera(barCode, kind)
    await user.sees(`茶叶${kind}`)
  }
  holdBeforeCamera()
})
