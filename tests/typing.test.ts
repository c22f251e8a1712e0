/*
 * Checks what becomes of text and figures between a finger, mouse or key and the field's final
 * value. The tests read the selection or the value straight from the input element. A price is
 * rewritten with two decimals when its field is left, so many steps end with a blur or a tap
 * elsewhere before the value is read. Pauses keep separate touches from being taken for a double
 * tap.
 */
import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { aUser } from './user'

test('a first tap selects what was looked for, a second one sets the cursor; words outlive the tap beside their sheet', async () => {
  const user = await aUser()
  const taps = async (...place: [number, number]) => {
    await user.page.touchscreen.tap(...place)
    await user.page.waitForTimeout(400) // or it would be a double tap
  }
  await user.opens('我的', '角色权限', '新增角色')
  const name = user.page.getByPlaceholder('角色名称')
  await name.fill('夜班')
  // The first tap beside the sheet must not cost the typed words; the second one closes it.
  await taps(200, 100)
  expect(await name.inputValue()).toBe('夜班')
  await taps(200, 100)
  await name.waitFor({ state: 'hidden' })
  await user.goesBack()

  await user.opens('应用', '客户')
  await user.searches('138')
  const search = user.page.getByRole('searchbox').filter({ visible: true })
  const { x, y, height } = (await search.boundingBox())!
  // Start and end of the selection: for 138, [0, 3] is all of it, and two equal numbers are a mere
  // cursor.
  const selected = () =>
    search.evaluate((field: HTMLInputElement) => [field.selectionStart, field.selectionEnd])
  // Two pixels from the left edge, so the second tap sets the cursor before the first digit.
  await taps(x + 2, y + height / 2)
  expect(await selected()).toEqual([0, 3])
  await taps(x + 2, y + height / 2)
  expect(await selected()).toEqual([0, 0])
  // The × comes up under a thumb at the right end.
  await search.blur()
  // Measured again after the blur, then tapped 10 short of the right edge.
  await taps(x + (await search.boundingBox())!.width - 10, y + height / 2)
  expect(await selected()).toEqual([0, 3])

  // A mouse that slips marks no single digit, wherever between them it is pressed.
  const { mouse } = user.page
  // Each drag is 3 wide and starts where the last one ended, so together they cover 2 to 14. The
  // blur makes every press a first one again.
  for (const start of [2, 5, 8, 11]) {
    await search.blur()
    await mouse.move(x + start, y + height / 2)
    await mouse.down()
    await mouse.move(x + start + 3, y + height / 2)
    await mouse.up()
    expect(await selected()).toEqual([0, 3])
  }
})

test('quick thumbs that go by the captions have each price as they typed it last', async () => {
  const { page, ...user } = await aUser()
  await user.opens('商品', '添加商品')
  const price = (name: string) => page.getByPlaceholder(`输入${name}`)
  await price('零售价').waitFor()
  // Each price is typed twice, going back and forth. If a tap on the caption did not select the
  // old figure, 14.5 would be mixed into 13.50.
  for (const [name, figure] of [
    ['零售价', '13.5'],
    ['批发价', '12.5'],
    ['零售价', '14.5'],
    ['批发价', '11.55'],
  ] as const) {
    await page.getByText(name, { exact: true }).tap()
    await page.keyboard.type(figure, { delay: 90 })
  }
  // Leaves the wholesale price, so that it too has its final form when read.
  await page.getByText('零售价', { exact: true }).tap()
  expect([await price('零售价').inputValue(), await price('批发价').inputValue()]).toEqual(['14.50', '11.55'])
})

test('a figure is meant as it was typed, by mouse and with a Chinese keyboard; a text keeps the blank before its next word', async () => {
  const { page, ...user } = await aUser()
  const { keyboard } = page
  // Page keys cannot compose text, so the input method is played through the browser's own
  // protocol.
  const inputMethod = await page.context().newCDPSession(page)
  await user.opens('商品', '添加商品')
  const price = page.getByPlaceholder('输入零售价')
  const marked = () =>
    price.evaluate(({ value, selectionStart, selectionEnd }: HTMLInputElement) =>
      value.slice(selectionStart!, selectionEnd!),
    )
  const place = { x: 20, y: 10 }
  await price.click({ position: place })
  await keyboard.type('125', { delay: 60 })
  // The field still has the focus and its figure is still as typed, so 125 is marked without
  // decimals.
  await price.click({ position: place, button: 'right' })
  expect(await marked()).toBe('125')
  for (const button of ['left', 'right', 'left'] as const) {
    // Leaving the field turns 125 into 125.00, and the next press, with either button, has to mark
    // the whole of that.
    await page.mouse.click(195, 25) // beside all fields
    await price.click({ position: place, button })
    expect(await marked()).toBe('125.00')
  }

  await price.pressSequentially('125', { delay: 60 })
  // The cursor now stands between 2 and 5. The Chinese full stop has to become a decimal point and
  // the wide 7 a plain one, which makes 12.75.
  await keyboard.press('ArrowLeft')
  await inputMethod.send('Input.imeSetComposition', { text: '。', selectionStart: 1, selectionEnd: 1 })
  await inputMethod.send('Input.insertText', { text: '。' })
  await inputMethod.send('Input.insertText', { text: '７' })
  await price.blur()
  expect(await price.inputValue()).toBe('12.75')

  // As the app itself shows a count, or as a contact of an iPhone has its number; and what may not be guessed.
  const left = async (field: Locator, pasted: string) => {
    await field.selectText()
    await keyboard.insertText(pasted)
    await field.blur()
    return field.inputValue()
  }
  // Commas that part groups of three are dropped, as is the blank in front.
  expect(await left(price, ' 1,234,567.5')).toBe('1234567.50')
  // One digit after the comma is no such group: it could be 12.5 or 125, so the text stays as it
  // is.
  expect(await left(price, '12,5')).toBe('12,5')
  await price.selectText()
  await keyboard.type('12 50', { delay: 60 })
  await keyboard.press('Tab')
  expect(await price.inputValue()).toBe('12 50')
  const code = page.getByPlaceholder(/条形码/).first()
  // The invisible direction marks and the outer blanks go, the blank inside stays.
  expect(await left(code, '\u202d LOT 2026A \u202c')).toBe('LOT 2026A')

  const name = page.getByPlaceholder('输入名称')
  await name.pressSequentially('iPhone 15')
  // After two Backspaces the text ends in a blank. If the pause let that be trimmed, the result
  // would be iPhone16.
  for (const key of ['Backspace', 'Backspace', '1', '6']) {
    await keyboard.press(key)
    await page.waitForTimeout(250) // while he looks at it
  }
  expect(await name.inputValue()).toBe('iPhone 16')
})

test('Enter sends what was typed, whatever a finger touched before', async () => {
  const user = await aUser()
  const { page } = user
  await user.opens('应用', '客户')
  await user.taps('筛选')
  await page.getByPlaceholder('请输入地址').tap()
  // Puts the text in without key presses, so Enter is the first key the page hears.
  await page.keyboard.insertText('菜场')
  const asked = page.waitForRequest(/Custom\/PageQuery/)
  await page.keyboard.press('Enter')
  expect((await asked).postData()).toContain('菜场')

  await user.taps('新增')
  await page.getByRole('switch').first().tap()
  await page.getByRole('button', { name: '保存' }).focus()
  await page.keyboard.press('Enter')
  await user.sees('请填写客户名称')
})

test('Enter held down on 保存 asks the first question, and answers none', async () => {
  const user = await aUser()
  const { keyboard } = user.page
  await user.taps('3.销售')
  await user.taps('选择商品')
  await user.picks('清岚饮用天然水 350ml', { 瓶: 1 })
  await user.taps('已选')
  await user.taps('结算')
  // More than is due, so 保存 has to ask about the change.
  await user.types('实收', 1000)
  await user.page.getByRole('button', { name: '保存', exact: true }).filter({ visible: true }).focus()
  for (let presses = 0; presses < 20; presses++) {
    // Pressed again without being let go, the key repeats as a held one does, for about a second
    // in all.
    await keyboard.down('Enter')
    await user.page.waitForTimeout(50)
  }
  await keyboard.up('Enter')
  // The question can still be answered, so none of the repeats has done it.
  await user.answers(/找零/, '修改')
})
