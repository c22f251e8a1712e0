// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { testLine } from '@/documents/testLine'
import type { OpenDocument } from '@/documents/document'
import { getCurrentPages } from '@/shell/pages'
import { all, openPage } from '@/testing'

test('nothing was paid only where somebody says so, or where both sides are worth the same', async () => {
  await openPage('/pages/saleModule/saleExcha/Add')
  const documents = () => Object.values(getCurrentPages().at(-1)!.state.documents ?? {}) as OpenDocument[]
  await expect.poll(() => documents().length).toBe(2)
  const paid = () => all('input[name="paid"]').map(field => (field as HTMLInputElement).value)
  for (const { lines } of documents()) lines.push(testLine({ price: 10, count: 1 }))
  await expect.poll(paid).toEqual(['0'])
  const given = documents().find(({ kind }) => !kind.refunds)!
  given.lines[0]!.count = 2
  await expect.poll(paid).toEqual([''])
})
