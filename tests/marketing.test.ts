/*
 * Plays a shop user in the browser and, beside him, a till that writes sales and returns straight
 * to the service. The tests read on the page what those bills did to prepaid money, to goods left
 * in the shop and to points. `till` looks up customer, warehouse, account and prices first, so its
 * bills are made of what the service itself holds. Within a test each balance follows from the
 * steps before it, so steps can't be moved or dropped without working the later numbers out anew.
 * The last test only reads combos and takes one off sale.
 */
import { expect, test } from 'vitest'
import { ask } from './app'
import { aUser, type User } from './user'

/**
 * `string & number` comes down to `never`, which fits every type, so a field can be handed on as
 * text or as a number without a cast.
 */
type Row = Record<string, string & number>
interface Rows {
  list: Row[]
}

/** The till in the shop, which writes sales out of what customers have here. */
async function till({ service }: User, customer: string) {
  const act = await ask(service)
  // The `!` only quiets the compiler. With an empty list the destructuring below throws, so a
  // search word that finds nothing ends the test right here.
  const first = async (path: string, body = {}) => (await act<Rows>(path, body)).list[0]!
  const { customId } = await first('Custom/PageQuery', { searchKey: customer })
  const { warehouseId } = await first('Warehouse/PageQuery')
  const { accountId } = await first('Account/PageQuery')
  const bill = { customId, warehouseId, accountId, outStatus: 1 }
  // The price is asked for at each bill, and the amount is worked out from it: packs at 4.5 make
  // 4.5 × 100 = 450.
  const lineOf = async (goods: string, count: number) => {
    const { productId, productName, skuId, unitId, salePrice } = await first('Product/PageQuerySKU', {
      searchKey: goods,
    })
    const line = { productId, productName, skuId, productUnitId: unitId }
    return { line, salePrice: salePrice!, amt: salePrice! * count }
  }
  return {
    act,
    // The tests pass 2 to draw on prepaid money, 3 to draw on goods left here and 0 for the sale
    // that earns points. The promise rejects when the service refuses the sale; otherwise it gives
    // the text that `Sale/WriteBack` later takes as `saleIds`.
    async sells(saleType: number, goods: string, saleCount: number) {
      const { line, salePrice, amt } = await lineOf(goods, saleCount)
      const sysSaleDetailList = [{ ...line, saleCount, salePrice, saleAmt: amt }]
      return act<string>('Sale/Save', { ...bill, saleType, sysSaleDetailList })
    },
    async takesBack(goods: string, returnCount: number) {
      const { line, salePrice, amt } = await lineOf(goods, returnCount)
      const sysSaleReturnDetailList = [{ ...line, returnCount, returnPrice: salePrice, returnAmt: amt }]
      return act<string>('SaleReturn/Save', { ...bill, inStatus: 1, sysSaleReturnDetailList })
    },
  }
}

test(
  'a customer buys with what he paid ahead and fetches what he left here, never more than there is; a void sale gives it back',
  { timeout: 240_000 },
  async () => {
    const user = await aUser()
    const paper = '柔棉抽纸 100抽'

    /** Opens the sale that took something, makes it void and comes back. */
    async function voidsTheSale(told: string) {
      await user.taps(/^XS/)
      await user.sees(told, '本次抵扣')
      await user.taps('作废')
      await user.answers('你确定要作废该单据么', '作废')
      await user.sees('已作废')
      await user.goesBack()
    }

    const drinks = await till(user, '柠檬树饮品')
    await user.opens('应用', '储值')
    await user.taps('新增')
    await user.sees('移动端赞不支持新增！')
    await user.at('柠檬树饮品').sees('550')
    // 450 for 100 packs: the second till comes too late.
    const sales = await Promise.allSettled([1, 2].map(() => drinks.sells(2, paper, 100)))
    // Either till may win, so the outcomes are sorted before they are compared. `allSettled` keeps
    // the refusal from ending the test.
    expect(sales.map(({ status }) => status).toSorted()).toEqual(['fulfilled', 'rejected'])
    await user.taps('柠檬树饮品')
    await expect.poll(() => user.counts('剩余储值')).toBe(100)
    // The deposit can't be made void while a sale draws on it. Only after that sale is void, and
    // 100 + 450 = 550 is back, does the same step succeed below.
    await user.taps('作废')
    await user.answers('你确定要作废该单据么', '作废')
    await user.sees(/已有提货，不可作废/)
    await voidsTheSale('储值提货')
    await expect.poll(() => user.counts('剩余储值')).toBe(550)
    await user.taps('作废')
    await user.answers('你确定要作废该单据么', '作废')
    await user.sees('已作废')
    await user.goesBack()
    await user.noLongerSees('柠檬树饮品')
    await user.goesBack()

    const estate = await till(user, '绿荫物业管理处')
    await user.opens('应用', '寄存')
    await estate.sells(3, paper, 70)
    // 72 packs lie here: 70 taken leave 2, so 3 more are refused, and voiding the first sale
    // brings back 2 + 70 = 72.
    await expect(estate.sells(3, paper, 3)).rejects.toThrow('寄存数量不足')
    await user.taps('绿荫物业管理处')
    await expect.poll(() => user.counts('剩余寄存')).toBe(2)
    await voidsTheSale('寄存提货')
    await expect.poll(() => user.counts('剩余寄存')).toBe(72)
  },
)

test(
  'goods earn the points of their class, which are spent once, and never more than a customer has',
  { timeout: 240_000 },
  async () => {
    const user = await aUser()
    const rolls = '柔棉卷纸'
    const main = await ask(user.service)
    const { classId } = (await main<Rows>('Custom/PageQuery')).list[0]!
    // A new customer starts without points, so the balances below come from this test's bills
    // alone.
    await main('Custom/Save', { customName: '积分小店', classId })
    const shop = await till(user, '积分小店')

    await user.opens('应用', '积分')
    await user.taps('设置规则')
    await user.searches('纸品家清')
    // None at all is a rule, too.
    for (const points of [0, 3]) {
      // The rate of 3 has to come last, as the sale below earns by it.
      await user.taps('更多：纸品家清')
      await user.confirms('编辑')
      await user.types('输所属分类积分值', points)
      await user.saves()
      await user.at('纸品家清').sees(`每1元积${points}分`)
    }
    await user.goesBack()

    const saleId = await shop.sells(0, rolls, 100)
    await user.looksUp('选择客户', '积分小店')
    await user.taps('结余')
    await user.sees('+兑换')
    // At 3 points for a yuan, 870 points stand for 290 yuan, the price of 100 rolls.
    await expect.poll(() => user.counts('结余')).toBe(870)
    await user.taps('+兑换')
    // One point more than there is must be refused. The 800 after it pass and leave 70.
    await user.types('输入本次扣减积分', 871)
    await user.types('兑换商品描述', '电饭煲一个')
    await user.confirms('保存')
    await user.page.getByText('本次扣减分值，不得大于结余积分').waitFor()
    await user.types('输入本次扣减积分', 800)
    await user.saves()
    await expect.poll(() => user.counts('结余')).toBe(70)

    // What comes back now takes off more than is left.
    await shop.takesBack(rolls, 50)
    await user.goesBack()
    await user.sees('设置规则')
    await user.taps('结余')
    await user.sees('+兑换')
    // Half of the goods came back, which takes off 435 where only 70 were left. The page shows 0,
    // not a negative balance.
    await expect.poll(() => user.counts('结余')).toBe(0)
    await user.taps('兑换流水')
    await user.noLongerSees('销售退货')
    await user.taps('更多：积分兑换')
    await user.confirms('删除')
    await user.answers('你确定要删除兑换记录？', '删除')
    // Without the exchange of 800 it is 870 − 435 = 435. The return therefore counted in full,
    // though the balance had stopped at 0.
    await expect.poll(() => user.counts('结余')).toBe(435)
    await main('Sale/WriteBack', { saleIds: saleId })
    await user.goesBack()
    await user.sees('设置规则')
    await user.taps('结余')
    await user.sees('+兑换')
    // The void sale takes its 870 away while the return still counts, so the balance is held at 0
    // again.
    await expect.poll(() => user.counts('结余')).toBe(0)

    await user.goesBack()
    await user.taps('清除')
    await user.sees('东方印刷厂工会')
  },
)

test('combos are read with their goods and what is given for how many', async () => {
  const user = await aUser()
  await user.opens('应用', '套餐')
  await user.searches('满额')
  await user.noLongerSees('夏日清凉组合')
  await user.taps('换季满额赠')
  await user.sees('按金额　达标全赠', '连帽卫衣', '本品满￥500.00送', '气球 100只装')
  await user.goesBack()
  await user.taps('下架')
  // The search word still stands after the combo is taken down, so the empty list names it.
  await user.sees('没有找到“满额”')
})
