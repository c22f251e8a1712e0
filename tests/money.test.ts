/*
 * Follows one receipt from entry to voiding, with the bills set up through the service and the
 * money taken in on the page. `books` reads open amounts, account and debt from the service at
 * three moments: before the receipt, after it and after it is void. The first and the last reading
 * have to be equal, so nothing else may write bills for this customer or account in between.
 */
import { expect, test } from 'vitest'
import { ask, openApp, signIn, tab } from './app'

interface List<Row> {
  list: Row[]
}

test('a customer pays parts of three sales at once; voiding his receipt opens them again', async () => {
  const { page, service } = await openApp()
  const act = await ask(service)
  const button = (name: string) => page.getByRole('button', { name, exact: true }).locator('visible=true')
  const text = (words: string) => page.getByText(words, { exact: true }).locator('visible=true').first()
  await act('AppParam/Save', { paramCode: 'setFinance', paramValue: '1,0', paramStatus: 0 })
  const [sample] = (await act<List<Record<string, string>>>('Sale/PageQuery', { outStatus: 1 })).list
  const sold = await act<Record<string, unknown>>('Sale/Detail', { saleId: sample!.saleId })
  const { classId } = (await act<List<{ classId: string }>>('Custom/PageQuery')).list[0]!
  const customId = await act<string>('Custom/Save', { customName: '三单小吃店', classId, maxArrears: 150 })
  const [line] = sold.sysSaleDetailList as Record<string, unknown>[]
  // A line of an existing sale serves as the pattern, so the fields not named here are filled.
  // `detailId` is emptied because this is a new line, and the amounts are set to a round 100.
  const goods = {
    ...line,
    detailId: null,
    saleCount: 1,
    salePrice: 100,
    saleAmt: 100,
    realAmt: 100,
    taxAmt: 0,
  }
  const sales: string[] = []
  // A day lies between the sales, which gives them a fixed order. `sales` runs from the oldest to
  // the newest.
  for (const day of [1, 2, 3])
    sales.push(
      await act<string>('Sale/Save', {
        customId,
        ...{ warehouseId: sold.warehouseId, accountId: sold.accountId, saleType: 0, outStatus: 1 },
        saleDate: `2026-12-0${day} 10:00:00`,
        sysSaleDetailList: [goods],
      }),
    )
  const books = async () => {
    const open = await Promise.all(
      sales.map(async saleId => {
        const sale = await act<Record<string, number>>('Sale/Detail', { saleId })
        return sale.handleAmt! - sale.receiveAmt! - sale.hxAmount!
      }),
    )
    const accounts = await act<List<{ accountId: string; currentAmt: number }>>('Account/PageQuery')
    // No account is chosen on the page, so the test also expects the receipt to go to the account
    // of the sample sale.
    const account = accounts.list.find(({ accountId }) => accountId === sold.accountId)!.currentAmt
    const { totalAmt } = await act<{ totalAmt: number }>('Custom/Detail', { customId })
    return { open, account, totalAmt }
  }
  const before = await books()
  expect(before).toMatchObject({ open: [100, 100, 100], totalAmt: 300 })

  await signIn(page, service.account)
  await tab(page, '应用').click()
  await text('订货').waitFor()
  await text('收款').click()
  await button('新增').click()
  await text('选择客户').click()
  await page.getByPlaceholder('编号/客户/电话').fill('三单')
  await page.getByRole('heading', { name: '三单小吃店' }).click()
  await text('300.00').waitFor()
  await button('批量核销').click()
  await text('请输入本次收款金额！').waitFor()
  await page.getByPlaceholder('输入收款金额').fill('190')
  await page.getByPlaceholder('输入优惠金额').fill('10')
  await button('批量核销').click()
  // `all()` doesn't wait for anything, so the third box has to be there before the boxes are
  // gathered.
  await page.getByRole('checkbox').locator('visible=true').nth(2).waitFor()
  for (const tick of await page.getByRole('checkbox').locator('visible=true').all()) await tick.click()
  await button('选好了').click()
  await button('保存').click()
  // Three sales of 100 are ticked, but 190 paid and 10 discount cover only 200.
  await text('合计核销金额不能大于收款合计金额！').waitFor()
  await button('知道了').click()
  const amounts = page.getByPlaceholder('本次核销')
  await amounts.nth(0).fill('120')
  await amounts.nth(1).fill('30')
  await text('本次核销金额不能大于本单可核金额！').waitFor()
  await amounts.nth(0).fill('70')
  await button('保存').click()
  await text('保存成功').waitFor()

  const after = await books()
  // The page lists the newest sale first: 70 goes to the third, 30 to the second and the untouched
  // 100 to the first, 200 in all. The account gains only the 190, as a discount brings in no
  // money, while the debt falls by 200.
  expect(after).toEqual({ open: [0, 70, 30], account: before.account + 190, totalAmt: 100 })

  await page.getByRole('heading', { name: '三单小吃店' }).click()
  await text('已全部核销').waitFor()
  await button('作废').click()
  // The question has a button of the same name as the page, and its own is the last one.
  await button('作废').last().click()
  await text('已作废').waitFor()
  expect(await books()).toEqual(before)
})
