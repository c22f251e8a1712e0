/*
 * Checks that money stays right when receipts, payments and write-offs meet other phones, lost
 * answers or wrong input. `shop` starts a fresh service with one customer who owes for three
 * sales, so each test has books of its own. The tests then act on the page through `aUser`, play
 * the other side through `main`, and read the result from the service. Amounts build on each other
 * within a test, so the order of its steps matters.
 */
import { expect, test } from 'vitest'
import { today } from '../service/time'
import { ask, losesAnswer, openApp, startService } from './app'
import { aUser } from './user'

interface List<Row> {
  list: Row[]
}
interface Account {
  accountId: string
  accountName: string
  currentAmt: number
}

type Entry = Record<string, number>

/** What an entry of a partner's flow does to his debt; the discount on a bill is inside of what that came to. */
function changeOf({ busiType, arrearsAmt, receiveAmt, payAmt, discountAmt }: Entry): number {
  // Customers' entries carry `receiveAmt` and suppliers' `payAmt`; `??` falls through only when
  // the first is missing, not when it is 0. With 100 owed, 30 paid and 5 discount the change is
  // 70, but 65 for the types 103 and 104, where the discount lowers the debt as well.
  return arrearsAmt! - (receiveAmt ?? payAmt)! - (busiType === 103 || busiType === 104 ? discountAmt! : 0)
}

/** A shop that writes sales off one by one, and a customer who bought three times for 100 yuan and may owe 150. */
async function shop() {
  const service = await startService()
  const main = await ask(service)
  await main('AppParam/Save', { paramCode: 'setFinance', paramValue: '1,0', paramStatus: 0 })
  const credit = { paramCode: 'setSaleBillSeting', paramValue: '0,0,0,0,0,0,0,1', paramStatus: 0 }
  await main('AppParam/Save', credit)
  const [sample] = (await main<List<{ saleId: string }>>('Sale/PageQuery', { outStatus: 1 })).list
  const sold = await main<Record<string, unknown>>('Sale/Detail', sample)
  const [line] = sold.sysSaleDetailList as Record<string, unknown>[]
  const { classId } = (await main<List<{ classId: string }>>('Custom/PageQuery')).list[0]!
  // Three sales bring him to 300, twice what he may owe. The service takes them all the same; it
  // is the page that later refuses to begin a bill for him.
  const customId = await main<string>('Custom/Save', { customName: '三单小吃店', classId, maxArrears: 150 })

  // `turn` becomes the second of the sale's time and so fixes the order of the sales. It must be a
  // single digit, as the 0 before it is written out. The date is today, which puts the sales in
  // the current month, where the statement test looks for them.
  const sell = (turn: number, customer = customId) =>
    main<string>('Sale/Save', {
      customId: customer,
      warehouseId: sold.warehouseId,
      accountId: sold.accountId,
      saleType: 0,
      outStatus: 1,
      saleDate: `${today()} 00:00:0${turn}`,
      sysSaleDetailList: [
        { ...line, detailId: null, saleCount: 1, salePrice: 100, saleAmt: 100, realAmt: 100, taxAmt: 0 },
      ],
    })
  const sales = [await sell(1), await sell(2), await sell(3)]
  const accounts = async () => (await main<List<Account>>('Account/PageQuery', { pageSize: 50 })).list
  // The account is found by its name, and a name that isn't on the first 50 accounts throws here.
  const held = async (name: string) =>
    (await accounts()).find(({ accountName }) => accountName === name)!.currentAmt
  return { service, main, customId, sell, sales, accounts, held }
}

test('a customer pays parts of three sales with a discount, and may buy again; voiding his receipt opens them', async () => {
  const { service, main, customId, sales, held } = await shop()
  const books = async () => {
    const open = sales.map(async saleId => {
      const sale = await main<Record<string, number>>('Sale/Detail', { saleId })
      return sale.handleAmt! - sale.receiveAmt! - sale.hxAmount!
    })
    const { totalAmt } = await main<{ totalAmt: number }>('Custom/Detail', { customId })
    return { open: await Promise.all(open), account: await held('现金'), totalAmt }
  }
  const before = await books()
  expect(before).toMatchObject({ open: [100, 100, 100], totalAmt: 300 })

  const user = await aUser({ service })
  const { page } = user
  await user.taps('3.销售')
  await user.looksUp('客户', '三单小吃店')
  // He owes 300 and may owe 150, so the bill is refused as soon as he is chosen.
  await user.answers('[三单小吃店]当前欠款超出最大欠款额度，无法开单！', '知道了')
  await page.goto(service.address)

  await user.opens('应用', '收款', '新增')
  await user.looksUp('选择客户', '三单小吃店')
  await user.sees('300.00')
  await user.taps('批量核销')
  await user.sees('请输入本次收款金额！')
  await user.types('输入收款金额', 190)
  await user.types('输入优惠金额', 10)
  await user.taps('批量核销')
  const ticks = page.getByRole('checkbox').filter({ visible: true })
  await ticks.nth(2).waitFor()
  for (const tick of await ticks.all()) await tick.click()
  await user.taps('选好了')
  // A wrong customer on the way does not lose them.
  await user.looksUp('客户', '老王牛肉面')
  // The write-offs belong to 三单小吃店: they go when another customer is chosen and return with him.
  // The next message proves it, as it still counts three sales of 100 against 190 + 10.
  await user.noLongerSees('核销合计')
  await user.looksUp('客户', '三单小吃店')
  await user.taps('保存')
  await user.answers('合计核销金额不能大于收款合计金额！', '知道了')
  const amounts = page.getByPlaceholder('本次核销')
  await amounts.nth(0).fill('120')
  await amounts.nth(1).fill('30')
  await user.sees('本次核销金额不能大于本单可核金额！')
  await amounts.nth(0).fill('70')

  // Another phone was quicker with two of the sales: he is asked about money for what is paid already; what is open is
  // what counts, and nothing of this receipt is kept.
  const [account] = (await main<List<Account>>('Account/PageQuery')).list
  // This pays the second and the third sale in full, so he owes only 100, while the page still
  // holds a receipt over 200.
  const receiveIds = await main<string>('CustomReceive/Save', {
    customId,
    accountId: account!.accountId,
    receiveAmt: 200,
    hxRecordList: sales.slice(1).map(saleId => ({ saleId, hxAmount: 100 })),
  })
  await user.taps('保存')
  await user.answers('收款合计大于欠款，预收￥100.00？', '继续保存')
  await user.sees(/^XS\d+：本次核销金额不能大于本单可核金额！$/)
  // The refused receipt left no trace: only the other phone's 200 are booked. Even the first sale,
  // which could have been paid, is still open.
  expect(await books()).toMatchObject({ open: [100, 0, 0], totalAmt: 100 })
  // The other receipt is made void, which opens both sales again, so that the one on the page can
  // be saved as it stands.
  await main('CustomReceive/WriteBack', { receiveIds })

  await user.saves()
  const after = await books()
  // The page lists the newest sale first, so 70, 30 and the untouched 100 go to the third, second
  // and first sale. They use up the 190 and the discount of 10.
  expect(after).toEqual({ open: [0, 70, 30], account: before.account + 190, totalAmt: 100 })

  await page.goto(service.address)
  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.picks('不粘炒锅 28cm')
  await user.taps('已选')
  await user.tapsTwice('结算')
  await user.looksUp('客户', '三单小吃店')
  // Now he owes 100, which is below 150, so he may buy again. Nothing is paid, so the whole price
  // is added to his debt.
  await user.types('实收', 0)
  await user.saves('保存并出库')
  const { totalAmt } = await books()
  expect(totalAmt).toBeGreaterThan(100)

  await page.goto(service.address)
  await user.opens('应用', '收款', '三单小吃店')
  await user.sees('已全部核销')
  await user.taps('作废')
  await user.answers('你确定要作废该单据么', '作废')
  await user.sees('已作废')
  await user.noLongerSees('核销单据')
  // The debt isn't compared with `before`, because the pan bought meanwhile stays owed. Voiding
  // adds back just the 200 of the receipt.
  expect(await books()).toMatchObject({ open: [100, 100, 100], totalAmt: totalAmt + 200 })
})

test('the rest of a receipt settles a sale once, though two phones send it; what is corrected after a lost answer is not added', async () => {
  const { service, main, customId } = await shop()
  const { accountId } = (await main<List<Account>>('Account/PageQuery')).list[0]!
  // No sale is named, so the whole 150 is left to be written off later.
  await main('CustomReceive/Save', { customId, accountId, receiveAmt: 150 })
  const [quick, slow] = [await aUser({ service }), await aUser({ service })]
  const choosesSale = async (user: typeof slow) => {
    await user.taps('批量核销')
    await user.page.getByRole('checkbox').filter({ visible: true }).first().click()
    await user.taps('选好了')
    await user.sees('保存核销')
  }
  // Both phones choose the sale before either saves, so the slow one works with what was true
  // before the quick one was done.
  for (const user of [quick, slow]) {
    await user.opens('应用', '收款', '三单小吃店')
    await choosesSale(user)
  }
  const refusal = '核销失败！此单已有新的核销，请核对后再核销'
  for (const user of [quick, slow]) {
    await user.taps('保存核销')
    await user.sees(user === quick ? '核销成功！' : refusal)
    // One sale of 100 is taken from 150, once, and both phones show the 50 that remain, also the
    // one that was refused.
    await expect.poll(() => user.counts('剩余可核')).toBe(50)
  }

  await choosesSale(slow)
  await slow.types('本次核销', 20)
  // The service books the 20, but the phone never learns of it and offers the entry again.
  await losesAnswer(slow.page, /AppendHxRecord/)
  await slow.taps('保存核销')
  await slow.sees('网络连接失败，请检查网络后再试')
  await slow.types('本次核销', 10)
  await slow.taps('保存核销')
  await slow.sees(refusal)
  // Only the 20 count: 50 − 20 = 30. Had the corrected 10 been booked as well, it would be 20.
  await expect.poll(() => slow.counts('剩余可核')).toBe(30)
})

test('money that is paid, spent, earned and brought to the bank adds up to the cent on every account', async () => {
  const { service, main, accounts, held } = await shop()
  const [cash, bank] = ['现金', '江湾支行对公账户'] as const
  const before = { cash: await held(cash), bank: await held(bank) }
  const user = await aUser({ service })

  await user.opens('应用', '付款', '新增')
  await user.looksUp('选择供应商', '启明文具批发')
  await user.types('输入实付金额', -80.25) // the sign is not taken
  await user.saves()

  await user.goesBack()
  await user.taps('收入')
  await user.taps('新增')
  await user.taps('保存')
  await user.sees('请选择账目类型')
  await user.taps('选择收入类型')
  await user.taps('废品出售')
  await user.taps('确定')
  await user.taps('客户或供应商(非必填)')
  await user.taps('团长李梅')
  await user.types('输入实收金额', 12.3)
  await user.saves()
  await user.sees('付款单位 团长李梅')

  await user.goesBack()
  await user.taps('支出')
  await user.taps('新增')
  await user.taps('选择支出类型')
  await user.taps('快递运输')
  await user.taps('确定')
  await user.types('输入实付金额', 7.05)
  await user.saves()

  await user.goesBack()
  await user.taps('转账')
  await user.taps('新增')
  await user.types('填写转账金额', 500)
  await user.types('填写手续费', 0.5)
  await user.chooses('选择转入账户', cash)
  await user.taps('保存')
  await user.sees('转出与转入的账户，不可为同一账户')
  await user.chooses('转入账户', bank)
  await user.saves()
  await user.sees(`${cash} → ${bank}`)

  // Sums of decimals are slightly off in floating point, as 0.1 + 0.2 isn't quite 0.3, so amounts
  // are compared as whole cents.
  const cents = (amount: number) => Math.round(amount * 100)
  // The payment counts as 80.25 going out although it was typed with a minus. The fee falls on the
  // account that sends the money: 500.5 leave the cash, 500 reach the bank.
  expect(cents(await held(cash))).toBe(cents(before.cash - 80.25 + 12.3 - 7.05 - 500.5))
  expect(await held(bank)).toBe(before.bank + 500)

  await user.goesBack()
  await user.taps('账户')
  await user.taps(`更多：${bank}`)
  await user.taps('删除')
  await user.answers('确定要删除该账号吗？', '删除')
  await user.sees('账户还有余额，不可删除，可以停用')

  for (const { accountId, accountName, currentAmt } of await accounts()) {
    const flow = await main<List<{ inComeAmt: number; outComeAmt: number }>>('CapitalFlow/PageQuery', {
      accountId,
      pageSize: 1000,
    })
    // The entries have to explain the balance from zero on. The page size must hold the whole
    // history of an account, or the sum falls short.
    const moved = flow.list.reduce((sum, entry) => sum + cents(entry.inComeAmt) - cents(entry.outComeAmt), 0)
    expect(moved, accountName).toBe(cents(currentAmt))
  }

  // So do the debts of all partners, after three months of business of every kind.
  for (const [controller, id] of [
    ['CustomReceivable', 'customId'],
    ['SupplierHandle', 'supplierId'],
  ]) {
    const partners = await main<List<Entry>>(`${controller}/PageQuery`, { pageSize: 200 })
    // A loop over an empty list would pass without checking anything.
    expect(partners.list.length).toBeGreaterThan(10)
    for (const partner of partners.list) {
      const flow = await main<List<Entry>>(`${controller}/Flow`, {
        correspondingUnitId: partner[id!],
        pageSize: 1000,
      })
      const owed = flow.list.reduce((sum, entry) => sum + cents(changeOf(entry)), 0)
      expect(owed, `${controller} ${partner[id!]}`).toBe(cents(partner.totalAmt!))
    }
  }
})

test('a customer opens his statement without signing in, and nobody else’s', async () => {
  const { service, main, customId, sell } = await shop()
  const { classId } = (await main<List<{ classId: string }>>('Custom/PageQuery')).list[0]!
  const other = await main<string>('Custom/Save', { customName: '隔壁面馆', classId })
  await sell(4, other)
  const code = async (saleId: string) =>
    (await main<{ saleCode: string }>('Sale/Detail', { saleId })).saleCode
  const [own] = (await main<List<{ saleId: string }>>('Sale/PageQuery', { customId })).list
  const [others] = (await main<List<{ saleId: string }>>('Sale/PageQuery', { customId: other })).list

  const user = await aUser({ service })
  await user.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await user.opens('应用', '客户对账')
  await user.searches('三单')
  await user.taps('三单小吃店')
  await user.taps(today().slice(0, 7))
  await user.sees('300.00')
  const shared = async (way: string) => {
    await user.taps('分享')
    await user.confirms(way)
    await user.sees('链接已复制，可粘贴发送')
    // The second call must not take the first message for its own and read the old link from the
    // clipboard.
    await user.noLongerSees('链接已复制，可粘贴发送') // which the next one has to say anew
    return (await user.page.evaluate(() => navigator.clipboard.readText())).match(/http\S+/)![0]
  }
  const address = await shared('按单据')

  // A second browser page on the same service, where nobody signs in.
  const { page: reader } = await openApp(service)
  await reader.goto(address)
  await reader.getByText('三单小吃店').waitFor()
  const text = await reader.locator('body').innerText()
  expect(text).toContain(await code(own!.saleId))
  expect(text).not.toContain(await code(others!.saleId))
  expect(text).toMatch(/期末欠款\s*￥300\.00/)

  await reader.goto(await shared('按商品'))
  await reader.getByText('商品').first().waitFor()
  // Adding another customer's id to the link changes nothing; putting it in place of the whole
  // query makes the link invalid.
  await reader.goto(`${address}&customId=${other}`)
  await reader.getByText('三单小吃店').waitFor()
  await reader.goto(address.replace(/\?.*/, `?${other}`))
  await reader.getByText('链接已失效').waitFor()
})

test('a stranger who pays his debt with a larger note gets his change', async () => {
  const { service, main, sell, held } = await shop()
  const [walkIn] = (
    await main<List<{ customId: string; isWalkIn: number }>>('Custom/PageQuery', { pageSize: 99 })
  ).list.filter(({ isWalkIn }) => isWalkIn)
  const owes = async () => (await main<{ openAmt: number }>('Custom/Detail', walkIn)).openAmt
  await sell(4, walkIn!.customId)
  // Read after the sale, so the debt holds it together with whatever strangers owed before.
  const [debt, cash] = [await owes(), await held('现金')]

  const user = await aUser({ service })
  await user.opens('应用', '收款', '新增')
  await user.looksUp('选择客户', '散客')
  await user.types('输入收款金额', debt + 50)
  await user.taps('保存')
  // This has to come after the first tap on 保存, which only asks the question. The answer to the
  // question is what sends the receipt.
  await losesAnswer(user.page, /CustomReceive\/Save/)
  await user.answers('收款合计大于欠款，找零￥50.00？', '找零并保存')
  await user.sees('网络连接失败，请检查网络后再试')
  // His debt is paid by now, and his money is no change.
  await user.taps('保存')
  await user.sees('保存成功')
  // The drawer keeps the debt, not the 50 handed back, and the second attempt adds nothing.
  expect([await owes(), await held('现金')]).toEqual([0, cash + debt])
})
