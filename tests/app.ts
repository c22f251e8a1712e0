import { spawn } from 'node:child_process'
import { cpSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Browser, type Locator, type Page } from 'playwright-core'
import { afterAll, expect, inject, onTestFinished } from 'vitest'
import type { ReplyEnvelope } from '@/common/request/request'
import { Database } from '../service/database.ts'
import { checkBooks } from '../service/books.ts'
import { browser as found } from './browser'
import { cameraSwitches } from './camera'
import { tapField } from './touch'

const phone = { width: 390, height: 844 }

export interface Service {
  address: string
  account: { loginName: string; password: string }
  folder: string
  stop(signal?: NodeJS.Signals): Promise<void>
}

/** A data folder for this test alone, with the sample company in it. */
function sampleFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'karvo-'))
  cpSync(inject('sample'), folder, { recursive: true })
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}

/**
 * The built app with its service, until the journey ends. A folder can be served again, at the same address too.
 */
export async function startService(folder = sampleFolder(), port = '0'): Promise<Service> {
  const service = spawn(process.execPath, ['service/main.ts'], {
    env: { ...process.env, PORT: port, DATA_DIR: folder, PROCESSES: '1' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const ended = new Promise<void>(resolve => service.once('exit', () => resolve()))
  let told = ''
  const address = await new Promise<string>((resolve, reject) => {
    service.once('exit', () => reject(new Error(`The service did not start: ${told}`)))
    service.stdout.on('data', text => {
      told += text
      if (/^密码 /m.test(told)) resolve(told.match(/^http:\S+(?=\/$)/m)![0])
    })
  })
  const loginName = told.match(/^账号 (.+)$/m)![1]!
  const password = readFileSync(join(folder, 'sample-password.txt'), 'utf8')
  const stop = async (signal?: NodeJS.Signals) => {
    service.kill(signal)
    await ended
    booksAddUp(folder)
  }
  onTestFinished(() => stop())
  return { address, account: { loginName, password }, folder, stop }
}

/** Whatever a journey did, the company's books are right when it ends. */
function booksAddUp(folder: string): void {
  const db = new Database(join(folder, 'karvo.db'))
  const wrong = checkBooks(db)
  db.close()
  expect(wrong).toEqual([])
}

let browser: Promise<Browser> | undefined
afterAll(async () => (await browser)?.close())

/**
 * A phone's screen in a browser of its own, on a service of its own unless one is given. Pages change at once there,
 * unless the journey is about how they move.
 */
export async function openApp(
  service?: Service,
  { moves = false } = {},
): Promise<{ page: Page; service: Service }> {
  service ??= await startService()
  browser ??= chromium.launch({ ...found(), args: cameraSwitches })
  const context = await (
    await browser
  ).newContext({
    viewport: phone,
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    reducedMotion: moves ? 'no-preference' : 'reduce',
  })
  const page = await context.newPage()
  // Sooner than the test itself gives up, so that the failure names the step.
  page.setDefaultTimeout(20_000)
  onTestFinished(async ({ task }) => {
    if (task.result?.state === 'fail') await keepPicture(page, task.id)
    await context.close()
  })
  await page.goto(service.address)
  return { page, service }
}

/** What the user of a failed journey saw last. */
async function keepPicture(page: Page, name: string): Promise<void> {
  const path = join(tmpdir(), `karvo-failed-${name}.png`)
  await page.screenshot({ path }).then(
    () => console.info(`What was seen last: ${path}`),
    () => undefined,
  )
}

/** Signs in by hand and waits for the home tab. */
export async function signIn(page: Page, { loginName, password }: Service['account']): Promise<void> {
  await page.getByPlaceholder('手机号或子账号').fill(loginName)
  await page.getByPlaceholder('区分大小写').fill(password)
  await page.getByRole('button', { name: '登录' }).click()
  // A new shop is asked for its trade first.
  await tab(page, '首页').or(page.getByText('选择行业')).first().waitFor()
}

export const tab = (page: Page, name: string) => page.getByRole('tab', { name })

/** Each tab brings its own bar, so that a tap that comes too soon would go for the last one's. */
export async function openTab(page: Page, name: string): Promise<void> {
  await tab(page, name).click()
  await page.getByRole('tab', { name, selected: true }).waitFor()
}

/** Types what a list is to look for, and waits for its answer: rows of before would go from under a tap. */
export async function searchFor(field: Locator, key: string) {
  const asked = field.page().waitForRequest(/\/api\//)
  // A page that opens meanwhile has a field of its own.
  await expect
    .poll(async () => {
      await tapField(field)
      await (key ? field.page().keyboard.insertText(key) : field.press('Backspace'))
      return field.inputValue()
    })
    .toBe(key)
  await (await asked).response()
}

/** The service does once what it is asked for, and the phone never hears of it. */
export const losesAnswer = (page: Page, path: RegExp) =>
  page.route(path, route => route.fetch().then(() => route.abort()), { times: 1 })

/** Runs actions of a service as its main account, beside the app. */
export async function ask({ address, account }: Service) {
  let token = ''
  const run = async <T>(path: string, body: object = {}): Promise<T> => {
    const reply = await fetch(`${address}/api/api/${path}`, {
      method: 'POST',
      body: JSON.stringify(body),
      headers: { token },
    })
    const answer = (await reply.json()) as ReplyEnvelope<T>
    if (!answer.invStaus) throw new Error(`${path}: ${answer.invMessage}`)
    return answer.returnData
  }
  const session = { loginName: account.loginName, passWord: account.password }
  token = (await run<{ token: string }>('Login/Login', session)).token
  return run
}
