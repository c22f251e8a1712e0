/*
 * Takes people through registration, the first day of a shop, the shortcuts on the home tab and a
 * forgotten password, beginning with a service that has no company. openHere() runs that service
 * inside the test process, because the tests must know the digits in its pictures, which a mock
 * records, and read its text messages from a file. The database is within reach as well: two tests
 * create their company in it directly, and the first has its books checked at the end.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createCompany } from '../service/company/newCompany.ts'
import { Database } from '../service/database.ts'
import { createService } from '../service/server.ts'
import { checkBooks } from '../service/ledger/check.ts'
import { openApp, signIn } from './app'
import { userOf } from './user'

/** What a person reads in the newest picture code. */
const seen = vi.hoisted(() => ({ digits: '' }))
// Vitest moves this call above the imports, and seen comes from vi.hoisted so that it exists by
// then. The real picture is still drawn; the wrapper merely notes the digits on their way in.
vi.mock(import('../service/people/pictureCode.ts'), async load => {
  const { pictureOf } = await load()
  return { pictureOf: digits => pictureOf((seen.digits = digits)) }
})

const phone = '13712345678'

/** The built app on a service in this process, where its picture codes can be seen; no company is there yet. */
async function openHere() {
  vi.spyOn(console, 'log').mockReturnValue() // tells of each text message
  // A folder of its own gives each test an empty database and an empty outbox.
  const folder = mkdtempSync(join(tmpdir(), 'karvo-'))
  const db = new Database(join(folder, 'karvo.db'))
  const service = createService(db, folder)
  // Serves the app from dist, relative to the working directory, so it has to be built before
  // these tests run.
  service.use('*', serveStatic({ root: 'dist' }))
  // Port 0 lets the system choose a free port. The number is known only once the server listens,
  // hence the wait before address() is read.
  const server = serve({ fetch: service.fetch, port: 0 })
  await new Promise(resolve => server.once('listening', resolve))
  const { port } = server.address() as { port: number }
  // The database is closed before the folder that holds its file is deleted.
  onTestFinished(() => {
    server.close()
    db.close()
    rmSync(folder, { recursive: true })
  })
  const account = { loginName: phone, password: 'first shop' }
  const { page, service: here } = await openApp({
    ...{ address: `http://localhost:${port}`, account, folder },
    // There is nothing to stop here, as the hook above does the clearing up.
    stop: async () => {},
  })
  /** Asks for the text message with an answer to a fresh picture. */
  const answerPicture = async (answer = (digits: string) => digits) => {
    await page.getByRole('button', { name: '获取验证码' }).first().click()
    // Waiting begins before the click, so that a quick reply is not missed. After it, seen.digits
    // belongs to the picture on the screen, and not to the one with which the dialog opened.
    await Promise.all([page.waitForResponse(/GetImageCheckCode/), page.getByText('换一张').click()])
    await page.getByPlaceholder('填写下图中的数字').fill(answer(seen.digits))
    await page.locator('.van-dialog__confirm').click()
  }
  // Finds the first code in the outbox, so it suits a test that asks for one message. Call it
  // after the app has reported the message as sent; without a code it throws.
  const readSms = () => readFileSync(join(folder, 'sms-outbox.txt'), 'utf8').match(/验证码(\d+)/)![1]!
  return { page, user: userOf(page, here), db, answerPicture, readSms }
}

/**
 * A locator looks at the page anew at each use, so it follows the shortcuts as they are moved and
 * deleted.
 */
const shortcuts = (page: Page) => page.locator('.menu:visible').first().locator('a')

test('a shop registers and sells on its first day, by the four steps of the guide', async () => {
  const { page, user, db, answerPicture, readSms } = await openHere()
  await user.taps('手动注册')
  await user.types('手机号', phone)
  // A wrong answer that still has four digits: 0099 becomes 0100, and 9999 becomes 0000.
  await answerPicture(digits => String((Number(digits) + 1) % 10_000).padStart(4, '0'))
  await user.sees('图片验证码错误')
  await answerPicture()
  await user.sees('短信发送成功')
  await user.types('短信验证码', readSms())
  await page.getByRole('textbox', { name: '密码' }).fill('first shop')
  await user.taps('立即注册')
  await user.sees('请勾选‘已阅读并同意’后继续')
  await page.getByRole('checkbox').click()
  await user.taps('立即注册')
  await user.taps('建筑建材')

  await user.taps('1.录商品')
  await user.types('输入名称', '水泥')
  await user.taps('选择分类')
  await user.taps('全部商品')
  await user.taps('确定')
  await user.taps('单位')
  await user.taps('件')
  await user.types('输入批发价', 25)
  await user.saves()
  await user.goesBack()

  // Stops at the checkout, because the two calls go on differently: the first meets the question
  // about missing stock, the second is paid and saved.
  const sells = async () => {
    await user.opens('首页', '3.销售')
    await user.taps('选择商品')
    await user.picks('水泥', 3)
    await user.taps('结算')
  }
  await sells()
  await user.answers('还没有商品入库', '去入库')
  await user.taps('选择商品')
  await user.picks('水泥', 100)
  await user.taps('选好了')
  await user.saves()
  await user.goesBack()

  await user.opens('我的', '填写公司名称', '编辑')
  await user.types('公司名称', '江边建材')
  await user.taps('保存')
  await user.sees('江边建材')
  await user.goesBack()
  await user.opens('应用', '账户', '新增账户')
  await user.types('账号', '002')
  await user.types('账户名', '微信收款')
  await user.types('期初余额', 500)
  await user.taps('保存')
  await user.sees('微信收款')
  await user.goesBack()

  await sells()
  await user.chooses('结算账户', '微信收款')
  await user.taps('代入应收')
  await user.saves('保存并出库')
  await user.goesBack()
  await user.opens('应用', '账户')
  // The opening balance of 500 and three bags at 25 make 575; the report below shows the 75 alone.
  await user.at('微信收款').sees('575.00')
  await user.goesBack()
  await user.opens('首页', '4.查报表')
  await user.sees('75.00')
  expect(checkBooks(db)).toEqual([])
})

test('the owner orders the shortcuts by hand, and finds the way back after he took all of them away', async () => {
  const { page, user, db } = await openHere()
  // Written straight into the database that the running service uses, which spares this test the
  // registration.
  createCompany(db, { phone, password: 'first shop' })
  await signIn(page, { loginName: phone, password: 'first shop' })
  await user.taps('其他行业')
  await user.taps('编辑')
  await user.sees('设置快捷键')
  await user.taps('编辑')
  await shortcuts(page)
    .filter({ hasText: '零售开单' })
    .dragTo(shortcuts(page).filter({ hasText: '进货' }))
  await user.taps('删除预售')
  await user.taps('完成')
  await user.sees('配置成功')
  await user.goesBack()
  // 零售开单 was dropped on 进货 and now stands behind it, and 预售 is gone. The order is compared too,
  // and polled because the home tab may still be redrawing.
  const chosen = ['销售', '进货', '零售开单', '查库存', '预购', '客户对账', '收款', '付款']
  await expect.poll(() => shortcuts(page).allInnerTexts()).toEqual(chosen)

  await user.taps('编辑')
  await user.sees('设置快捷键')
  await user.taps('编辑')
  for (const name of chosen) await user.taps(`删除${name}`)
  await user.taps('完成')
  await user.sees('配置成功')
  await user.goesBack()
  // With no shortcut left, 编辑 must still be there and lead to the settings.
  await user.taps('编辑')
  await user.sees('设置快捷键')
})

test('a forgotten password is replaced with the help of the phone', async () => {
  const { page, db, answerPicture, readSms } = await openHere()
  createCompany(db, { phone, password: 'forgotten' })
  await page.getByText('找回密码').click()
  // Without exact, a longer placeholder that contains these words would match as well.
  await page.getByPlaceholder('手机号', { exact: true }).fill(phone)
  await answerPicture()
  await page.getByText('短信发送成功').waitFor()
  await page.getByPlaceholder('验证码').fill(readSms())
  // The placeholder matches both password fields, in the order of the page. all() does not wait,
  // so the form has to be on the screen already.
  const [password, again] = await page.getByPlaceholder('新密码').all()
  await password!.fill('remembered')
  // The missing letter is intended: the two entries must differ for the warning to appear.
  await again!.fill('remembred')
  await page.getByRole('button', { name: '确定提交' }).click()
  await page.getByText('两次输入的密码不一致').waitFor()
  await again!.fill('remembered')
  await page.getByRole('button', { name: '确定提交' }).click()
  await page.getByText('找回密码成功').waitFor()
  await signIn(page, { loginName: phone, password: 'remembered' })
})
