/*
 * Walks through the ways into and out of an account: password, sub-account, two tabs at once, a
 * stopped account, and registration by the phone's own number. Changes made by the main account go
 * straight to the service through ask, while the page under test must notice them by itself. What
 * is on the screen afterwards shows which account is in, since the gross margin figure appears for
 * the main account and not for the seller.
 */
import { createHmac } from 'node:crypto'
import { expect, test, vi } from 'vitest'
import { ask, openApp, signIn, tab } from './app'
import { onAndroid } from './phone'

const seller = '13800000002'

test('a wrong password is told, the right one leads to the tabs, and a reload stays there', async () => {
  const { page, service } = await openApp()
  await page.getByPlaceholder('手机号或子账号').fill(service.account.loginName)
  await page.getByPlaceholder('区分大小写').fill('wrong')
  await page.keyboard.press('Enter')
  await page.getByText('账号或密码错误').waitFor()

  await signIn(page, service.account)
  await page.reload()
  await tab(page, '首页').waitFor()
  expect(await page.getByRole('tab').count()).toBe(5)

  // Once the company asks for the agreement, nobody gets in without it.
  await page.route('**/cloud/appConfig', route => route.fulfill({ json: { isAppConFigAgreement: true } }))
  await tab(page, '我的').click()
  await page.getByText('切换账号').click()
  await page.getByPlaceholder('手机号或子账号').fill(service.account.loginName)
  await page.getByPlaceholder('区分大小写').fill(service.account.password)
  await page.getByRole('button', { name: '登录' }).click()
  // The first attempt is held back with a hint, and the same button works once the box is ticked.
  await page.getByText('请勾选，已阅读并同意').waitFor()
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '登录' }).click()
  await tab(page, '首页').waitFor()
})

test('a sub-account sees less than the main account, and signing out forgets its password', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
  // Purchases and margin are seen here first, so that their absence for the seller further down
  // means something.
  await page.getByText('进货', { exact: true }).waitFor()
  await page.getByText('毛利率').waitFor()
  await tab(page, '我的').click()
  await page.getByText('账号管理').waitFor()
  await page.getByText('切换账号').click()

  await signIn(page, { ...service.account, loginName: seller })
  // Counting does not wait, and on a page still empty each count would be 0. The seller's own home
  // page must be there first.
  await page.getByText('零售开单').waitFor()
  for (const hidden of ['进货', '毛利率', '新手向导', '编辑'])
    expect(await page.getByText(hidden, { exact: true }).count(), hidden).toBe(0)
  await tab(page, '我的').click()
  await page.getByText(seller).waitFor()
  expect(await page.getByText(/账号管理|系统重置/).count()).toBe(0)

  await page.getByText('切换账号').click()
  await page.getByText('本机号一键注册/试用').waitFor()
  await page.reload()
  await page.getByText('本机号一键注册/试用').waitFor()
  // A password or name filled in late, after some reply, would be missed if the field were read at
  // once.
  await page.waitForLoadState('networkidle')
  expect(await page.getByPlaceholder('手机号或子账号').inputValue()).toBe('')
})

test('two tabs have a session each; a new password ends the other one and says so', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
  // Pages of one context share cookies and local storage, so the second tab begins signed in as
  // the main account. Changing the account there must not reach the first tab, even after both are
  // reloaded.
  const second = await page.context().newPage()
  await second.goto(service.address)
  await tab(second, '我的').click()
  await second.getByText('切换账号').click()
  await signIn(second, { ...service.account, loginName: seller })
  await page.reload()
  await page.getByText('毛利率').waitFor()
  await second.reload()
  await second.getByText('零售开单').waitFor()
  expect(await second.getByText('毛利率').count()).toBe(0)

  const main = await ask(service)
  const { list } = await main<{ list: { userId: string; loginName: string }[] }>('User/PageQuery')
  const { userId } = list.find(user => user.loginName === seller)!
  await main('User/Update', { userId, userName: '小李', loginName: seller, loginPassword: 'new' })
  // The tab learns of the new password with the next thing its user does.
  await tab(second, '我的').click()
  await second.getByText('密码已修改').waitFor()
})

test('an account that is stopped finds itself on the sign-in page, with the reason', async () => {
  const { page, service } = await openApp()
  await signIn(page, { ...service.account, loginName: seller })
  // On a slow phone the home tab is still asking for its figures: it hears no earlier than his tap.
  const tapped = Promise.withResolvers<void>()
  // Every call of this page waits for the promise, but those made through ask do not pass through
  // the page, so the account can be stopped in the meantime. Once released, the waiting calls and
  // those of the tap meet a stopped account together.
  await page.route(/\/api\//, route => tapped.promise.then(() => route.continue()))
  const main = await ask(service)
  const { list } = await main<{ list: { userId: string; loginName: string }[] }>('User/PageQuery')
  await main('User/Lock', { userId: list.find(user => user.loginName === seller)!.userId })

  await tab(page, '我的').click()
  tapped.resolve()
  await page.getByText('账号已停用').waitFor()
  await page.getByPlaceholder('手机号或子账号').waitFor()
  // The same page must take another account afterwards.
  await signIn(page, service.account)
  await page.getByText('毛利率').waitFor()
})

test('one tap opens a company for the phone’s number, whose first password is then replaced', async () => {
  // The key is in the environment just while openApp runs, so it has to be picked up by then. The
  // test signs with the same key further down.
  vi.stubEnv('NUMBER_SERVICE_KEY', 'shared')
  const { page } = await openApp()
  vi.unstubAllEnvs()
  // The token carries the number and a time one minute ahead. Its signature also covers the
  // openId, which travels beside the token, so a token with another openId would not match.
  const words = `13700000000.${Date.now() + 60_000}`
  const signature = createHmac('sha256', 'shared').update(`${words}.open`).digest('base64url')
  await onAndroid(page, {
    'CarrierNumber.authorize': () => ({ accessToken: `${words}.${signature}`, openId: 'open' }),
    'Device.getId': () => ({ identifier: 'phone' }),
    'Device.getInfo': () => ({ manufacturer: 'Xiaomi' }),
  })
  // The first tap brings up the agreement and the second one registers, so the wait is set up
  // before both.
  const sent = page.waitForRequest(/OneKeyLogin/)
  await page.getByRole('button', { name: '本机号一键注册' }).click()
  await page.getByText('请勾选，已阅读并同意').waitFor()
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '本机号一键注册' }).click()
  expect((await sent).postDataJSON()).toMatchObject({ registerPhoneType: 5, clientIp: 'phone' })
  await page.getByRole('button', { name: '日化用品' }).click()

  await page.getByText('重设密码', { exact: true }).click()
  const save = page.getByRole('button', { name: '保存' })
  // Without exact this text would also match the field for repeating the password, whose
  // placeholder contains it.
  await page.getByPlaceholder('密码(区分大小写)', { exact: true }).fill('mine')
  // Saved with the repetition still empty, the form must ask for it and change nothing.
  await save.click()
  await page.getByText('请输入密码').waitFor()
  await page.getByPlaceholder('确认密码(区分大小写)').fill('mine')
  await save.click()
  await page.getByText('密码重置成功').waitFor()
  expect(await page.getByText('重设密码', { exact: true }).count()).toBe(0)
  await tab(page, '我的').click()
  await page.getByText('切换账号').click()
  // Signing in by number and new password proves that the change was kept by the service and not
  // just shown.
  await signIn(page, { loginName: '13700000000', password: 'mine' })
})
