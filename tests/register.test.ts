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
import { openApp, signIn, tab } from './app'

/** What a person reads in the newest picture code. */
const seen = vi.hoisted(() => ({ digits: '' }))
vi.mock(import('../service/people/pictureCode.ts'), async load => {
  const { pictureOf } = await load()
  return { pictureOf: digits => pictureOf((seen.digits = digits)) }
})

const phone = '13712345678'

/** The built app on a service in this process, where its picture codes can be seen; no company is there yet. */
async function openHere() {
  vi.spyOn(console, 'log').mockReturnValue() // tells of each text message
  const folder = mkdtempSync(join(tmpdir(), 'karvo-'))
  const db = new Database(join(folder, 'karvo.db'))
  const service = createService(db, folder)
  service.use('*', serveStatic({ root: 'dist' }))
  const server = serve({ fetch: service.fetch, port: 0 })
  await new Promise(resolve => server.once('listening', resolve))
  const { port } = server.address() as { port: number }
  onTestFinished(() => {
    server.close()
    db.close()
    rmSync(folder, { recursive: true })
  })
  const { page } = await openApp({
    address: `http://localhost:${port}`,
    account: { loginName: phone, password: '' },
    folder,
    stop: async () => {},
  })
  /** Asks for the text message with an answer to a fresh picture. */
  const answerPicture = async (answer = (digits: string) => digits) => {
    await page.getByRole('button', { name: '获取验证码' }).first().click()
    await Promise.all([page.waitForResponse(/GetImageCheckCode/), page.getByText('换一张').click()])
    await page.getByPlaceholder('填写下图中的数字').fill(answer(seen.digits))
    await page.locator('.van-dialog__confirm').click()
  }
  const readSms = () => readFileSync(join(folder, 'sms-outbox.txt'), 'utf8').match(/验证码(\d+)/)![1]!
  return { page, db, answerPicture, readSms }
}

const shortcuts = (page: Page) => page.locator('.menu:visible').first().locator('a')

test('a shop registers, names its trade, and orders its shortcuts by hand', async () => {
  const { page, answerPicture, readSms } = await openHere()
  await page.getByText('手动注册').click()
  await page.getByPlaceholder('手机号', { exact: true }).fill(phone)
  await answerPicture(digits => String((Number(digits) + 1) % 10_000).padStart(4, '0'))
  await page.getByText('图片验证码错误').waitFor()
  await answerPicture()
  await page.getByText('短信发送成功').waitFor()
  await page.getByPlaceholder('短信验证码').fill(readSms())
  await page.getByRole('textbox', { name: '密码' }).fill('first shop')
  await page.getByRole('button', { name: '立即注册' }).click()
  await page.getByText('请勾选‘已阅读并同意’后继续').waitFor()
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '立即注册' }).click()

  await page.getByRole('button', { name: '建筑建材' }).click()
  await tab(page, '首页').waitFor()
  await page.getByRole('button', { name: '编辑' }).click()
  await page.getByText('设置快捷键').waitFor()
  await page.getByRole('button', { name: '编辑' }).click()
  await shortcuts(page)
    .filter({ hasText: '零售开单' })
    .dragTo(shortcuts(page).filter({ hasText: '进货' }))
  await page.getByRole('button', { name: '删除预售' }).click()
  await page.getByRole('button', { name: '完成' }).click()
  await page.getByText('配置成功').waitFor()
  await page.goBack()
  await expect
    .poll(() => shortcuts(page).allInnerTexts())
    .toEqual(['销售', '进货', '零售开单', '查库存', '预购', '客户对账', '收款', '付款'])
})

test('a forgotten password is replaced with the help of the phone', async () => {
  const { page, db, answerPicture, readSms } = await openHere()
  createCompany(db, { phone, password: 'forgotten' })
  await page.getByText('找回密码').click()
  await page.getByPlaceholder('手机号', { exact: true }).fill(phone)
  await answerPicture()
  await page.getByText('短信发送成功').waitFor()
  await page.getByPlaceholder('验证码').fill(readSms())
  const [password, again] = await page.getByPlaceholder('新密码').all()
  await password!.fill('remembered')
  await again!.fill('remembred')
  await page.getByRole('button', { name: '确定提交' }).click()
  await page.getByText('两次输入的密码不一致').waitFor()
  await again!.fill('remembered')
  await page.getByRole('button', { name: '确定提交' }).click()
  await page.getByText('找回密码成功').waitFor()
  await signIn(page, { loginName: phone, password: 'remembered' })
})
