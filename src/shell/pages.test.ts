// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import {
  closePage,
  getCurrentPages,
  navigateBack,
  navigateTo,
  prefetchPages,
  redirectTo,
  reLaunch,
  shownPage,
} from './pages'
import { files } from './routes'

for (const name of ['list', 'form', 'picker'])
  files[`/src/pages/${name}.vue`] = async () => ({ default: { render: () => null } })

const open = () => getCurrentPages().map(({ route }) => route.replace('pages/', ''))

beforeEach(async () => {
  await reLaunch('/pages/list')
  await navigateTo('/pages/form')
})

test('a page that is done goes, with what was opened on it', async () => {
  const form = shownPage.value!
  await navigateTo('/pages/picker')
  closePage(form)
  expect(open()).toEqual(['list'])
})

test('a reply that comes after the user has left closes no other page, which looks for what has changed', async () => {
  const form = shownPage.value!
  navigateBack()
  await navigateTo('/pages/form')
  const looks = vi.fn()
  shownPage.value!.hooks.show.push(looks)
  closePage(form)
  expect(open()).toEqual(['list', 'form'])
  expect(looks).toHaveBeenCalledOnce()
})

test('pages are fetched ahead only until one does not come, as browsers never ask again for what failed', async () => {
  const [lost, next] = [vi.fn().mockRejectedValue(new Error('no network')), vi.fn()]
  files['/src/pages/home/home/index.vue'] = lost
  files['/src/pages/home/invoice/invoice.vue'] = next
  await prefetchPages()
  expect(lost).toHaveBeenCalledOnce()
  expect(next).not.toHaveBeenCalled()
})

test('a page that does not come drops nothing that is written; with the next thing the app is loaded anew', async () => {
  vi.stubEnv('DEV', false)
  const reload = vi.fn()
  vi.stubGlobal('location', { reload })
  vi.stubGlobal('fetch', async () => new Response('start'))
  files['/src/pages/lost.vue'] = () => Promise.reject(new Error('no network'))
  const lines = ['water']
  shownPage.value!.hooks.unsaved.push(() => lines.length > 0)

  await navigateTo('/pages/lost')
  await navigateTo('/pages/picker')
  expect(open()).toEqual(['list', 'form', 'picker'])
  navigateBack()
  expect(reload).not.toHaveBeenCalled()
  lines.pop()
  await navigateTo('/pages/picker')
  expect(reload).toHaveBeenCalledOnce()

  // What is saved gives way to the list.
  lines.push('water')
  await redirectTo('/pages/lost')
  expect(reload).toHaveBeenCalledTimes(2)
})
