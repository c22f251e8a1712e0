import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { expect, onTestFinished, vi } from 'vitest'
import { openCompany } from '../service/people/newCompany.ts'
import { Database } from '../service/database.ts'
import { createService } from '../service/server.ts'
import { ask, openApp, signIn } from './app'
import { calendar } from './calendar'
import { userOf, type User } from './user'

/** What a person reads in the newest picture code. */
const seen = vi.hoisted(() => ({ digits: '' }))
vi.mock(import('../service/people/pictureCode.ts'), async load => {
  const { pictureOf } = await load()
  return { pictureOf: digits => pictureOf((seen.digits = digits)) }
})

export const password = 'first shop'
export const phone = '13712345678'

/** The built app on a service in this process, where its picture codes can be seen; no company is there yet. */
export async function openHere() {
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
  const account = { loginName: phone, password }
  const { page, service: here } = await openApp({
    address: `http://localhost:${port}`,
    account,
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
  return { page, user: userOf(page, here), service: here, db, answerPicture, readSms }
}

/** Somebody opens a shop by hand on the 2nd of March; `day` turns the leaf, for the service and all `phones`. */
export async function registers() {
  const { day, phones } = calendar()
  const { page, user: owner, service, db, answerPicture, readSms } = await openHere()
  phones.push(owner)
  await day(2)
  await owner.taps('手动注册')
  await owner.types('手机号', phone)
  await answerPicture()
  await owner.sees('短信发送成功')
  await owner.types('短信验证码', readSms())
  await page.getByRole('textbox', { name: '密码' }).fill(password)
  await page.getByRole('checkbox').click()
  await owner.taps('立即注册')
  await owner.taps('建筑建材')
  return { page, owner, service, db, day, phones }
}

/** Goods that are counted by the piece. */
export async function addsGoods(
  owner: User,
  name: string,
  { 批发价, 零售价, 条形码 = '' }: { 批发价: number; 零售价: number; 条形码?: string },
) {
  await owner.opens('商品', '添加商品')
  await owner.types('输入名称', name)
  await owner.taps('选择分类')
  await owner.taps('全部商品')
  await owner.taps('确定')
  await owner.taps('单位')
  await owner.taps('件')
  await owner.types('请输入/扫描条形码', 条形码)
  await owner.types('输入批发价', 批发价)
  await owner.types('输入零售价', 零售价)
  await owner.saves()
  await owner.goesBack()
}

/** On a new bill: its customer or supplier comes for the first time. */
async function addsPartner(owner: User, who: '客户' | '供应商', name: string) {
  await owner.taps(who)
  await owner.taps('新增')
  await owner.types(`填写${who}名称`, name)
  await owner.taps('请选择分类')
  await owner.taps(`全部${who}`)
  await owner.taps('确定')
  await owner.saves()
  await owner.taps(name)
}

/** In the cart of a purchase: what a piece of each costs. */
async function buysAt(owner: User, prices: Record<string, number>) {
  for (const [name, price] of Object.entries(prices)) {
    await owner.taps(name)
    await owner.types('请填写进货单价', price)
    await owner.confirms()
  }
}

/** Goods for 3000 come in on the 3rd, of which so much is paid; on the 5th 老张 takes some for 1150 and pays 500. */
export async function firstTrades({ owner, day }: Awaited<ReturnType<typeof registers>>, paid: number) {
  await day(3)
  await owner.opens('应用', '进货', '新增')
  await addsPartner(owner, '供应商', '红星建材厂')
  await owner.taps('选择商品')
  await owner.picks('水泥', 100)
  await owner.picks('油漆', 20)
  await owner.opensCart()
  await buysAt(owner, { 水泥: 18, 油漆: 60 })
  await owner.taps('结算')
  expect(await owner.counts('应付')).toBe(3000)
  await owner.types('实付', paid)
  await owner.saves('保存并入库')

  await day(5)
  await owner.opens('应用', '销售', '新增')
  await addsPartner(owner, '客户', '老张装修队')
  await owner.taps('选择商品')
  await owner.picks('水泥', 30)
  await owner.picks('油漆', 5)
  await owner.taps('结算')
  expect(await owner.counts('应收')).toBe(1150)
  await owner.types('实收', 500)
  await owner.saves('保存并出库')
}

/** The owner of a company that registered a minute ago, who has just told its trade. */
export async function newOwner() {
  const { page, user: owner, service, db } = await openHere()
  openCompany(db, { phone, password })
  await signIn(page, service.account)
  await owner.taps('其他行业')
  await owner.sees('销售额')
  return { service, owner, main: await ask(service) }
}

/** Ticks what a role may do: `{ 销售: ['查询', '新增'] }`. */
export async function ticks(owner: User, role: string, rights: Record<string, string[]>) {
  await owner.opens('我的', '角色权限', role)
  for (const [entry, acts] of Object.entries(rights))
    for (const act of acts)
      await owner.page
        .getByRole('group', { name: entry, exact: true })
        .getByRole('checkbox', { name: act })
        .click()
  await owner.taps('保存')
  await owner.sees('保存成功！')
  await owner.goesBack()
  await owner.sees('角色权限')
  await owner.goesBack()
}

export async function addsRole(owner: User, role: string, rights: Record<string, string[]>) {
  await owner.opens('我的', '角色权限')
  await owner.taps('新增角色')
  await owner.types('角色名称', role)
  await owner.saves()
  await owner.sees(role)
  await owner.goesBack()
  await ticks(owner, role, rights)
}

/** An account, with everything that is ticked for it. */
export async function hires(owner: User, name: string, ticked: string[], store?: string) {
  await owner.opens('我的', '账号管理')
  await owner.taps('新增')
  if (store) await owner.chooses('门店', store)
  await owner.types('输入员工姓名', name)
  await owner.types('输入账号', name)
  await owner.types('输入密码', password)
  for (const each of ticked) await owner.taps(each)
  await owner.saves()
  await owner.at(name).sees('已启用')
  await owner.goesBack()
}
