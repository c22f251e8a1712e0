import { lineCost, type Cost, type KnownLine, type Terms } from '../../rules/lineCost.ts'
import type { Call } from '../action.ts'
import { scale } from '../body.ts'
import type { Row } from '../database.ts'
import { priceNames } from '../goods/prices.ts'
import type { Doc, DocLine, DocumentKind } from './kind.ts'
import { lastPrices } from './lastPrices.ts'
import { settledFor } from './returns.ts'

/**
 * What lines cost as they begin, for each choice that their writer may have had: wholesale or retail where the document
 * doesn't say, and last prices taken over or not, as the company may just have changed that.
 */
export function* beginnings(
  call: Call,
  kind: DocumentKind,
  doc: Doc,
  lines: DocLine[],
): Generator<(line: DocLine) => Cost> {
  const { db } = call
  const { partnerId, subType } = doc
  const back = kind.returns ? lines.filter(({ side }) => !side) : []
  const out = lines.filter(line => !back.includes(line))
  const settled = kind.returns ? settledFor(call, kind.returns, partnerId, back) : []
  const customer = db.one<NonNullable<Terms['customer']>>(
    `SELECT CustomGrade.status AS gradeStatus, precent / 1e4 AS precent, pfPrecent / 1e4 AS pfPrecent
     FROM Custom JOIN CustomGrade USING (gradeId) WHERE customId = ?`,
    partnerId,
  )
  const listed = new Map(lines.map(line => [line, listPrices(call, line)]))
  const saleTypes = ['0', '1'].filter(type => type === subType || !/^[01]$/.test(subType ?? ''))

  for (const saleType of kind.isBought ? [null] : saleTypes) {
    const last = saleType ? lastPrices(call, partnerId, saleType, out.map(pairOf)) : []
    const known = new Map(
      lines.map((line): [DocLine, KnownLine] => {
        const { skuId, unitId, count, comboId } = line
        const came = settled[back.indexOf(line)]
        const paid = back.includes(line)
          ? came?.price
          : last.find(row => row.skuId === skuId && row.unitId === unitId)?.price
        const facts = {
          count: count / scale,
          lastPrice: (paid ?? null) === null ? null : paid / scale,
          lastTaxRate: came && came.taxRate / scale,
          combo: comboId,
        }
        return [line, { ...line, ...listed.get(line)!, ...undecided, ...facts }]
      }),
    )
    const begins = saleType === null ? 'buyPrice' : saleType === '0' ? 'pfPrice' : 'salePrice'
    const knownOf = (some: DocLine[]) => some.map(line => known.get(line)!)
    for (const takesLast of [true, false])
      for (const taxRate of back.length && out.length ? taxRates(call, out) : [0]) {
        const sold: Terms = { begins, customer, takesLast, taxRate }
        const returned: Terms = {
          begins,
          goesBack: true,
          swap: { back: knownOf(back), out: knownOf(out), terms: sold },
        }
        // Where no tax is known, it is for the writer to say.
        yield line =>
          lineCost(known.get(line)!, {
            ...(back.includes(line) ? returned : sold),
            taxRate: line.taxRate / scale,
          })
      }
  }
}

const undecided = { decided: null, decidedTax: null, discount: null }

const pairOf = ({ skuId, unitId }: DocLine): [string, string] => [skuId, unitId!]

/** The tax with which goods go out before somebody types another one: that of today, or of when the bill was begun. */
const taxRates = ({ db, user }: Call, out: DocLine[]) => {
  const today = db.value(
    `SELECT paramValue FROM AppParam WHERE companyId = ? AND paramCode = 'SaleTax' AND paramStatus = 0`,
    user.companyId,
  )
  return new Set([Number(today) || 0, ...out.map(({ taxRate }) => taxRate / scale)])
}

/** Goods with specifications have prices for each SKU; all others have them for each unit. */
function listPrices({ db }: Call, { productId, skuId, unitId }: DocLine) {
  const row: Row = db.value('SELECT skuOpen FROM Product WHERE productId = ?', productId)
    ? db.one('SELECT * FROM ProductSku WHERE skuId = ?', skuId)!
    : db.one('SELECT * FROM ProductUnit WHERE productId = ? AND unitId = ?', productId, unitId)!
  return Object.fromEntries(priceNames.map(name => [name, row[name] / scale])) as Pick<
    KnownLine,
    'salePrice' | 'pfPrice' | 'lowerPrice' | 'buyPrice'
  >
}
