// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import {
  closePage,
  getCurrentPages,
  navigateBack,
  navigateTo,
  prefetchPages,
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
