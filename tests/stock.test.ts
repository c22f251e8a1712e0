/*
 * Shows through the app's pages how stock figures, warnings and storage places follow from what
 * was booked. Every test calls bakery first, which starts a service and puts one product into two
 * warehouses by direct requests; aUser then gets that same service, so the pages show those goods.
 * A cart is filled by picks, and sells takes it on to a finished sale. The figures expected later
 * all derive from the 30 and 20 pieces put in at the start.
 */
import { expect, test } from 'vitest'
import { ask, startService } from './app'
import { aUser, type User } from './user'

const cakes = '冰皮月饼'
const barCode = '6901234567892'

/** A new sort of cakes, 30 in the shop's first warehouse and 20 in the cold one; fewer than 28 are too few. */
async function bakery() {
  const service = await startService()
  const main = await ask(service)
  // Unwraps the list from an answer. Without a body it sends an empty object, so no filter is
  // given.
  const listed = <Row = Record<string, string>>(path: string, body = {}) =>
    main<{ list: Row[] }>(path, body).then(({ list }) => list)
  const warehouses = await listed('Warehouse/PageQuery')
  // The name must match exactly; one that is not in the list fails here, when warehouseId is read
  // from undefined.
  const idOf = (name: string) => warehouses.find(({ warehouseName }) => warehouseName === name)!.warehouseId
  const { unitId } = (await listed('Unit/PageQuery', { unitName: '盒' }))[0]!
  const { classId } = await main<{ classId: string }>('ProductClass/RootQuery')
  // The skuId 'cakes' ties the one entry of skuList to both rows of initStockList.
  await main('Product/Save', {
    productName: cakes,
    productCode: 'YB1',
    classId,
    warningSwitch: 1,
    unitList: [{ unitId, isMain: 1, ratio: 1, salePrice: 12, pfPrice: 10, buyPrice: 7, barCode }],
    skuList: [{ skuId: 'cakes', upStatus: 1, lowStock: 28 }],
    initStockList: [
      { skuId: 'cakes', warehouseId: idOf('江湾一号仓'), initStock: 30, initPrice: 7 },
      { skuId: 'cakes', warehouseId: idOf('冷藏仓'), initStock: 20, initPrice: 7 },
    ],
  })
  return { service, main, warehouseId: idOf('江湾一号仓') }
}

/** Picks so many of the cakes for a new sale and shows them in its cart. */
async function picks(user: User, count: number) {
  await user.opens('应用', '销售')
  await user.taps('新增')
  await user.taps('选择商品')
  await user.picks(cakes, count)
  await user.opensCart()
}

/**
 * Waits for 销售历史 before it goes back, so callers look at stock only when the sale is through. 代入应收
 * comes before saving because it fills in what is paid.
 */
async function sells(user: User, count: number) {
  await picks(user, count)
  await user.taps('结算')
  await user.taps('代入应收')
  await user.saves('保存并出库')
  await user.sees('销售历史')
  await user.goesBack()
}

test('scanned on the home tab, goods show where they lie, and their flow leads to the documents behind it', async () => {
  const { service } = await bakery()
  const user = await aUser({ service })
  await sells(user, 5)

  await user.opens('首页')
  await user.taps('扫码')
  await user.scans(barCode, cakes)
  // 50 pieces less the 5 sold are 45, and at a buying price of 7 they are worth 315.
  await user.sees('45盒', '库存额 315.00')
  await user.taps(cakes)
  await user.taps('库存分布')
  // The sale took its 5 from the first warehouse alone: 30 - 5 = 25, and the cold one keeps its
  // 20.
  expect(await user.at('江湾一号仓').counts('可用库存')).toBe(25)
  expect(await user.at('冷藏仓').counts('可用库存')).toBe(20)
  await user.goesBack()
  await user.taps('库存流水')
  await user.taps(/^销售 XS/)
  await user.sees('销售单详情', cakes)
})

test('a colleague finds the goods of her own warehouses, without what they cost', async () => {
  const { service } = await bakery()
  const lin = await aUser({ service, as: '13800000002' })
  await lin.opens('应用', '查库存')
  await lin.searches(cakes)
  // Her count leaves out the 20 pieces in the cold warehouse. Seeing it first also matters for the
  // next check: a page still empty would pass a test for missing words.
  await lin.sees('30盒', '批发价')
  const seen = await lin.page.locator('.page:visible').innerText()
  expect(seen).not.toMatch(/进货价|库存额/)
  await lin.taps(cakes)
  await lin.taps('库存流水')
  await lin.sees('+30盒')
  await lin.noLongerSees('+20盒')
})

test('goods that a sale takes below their limit are warned of until more come in', async () => {
  const { service, main, warehouseId } = await bakery()
  const user = await aUser({ service })
  // Opens the list anew each time, so a caller goes back from the last look before the next one.
  const warnings = async () => {
    await user.opens('应用', '预警')
    await user.searches(cakes)
  }
  await warnings()
  await user.sees(`没有找到“${cakes}”`)
  await user.goesBack()
  await sells(user, 25)
  await warnings()
  // The limit is held against both warehouses together: 50 - 25 = 25, which is 3 short of 28.
  await user.at(cakes).sees('25盒', '缺货3')
  await user.goesBack()

  const [line] = (await main<{ list: { unitId: string }[] }>('Stock/PageQuery', { searchKey: cakes })).list
  const { typeId } = (await main<{ list: { typeId: string }[] }>('StorageType/PageQuery', { storageType: 1 }))
    .list[0]!
  // The stock row serves as the receipt's line, with its unitId given again as productUnitId.
  // Three pieces lift 25 to exactly 28, and a count equal to the limit is no longer warned of.
  const sysInstorageDetailList = [{ ...line, productUnitId: line!.unitId, inCount: 3, inPrice: 7 }]
  await main('Instorage/Save', { warehouseId, typeId, inStatus: 1, sysInstorageDetailList })
  await warnings()
  await user.sees(`没有找到“${cakes}”`)
})

test('goods get a place in a new warehouse area, and the next sale tells it', async () => {
  const { service, main } = await bakery()
  await main('AppParam/Save', { paramCode: 'setExamine', paramValue: '0,0,1,0,0,0' })
  const user = await aUser({ service })
  await user.opens('应用', '库位')
  // The area has to be there before the place, whose form asks for the area it belongs to.
  await user.taps('库区')
  await user.taps('添加库区')
  await user.types('填库区名称', '糕点区')
  await user.saves()
  await user.sees('糕点区')
  await user.goesBack()
  await user.taps('库位')
  await user.taps('添加库位')
  await user.sees('江湾一号仓')
  await user.chooses('所属库区', '糕点区')
  await user.types('填库位名称', '糕点-1')
  await user.saves()
  await user.sees('糕点-1')
  await user.goesBack()

  await user.searches(cakes)
  await user.at(cakes).sees('无库位')
  await user.taps(cakes)
  await user.taps('追加江湾一号仓的库位')
  await user.taps('糕点-1')
  await user.saves()
  // The goods' own page ends a place with a narrow semicolon, the list below with a wide one.
  await user.at('江湾一号仓').sees('糕点-1;')
  await user.goesBack()
  await user.at(cakes).sees('糕点-1；')
  await user.goesBack()

  await picks(user, 1)
  await user.sees(/库位\s糕点-1/)
})
