/*
 * Enlarges the text of the page by half and checks that long figures still fit their input fields.
 * Prices, a count in a stepper and a paid amount are each entered and then measured with
 * `isWhole`.
 */
import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { aUser } from './user'

/**
 * Text wider than its field makes `scrollWidth` exceed `clientWidth`, even though the value itself
 * is complete.
 */
const isWhole = (field: Locator) =>
  field.evaluate(({ scrollWidth, clientWidth }) => scrollWidth <= clientWidth)

test('whoever has large letters reads the whole figure that he types', async () => {
  const user = await aUser()
  const { page } = user
  await page.addStyleTag({ content: 'html, body { -webkit-text-size-adjust: 150% !important }' })
  // Looked up anew at each use, so it means whichever input has the focus then: first the price,
  // later the paid amount.
  const typed = page.locator('input:focus')

  await user.opens('商品', '快速改价', '清岚饮用天然水 350ml')
  await user.types('零售价', '1299.50')
  expect(await isWhole(typed)).toBe(true)
  await user.goesBack()
  await user.answers(/价格/, '继续退出')
  await user.goesBack()

  await user.opens('应用', '进货')
  await user.taps('新增')
  await user.looksUp('供应商', '匠心五金制品厂')
  await user.taps('选择商品')
  await user.picks('不粘炒锅 28cm', 1200)
  expect(await isWhole(page.locator('.van-stepper__input:visible'))).toBe(true)
  await user.taps(/^已选/)
  await user.taps('结算')
  await user.types('实付', '123456.78')
  expect(await isWhole(typed)).toBe(true)
})
