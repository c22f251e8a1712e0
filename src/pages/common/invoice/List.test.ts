// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { all, openPage, press, type } from '@/testing'

test('an invoice is proposed for what is open; without the last one the sale waits for invoices again; more than the sale is asked about', async () => {
  // One invoice of 30.1 for a sale of 100 leaves 69.9 open.
  const records = [
    {
      invoiceRecordId: 'r1',
      invoiceAmt: 30.1,
      busiUserName: '陈江湾',
      code: null,
      invoiceDate: '2026-05-12T09:30:00',
    },
  ]
  // Gathers each body that is sent, so the end of the test can tell that nothing else was saved.
  const saved: { isInvoice: number; sysInvoiceRecordList: object[] }[] = []
  await openPage(
    '/pages/common/invoice/List',
    { busiType: 201, saleId: 's', customName: '佳和苑', handleAmt: 100, receiveAmt: 0 },
    {
      service: {
        'Invoice/List': () => records,
        'Invoice/SaveOrUpdate': body => void saved.push(body),
        'User/PageQuery': () => ({ list: [], total: 0 }),
      },
    },
  )
  await expect.poll(() => all('.card .row')).toHaveLength(1)
  await press('开票')
  expect(all('input').map(field => (field as HTMLInputElement).value)).toContain('69.9')
  await press('保存')
  await expect.poll(() => saved).toHaveLength(1)

  await press('开票')
  // 30.1 and 70 make 100.1, just above the sale's 100. The question is then cancelled, so this
  // invoice must not appear among the saved ones.
  await type(all('input[type="text"], input[type="number"]')[0]!, '70')
  await press('保存')
  await expect.poll(() => document.body.innerText).toContain('开票金额超过本单金额')
  await press('取消')
  // The service goes on answering with r1 alone, so deleting it leaves no invoice, and `isInvoice`
  // goes from 2 back to 1.
  await press('删除')
  await press('删除')
  await expect
    .poll(() => saved)
    .toMatchObject([
      { busiId: 's', busiType: 201, isInvoice: 2, sysInvoiceRecordList: [{ invoiceAmt: 69.9 }] },
      { isInvoice: 1, sysInvoiceRecordList: [{ invoiceRecordId: 'r1', isDel: 1 }] },
    ])
})
