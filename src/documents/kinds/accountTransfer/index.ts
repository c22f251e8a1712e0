import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import type { MoneyKind } from '@/documents/entry/money'

/** Money goes from one of the company's accounts to another. */
export const accountTransfer: MoneyKind = {
  title: '新增转账',
  busiType: $businessType.TransCode,
  code: 'transCode',
  date: 'transDate',
  dateLabel: '转出日期',
  save: $appUrl.URL_AccountTrans_Save,
  flags: ['isDorefreshAccountTrans'],
  hasNoHandler: true,
}
