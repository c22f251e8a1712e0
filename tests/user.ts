import type { Locator, Page } from 'playwright-core'
import { today } from '../service/time'
import { openApp, openTab, searchFor, signIn, type Service } from './app'
import { holdBeforeCamera } from './camera'
import { canBeTapped, swipe, tapQuickly, typeFigure } from './touch'

type Text = string | RegExp

/** A sheet, menu or question that is open; a message that passes by is none. */
const sheet = '.van-popup:visible:not(.van-toast, [class*="leave-active"])'
/** Whatever lies on top, else the whole screen. */
const onTop = (page: Page) => page.locator(`body, ${sheet}`).last()

/** The tap itself is made once. */
async function press(found: Locator): Promise<void> {
  await canBeTapped(found)
  await found.click()
}

/** What somebody reads and does within a part of the screen. */
function within(part: Locator) {
  const page = part.page()
  const seen = (found: Locator) => found.filter({ visible: true }).first()
  /** Just these words; a mark or a link may stand beside them in the same caption. */
  const text = (name: Text) =>
    typeof name === 'string' ? part.locator(`text=${JSON.stringify(name)}`) : part.getByText(name)

  /** Titles of sections are read, not tapped. */
  const named = (name: Text) =>
    seen(
      part.getByRole('button', { name, exact: true }).or(text(name)).and(part.locator(':not(h2)')),
    ).describe(`“${name}”`)
  /** The value that stands beside its caption, or below it. */
  const beside = (caption: Text) => text(caption).filter({ visible: true }).locator('xpath=following::*[1]')
  const field = (name: Text) =>
    seen(
      part
        .getByPlaceholder(name, { exact: true })
        .or(part.getByLabel(name, { exact: true }))
        .or(beside(name).locator('input, textarea')),
    ).describe(`field “${name}”`)

  return {
    async taps(name: Text) {
      await press(named(name))
    },
    /** As thumbs do that are not sure of the first tap. */
    async tapsTwice(name: Text) {
      await named(name).dblclick()
    },
    /** As thumbs do that go on while the page changes under them. */
    async tapsThrice(name: Text) {
      await canBeTapped(named(name))
      const { x, y, width, height } = (await named(name).boundingBox())!
      await tapQuickly(page, 3, x + width / 2 - 16, y + height / 2, 32)
    },
    /** Into the field with this caption, or with this hint in it. */
    async types(name: Text, value: string | number) {
      const into = field(name)
      const isFigure = /decimal|numeric/.test((await into.getAttribute('inputmode')) ?? '')
      await (isFigure ? typeFigure(into, String(value)) : into.fill(String(value)))
    },
    async mayType(name: Text): Promise<boolean> {
      return field(name).isEditable()
    },
    async turns(name: Text) {
      await seen(part.getByRole('switch', { name, exact: true }).or(beside(name).getByRole('switch'))).click()
    },
    /** Waits for texts, wherever they stand. */
    async sees(...texts: Text[]) {
      for (const wanted of texts) await seen(part.getByText(wanted)).waitFor()
    },
    async noLongerSees(gone: Text) {
      await seen(part.getByText(gone)).waitFor({ state: 'hidden' })
    },
    /** What a field or a figure says at the moment. */
    async reads(caption: Text): Promise<string> {
      const value = seen(beside(caption).or(part.getByPlaceholder(caption, { exact: true })))
      const typed = value.locator('xpath=descendant-or-self::*[self::input or self::textarea]')
      return (await typed.count()) ? typed.first().inputValue() : (await value.innerText()).trim()
    },
    /** A figure as a number: "￥1,234.50" is 1234.5. */
    async counts(caption: Text): Promise<number> {
      return Number((await this.reads(caption)).replace('−', '-').replace(/[^\d.-]/g, ''))
    },
    /** What the stepper shows; 0 where it shows none. */
    async countsPieces(): Promise<number> {
      return Number(await part.getByRole('spinbutton').first().inputValue())
    },
    /** As a thumb does that stays where it is. */
    async adds(pieces = 1) {
      const plus = part.locator('.van-stepper__plus').first()
      await canBeTapped(plus)
      const { x, y, width, height } = (await plus.boundingBox())!
      for (let i = 0; i < pieces; i++) await page.touchscreen.tap(x + width / 2, y + height / 2)
    },
    /** Opens the row, menu or button that reads `name`, and takes what it then offers. */
    async chooses(name: Text, choice: Text) {
      await press(named(name))
      await seen(page.locator(sheet).last().getByText(choice)).click()
    },
  }
}

/** Sets a stepper, whose field shows once there is a piece. */
async function setCount(row: Locator, count: number) {
  const field = row.getByRole('spinbutton').first()
  if (!(await field.isVisible())) await row.locator('.van-stepper__plus').first().click()
  await typeFigure(field, String(count))
  await field.blur()
}

/**
 * Somebody with a phone. Journeys say what he does; how a thing is found on the screen stands here alone: by what is
 * read there, so that pages can be drawn anew without changing a journey.
 *
 *   const user = await aUser()
 *   await user.opens('应用', '销售')
 *   await user.taps('新增')
 *   await user.looksUp('客户', '江湾妈妈群')
 *   await user.taps('选择商品')
 *   await user.picks('清岚饮用天然水 350ml', { 箱: 2 })
 *   await user.taps('结算')
 *   await user.types('实收', 100)
 *   await user.saves('保存并出库')
 *
 * He is the owner of the sample company, or whoever has the account `as`; `service` is another one's, for two phones in
 * one company. What he does in one row: `user.at('清岚饮用天然水').taps('批次')`. `ask(user.service)` runs actions beside him.
 */
export async function aUser({
  as,
  service: shared,
  moves,
}: { as?: string; service?: Service; moves?: boolean } = {}) {
  const { page, service } = await openApp(shared, { moves })
  await signIn(page, { ...service.account, ...(as && { loginName: as }) })
  return userOf(page, service)
}

/** Whoever has this page before him; he may still have to sign in. */
export function userOf(page: Page, service: Service) {
  const screen = within(onTop(page))

  /** The card or row around a text; the second one with the same text is at position 1. */
  const row = (text: Text, position = 0) =>
    onTop(page)
      .getByText(text)
      .filter({ visible: true })
      .locator(
        'xpath=ancestor-or-self::*[self::article or self::section or self::label or contains(concat(" ", @class, " "), " row ")][1]',
      )
      .nth(position)
  const at = (text: Text, position?: number) => within(row(text, position))

  /**
   * The browser's history follows the pages a moment later. Back pressed in between would be the app's own way, and a page
   * that is loaded anew would be stopped by it.
   */
  const historyFollows = () =>
    page.waitForFunction(() => {
      const open = document.querySelectorAll('.page-host:not(.page-host--tab)').length
      return history.state?.depth === open + (document.querySelector('.page-host--tab') ? 1 : 0)
    })

  const user = {
    ...screen,
    page,
    service,
    at,

    /** By way of a tab: `opens('应用', '销售')`. */
    async opens(tabName: string, ...names: string[]) {
      await openTab(page, tabName)
      for (const name of names) await user.taps(name)
    },
    async goesBack() {
      await historyFollows()
      await page.goBack()
    },
    /** Types into the search field of the page. */
    async searches(key: string) {
      await searchFor(onTop(page).getByRole('searchbox').filter({ visible: true }).first(), key)
    },
    /** Opens a form's row that leads to a page of its own, and taps the record there: customers, suppliers. */
    async looksUp(name: Text, record: string) {
      await user.taps(name)
      await user.searches(record)
      await onTop(page).getByRole('heading', { name: record }).filter({ visible: true }).first().click()
    },
    /** In a question: reads it, then gives the answer. */
    async answers(question: Text, answer: Text) {
      const dialog = page.getByRole('dialog').filter({ visible: true, hasText: question })
      await dialog.getByText(answer, { exact: true }).last().click()
    },
    /** Takes photos out of the phone's album, which comes so late that the button with this name is tapped twice. */
    async picksPhotos(name: Text, count = 1) {
      const chooser = page.waitForEvent('filechooser')
      await user.tapsTwice(name)
      const photo = { name: 'photo.png', mimeType: 'image/png', buffer: await page.screenshot() }
      await (await chooser).setFiles(Array(count).fill(photo))
    },
    /** In the sheet or question on top. */
    async confirms(name: Text = '确定') {
      await within(page.locator(sheet).last()).taps(name)
    },
    /** To this day last year, by the shop's calendar: a computer abroad may be a year behind on 1 January. */
    async datesBackAYear() {
      await user.taps('业务日期')
      await user.confirms(String(Number(today().slice(0, 4)) - 1))
      await user.confirms()
    },
    /** Saves and waits until the page is done with. */
    async saves(name = '保存') {
      const button = page.getByRole('button', { name, exact: true }).filter({ visible: true })
      await button.click()
      await button.waitFor({ state: 'hidden' })
      // A button that is at work has no name.
      await page.locator('.van-button--loading:visible').waitFor({ state: 'hidden' })
      await historyFollows()
    },

    // ---- goods and lines

    /** What new goods need besides their name. */
    async choosesClassAndUnit(unit: string) {
      for (const name of ['选择分类', '全部商品', '确定', '选择单位', unit]) await user.taps(name)
    },

    /** On a page of goods: so many of one, or so many of each of its units or specifications: `{ 箱: 2, 瓶: 5 }`. */
    async picks(goods: string, count: number | Record<string, number> = 1) {
      await user.searches(goods)
      const card = row(goods)
      await card.waitFor()
      if (typeof count === 'number') return setCount(card, count)
      const specified = card.getByText('选规格')
      const hasMatrix = await specified.isVisible()
      if (hasMatrix) await specified.click()
      for (const [name, each] of Object.entries(count)) {
        const part = hasMatrix ? page.locator('.row:visible') : card.locator('.pick')
        await setCount(part.filter({ has: page.getByText(name, { exact: true }) }).first(), each)
      }
      if (hasMatrix) await user.taps('选好了')
    },
    /** To the cart, where a tap on goods opens them; on the page before, their name stands there, too. */
    async opensCart() {
      await user.taps(/^已选/)
      await user.sees(/^已选.+商品$/)
    },
    /** In a row that has a stepper. */
    async sets(text: Text, count: number) {
      await setCount(row(text), count)
    },
    /** Holds goods before the camera until their text is read, then puts them away. */
    async scans(code: string, seen: Text) {
      holdBeforeCamera(code)
      await user.sees(seen)
      holdBeforeCamera()
    },
    /** Draws a row aside and taps what lies behind it. A busy phone may miss the first swipe. */
    async swipes(text: Text, action: string) {
      const key = row(text).locator('..').getByText(action, { exact: true })
      await swipe(page, row(text))
      if (!(await key.isVisible())) await swipe(page, row(text))
      await key.click()
    },
    /** Serial numbers of a cart's line that leave stock: by their text, or so many. A further line of these goods takes the next ones. */
    async choosesSerials(goods: Text, wanted: string[] | number, position = 0) {
      await at(goods, position).taps(/^[选录]?SN/)
      const offered = page.locator('.choice:visible')
      await offered.first().waitFor()
      if (typeof wanted === 'number')
        for (let i = 0; i < wanted; i++) await offered.nth(position * wanted + i).click()
      else for (const number of wanted) await user.taps(number)
      await user.taps('选好了')
    },
    /** Serial numbers of a cart's line that come in. */
    async entersSerials(goods: Text, numbers: string[], position?: number) {
      await at(goods, position).taps(/^[选录]?SN/)
      await user.taps('手动录入')
      await user.types(/^多SN用逗号/, numbers.join('，'))
      await user.taps('添加')
      await user.taps('确定')
    },
    /** The batch that a cart's line is taken from: by its number, or the first one. */
    async choosesBatch(goods: Text, batch: Text = /可用库存/, position?: number) {
      await at(goods, position).taps('批次')
      await user.confirms(batch)
    },
    /** The batch of a cart's line that comes in, made today unless it has a date. */
    async entersBatch(goods: Text, batch: string, days?: number, position?: number) {
      await at(goods, position).taps('批次')
      await user.types('填写批次', batch)
      if (days) await user.types('填写保质期天数', days)
      await user.taps('生产日期')
      await user.confirms()
      await user.confirms()
    },
  }
  return user
}

export type User = ReturnType<typeof userOf>
