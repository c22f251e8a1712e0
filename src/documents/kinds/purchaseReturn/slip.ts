/*
 * Describes the printed slip of a purchase return: the shared traits of settled documents come
 * first, so the properties written after them win.
 */
import type { SlipKind } from '@/print/slip/kind'
import { settledSlip } from '@/print/slip/settled'
import { ruled } from '@/print/slip/sheets'
import { purchaseReturn } from '.'
import type { SavedPurchaseReturn } from './detail'

export const purchaseReturnSlip: SlipKind<SavedPurchaseReturn> = {
  ...settledSlip<SavedPurchaseReturn>(purchaseReturn),
  name: '进货退货',
  title: '进货退货单',
  partner: doc => ['供应商', doc.supplierName],
  sheets: ruled({ sum: '='.repeat(32) }),
  colon: '：',
  footer: '合作愉快！',
}
