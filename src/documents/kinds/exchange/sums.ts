import { toNumber, type Numeric } from '@/common/values/numbers'

export interface ExchangeAmounts {
  openAmt: Numeric
  payAmt: Numeric
  realPayAmt: Numeric
  receiveAmt: Numeric
  realReceiveAmt: Numeric
}

/** What was due, what was paid and what is still open, for the customer or for us; nothing where both sides were worth the same. */
export function exchangeSums(doc: ExchangeAmounts) {
  const { payAmt, realPayAmt, receiveAmt, realReceiveAmt, openAmt } = doc
  const sums = (dueName: string, due: Numeric, paidName: string, paid: Numeric) => ({
    dueName,
    due,
    paidName,
    paid,
    open: openAmt,
  })
  if (toNumber(payAmt)) return sums('应退', payAmt, '实退', realPayAmt)
  if (toNumber(receiveAmt)) return sums('应收', receiveAmt, '实收', realReceiveAmt)
}
