/*
 * Sets what was bought beside what was sold for each of the goods, together with the stock that is
 * left, so that goods without any business appear too while some of them lie there. Both sides are
 * merged into one subject, added up over the filtered lines and joined to the matching goods; the
 * page then gets names and stock. The same subject answers for the documents behind a figure.
 */
import { allowed, type Actions } from '../action.ts'
import { matchingGoods, ofSkus } from '../goods/filter.ts'
import { heldStock } from '../goods/stockScope.ts'
import { ownDocuments } from '../scope.ts'
import { sql } from '../sql.ts'
import { asSeen, isBuyPrice, purchases } from './buyReport.ts'
import { documentsBehind } from './documentsBehind.ts'
import { counted, linesOf, ofGoods, ranked, stockBeside, sums, withGoods, type Subject } from './figures.ts'
import { sales } from './saleReport.ts'

/** Figures of some kinds of documents under other names. */
const renamed = ({ types, ofLines }: Subject, names: Record<string, string>) =>
  Object.entries(names).map(([name, figure]) => [name, `iif(type IN (${types}), ${ofLines![figure]}, 0)`])

/**
 * Purchases and sales both call their returns returnCount and returnAmt, so each side gets names
 * of its own and counts 0 for documents of the other. As ofDocuments is empty, the documents of a
 * figure are found only when the request also filters goods.
 */
const trade: Subject = {
  types: [...sales.types, ...purchases.types],
  ofDocuments: {},
  ofLines: Object.fromEntries([
    ...renamed(purchases, {
      buyCount: 'buyCount',
      buyAmt: 'buyAmt',
      buyReturnCount: 'returnCount',
      buyReturnAmt: 'returnAmt',
    }),
    ...renamed(sales, {
      saleCount: 'saleCount',
      saleAmt: 'saleAmt',
      saleReturnCount: 'returnCount',
      saleReturnAmt: 'returnAmt',
    }),
  ]),
}

/** The figures of goods that did not move. */
const still = Object.fromEntries(Object.keys(trade.ofLines!).map(name => [name, 0]))

export const goodsReport: Actions = {
  /** What was bought and sold of all goods, and what is left of them: those that moved, and then whatever lies in stock. */
  'ReportForBuyAndSale/PageQueryForProduct': allowed('profitReport.see', call => {
    const lines = linesOf(call, counted(call, trade, ownDocuments(call.user)))
    const scope = stockBeside(call)
    const goods = ofGoods(call, matchingGoods(call, ofSkus))
    // SQLite puts NULL last in descending order, so goods without lines, whose joined sums are
    // NULL, follow those that moved.
    const { list, total } = ranked(call, {
      select: sql`*`,
      from: sql`(SELECT s.skuId, p.sort AS place, s.sort, moved.*
        FROM Product p JOIN ProductSku s USING (productId)
        LEFT JOIN (SELECT skuId AS movedId, ${sums(trade.ofLines!)} FROM Doc JOIN DocLine USING (docId)
          WHERE ${lines} GROUP BY skuId) moved ON movedId = s.skuId
        WHERE ${goods} AND (movedId IS NOT NULL OR ${heldStock('realCount', scope)} != 0))`,
      order: sql`saleAmt DESC, buyAmt DESC, place DESC, sort`,
    })
    return asSeen(call, {
      total,
      list: withGoods(
        call,
        list.map(({ place: _, sort: __, movedId, ...row }) => (movedId ? row : { ...row, ...still })),
      ),
    })
  }),

  ...documentsBehind('ReportForBuyAndSale', ['profitReport.see'], trade, { isHidden: isBuyPrice }),
}
