// @vitest-environment happy-dom
import { createApp } from 'vue'
import { beforeAll, expect, test, vi } from 'vitest'
import App from '@/App.vue'
import { press } from '@/testing'
import { navigateBack, navigateTo, reLaunch, shownPage } from './pages'
import { files } from './routes'
import { storage } from './storage'

/**
 * A key such as /src/pages/opener.vue becomes the route /pages/opener.
 */
const routes = Object.keys(files).map(path => path.replace('/src', '').replace('.vue', ''))
/** What pages are opened with that go on with a record, whatever it is. */
const record = {
  sysProductUnitList: [{}],
  bills: [],
  ...Object.fromEntries(
    [
      'Sale',
      'SaleReturn',
      'Buy',
      'BuyReturn',
      'Instorage',
      'Outstorage',
      'SaleOffer',
      'BuyOffer',
      'Invtak',
    ].map(kind => [`sys${kind}DetailList`, []]),
  ),
}

/**
 * Silences the console, and keeps the calls: any error logged while a page opens counts as a
 * break.
 */
const told = vi.spyOn(console, 'error').mockReturnValue()
vi.spyOn(console, 'warn').mockReturnValue()
/**
 * Lets promises that are already resolved run their callbacks before the test looks at the page.
 */
const settled = () => new Promise(setImmediate)

beforeAll(() => {
  document.body.innerHTML = '<div id="app"></div>'
  createApp(App).mount('#app')
})

// A refusal takes pages through their failure path; a promise that never settles holds them in
// their waiting state.
test.each([
  ['says no', async () => Response.json({ invStaus: false, invMessage: '没有权限' })],
  ['does not answer', () => new Promise(() => {})],
])('every page opens while the service %s', async (_, answer) => {
  vi.stubGlobal('fetch', answer)
  storage.set('isAdmin', 1)
  // Collected rather than thrown, so that one run names all broken routes.
  const broken: string[] = []
  for (const route of routes) {
    // Whatever the page before logged late must not be blamed on this one.
    told.mockClear()
    await reLaunch('/pages/opener')
    await navigateTo(route, { data: record })
    await settled()
    if (told.mock.calls.length) broken.push(`${route}: ${told.mock.calls[0]}`)
  }
  expect(broken).toEqual([])
})

test('a page that breaks stays alone: the user can try it again, or go back', async () => {
  // Only the first setup throws; the next returns nothing, and render takes over.
  const setup = vi.fn().mockImplementationOnce(() => {
    throw new Error('broken')
  })
  // Added after the routes were listed, so the test above does not visit it.
  files['/src/pages/fragile.vue'] = { default: { setup, render: () => 'It stands' } }
  await reLaunch('/pages/opener')
  await navigateTo('/pages/fragile')
  await settled()
  // Looked up at each call, since opening again may replace the element.
  const page = () => document.querySelector<HTMLElement>(`#page-${shownPage.value!.id}`)!
  expect(page().innerText).toContain('页面打不开')
  await press('重新打开')
  await settled()
  expect(page().innerText).toBe('It stands')
  navigateBack()
  // Read without waiting: the stack has to change within the call itself.
  expect(shownPage.value!.route).toBe('pages/opener')
})
