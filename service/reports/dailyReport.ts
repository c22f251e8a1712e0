/*
 * Sums up the business of a period in one row: orders, sales, returns, purchases and payments,
 * each figure taking only the types it concerns. An exchange is on both sides: what was issued
 * counts as a sale, what came back as a return, and it adds one bill to each count. Purchase
 * amounts are hidden by the rules of the purchase report, here and in the documents behind the
 * figures.
 */
import { allowed, type Actions } from '../action.ts'
import { unpaidAmt } from '../documents/open.ts'
import { types } from '../recordTypes.ts'
import { ownDocuments } from '../scope.ts'
import { sql, type Sql } from '../sql.ts'
import { asSeen, isBuyPrice } from './buyReport.ts'
import { documentsBehind } from './documentsBehind.ts'
import { counted, sums, type Subject } from './figures.ts'

const {
  receipt,
  payment,
  salePreOrder,
  sale,
  saleReturn,
  exchange,
  purchasePreOrder,
  purchase,
  purchaseReturn,
} = types

/**
 * The list is joined with commas inside the string: for sale and exchange with `one` this gives
 * "iif(type IN (201,250), 1e4, 0)". Other types add 0, so one pass over the documents can fill all
 * figures.
 */
const of = (types: number[], amt: string | Sql) => `iif(type IN (${types}), ${amt}, 0)`
/**
 * A bill adds 10000 to its count instead of 1, as in `buyBillCount`: three sales give 30000.
 */
const one = '1e4'
/** What bills come to, whatever of it was paid ahead. */
const whole = 'goodsAmt - discountAmt + otherFee'

/** The bills of some days with what they come to, tax, fee and discount included, and what is still open of them. */
const business: Subject = {
  types: [
    receipt,
    payment,
    salePreOrder,
    sale,
    saleReturn,
    exchange,
    purchasePreOrder,
    purchase,
    purchaseReturn,
  ],
  ofDocuments: {
    saleOfferCount: of([salePreOrder], one),
    saleOfferAmt: of([salePreOrder], 'dueAmt'),
    saleOfferDepositAmt: of([salePreOrder], 'depositAmt'),
    saleCount: of([sale, exchange], one),
    saleAmt: `iif(type = ${exchange}, issuedAmt + issuedTaxAmt + otherFee, ${of([sale], whole)})`,
    saleUnPayAmt: of([sale, saleReturn, exchange], unpaidAmt),
    saleReturnCount: of([saleReturn, exchange], one),
    saleReturnAmt: `iif(type = ${exchange}, lineAmt + lineTaxAmt, ${of([saleReturn], 'dueAmt')})`,
    buyOfferCount: of([purchasePreOrder], one),
    buyOfferAmt: of([purchasePreOrder], 'dueAmt'),
    buyOfferDepositAmt: of([purchasePreOrder], 'depositAmt'),
    buyCount: of([purchase], one),
    buyAmt: of([purchase], whole),
    buyUnPayAmt: of([purchase, purchaseReturn], unpaidAmt),
    buyReturnCount: of([purchaseReturn], one),
    buyReturnAmt: of([purchaseReturn], 'dueAmt'),
    payAmt: of([payment], 'paidAmt'),
    receiveAmt: of([receipt], 'paidAmt'),
  },
}

export const dailyReport: Actions = {
  'ReportBIForManage/BusiData': allowed('profitReport.see', call => {
    const documents = counted(call, business, ownDocuments(call.user))
    // There is no grouping, so the sums come as a single row for all the documents that meet the
    // conditions.
    return asSeen(call, call.db.one(sql`SELECT ${sums(business.ofDocuments)} FROM Doc WHERE ${documents}`))
  }),

  ...documentsBehind('ReportBIForManage', ['profitReport.see'], business, { isHidden: isBuyPrice }),
}
