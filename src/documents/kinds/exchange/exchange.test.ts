// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { testLine } from '@/documents/testLine'
import type { OpenDocument } from '@/documents/document'
import { getCurrentPages } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { all, openPage } from '@/testing'

// After the title come the settings that are listed, then the text of the paid field when nothing
// is due, when 10 is due from the customer, and when 10 is due to him.
test.each([
  ['nothing was paid only where somebody says so, or where both sides are worth the same', [], '0', '', ''],
  ['what is paid follows what is due, whoever pays it', ['SalePaid'], '0.00', '10.00', '10.00'],
])('%s', async (_, settings, atFirst, hePays, hePaysNot) => {
  storage.set(
    'setParasList',
    settings.map(paramCode => ({ paramCode, paramValue: '', paramStatus: 0 })),
  )
  await openPage('/pages/saleModule/saleExcha/Add')
  // Read from the page's state anew at each call, as the page fills it after opening. The kind
  // that refunds is the side that comes back.
  const documents = () => Object.values(getCurrentPages().at(-1)!.state.documents ?? {}) as OpenDocument[]
  await expect.poll(() => documents().length).toBe(2)
  const paid = () => all('input[name="paid"]').map(field => (field as HTMLInputElement).value)
  const given = documents().find(({ kind }) => !kind.refunds)!
  const back = documents().find(({ kind }) => kind.refunds)!
  given.lines.push(testLine({ price: 10, count: 1 }))
  // What is due is open until both sides are there; the account is not.
  await expect.poll(() => all('[data-name="accountId"]').length).toBe(1)
  // With goods on one side alone, neither the field for what is paid nor a sum may show.
  expect([paid(), all('.form-sum')]).toEqual([[], []])
  back.lines.push(testLine({ price: 10, count: 1 }))
  await expect.poll(paid).toEqual([atFirst])
  given.lines[0]!.count = 2
  await expect.poll(paid).toEqual([hePays])
  // Three back against two given leaves -10. The field shows it without its sign, as the direction
  // is told by its names.
  back.lines[0]!.count = 3
  await expect.poll(paid).toEqual([hePaysNot])
})
