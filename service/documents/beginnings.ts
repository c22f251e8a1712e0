/*
 * Works out what lines would cost under each combination of price column, last-price use and tax
 * rate that a form could have begun with. The result is a flat list of functions, one for each
 * combination, which give the Cost of a line. Lines that go back find their earlier price through
 * settledFor, the others through lastPrices; knownLine turns both into the plain numbers that
 * lineCost reckons with. The functions find a line by object identity, so they must be given the
 * very objects that beginnings received, not copies.
 */
import { lineCost, type Cost, type KnownLine, type Terms } from '../../rules/lineCost.ts'
import type { Call } from '../action.ts'
import { scale } from '../body.ts'
import { settingOf } from '../company/settingOf.ts'
import type { Row } from '../database.ts'
import { sql } from '../sql.ts'
import type { Doc, DocLine, DocumentKind } from './kind.ts'
import { lastPrices } from './lastPrices.ts'
import { settledFor } from './returns.ts'

/**
 * What lines cost as they begin, for each choice that their writer may have had: wholesale or retail, last prices taken
 * over or not, and the tax of today or of when he began.
 */
export function beginnings(call: Call, kind: DocumentKind, { partnerId }: Doc, lines: DocLine[]) {
  const { db, user } = call
  const goesBack = ({ side }: DocLine) => !!kind.returns && !side
  const [back, out] = [lines.filter(goesBack), lines.filter(line => !goesBack(line))]
  // Answers stand in the order of the lines in back, which is why they are read by index further
  // down.
  const came = kind.returns ? settledFor(call, kind.returns, partnerId, back) : []
  const customer = db.one<NonNullable<Terms['customer']>>(
    sql`SELECT CustomGrade.status AS gradeStatus, precent / 1e4 AS precent, pfPrecent / 1e4 AS pfPrecent
      FROM Custom JOIN CustomGrade USING (gradeId) WHERE customId = ${partnerId}`,
  )
  const tax = settingOf(db, user.companyId, 'SaleTax')
  const taxToday = (tax?.paramStatus === 0 && Number(tax.paramValue)) || 0
  // The set keeps a rate that is both today's and a line's from doubling the combinations.
  const taxes = [...new Set([taxToday, ...out.map(({ taxRate }) => taxRate / scale)])]

  // The index of the price column serves as the sale type: pfPrice is 0, salePrice is 1. A sale
  // with two tax rates thus yields 2 × 2 × 2 = 8 functions, a purchase with one rate 1 × 2 × 1 =
  // 2.
  return (kind.isBought ? (['buyPrice'] as const) : (['pfPrice', 'salePrice'] as const)).flatMap(
    (begins, saleType) => {
      const pairs = out.map(({ skuId, unitId }): [string, string] => [skuId, unitId!])
      const last = lastPrices(call, partnerId, String(saleType), pairs)
      const known = new Map(
        lines.map(line => {
          const paid = goesBack(line)
            ? came[back.indexOf(line)]
            : last.find(({ skuId, unitId }) => skuId === line.skuId && unitId === line.unitId)
          return [line, knownLine(call, line, paid)]
        }),
      )
      const knownOf = (some: DocLine[]) => some.map(line => known.get(line)!)
      return [true, false].flatMap(takesLast =>
        taxes.map(taxRate => {
          const sold: Terms = { begins, customer, takesLast, taxRate }
          // A line that goes back is reckoned with the whole exchange at hand, both sides under
          // the same terms.
          const swap = { back: knownOf(back), out: knownOf(out), terms: sold }
          // Where no tax is known, it is for the writer to say.
          return (line: DocLine): Cost =>
            lineCost(known.get(line)!, {
              ...(goesBack(line) ? { begins, goesBack: true, swap } : sold),
              taxRate: line.taxRate / scale,
            })
        }),
      )
    },
  )
}

/** Goods with specifications have prices for each SKU; all others have them for each unit. */
function knownLine({ db }: Call, line: DocLine, paid?: Row | null): KnownLine {
  const { productId, skuId, unitId, count, giftFlag, comboId } = line
  const prices: Row = db.value(sql`SELECT skuOpen FROM Product WHERE productId = ${productId}`)
    ? db.one(sql`SELECT * FROM ProductSku WHERE skuId = ${skuId}`)!
    : db.one(sql`SELECT * FROM ProductUnit WHERE productId = ${productId} AND unitId = ${unitId}`)!
  // Without an earlier price lastPrice is null, while an unknown earlier tax rate stays undefined.
  return {
    productId,
    skuId,
    unitId,
    count: count / scale,
    salePrice: prices.salePrice / scale,
    pfPrice: prices.pfPrice / scale,
    lowerPrice: prices.lowerPrice / scale,
    buyPrice: prices.buyPrice / scale,
    lastPrice: paid && paid.price !== null ? paid.price / scale : null,
    lastTaxRate: paid?.taxRate === undefined ? undefined : paid.taxRate / scale,
    decided: null,
    decidedTax: null,
    discount: null,
    giftFlag,
    combo: comboId,
  }
}
