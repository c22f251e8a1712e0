import { $businessType } from '@/common/trade/businessType'
import type { SlipKind } from '@/print/slip/kind'
import { ruled } from '@/print/slip/sheets'
import { purchaseReturn } from '.'
import type { SavedPurchaseReturn } from './detail'

export const purchaseReturnSlip: SlipKind<SavedPurchaseReturn> = {
  busiType: $businessType.BuyReturn,
  name: '进货退货',
  title: '进货退货单',
  names: purchaseReturn.names,
  partner: doc => ['供应商', doc.supplierName],
  warehouse: '出库仓库',
  tax: 'always',
  money: (doc, shows) => [
    [['应退', doc.retireAmt, 'amount'], shows.otherAmt && ['其他费用', doc.otherFee, 'amount']],
    [shows.account && ['结算账户', doc.accountName], ['实退', doc.realReturnAmt, 'amount']],
  ],
  sheets: ruled({ sum: '='.repeat(32) }),
  colon: '：',
  fields: { warehouse: '出库仓库', account: '结算账户', otherAmt: '其他费用', remark: '整单备注' },
  footer: '合作愉快！',
}
