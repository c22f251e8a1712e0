import { gzipSync } from 'node:zlib'
import type { Browser, Page } from 'playwright-core'
import { compare, print, type Result } from './table.ts'

/** Pages whose opening is measured: a title and the address with which the app opens it. */
const routes: [title: string, path: string][] = [
  ['首页', '/pages/home/home/index'],
  ['我的', '/pages/home/my/my'],
  ['选择客户', '/pages/other/SelectCustom'],
]

type Open = (path: string) => unknown
declare const navigateTo: Open, reLaunch: Open, navigateBack: () => void

const phone = { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true, locale: 'zh-CN' }

/** Notes when the sign-in button was painted, in milliseconds since the address was opened. */
function noteReady() {
  const observer = new MutationObserver(() => {
    if (!document.querySelector('.van-button--primary')) return
    observer.disconnect()
    requestAnimationFrame(() => setTimeout(() => Object.assign(window, { readyAt: performance.now() })))
  })
  observer.observe(document, { childList: true, subtree: true })
}

/** Opens an address as for the first time: nothing is cached. */
async function coldStart(browser: Browser, address: string): Promise<{ ready: number; weight: number }> {
  const context = await browser.newContext(phone)
  const page = await context.newPage()
  const code = new Set<string>()
  page.on('response', reply => /\.(js|css)$/.test(reply.url()) && code.add(reply.url()))
  await page.addInitScript(noteReady)
  await page.goto(address)
  const ready = await (await page.waitForFunction(() => (window as { readyAt?: number }).readyAt)).jsonValue()
  const needed = [...code]
  await context.close()
  const files = await Promise.all(
    needed.map(async url => Buffer.from(await (await fetch(url)).arrayBuffer())),
  )
  return { ready: ready!, weight: files.reduce((sum, file) => sum + gzipSync(file).length, 0) / 1024 }
}

/** A page on a slow phone, after the app has fetched all its parts. */
async function slowPhone(browser: Browser, address: string): Promise<Page> {
  const page = await (await browser.newContext(phone)).newPage()
  await page.goto(address)
  await page.waitForLoadState('networkidle')
  return page
}

/** From the tap to the first picture of the new page. */
async function opening(page: Page, path: string): Promise<number> {
  const slow = await page.context().newCDPSession(page)
  await slow.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const time = await page.evaluate(async path => {
    const isTab = path.startsWith('/pages/home/')
    const start = performance.now()
    // A tab that is kept would open at once.
    await (isTab ? reLaunch : navigateTo)(path)
    await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
    return performance.now() - start
  }, path)
  await slow.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  await page.evaluate(() => navigateBack())
  await page.waitForTimeout(100)
  return time
}

interface Account {
  loginName: string
  password: string
}

export async function pages(browser: Browser, app: string, bare: string, account: Account): Promise<void> {
  let weight = { ours: 0, bare: 0 }
  const start = async (address: string, side: 'ours' | 'bare') => {
    const { ready, weight: kilobytes } = await coldStart(browser, address)
    weight = { ...weight, [side]: kilobytes }
    return ready
  }
  const ready = await compare(
    9,
    () => start(app, 'ours'),
    () => start(bare, 'bare'),
  )
  print('登录页，首次打开（对照：只有 Vue 和 Vant 的页面）', [
    { what: '可以登录', unit: 'ms', ...ready, goal: { times: 1.5 } },
    { what: '脚本和样式，压缩后', unit: 'KB', ...weight, goal: { most: 150 } },
  ])

  const phones = [await slowPhone(browser, app), await slowPhone(browser, bare)] as const
  await phones[0].getByPlaceholder('手机号或子账号').fill(account.loginName)
  await phones[0].getByPlaceholder('区分大小写').fill(account.password)
  await phones[0].getByRole('button', { name: '登录' }).click()
  await phones[0].getByRole('tab', { name: '首页' }).waitFor()
  await phones[0].waitForLoadState('networkidle')
  const results: Result[] = []
  for (const [what, path] of routes) {
    const times = await compare(
      7,
      () => opening(phones[0], path),
      () => opening(phones[1], path),
    )
    results.push({ what, unit: 'ms', ...times, goal: { most: 100 } })
  }
  print('打开页面到首次绘制，处理器慢 4 倍（对照：15 行的空列表）', results)
}
