/*
 * Answers the purchase reports by day, supplier and goods, and lists the documents behind their
 * figures. `purchases` gives each figure as an SQL expression, once for whole documents and once
 * for their lines, and the shared report functions work from it. Replies of the three reports pass
 * through `asSeen`, which hides the amounts from users who may not see buying prices.
 */
import { allowed, type Actions, type Call } from '../action.ts'
import { hiding } from '../hidden.ts'
import { types } from '../recordTypes.ts'
import { ownDocuments } from '../scope.ts'
import { raw, sql } from '../sql.ts'
import { documentsBehind } from './documentsBehind.ts'
import { byDay, byGoods, byPeople, counted, type Subject } from './figures.ts'

const { purchase, purchaseReturn } = types

const bought = (amt: string) => `iif(type = ${purchase}, ${amt}, 0)`
/**
 * Whatever is not a purchase counts as a return, so this is right only for rows of the two types
 * in `purchases`. A return of 50 gives 0 in `bought` and 50 here.
 */
const returned = (amt: string) => `iif(type = ${purchase}, 0, ${amt})`

/** Purchases and what went back to the suppliers; amounts are without tax and before the whole-bill discount. */
export const purchases: Subject = {
  types: [purchase, purchaseReturn],
  partner: 'supplier',
  ofDocuments: {
    buyBillCount: `(type = ${purchase}) * 1e4`,
    buyAmt: bought('lineAmt'),
    buyCount: bought('lineCount'),
    buyTaxAmt: bought('lineTaxAmt'),
    buyOtherAmt: bought('otherFee'),
    returnAmt: returned('lineAmt'),
    returnCount: returned('lineCount'),
    returnTaxAmt: returned('lineTaxAmt'),
    returnOtherAmt: returned('otherFee'),
  },
  ofLines: {
    buyAmt: bought('amt'),
    buyCount: bought('count * ratio / 1e4'),
    buyTaxAmt: bought('taxAmt'),
    buyOtherAmt: bought('feeShare'),
    returnAmt: returned('amt'),
    returnCount: returned('count * ratio / 1e4'),
    returnTaxAmt: returned('taxAmt'),
    returnOtherAmt: returned('feeShare'),
  },
}

/**
 * Twenty names, from `buyAmt` to `buyOfferDepositAmt`, including those of the daily report. Names
 * must match exactly: an amount called otherwise stays visible, as counts such as `buyCount` do.
 */
const amounts = new Set(
  ['buy', 'return', 'buyReturn', 'buyOffer'].flatMap(what =>
    ['Amt', 'TaxAmt', 'OtherAmt', 'UnPayAmt', 'DepositAmt'].map(amt => what + amt),
  ),
)

/** What the shop pays for its goods is told to those who may see it. */
export const asSeen = <Reply>({ user }: Call, reply: Reply) =>
  user.seesBuyPrices ? reply : (hiding(amounts, reply) as Reply)

/**
 * The rule of `asSeen` for a single figure, so that the documents behind a hidden amount can be
 * held back too.
 */
export const isBuyPrice = ({ user }: Call, figure: string) => amounts.has(figure) && !user.seesBuyPrices

const ownPurchases = (call: Call) => counted(call, purchases, ownDocuments(call.user))
/**
 * Equal amounts go by count. Both names are figures of documents as well as of lines.
 */
const mostBought = raw`buyAmt DESC, buyCount DESC`

export const buyReport: Actions = {
  'ReportForBuy/PageQueryForBusiDate': allowed('buyReport.see', call =>
    asSeen(call, byDay(call, purchases, ownPurchases(call))),
  ),

  'ReportForBuy/PageQueryForSupplier': allowed('buyReport.see', call =>
    asSeen(
      call,
      byPeople(call, purchases, ownPurchases(call), {
        key: sql`partnerId`,
        named: sql`Supplier ON supplierId = partnerId`,
        columns: sql`supplierId, supplierCode, supplierName`,
        order: sql`${mostBought}, supplierCode`,
      }),
    ),
  ),

  'ReportForBuy/PageQueryForProduct': allowed('buyReport.see', call =>
    asSeen(call, byGoods(call, purchases, ownPurchases(call), mostBought)),
  ),

  ...documentsBehind('ReportForBuy', ['buyReport.see'], purchases, {
    isHidden: isBuyPrice,
  }),
}
