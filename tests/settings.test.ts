import { expect, test } from 'vitest'
import { newOwner } from './newShop'
import { aUser, type User } from './user'

/** Two phones and three kinds of work take a busy machine its time. */
const long = { timeout: 240_000 }

/** The owner of a new company, and his second phone. */
async function newShop() {
  const { service, owner, main } = await newOwner()
  return { main, owner, second: await aUser({ service }) }
}

/** Switches settings on for the first time, and goes back. */
async function switchesOn(user: User, page: string, ...names: string[]) {
  await user.taps(page)
  for (const name of names) {
    await user.turns(name)
    await expect.poll(() => isOn(user, name)).toBe('true')
  }
}
const isOn = (user: User, name: string) =>
  user.page.getByRole('switch', { name, exact: true }).filter({ visible: true }).getAttribute('aria-checked')

test('a new shop is set up on one phone, and the other one works that way at once', long, async () => {
  const { main, owner, second } = await newShop()
  const { classId } = await main<{ classId: string }>('ProductClass/RootQuery')
  const { list: units } = await main<{ list: { unitId: string }[] }>('Unit/PageQuery')
  await main('Product/Save', {
    productName: '棉签',
    productCode: 'MQ1',
    classId,
    unitList: [{ unitId: units[0]!.unitId, isMain: 1, ratio: 1, pfPrice: 5 }],
    skuList: [{ skuId: 'swabs', upStatus: 1 }],
  })

  await second.opens('商品', '添加商品')
  await second.types('输入名称', '血压计')
  await owner.opens('我的', '系统配置')
  await switchesOn(owner, '商品设置', '保质期批次', '序列号')
  await owner.goesBack()

  await second.choosesClassAndUnit('件')
  await second.types('输入批发价', 200)
  await second.types('输入进货价', 120)
  await second.turns('启用序列号/追溯码/识别号(SN)')
  await second.turns('启用保质期批次')
  await second.types('输入保质期天数', 365)
  await second.saves()
  await second.goesBack()

  await second.opens('应用', '其他入库', '新增')
  await second.taps('选择商品')
  await second.picks('血压计', 2)
  await second.taps('选好了')
  await second.taps('编辑已选商品')
  await second.entersSerials('血压计', ['XY1', 'XY2'])
  await second.entersBatch('血压计', 'P01')
  await second.taps('结算')
  await second.saves()
  await second.goesBack()

  // The form is open while the owner decides what it begins with.
  await second.opens('应用', '销售', '新增')
  await switchesOn(owner, '业务设置', '负库存')
  await owner.goesBack()
  await switchesOn(owner, '财务设置', '销售核销')
  await owner.goesBack()
  await switchesOn(owner, '销售设置', '默认实收', '销售税率')
  await owner.types('税率(%)', '.5')
  // Left while the rate is still being typed.
  await owner.goesBack()

  // There are no swabs in stock, and they are sold all the same.
  await second.taps('选择商品')
  await second.picks('血压计')
  await second.picks('棉签', 4)
  await second.taps('已选')
  await second.choosesSerials('血压计', ['XY2'])
  await second.choosesBatch('血压计')
  await second.taps('结算')
  expect(await second.counts('实收')).toBe(221.1)
  await second.saves('保存并出库')
  await second.sees('221.10')
  await second.goesBack()
  await second.opens('应用', '收款', '新增')
  await second.sees('本次核销')
})

test('two phones turn two switches of one list at the same moment; a refused change goes back', async () => {
  const { main, owner, second } = await newShop()
  await owner.opens('我的', '系统配置', '功能设置')
  await owner.turns('开启销售多仓')
  await expect.poll(() => isOn(owner, '开启销售多仓')).toBe('true')
  await second.opens('我的', '系统配置', '功能设置')
  // Both are asked before either of them is heard.
  const turned = [
    [owner, '开启库位'],
    [second, '预售单指定审核人'],
  ] as const
  for (const [user, name] of turned) {
    await expect.poll(() => isOn(user, '开启销售多仓')).toBe('true')
    await user.turns(name)
  }
  await Promise.all(turned.map(([user, name]) => user.answers(`确定要开启「${name}」此业务吗？`, '确定')))
  const kept = () => main<{ paramValue: string } | null>('AppParam/Detail', { paramCode: 'setExamine' })
  await expect.poll(async () => (await kept())?.paramValue).toBe('1,0,1,0,0,1')

  const { page } = owner
  await expect.poll(() => isOn(owner, '开启库位')).toBe('true')
  await page.route(/AppParam\/Update$/, route => route.fulfill({ json: { invStaus: false } }), { times: 1 })
  await owner.turns('开启库位')
  await owner.answers('确定要关闭「开启库位」此业务吗？', '确定')
  await owner.sees('修改设置失败！')
  expect(await isOn(owner, '开启库位')).toBe('true')

  // What could not be read is not shown as off.
  await owner.goesBack()
  await page.route(/AppParam\/List$/, route => route.abort(), { times: 1 })
  await owner.taps('功能设置')
  await owner.sees('获取系统参数失败')
  expect(await page.getByRole('switch').filter({ visible: true }).count()).toBe(0)
  await owner.taps('重新加载')
  await expect.poll(() => isOn(owner, '预售单指定审核人')).toBe('true')
})
