import { allowed, type Actions } from '../action.ts'
import { openAmt } from '../documents/columns.ts'
import { ownDocuments } from '../scope.ts'
import { asSeen, isBuyPrice } from './buyReport.ts'
import { documentsBehind } from './documentsBehind.ts'
import { counted, sums, type Subject } from './figures.ts'

const of = (types: number[], amt: string) => `iif(type IN (${types}), ${amt}, 0)`
const one = '1e4'
/** What bills come to, whatever of it was paid ahead. */
const whole = 'goodsAmt - discountAmt + otherFee'

/** The bills of some days with what they come to, tax, fee and discount included, and what is still open of them. */
const business: Subject = {
  types: [103, 104, 200, 201, 202, 250, 300, 301, 302],
  ofDocuments: {
    saleOfferCount: of([200], one),
    saleOfferAmt: of([200], 'dueAmt'),
    saleOfferDepositAmt: of([200], 'depositAmt'),
    saleCount: of([201, 250], one),
    saleAmt: `iif(type = 250, issuedAmt + issuedTaxAmt, ${of([201], whole)})`,
    saleUnPayAmt: of([201, 250], openAmt({})),
    saleReturnCount: of([202, 250], one),
    saleReturnAmt: `iif(type = 250, lineAmt + lineTaxAmt, ${of([202], 'dueAmt')})`,
    buyOfferCount: of([300], one),
    buyOfferAmt: of([300], 'dueAmt'),
    buyOfferDepositAmt: of([300], 'depositAmt'),
    buyCount: of([301], one),
    buyAmt: of([301], whole),
    buyUnPayAmt: of([301], openAmt({})),
    buyReturnCount: of([302], one),
    buyReturnAmt: of([302], 'dueAmt'),
    payAmt: of([104], 'paidAmt'),
    receiveAmt: of([103], 'paidAmt'),
  },
}

export const dailyReport: Actions = {
  'ReportBIForManage/BusiData': allowed('profitReport.see', call => {
    const documents = counted(call, business, ownDocuments(call.user))
    return asSeen(
      call,
      call.db.one(`SELECT ${sums(business.ofDocuments)} FROM Doc WHERE ${documents}`, ...documents.values),
    )
  }),

  ...documentsBehind('ReportBIForManage', ['profitReport.see'], business, { isHidden: isBuyPrice }),
}
