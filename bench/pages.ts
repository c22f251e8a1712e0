/*
 * Measures in a real browser how fast the app shows something, with a page of bare Vue and Vant
 * for comparison. First the login page is opened cold and its scripts and styles are weighed.
 * After that two pages stay open, one for each side, and taps and typing are timed inside them
 * under a slowed processor. The steps share the state of these two pages: the login comes before
 * the routes, and the pages opened for one step are left again before the next relies on the
 * stack.
 */
import { gzipSync } from 'node:zlib'
import type { Browser, Page } from 'playwright-core'
import { compare, print, type Result } from './table.ts'

/** Pages whose opening is measured: a title and the address with which the app opens it. */
const routes: [title: string, path: string][] = [
  ['首页', '/pages/home/home/index'],
  ['我的', '/pages/home/my/my'],
  ['选择客户', '/pages/other/SelectCustom'],
  ['商品列表', '/pages/productModule/product/List'],
  ['新增商品', '/pages/productModule/product/Add'],
  ['标签打印', '/pages/productModule/product/SkuList'],
  ['成本价', '/pages/productModule/costPrice/List'],
  ['销售开单', '/pages/saleModule/sale/Add'],
  ['销售历史', '/pages/saleModule/sale/List'],
  ['按日期-销售', '/pages/reportModule/sale/Data'],
  ['按客户-销售', '/pages/reportModule/sale/Custom'],
  ['按商品-销售', '/pages/reportModule/sale/Commodity'],
  ['进销存汇总', '/pages/reportModule/pool/Commodity'],
  ['利润报表', '/pages/reportModule/profit/Profit'],
  ['经营日报', '/pages/reportModule/daily/Daily'],
  ['收款记录', '/pages/financeModule/customReceive/List'],
  ['客户对账单', '/pages/financeModule/customBill/List'],
  ['网店订单', '/pages/orderModule/order/List'],
  ['客户积分', '/pages/marketModule/integral/List'],
  ['销售设置', '/pages/setModule/set/SaleSet'],
  ['小票设置', '/pages/setModule/print/escSetting/SalaEsc'],
]

/**
 * These functions are globals of the opened pages. They are declared for the callbacks that run
 * inside the browser and don't exist in this process.
 */
type Open = (path: string) => unknown
declare const navigateTo: Open, reLaunch: Open, navigateBack: () => void
/**
 * The last entry is the page on top. Its state is written to directly, which spares typing in a
 * hundred sizes or 300 lines.
 */
declare const getCurrentPages: () => {
  state: { documents: Record<string, { lines: object[] }>; product: { specs: object[]; skus: object[] } }
}[]
declare const openCart: () => void

const phone = {
  viewport: { width: 390, height: 844 },
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
}

/** Notes what had to come before the sign-in button, and when it was painted, since the address was opened. */
function noteReady() {
  // Runs inside the page, ahead of its own scripts, so there is no button yet and changes to the
  // document have to be watched.
  const observer = new MutationObserver(() => {
    if (!document.querySelector('.van-button--primary')) return
    observer.disconnect()
    // Taken at the moment the button appears, so files fetched later, for other pages, don't add
    // to the weight.
    const needed = performance.getEntriesByType('resource').map(({ name }) => name)
    // A frame callback runs just before the painting and the timeout set in it runs afterwards, so
    // the time includes the drawing. The other measurements below end in the same way.
    requestAnimationFrame(() =>
      setTimeout(() => Object.assign(window, { ready: [performance.now(), needed] })),
    )
  })
  observer.observe(document, { childList: true, subtree: true })
}

/** Opens an address as for the first time: nothing is cached. */
async function coldStart(browser: Browser, address: string): Promise<{ ready: number; weight: number }> {
  // A new context shares no cache, cookies or storage with earlier ones, which makes each run a
  // first visit.
  const context = await browser.newContext(phone)
  const page = await context.newPage()
  // Must be registered before goto, or the script would miss this page load.
  await page.addInitScript(noteReady)
  await page.goto(address)
  const noted = await page.waitForFunction(() => (window as { ready?: [number, string[]] }).ready)
  const [ready, needed] = (await noted.jsonValue())!
  await context.close()
  // Counts addresses that end in .js or .css; pictures and fonts are not weighed.
  const code = needed.filter(url => /\.(js|css)$/.test(url))
  // Fetches the files again from this process and packs them here, so the weight doesn't depend on
  // whether the server compresses. Files are packed one by one, as they would be sent: packed
  // sizes of 40,960 and 10,240 bytes make 50 KB.
  const files = await Promise.all(code.map(async url => Buffer.from(await (await fetch(url)).arrayBuffer())))
  return { ready, weight: files.reduce((sum, file) => sum + gzipSync(file).length, 0) / 1024 }
}

/** A page on a slow phone, after the app has fetched all its parts. */
async function slowPhone(browser: Browser, address: string): Promise<Page> {
  const page = await (await browser.newContext(phone)).newPage()
  await page.goto(address)
  // Waits until the network is quiet, so that late downloads don't fall into the first
  // measurement.
  await page.waitForLoadState('networkidle')
  return page
}

/** Runs something in the page while the processor is four times slower; answers the milliseconds it took. */
async function slowly<T>(page: Page, run: (given: T) => Promise<number>, given: T): Promise<number> {
  // The slowdown is set through Chromium's debugging protocol, so this won't work with another
  // browser engine.
  const slow = await page.context().newCDPSession(page)
  await slow.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  // The function is sent to the page as text. It can't see variables of this file, so what it
  // needs has to come through given.
  const time = await page.evaluate(run as never, given)
  await slow.detach()
  return time as number
}

/** From the tap to the first picture of the new page. */
async function opening(page: Page, path: string): Promise<number> {
  const time = await slowly(
    page,
    async path => {
      const isTab = path.startsWith('/pages/home/')
      // The clock runs inside the page, so the way between this process and the browser isn't
      // counted.
      const start = performance.now()
      // A tab that is kept would open at once.
      await (isTab ? reLaunch : navigateTo)(path)
      await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
      return performance.now() - start
    },
    path,
  )
  // Goes back after the time is taken, so that the next run opens the page anew and not on top of
  // itself.
  await page.evaluate(() => navigateBack())
  await page.waitForTimeout(400) // the pages come to rest
  return time
}

/** From a typed letter to the picture of what was found. */
const searching = (page: Page, word: string) =>
  slowly(
    page,
    async word => {
      // Pages lie on top of each other in the document, so the last search field belongs to the
      // page on top. The same holds for .page-host below.
      const field = [...document.querySelectorAll<HTMLInputElement>('[type=search]')].at(-1)!
      const first = () => [...document.querySelectorAll('.page-host')].at(-1)!.querySelector('.row h3')
      // Keeps the element and not its text: the search counts as done when another element is in
      // first place.
      const before = first()
      const start = performance.now()
      field.value = word
      // Setting value from a script fires no event, so the app would not notice the new word
      // without this.
      field.dispatchEvent(new Event('input'))
      // Looks once for each painted frame. While the list is empty first() gives null and the
      // waiting goes on, so a word that finds nothing would never end it.
      do await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
      while (!first() || first() === before)
      return performance.now() - start
    },
    word,
  )

/** From the tap on a line's plus to the picture of the new sums. */
const step = (page: Page) =>
  slowly(
    page,
    async selector => {
      // Covered pages may hold steppers as well, so the first visible one is taken.
      const plus = [...document.querySelectorAll<HTMLElement>(selector)].find(button =>
        button.checkVisibility(),
      )!
      const start = performance.now()
      plus.click()
      await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
      return performance.now() - start
    },
    '.van-stepper__plus',
  )

/** New goods that come in a hundred sizes. */
const enterHundredSkus = (page: Page) =>
  page.evaluate(async () => {
    await navigateTo('/pages/productModule/product/Add')
    const { product } = getCurrentPages().at(-1)!.state
    product.specs = [{ specId: 'size', specName: '尺码', values: [] }]
    // The SKU with which the page starts serves as a pattern, so the hundred have every field it
    // has.
    const [sku] = product.skus
    product.skus = Array.from({ length: 100 }, (_, i) => ({
      ...sku,
      skuId: String(i),
      specification: `${i}码`,
      salePrice: '59.00',
      pfPrice: '39.20',
      lowerPrice: '30.95',
      buyPrice: '26.00',
    }))
  })

/** A sale of 300 lines with its cart open, every line drawn. */
async function openSaleCart(page: Page): Promise<void> {
  await page.evaluate(async () => {
    await navigateTo('/pages/saleModule/sale/Add')
    // Gives the sale time to set up its document before the lines are replaced.
    await new Promise(resolve => setTimeout(resolve, 500))
    const [doc] = Object.values(getCurrentPages().at(-1)!.state.documents)
    doc!.lines = Array.from({ length: 300 }, (_, row) => ({
      id: String(row),
      productId: 'p',
      productName: `第${row}行商品`,
      productCode: 'SP',
      skuId: `s${row}`,
      unitId: 'u',
      unitName: '个',
      ratio: 1,
      count: 1,
      price: 12.5,
      salePrice: 12.5,
      avalidCount: 9999,
      taxRate: 0,
      giftFlag: 0,
      isExpiry: 0,
      isSerial: 0,
      remark: '',
    }))
    await navigateTo('/pages/other/sale/SaleCart')
    // Drawing 300 lines takes a while; without this wait the first steps would be measured while
    // the cart is still being built.
    while (document.querySelectorAll('.page-main article.line').length < 300)
      await new Promise(resolve => setTimeout(resolve, 20))
  })
}

interface Account {
  loginName: string
  password: string
}

export async function pages(
  browser: Browser,
  app: string,
  bare: string,
  account: Account,
  saleId: string,
): Promise<void> {
  // Filled in as a side effect of start. Each run overwrites its own side, so the weights printed
  // are those of the last run.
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

  // The app's phone is number 0 and the bare one number 1 from here on. Just the first has to sign
  // in.
  const phones = [await slowPhone(browser, app), await slowPhone(browser, bare)] as const
  await phones[0].getByPlaceholder('手机号或子账号').fill(account.loginName)
  await phones[0].getByPlaceholder('区分大小写').fill(account.password)
  await phones[0].getByRole('button', { name: '登录' }).click()
  await phones[0].getByRole('tab', { name: '首页' }).waitFor()
  await phones[0].waitForLoadState('networkidle')
  const results: Result[] = []
  const measure = async (what: string, path: string) => {
    const times = await compare(
      7,
      () => opening(phones[0], path),
      () => opening(phones[1], path),
    )
    results.push({ what, unit: 'ms', ...times, goal: { most: 100 } })
  }
  // One after the other, since both phones share the processor and pages opened together would
  // slow each other down.
  for (const [what, path] of routes) await measure(what, path)
  await measure('销售单详情', `/pages/saleModule/sale/Detail?saleId=${saleId}`)
  // Leaves the page with the hundred SKUs open, because the page measured next is opened over it
  // and shows them.
  await enterHundredSkus(phones[0])
  await measure('100 个子商品', '/pages/productModule/product/SpecificationsSkuList')
  // Starts a new stack of pages, which removes the product form that was left open.
  await phones[0].evaluate(() => reLaunch('/pages/home/product/product'))
  print('打开页面到首次绘制，处理器慢 4 倍（对照：15 行的空列表）', results)

  await phones[0].evaluate(() => navigateTo('/pages/productModule/product/List'))
  await phones[0].locator('.page-host:visible .row h3').first().waitFor()
  // The words take turns, 茶 then 水, because the same word twice would bring no new result to wait
  // for.
  let turn = 0
  const found = await compare(
    9,
    () => searching(phones[0], turn++ % 2 ? '水' : '茶'),
    () => opening(phones[1], ''),
  )
  print('在 2 万种商品里搜索，处理器慢 4 倍（对照：15 行的空列表）', [
    { what: '看到找到的商品', unit: 'ms', ...found, goal: { most: 100 } },
  ])
  // Leaves the product list, so the sale is opened from where the search began.
  await phones[0].evaluate(() => navigateBack())

  await openSaleCart(phones[0])
  await phones[1].evaluate(() => openCart())
  const steps = await compare(
    15,
    () => step(phones[0]),
    () => step(phones[1]),
  )
  print('300 行的购物车加一件，处理器慢 4 倍（对照：300 个步进器）', [
    { what: '看到新的合计', unit: 'ms', ...steps, goal: { most: 50 } },
  ])
}
