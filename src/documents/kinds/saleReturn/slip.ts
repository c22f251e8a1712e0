import { $businessType } from '@/common/trade/businessType'
import type { SlipKind } from '@/print/slip/kind'
import { usual } from '@/print/slip/sheets'
import { saleReturn } from '.'
import type { SavedSaleReturn } from './detail'

export const saleReturnSlip: SlipKind<SavedSaleReturn> = {
  busiType: $businessType.SaleReturn,
  name: '销售退货',
  title: '销售退货单',
  names: saleReturn.names,
  partner: doc => ['客户', doc.customName],
  warehouse: '入库仓库',
  tax: 'always',
  money: (doc, shows) => [
    [['应退', doc.retireAmt, 'amount'], shows.otherAmt && ['其他费用', doc.otherFee, 'amount']],
    [shows.account && ['结算账户', doc.accountName], ['实退', doc.realReturnAmt, 'amount']],
  ],
  sheets: usual,
  fields: { warehouse: '入库仓库', account: '结算账户', otherAmt: '其他费用', remark: '整单备注' },
  footer: '谢谢惠顾！',
}
