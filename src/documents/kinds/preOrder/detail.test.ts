// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/shell/storage'
import { atSuppliers } from '../purchasePreOrder/side'
import { ofCustomers } from '../salePreOrder/side'
import { buttons } from './detail'
import type { PreOrderSide, SavedPreOrder } from './side'

/** What a user finds in the foot of an order, the main button last. */
function offered(side: PreOrderSide, order: Partial<SavedPreOrder>) {
  // Starts from an order that is not void, waits for approval, has nothing turned and names no
  // approver, so a case states just what differs.
  const doc = { isWriteBack: 0, auditStatus: 0, offerStatus: 0, auditUserId: null, ...order } as SavedPreOrder
  // Deciding does nothing here, as only the texts of the buttons are read. Those that are not
  // offered come as false and are dropped.
  const { actions, next } = buttons(side, () => {})
  return [...actions!(doc), next!(doc)].flatMap(action => (action ? [action.text] : [])).join(' ')
}

beforeEach(() => storage.set('isAdmin', 1))

test('an order can be changed and decided on until it is approved, then turned until nothing is left', () => {
  storage.set('setParasList', [])
  expect(offered(ofCustomers, {})).toBe('作废 编辑 拒绝 审核')
  // A refused order can still be approved, but not refused a second time.
  expect(offered(ofCustomers, { auditStatus: 2 })).toBe('作废 编辑 审核')
  expect(offered(ofCustomers, { auditStatus: 1 })).toBe('作废 转销售')
  expect(offered(atSuppliers, { auditStatus: 1, offerStatus: 1 })).toBe('作废 转进货')
  // An offerStatus of 2 means that all is turned. The button to void is still offered, and
  // explains itself when pressed.
  expect(offered(ofCustomers, { auditStatus: 1, offerStatus: 2 })).toBe('作废')
  expect(offered(ofCustomers, { isWriteBack: 1, auditStatus: 1 })).toBe('')
  // Who may write orders and turn them into purchases is offered no more than that.
  storage.set('isAdmin', 0)
  // With these rights neither voiding nor deciding is offered, whatever the state of the order
  // would allow.
  storage.set('permission', ['30001M', '30002A'])
  expect(offered(atSuppliers, {})).toBe('编辑')
  expect(offered(atSuppliers, { auditStatus: 1 })).toBe('转进货')
})

test('a named approver alone decides, and its handler alone changes it', () => {
  // The user is still an administrator from beforeEach, so this also shows that being named as
  // approver counts beside the rights.
  storage.set('setParasList', [{ paramCode: 'setExamine', paramValue: '1,1,0', paramStatus: 0 }])
  storage.set('currentUserId', 'me')
  const mine = { busiUserId: 'me', auditUserId: 'boss' }
  const asked = { busiUserId: 'seller', auditUserId: 'me' }
  // Somebody else is named, so the handler can change the order but has no say in its approval.
  expect(offered(ofCustomers, mine)).toBe('作废 编辑')
  expect(offered(ofCustomers, asked)).toBe('作废 拒绝 审核')
  expect(offered(ofCustomers, { ...asked, busiUserId: 'me' })).toBe('作废 编辑 拒绝 审核')
  // On the customers' side the named approver's refusal is final; on the suppliers' side, below,
  // he may decide again.
  expect(offered(ofCustomers, { ...asked, auditStatus: 2 })).toBe('作废')
  expect(offered(atSuppliers, { ...asked, auditStatus: 2 })).toBe('作废 拒绝 审核')
  // Its writer had nobody to name.
  expect(offered(ofCustomers, { busiUserId: 'seller' })).toBe('作废 编辑 拒绝 审核')
})
