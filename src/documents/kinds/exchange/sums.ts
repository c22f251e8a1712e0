import { toNumber, type Numeric } from '@/common/values/numbers'

export interface ExchangeAmounts {
  payAmt: Numeric
  realPayAmt: Numeric
  receiveAmt: Numeric
  realReceiveAmt: Numeric
}

/** What was due and what was paid, by the customer or by us; nothing where both sides were worth the same. */
export function exchangeSums({ payAmt, realPayAmt, receiveAmt, realReceiveAmt }: ExchangeAmounts) {
  if (toNumber(payAmt)) return { dueName: '应退', due: payAmt, paidName: '实退', paid: realPayAmt }
  if (toNumber(receiveAmt))
    return { dueName: '应收', due: receiveAmt, paidName: '实收', paid: realReceiveAmt }
}
