import { $businessType } from '@/common/trade/businessType'
import type { SlipKind } from '@/print/slip/kind'
import { usual } from '@/print/slip/sheets'
import { purchase } from '.'
import type { SavedPurchase } from './detail'

export const purchaseSlip: SlipKind<SavedPurchase> = {
  busiType: $businessType.Buy,
  name: '进货单',
  title: '进货单',
  names: purchase.names,
  partner: doc => ['供应商', doc.supplierName],
  warehouse: '入库仓库',
  tax: 'always',
  money: (doc, shows) => [
    [['应付', doc.handleAmt, 'amount'], shows.otherAmt && ['其他费用', doc.otherFee, 'amount']],
    [shows.account && ['结算账户', doc.accountName], ['实付', doc.payAmt, 'amount']],
  ],
  sheets: usual,
  fields: { warehouse: '入库仓库', account: '结算账户', otherAmt: '其他费用', remark: '整单备注' },
  footer: '合作愉快！',
}
