/*
 * Follows users whose save reached the service while the reply got lost, and checks that nothing
 * is booked twice or forgotten. `losesAnswer` is set just before the save it is to hit and works
 * once, so the next save gets its reply. Results are read from the app's lists or, through `ask`,
 * from the service itself. The last journey delays a reply instead of losing it.
 */
import { expect, test } from 'vitest'
import { ask, losesAnswer } from './app'
import { aUser } from './user'

interface List {
  list: Record<string, unknown>[]
}

const noAnswer = '网络连接失败，请检查网络后再试'

test('who hears no answer and corrects what he typed has one customer, as he typed him last', async () => {
  const user = await aUser()
  await losesAnswer(user.page, /Custom\/Save$/)
  await user.opens('应用', '客户')
  await user.taps('新增')
  await user.types('填写客户名称', '王家小店')
  await user.types('期初应收', 500)
  await user.taps('请选择分类')
  await user.taps('餐饮')
  await user.taps('确定')
  await user.taps('保存')
  await user.sees(noAnswer)
  await user.types('填写客户名称', '王家大店')
  await user.types('期初应收', 5000)
  await user.saves()
  const main = await ask(user.service)
  // Both names begin with 王家, so a second customer left over from the first save would be found
  // too, and the comparison, which also minds the length of the list, would fail.
  const { list } = await main<List>('Custom/PageQuery', { searchKey: '王家' })
  expect(list).toMatchObject([{ customName: '王家大店', totalAmt: 5000 }])
})

test('who leaves goods whose save got no answer is sent to their list, and finds them there', async () => {
  const user = await aUser()
  await user.opens('我的', '新手引导', '录商品', '新增商品')
  await user.types('输入名称', '王家辣酱')
  await user.choosesClassAndUnit('件')
  await losesAnswer(user.page, /Product\/Save$/)
  await user.taps('保存')
  await user.sees(noAnswer)
  await user.goesBack()
  await user.answers('商品可能已保存，请到列表核对', '继续退出')
  await user.sees('王家辣酱')
})

test('a sale that was saved without an answer is a tap away, and told of before the next one', async () => {
  const user = await aUser()
  const main = await ask(user.service)
  // The newest three sales as received, discount and remark, the fields by which the bills below
  // are told apart.
  const paid = async () =>
    (await main<List>('Sale/PageQuery', { pageSize: 3, isWriteBack: 0 })).list.map(
      ({ receiveAmt, discountAmt, remark }) => [receiveAmt, discountAmt, remark],
    )
  // Fills in a sale with 7 received, 1 off and a remark, and stops on the form after its save got
  // no reply. It expects an open, empty sale.
  const writesSale = async () => {
    await user.taps('选择商品')
    await user.picks('不粘炒锅 28cm')
    await user.taps('已选')
    await user.tapsTwice('结算')
    await user.looksUp('客户', '陈记包子铺')
    await user.types('填写整单优惠', 1)
    await user.types('整单备注', '熟客')
    await user.types('实收', 7)
    await losesAnswer(user.page, /Sale\/Save\b/)
    await user.taps('保存并出库')
    await user.sees(noAnswer)
  }
  await user.opens('应用', '销售')
  await user.taps('新增')
  await writesSale()
  // A changed figure must not slip through as a second bill: the app answers that this one is
  // saved already.
  await user.types('实收', 8)
  await user.taps('保存并出库')
  await user.answers('此单已经保存过', '查看单据')
  await user.sees('销售单详情')
  await user.taps('作废')
  await user.confirms('作废')
  await user.sees('已作废')
  await user.page.getByRole('button', { name: '复制' }).last().click()
  await user.types('实收', 8)
  await user.saves('保存并出库')
  // The copy brings discount and remark along; only the 8 was typed.
  expect((await paid())[0]).toEqual([8, 1, '熟客'])

  await user.taps('新增')
  await writesSale()
  // The next customer stands there already: his goods take the place of the others, and nothing else of theirs is his.
  await user.taps('编辑已选商品')
  await user.swipes('不粘炒锅 28cm', '删除')
  await user.sees('上一单已保存')
  await user.taps('添加商品')
  await user.picks('不粘炒锅 28cm')
  await user.taps('已选')
  await user.tapsTwice('结算')
  await user.types('实收', 9)
  await user.taps('保存并出库')
  await user.answers('上一单已保存', '保存本单')
  await user.sees('保存成功')
  // Newest first: the 9 has neither discount nor remark of the sale before it, and the 7 without a
  // reply was booked once.
  expect(await paid()).toEqual([
    [9, 0, ''],
    [7, 1, '熟客'],
    [8, 1, '熟客'],
  ])

  // Who ends the app because nothing goes on learns it, too, also where he has missed the note.
  await user.taps('新增')
  await writesSale()
  // Loads the app anew, so what it tells about the last bill must have outlived the page.
  await user.page.goto(user.service.address)
  await user.opens('应用', '销售')
  await user.taps('新增')
  await user.sees('上一单已保存')
  await user.taps('选择商品')
  await user.picks('不粘炒锅 28cm')
  await user.taps('已选')
  await user.tapsTwice('结算')
  await user.taps('代入应收')
  await user.taps('保存并出库')
  await user.answers('上一单已保存', '查看单据')
  await user.sees('销售单详情')
})

test('money that was received without an answer stands in its list, and what comes in next is another receipt', async () => {
  const user = await aUser()
  await user.opens('应用', '收款', '新增')
  await user.looksUp('选择客户', '陈记包子铺')
  await user.types('输入收款金额', 7.31)
  await losesAnswer(user.page, /CustomReceive\/Save/)
  await user.taps('保存')
  await user.sees(noAnswer)
  // Three amounts a cent apart show which attempt was booked: 7.31 by the lost save, 7.33 by the
  // new receipt.
  await user.types('输入收款金额', 7.32)
  await user.taps('保存')
  await user.answers('此单已经保存过', '开新单')
  await user.looksUp('选择客户', '陈记包子铺')
  await user.types('输入收款金额', 7.33)
  await user.saves()
  await user.chooses('本月', '所有时间')
  await user.sees('7.31', '7.33')
})

test('who saves before the account is there is not asked for it', async () => {
  const user = await aUser()
  let answer = () => {}
  const isPressed = new Promise<void>(resolve => (answer = resolve))
  // Holds back the accounts until `answer` is called, which happens after the tap on 保存; the save
  // therefore has to wait for them.
  await user.page.route(/Account\/PageQuery/, route => isPressed.then(() => route.continue()))
  await user.opens('应用', '收款')
  await user.taps('新增')
  await user.looksUp('客户', '江湾妈妈群')
  await user.types('输入收款金额', 10)
  await user.taps('保存')
  answer()
  await user.answers('收款合计大于欠款，预收￥10.00？', '继续保存')
  await user.sees('保存成功')
})
