import type { SlipKind } from '@/print/slip/kind'
import { settledSlip } from '@/print/slip/settled'
import { purchase } from '.'
import type { SavedPurchase } from './detail'

export const purchaseSlip: SlipKind<SavedPurchase> = {
  ...settledSlip<SavedPurchase>(purchase),
  name: '进货单',
  title: '进货单',
  partner: doc => ['供应商', doc.supplierName],
  footer: '合作愉快！',
}
