/*
 * Enters goods through the form, corrects them and compares what the service then holds. `begin`
 * signs in and fills in name, category and unit but saves nothing, so each test goes on from an
 * open form. `saved` reads the stored goods back in a form that can be compared, and `edit`
 * reopens them from the product list. Along the way, requests are made to fail and wrong values
 * are typed, to see that the form keeps what was entered and that nothing is stored twice.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { ask, losesAnswer, openApp, searchFor, signIn, tab, type Service } from './app'
import { holdBeforeCamera } from './camera'

/** The page on top; those below it stay in the document, hidden. */
const shown = (page: Page) => page.locator('.page-host:visible').last()
/**
 * There is no `first()` here on purpose of strictness: Playwright fails the click when two visible
 * elements carry exactly this text.
 */
const press = (page: Page, name: string) =>
  shown(page).getByText(name, { exact: true }).filter({ visible: true }).click()
const sheet = (page: Page) => shown(page).getByRole('dialog')
/**
 * Flips the switch whatever its state, so a second call undoes the first.
 */
const turn = (page: Page, name: string) =>
  shown(page).locator('.van-cell', { hasText: name }).getByRole('switch').click()

async function begin(page: Page, service: Service, name: string, unit: string): Promise<void> {
  await signIn(page, service.account)
  await tab(page, '商品').click()
  await page.getByText('添加商品').click()
  await shown(page).getByPlaceholder('输入名称').fill(name)
  await press(page, '选择分类')
  await shown(page).locator('a.row--acts').nth(1).click()
  await press(page, '确定')
  await press(page, '单位')
  await chooseUnit(page, unit)
}

/**
 * Serves the main unit as well as further ones. The last wait makes sure that the page which asked
 * for the unit is back before the caller goes on.
 */
async function chooseUnit(page: Page, unit: string): Promise<void> {
  await searchFor(shown(page).getByPlaceholder('名称', { exact: true }), unit)
  await press(page, unit)
  await shown(page).getByText('单位', { exact: true }).first().waitFor()
}

/** The goods as the service has them. */
async function saved(service: Service, searchKey: string) {
  const run = await ask(service)
  const { list } = await run<{ list: { productId: string }[] }>('Product/PageQuery', { searchKey })
  // A search that finds two goods fails here, which is also how a product stored twice would come
  // to light.
  expect(list).toHaveLength(1)
  const detail = await run<Record<string, unknown>>('Product/SpuDetail', { productId: list[0]!.productId })
  // Pictures get new keys with every save.
  return JSON.parse(JSON.stringify(detail, (name, value) => (name === 'annexId' ? undefined : value)))
}

/** By way of the product list. */
async function edit(page: Page, name: string): Promise<void> {
  await tab(page, '商品').click()
  await shown(page).getByRole('main').getByText('商品', { exact: true }).click()
  await press(page, name)
  await press(page, '编辑')
  await shown(page).getByPlaceholder('输入名称').waitFor()
}

test('a hundred SKUs are entered, corrected after a save without an answer, and opened again as they were', async () => {
  const { page, service } = await openApp()
  await begin(page, service, '工装', '件')
  await shown(page).getByPlaceholder('输入零售价').fill('88')

  await press(page, '多规格')
  await shown(page).getByLabel('新增规格').click()
  await page.getByPlaceholder('输入规格名称,如:颜色').fill('季节')
  // The comma between the two values is a full-width one, yet they must come out as separate
  // values, as the SKU names below show.
  await page.getByPlaceholder('输入属性值,逗号隔开;例如:白色,蓝色,黄色').fill('夏，冬')
  await press(page, '保存')
  // It is ticked, as it is new; the others are chosen.
  for (const [spec, values] of Object.entries({
    款式: ['男款', '女款', '儿童款'],
    尺码: ['S', 'M', 'L', 'XL', 'XXL'],
    颜色: ['白色', '黑色', '灰色', '红色', '橙色'],
  })) {
    await press(page, spec)
    for (const value of values) await press(page, value)
  }
  // 2 seasons × 3 styles × 5 sizes × 5 colours make 150, which is over the limit. Without 儿童款 it
  // is 2 × 2 × 5 × 5 = 100, exactly what is still allowed.
  await press(page, '选好了')
  await page.getByText('多规格商品最大支持100个').waitFor()
  await page.getByText('知道了').click()
  await shown(page).locator('nav').getByText('款式').click()
  await press(page, '儿童款')
  await press(page, '选好了')

  await turn(page, '启用一品多码')
  await press(page, '编辑商品图片/价格')
  await shown(page).getByText('100个/子商品').waitFor()
  // Only the first request gets this reply, which carries no codes. The second try reaches the
  // service and numbers the SKUs up to the hundredth.
  await page.route(/DrawSkuCodes/, route => route.fulfill({ json: { invStaus: true } }), { times: 1 })
  for (const told of ['出错了，请再试一次', '条码/编码：000000100']) {
    await press(page, '批量')
    await page.getByText('一键条码').click()
    await page.getByText(told).waitFor()
  }
  await press(page, 'S;夏;男款;黑色')
  // The refused price must leave the sheet open, since the next line corrects it in place.
  await sheet(page).getByPlaceholder('输入零售价').fill('1.2.3')
  await sheet(page).getByText('确定').click()
  await page.getByText('零售价“1.2.3”不正确').waitFor()
  await sheet(page).getByPlaceholder('输入零售价').fill('99.5')
  await sheet(page).getByText('确定').click()
  // Listening starts before the click, or the chooser could open unnoticed.
  const chooser = page.waitForEvent('filechooser')
  await shown(page).getByLabel('S;夏;男款;白色的图片').click()
  await (
    await chooser
  ).setFiles({
    name: '白色.png',
    mimeType: 'image/png',
    buffer: await page.screenshot(),
  })
  await press(page, '确定')

  await press(page, '期初库存')
  await press(page, '江湾二号仓')
  await shown(page).getByPlaceholder('填写期初库存数量').first().fill('5')
  await shown(page).getByPlaceholder('填写期初成本价').first().fill('40')
  await press(page, '确定')

  // The first upload fails, so the goods are not yet saved and 重新上传 has to carry on from there.
  await page.route('**/files', route => route.abort(), { times: 1 })
  await press(page, '保存')
  await page.getByText('第1张图片上传失败！').waitFor()
  await losesAnswer(page, /Product\/Save$/)
  await page.getByRole('button', { name: '重新上传' }).click()
  await page.getByText('网络连接失败，请检查网络后再试').waitFor()
  // Changed after the save whose answer was lost. The next save has to correct the same goods, not
  // add others.
  await shown(page).getByPlaceholder('输入名称').fill('四季工装')
  await press(page, '期初库存')
  await press(page, '江湾二号仓')
  await shown(page).getByPlaceholder('填写期初库存数量').first().fill('6')
  await press(page, '确定')
  await press(page, '保存')
  await page.getByText('保存成功').waitFor()

  const detail = await saved(service, '工装')
  // The opening stock is replaced, not added to: 6, where 5 and 6 together would give 11.
  expect(detail).toMatchObject({ productName: '四季工装', skuSwitch: 1, realCount: 6, isOpenSkuCode: 1 })
  expect(detail.sysAnnexList).toHaveLength(1)
  const skus = detail.sysProductSkuList
  expect(skus).toHaveLength(100)
  // Colour changes fastest, so index 1 is the second colour of the first size. It has its own
  // price, while the last SKU keeps the 88 from the main form.
  expect(skus[1]).toMatchObject({ specification: 'S;夏;男款;黑色', salePrice: 99.5, skuCode: '000000002' })
  expect(skus[99]).toMatchObject({ specification: 'XXL;冬;女款;橙色', salePrice: 88, skuCode: '000000100' })

  await page.goBack()
  await edit(page, '四季工装')
  await press(page, '保存')
  await page.getByText('修改成功').waitFor()
  // Saving without a change must give back the very same goods, including prices, codes and stock.
  expect(await saved(service, '工装')).toEqual(detail)
})

test('a drink is sold by the bottle and by the box; a barcode of other goods is refused; without stock it can be deleted', async () => {
  const { page, service } = await openApp()
  await begin(page, service, '盐汽水', '瓶')
  const run = await ask(service)
  const { list } = await run<{ list: { barCode: string }[] }>('Product/PageQuery', { searchKey: '儿童水杯' })
  // A barcode that other goods already have, used once by scanning and once by typing.
  const taken = list[0]!.barCode
  holdBeforeCamera(taken)
  await shown(page).getByLabel('扫描条形码').click()
  await page.getByText('条形码重复了').waitFor()
  holdBeforeCamera('6901234567892')
  await shown(page).getByLabel('扫描条形码').click()
  await expect
    .poll(() => shown(page).getByPlaceholder('请输入/扫描条形码').inputValue(), { timeout: 10_000 })
    .toBe('6901234567892')

  await press(page, '多单位')
  await press(page, '添加副单位')
  await chooseUnit(page, '箱')
  const box = shown(page).locator('.card').nth(1)
  // Just the bottle gets a price. The box is left blank and is expected at 2.5 × 24 = 60.
  await shown(page).getByPlaceholder('输入零售价').first().fill('2.5')
  await box.getByPlaceholder('输入换算率').fill('0')
  await press(page, '完成')
  await page.getByText('箱的换算率必须大于0').waitFor()
  await box.getByPlaceholder('输入换算率').fill('24')
  // Typed on the unit page, the taken code gets past 完成 and is refused at 保存, where the message
  // names it.
  await box.getByPlaceholder('请输入/扫描条形码').fill(taken)
  await press(page, '完成')
  await press(page, '保存')
  await page.getByText(`条形码重复了：${taken}`).waitFor()

  await press(page, '单位')
  // An emptied barcode is stored as `null`, so the box can do without one.
  await box.getByPlaceholder('请输入/扫描条形码').fill('')
  await press(page, '完成')
  await press(page, '保存')
  await page.getByText('保存成功！').waitFor()
  expect(await saved(service, '盐汽水')).toMatchObject({
    sysProductUnitList: [
      { unitName: '瓶', ratio: 1, barCode: '6901234567892', salePrice: 2.5 },
      { unitName: '箱', ratio: 24, barCode: null, salePrice: 60 },
    ],
  })

  await shown(page).getByText('盐汽水').click()
  await press(page, '编辑')
  await press(page, '删除')
  await page.getByRole('dialog').getByText('删除', { exact: true }).click()
  await page.getByText('成功删除此商品').waitFor()
  expect(await run('Product/PageQuery', { searchKey: '盐汽水' })).toMatchObject({ total: 0 })
})

test('goods with serial numbers have as many pieces as numbers, go off sale, and stay while there is stock', async () => {
  const { page, service } = await openApp()
  await begin(page, service, '石英手表', '只')
  await turn(page, '启用序列号')
  await press(page, '期初库存')
  await shown(page).getByPlaceholder('填写期初成本价').first().fill('60')
  await shown(page).getByText('录SN').first().click()
  await press(page, '手动录入')
  // Full-width and ordinary commas are mixed and none stands at the end; three numbers must still
  // come out, which makes the stock 3.
  await page.getByPlaceholder('多SN用逗号结尾分割,例:69001,69002').fill('W1，W2,W3')
  await press(page, '添加')
  await press(page, '确定')
  await press(page, '确定')
  await press(page, '保存')
  await page.getByText('保存成功！').waitFor()
  expect(await saved(service, '石英手表')).toMatchObject({ realCount: 3, isSerial: 1 })

  await shown(page).getByText('石英手表').click()
  await press(page, '编辑')
  // The switch is not saved yet when the deletion is refused. It must outlast the refusal, as
  // `upStatus` 0 after the save shows.
  await turn(page, '停售该商品')
  await press(page, '删除')
  await page.getByText('确定删除商品：石英手表').waitFor()
  await page.getByRole('dialog').getByText('删除', { exact: true }).click()
  await page.getByText('该商品还有库存，不可删除').waitFor()
  await press(page, '保存')
  await page.getByText('修改成功').waitFor()
  expect(await saved(service, '石英手表')).toMatchObject({
    realCount: 3,
    sysProductSkuList: [{ upStatus: 0 }],
  })
})

test('four watches that lay there without numbers get theirs later, and none is lost with a number that was none', async () => {
  const { page, service } = await openApp()
  await begin(page, service, '石英手表', '只')
  await press(page, '期初库存')
  await shown(page).getByPlaceholder('填写期初库存数量').first().fill('4')
  await shown(page).getByPlaceholder('填写期初成本价').first().fill('60')
  await press(page, '确定')
  await press(page, '保存')
  await page.getByText('保存成功！').waitFor()

  // Expects the opening stock page and ends there again, with the numbers taken over but the goods
  // not yet saved.
  const enters = async (numbers: string) => {
    await shown(page).getByText('录SN').first().click()
    await press(page, '手动录入')
    await page.getByPlaceholder('多SN用逗号结尾分割,例:69001,69002').fill(numbers)
    await press(page, '添加')
    await press(page, '确定')
  }
  await press(page, '石英手表')
  await press(page, '编辑')
  await turn(page, '启用序列号')
  await press(page, '期初库存')
  // The fourth entry stands for no watch. It fills the count of four for now and is deleted below.
  await enters('W1,W2,W3,60')
  await shown(page).getByText('录SN').first().click()
  await page.getByRole('button', { name: '删除60' }).click()
  await page.locator('.van-dialog__confirm:visible').click()
  await press(page, '确定')
  // Three numbers are left for four pieces, so confirming raises a question. 继续录入 goes back to
  // entering, and the stock is not cut to 3.
  await press(page, '确定')
  await page.getByRole('dialog').getByText('继续录入', { exact: true }).click()
  await enters('W4')
  await press(page, '确定')
  await press(page, '保存')
  await page.getByText('修改成功').waitFor()
  expect(await saved(service, '石英手表')).toMatchObject({ realCount: 4, isSerial: 1 })
})
