/*
 * Walks an owner and her staff through the app in separate windows on one service, to check what
 * rights let a person see and do. The owner builds up branch, warehouse, account, roles and staff
 * on screen, in that order, because later forms choose from what earlier ones made. Where the
 * screen could merely hide something, the same question goes straight to the service under that
 * person's login.
 */
import { expect, test } from 'vitest'
import { ask, type Service } from './app'
import { addsRole, hires, newOwner, password, ticks } from './newShop'
import { aUser } from './user'

/**
 * Rows are typed as strings for convenience; at run time some fields hold numbers or null, as the
 * expectations on prices below show.
 */
interface List<Row = Record<string, string>> {
  list: Row[]
}

const long = { timeout: 120_000 }
/**
 * A copy, so the service's own account stays as it was. It fits people whose password is the
 * shared one.
 */
const as = (service: Service, loginName: string): Service => ({
  ...service,
  account: { loginName, password },
})

/** Goods with 30 pieces in the warehouse of that name. */
async function stocks(main: Awaited<ReturnType<typeof ask>>, warehouse: string) {
  // The ids differ from company to company, so they are looked up. The warehouse must exist
  // already, or the destructuring below throws.
  const { classId } = await main<Record<string, string>>('ProductClass/RootQuery')
  const units = (await main<List>('Unit/PageQuery')).list
  const { unitId } = units.find(({ unitName }) => unitName === '瓶')!
  const places = (await main<List>('Warehouse/PageQuery')).list
  const { warehouseId } = places.find(({ warehouseName }) => warehouseName === warehouse)!
  await main('Product/Save', {
    productCode: 'SP1',
    productName: '矿泉水',
    classId,
    unitList: [{ unitId, isMain: 1, ratio: 1, salePrice: 3, pfPrice: 2.5, lowerPrice: 2, buyPrice: 1 }],
    skuList: [{ skuId: 'water', upStatus: 1 }],
    initStockList: [{ skuId: 'water', warehouseId, initStock: 30, initPrice: 1 }],
  })
}

test(
  'a new company opens a second store: who sells there sees no costs and his own bills, who counts does nothing else',
  long,
  async () => {
    const { service, owner, main } = await newOwner()
    await owner.opens('我的', '填写公司名称', '门店')
    await owner.types('输入门店编号', '02')
    await owner.types('输入门店名称', '江边店')
    await owner.taps('保存')
    await owner.answers('开通多门店？', '开通')
    await owner.at('江边店').sees('启用中')
    await owner.goesBack()
    await owner.goesBack()

    await owner.opens('应用', '仓库')
    await owner.taps('新增')
    await owner.chooses('门店', '江边店')
    await owner.types('输入编号', '02')
    await owner.types('输入名称', '江边仓')
    await owner.saves()
    await owner.at('江边仓').sees('归属 江边店')
    await owner.goesBack()
    await owner.opens('应用', '账户', '新增账户')
    await owner.sees('添加结算账户')
    await owner.chooses('门店', '江边店')
    await owner.types('账号', '002')
    await owner.types('账户名', '江边收款码')
    await owner.saves()
    await owner.sees('江边收款码')
    await owner.goesBack()
    await stocks(main, '江边仓')

    await addsRole(owner, '导购', { 销售: ['查询', '新增'], 查库存: ['查询'] })
    await addsRole(owner, '盘点员', { 盘点: ['查询', '新增'] })
    // Handed over in the same list as the roles, yet these take something away. Only the counter
    // also loses the retail price, so the sale price of 3 reaches the seller and is null for him.
    const hidden = ['禁止-查看参考进货价', '禁止-查看成本价']
    await hires(owner, '小李', ['导购', '江边仓', ...hidden], '江边店')
    await hires(owner, '老赵', ['盘点员', '江边仓', ...hidden, '禁止-查看零售价'], '江边店')

    const seller = await aUser({ service, as: '小李' })
    await seller.opens('应用', '销售')
    await seller.taps('新增')
    await seller.taps('选择商品')
    await seller.picks('矿泉水', 2)
    await seller.taps('已选')
    await seller.taps('结算')
    // The seller chose neither: the form proposes what belongs to the second store, not to the
    // first.
    expect(await seller.reads('出库仓库')).toBe('江边仓')
    expect(await seller.reads('结算账户')).toBe('江边收款码')
    await seller.taps('代入应收')
    await seller.saves('保存并出库')

    const asSeller = await ask(as(service, '小李'))
    // A copy of the seller's record under other names, so both have the same rights and branch.
    // What 小王 cannot see is then hidden because the sale is not his.
    const known = (await main<List>('User/PageQuery')).list.find(({ userName }) => userName === '小李')
    const colleague = { type: 2, userName: '小王', loginName: '小王', loginPassword: password }
    await main('User/Save', { ...known, ...colleague, belongBranchId: known!.branchId })
    const others = await ask(as(service, '小王'))
    const [sale] = (await asSeller<List>('Sale/PageQuery')).list
    // Without a sale in the seller's own list, the empty list of his colleague would prove
    // nothing.
    expect(sale).toBeTruthy()
    expect((await others<List>('Sale/PageQuery')).list).toEqual([])
    // Knowing the id does not help: the answer is the same as for a record that does not exist.
    await expect(others('Sale/Detail', { saleId: sale!.saleId })).rejects.toThrow('记录不存在')
    const [goods] = (await asSeller<List>('Stock/PageQuery')).list
    expect(goods).toMatchObject({ salePrice: 3, buyPrice: null, costAmt: null })

    const counter = await aUser({ service, as: '老赵' })
    await counter.opens('应用')
    // Reading the texts does not wait for the menu, hence the poll. The list must match exactly,
    // so one entry too many fails as well.
    await expect.poll(() => counter.page.locator('.menu:visible a').allInnerTexts()).toEqual(['盘点'])
    await counter.taps('盘点')
    await counter.taps(/^新增/)
    await counter.chooses('盘点仓库', '江边仓')
    await counter.confirms('锁定并选中')
    await counter.taps('选择商品')
    // Of 30 pieces 2 were sold, which leaves 28 on the books. Counting 27 shows below that the
    // count replaces the book figure.
    await counter.picks('矿泉水', 27)
    await counter.taps('选好了')
    await counter.taps('保存')
    await counter.confirms('解锁')
    await counter.sees('盘点历史')

    const asCounter = await ask(as(service, '老赵'))
    const goodsSeen = (await asCounter<List>('Product/PageQuerySKU')).list
    expect(goodsSeen).toMatchObject([{ realCount: 27, salePrice: null, buyPrice: null }])
    const { classId } = await main<Record<string, string>>('ProductClass/RootQuery')
    // Detail and AddNode get ids that exist, so a refusal there cannot come from a missing record.
    // The path goes along as the message, to tell which request got through.
    const tries = {
      'Sale/Save': {},
      'Sale/Detail': { saleId: sale!.saleId },
      'Custom/PageQuery': {},
      'Supplier/PageQuery': {},
      'ProductClass/AddNode': { targetNodeClassId: classId, className: '饮料' },
    }
    for (const [path, body] of Object.entries(tries))
      await expect(asCounter(path, body), path).rejects.toThrow('无此操作权限')
  },
)

test(
  'what the owner changes holds on the seller’s phone at his next tap, until he is out',
  long,
  async () => {
    const { service, owner } = await newOwner()
    await addsRole(owner, '导购', { 销售: ['查询', '新增'] })
    await hires(owner, '小李', ['导购', '默认仓库'])
    const seller = await aUser({ service, as: '小李' })
    await seller.opens('应用', '销售')
    await seller.sees('还没有销售单')

    // 新增 was ticked when the role was made, so ticking it again takes it away, while 客户 is new.
    // The seller stays signed in throughout.
    await ticks(owner, '导购', { 销售: ['新增'], 客户: ['查询'] })
    await seller.goesBack()
    await seller.opens('首页')
    await seller.opens('应用')
    await seller.sees('客户')
    await seller.taps('销售')
    // The button can still be tapped; it is the answer to the tap that tells him the right is
    // gone.
    await seller.taps('新增')
    await seller.sees('无此操作权限')

    await owner.opens('我的', '角色权限', '更多：导购')
    await owner.confirms('删除')
    await owner.answers('你确定删除此角色吗？', '删除')
    await owner.sees('已有账号使用此角色，不可删除')
    await owner.goesBack()

    await owner.opens('我的', '账号管理', '小李', '停用')
    await owner.answers('停用[小李]账号吗？', '停用')
    await owner.at('小李').sees('已停用')
    await seller.goesBack()
    await seller.taps('首页')
    await seller.sees('账号已停用')

    await owner.taps('管理员')
    await owner.sees('主账号不支持修改[登录账号]')
    // Counting does not wait, so it comes after the text above has shown that the page is there.
    expect(await owner.page.getByText('停用', { exact: true }).filter({ visible: true }).count()).toBe(0)
    // This phone must sign in before the password changes, since it does so with the old one.
    // Afterwards it is turned out, while the owner's own window carries on.
    const otherPhone = await aUser({ service })
    await owner.types('输入密码', 'second')
    await owner.saves()
    await owner.sees('修改成功！')
    await otherPhone.opens('应用', '客户')
    await otherPhone.sees('密码已修改，请重新登录')
    await owner.at('管理员').sees('主账号')
  },
)

test('an account without a role says that it sees nothing, and leads to where roles are made', async () => {
  const { owner } = await newOwner()
  await owner.opens('我的', '账号管理')
  await owner.taps('新增')
  await owner.types('输入员工姓名', '小李')
  await owner.taps('没有角色，登录后无权限')
  await owner.taps('新增角色')
  await owner.types('角色名称', '导购')
  await owner.saves()
  await owner.sees('导购')
  await owner.goesBack()
  // The new role is not chosen by itself; the hint goes once it is tapped.
  await owner.taps('导购')
  await owner.noLongerSees('没有角色，登录后无权限')
})
