// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { getCurrentPages, navigateBack, reLaunch } from '@/shell/pages'
import { files } from '@/shell/routes'
import { choicePage } from './choice'

// Both routes get an empty page, which is enough to count the stack.
for (const name of ['form', 'picker']) files[`/src/pages/${name}.vue`] = { default: { render: () => null } }

test('who left the same page without a choice chooses for the one before, once, when that is shown again', async () => {
  const picker = choicePage<string>('/pages/picker')
  await reLaunch('/pages/form')
  const taken: string[] = []
  const choose = async () => taken.push(`${await picker.open()} on ${getCurrentPages().length}`)
  void choose()
  await expect.poll(getCurrentPages).toHaveLength(2)
  void choose()
  await expect.poll(getCurrentPages).toHaveLength(3)
  // The upper picker's call stays pending. The lower picker is shown now and its resolver is found
  // by page, so "rice" closes that one and the form alone is left.
  navigateBack()
  picker.give('rice')
  await expect.poll(() => taken).toEqual(['rice on 1'])
  // The form has no resolver of its own, so this reaches nobody.
  picker.give('salt')
  await Promise.resolve()
  expect(getCurrentPages()).toHaveLength(1)
})
