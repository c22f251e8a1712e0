import type { Numeric } from '@/common/values/numbers'
import type { DocumentKind } from '@/documents/kind'
import { figure, type SlipKind } from './kind'
import { usual } from './sheets'

interface Bill {
  otherFee: Numeric
  accountName: string | null
}

/** The receipt of taxed goods that were bought or come back: what is due and what was paid, as on the form. */
export function settledSlip<Doc extends Bill>({ busiType, names, settlement, warehouses }: DocumentKind) {
  const warehouse = warehouses[0]!.caption as NonNullable<SlipKind<Doc>['warehouse']>
  const { due = '', paid = '' } = settlement!
  return {
    busiType,
    names,
    warehouse,
    tax: 'always' as const,
    sheets: usual,
    money: (doc, shows) => [
      [[due, figure(doc, names.due), 'amount'], shows.otherAmt && ['其他费用', doc.otherFee, 'amount']],
      [shows.account && ['结算账户', doc.accountName], [paid, figure(doc, names.paid), 'amount']],
    ],
    fields: { warehouse, account: '结算账户', otherAmt: '其他费用', remark: '整单备注' },
  } satisfies Partial<SlipKind<Doc>>
}
