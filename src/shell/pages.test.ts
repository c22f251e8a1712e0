// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import {
  closePage,
  getCurrentPages,
  navigateBack,
  navigateTo,
  redirectTo,
  reLaunch,
  shownPage,
} from './pages'
import { files } from './routes'

// `load` looks a component up by this path and opens nothing where it finds none.
for (const name of ['list', 'form', 'picker'])
  files[`/src/pages/${name}.vue`] = { default: { render: () => null } }

const open = () => getCurrentPages().map(({ route }) => route.replace('pages/', ''))

// The stack outlives each test, so every one starts again from list and form.
beforeEach(async () => {
  await reLaunch('/pages/list')
  await navigateTo('/pages/form')
})

test('a page that is done goes, with what was opened on it', async () => {
  const form = shownPage.value!
  await navigateTo('/pages/picker')
  // The form is at index 1 of three, so the splice from 1 takes the picker too.
  closePage(form)
  expect(open()).toEqual(['list'])
})

test('a reply that comes after the user has left closes no other page, which looks for what has changed', async () => {
  const form = shownPage.value!
  navigateBack()
  // Same route but a new page object, so the stack no longer holds the old `form`.
  await navigateTo('/pages/form')
  const looks = vi.fn()
  shownPage.value!.hooks.show.push(looks)
  closePage(form)
  expect(open()).toEqual(['list', 'form'])
  // `fire` calls its hooks before it first yields, so nothing needs awaiting here.
  expect(looks).toHaveBeenCalledOnce()
})

test('a list that comes after its form takes the place of both', async () => {
  // The page below the form is a list too, so both give way.
  await redirectTo('/pages/list')
  expect(open()).toEqual(['list'])
  await redirectTo('/pages/form')
  expect(open()).toEqual(['form'])
})
