/*
 * Takes the slip that settled documents share and replaces its wording and partner; the spread has
 * to stay first.
 */
import type { SlipKind } from '@/print/slip/kind'
import { settledSlip } from '@/print/slip/settled'
import { saleReturn } from '.'
import type { SavedSaleReturn } from './detail'

export const saleReturnSlip: SlipKind<SavedSaleReturn> = {
  ...settledSlip<SavedSaleReturn>(saleReturn),
  name: '销售退货',
  title: '销售退货单',
  partner: doc => ['客户', doc.customName],
  footer: '谢谢惠顾！',
}
