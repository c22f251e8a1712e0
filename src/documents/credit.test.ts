// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import type { Custom } from '@/common/trade/partners'
import { storage } from '@/shell/storage'
import { creditLock, orderLock } from './credit'

// The calls that creditLock and orderLock make through post find this mock, so each test prepares
// one reply that serves whatever is asked.
vi.mock('@/common/request/request', () => ({ post: vi.fn() }))

// The reply counts one open sale of last month throughout, so only the customer's own fields make
// the difference. A debt of 50 against a limit of 50 already locks, because reaching the limit is
// enough.
test.each([
  ['owes for last month', { totalAmt: 50 }, '[老王]上月存在欠款，无法开单！'],
  ['owes nothing, though a sale of last month was never written off', { totalAmt: 0 }, undefined],
  ['pays when he likes', { totalAmt: 50, repaymentDate: null }, undefined],
  ['owes nothing, and may owe nothing', { totalAmt: 0, maxArrears: 0 }, undefined],
  ['owes as much as he may', { totalAmt: 50, maxArrears: 50 }, '[老王]当前欠款超出最大欠款额度，无法开单！'],
])('a customer who %s', async (_, given, title) => {
  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData: { list: [{}], total: 1 } })
  // With the 1st as pay day, the test holds on whatever day of the month it runs.
  const custom = { customName: '老王', maxArrears: null, repaymentDate: '2026-01-01', ...given }
  expect((await creditLock(custom as unknown as Custom, 'noLock'))?.title).toBe(title)
})

test.each([
  ['its readers by its number', 'SK7', '此客户有收款待核销（SK7），核销后再试\n每月:1日还款;'],
  ['others without it', null, '此客户有收款待核销，核销后再试\n每月:1日还款;'],
])('a receipt that was never written off is told to %s', async (_, receiveCode, content) => {
  // withReceipt returns the lock as it is unless SaleWriteOff is on, so the setting has to be
  // there before creditLock is called.
  storage.set('setParasList', [{ paramCode: 'setFinance', paramValue: '1,0', paramStatus: 0 }])
  // One reply answers two questions: `total` tells that last month is open, `waitingReceipt` is
  // what withReceipt looks for.
  const returnData = { list: [{}], total: 1, waitingReceipt: { receiveCode } }
  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData })
  const custom = { customName: '老王', totalAmt: 50, maxArrears: null, repaymentDate: '2026-01-01' }
  expect((await creditLock(custom as unknown as Custom, 'noLock'))?.content).toBe(content)
  storage.clear()
})

test.each([
  ['owes nothing gets what he ordered, though an old sale was never written off', 0, undefined],
  ['still owes for an old sale does not', 50, '此客户欠款已被锁定，禁止开单！'],
])('a customer who %s', async (_, totalAmt, title) => {
  // The month is the same in both cases, so the customer's totalAmt alone decides: at 0 orderLock
  // returns null without asking about earlier months.
  const month = { receviveArrearsAmt: 50, saleHxAmount: 0, payArrearsAmt: 0, saleReturnHxAmount: 0 }
  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData: { totalAmt, arrearsMonthList: [month] } })
  expect((await orderLock('c'))?.title).toBe(title)
})
