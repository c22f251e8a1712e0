/*
 * Answers the queries about stock: what lies where, what it is worth, how it moved and what the
 * moves did to its cost. Conditions are built up in `Where` objects: the goods filters and `asked`
 * choose SKUs, while `stockScope` limits the warehouses whose stock is counted. Counts, prices and
 * worths are stored multiplied by 10,000, hence the divisions by 1e4 in the SQL. Costs are
 * withheld from users who may not see them, by null in the lists and by refusal in the cost
 * history.
 */
import { allowed, signedIn, type Actions, type Call } from '../action.ts'
import { chosenGoods, matchingGoods, ofSkus } from '../goods/filter.ts'
import { withSeenPrices } from '../goods/prices.ts'
import { skuRows } from '../goods/rows.ts'
import { heldStock, stockCounts, stockScope } from '../goods/stockScope.ts'
import { orderOf, pageOf, Where } from '../query.ts'
import { types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import { among, raw, sql, type Sql } from '../sql.ts'
import { movedCounts, stockMoves } from './movements.ts'

/**
 * Both conditions must hold; failing either one hides the cost figures and the sorting by them.
 */
const seesCost = ({ user }: Call) => user.may('costPrice.see') && user.seesCost

/**
 * `total` yields 0 rather than null where a SKU has no cost row, so such goods sort as worth
 * nothing. The query around it must call ProductSku `s`.
 */
const unitWorth = raw`(SELECT total(worth) FROM SkuCost WHERE skuId = s.skuId)`

/** What a main unit costs, and what it is worth before that is rounded. */
interface Cost {
  costPrice: number
  /**
   * For one unit, like the price, not for the whole stock; multiply it by a count to get an
   * amount.
   */
  worth: number
}

/**
 * One query serves a whole page. SKUs without a cost row are absent from the map, so the caller
 * has to supply the zeros.
 */
const costsOf = ({ db }: Call, skuIds: string[]): Map<string, Cost> =>
  new Map(
    db
      .all<Cost & { skuId: string }>(
        sql`SELECT skuId, costPrice / 1e4 AS costPrice, worth / 1e4 AS worth
          FROM SkuCost WHERE skuId IN ${among(skuIds)}`,
      )
      .map(({ skuId, ...cost }) => [skuId, cost]),
  )

/** Out of these goods, the SKUs that the body asks for. */
function asked({ body }: Call, where: Where): Where {
  // This narrows the very `Where` it was handed and returns it, so pass one that nobody else uses.
  where.andIf(sql`s.upStatus = ${body.text('upStatus')}`)
  const skuIds = body.texts('skuIdArrayStr')
  // An empty list means no restriction, not an empty result.
  if (skuIds.length) where.in('s.skuId', skuIds)
  return where
}

/** The SKUs in the catalogue that a list shows. */
export const chosenSkus = (call: Call): Where => asked(call, chosenGoods(call, ofSkus))

/**
 * The SKUs of the stock: those on sale, and all others as long as they lie there, even when somebody removed them. A list
 * of the stopped ones shows them without stock, too.
 */
function skusInStock(call: Call, scope: Where): Where {
  // Once the body asks for a status, the filters decide on it; without one, only SKUs on sale pass
  // without stock.
  const isNarrowed = call.body.text('status') || call.body.text('upStatus')
  return asked(call, matchingGoods(call, ofSkus)).and(
    sql`p.isDel = 0 ${raw(isNarrowed ? '' : 'AND s.upStatus = 1')}
      OR EXISTS (SELECT 1 FROM Stock WHERE skuId = s.skuId AND realCount != 0 AND ${scope})`,
  )
}

export const stock: Actions = {
  'Stock/PageQuery': signedIn(call => {
    const { db, body } = call
    const scope = stockScope(call, 'warehouseId')
    const held = (count: string) => heldStock(count, scope)
    const where = skusInStock(call, scope)
    // Contrary to what its name suggests, the flag leaves out the goods whose count in these
    // warehouses is 0.
    if (body.flag('queryZero')) where.and(sql`${held('realCount')} != 0`)
    // Stock is summed up for all goods only when they are sorted by it.
    const ranks: Record<string, Sql> = { avalid_count: held('realCount - woutCount') }
    // Without the right to costs, not even the order of the rows may tell which goods are worth
    // more.
    if (seesCost(call)) ranks.cost_amt = sql`${held('realCount')} * ${unitWorth}`
    const column = body.text('sortOrder')
    // `hasOwn` keeps words such as `constructor` from finding something inherited. An unknown
    // column gives no rank, and the query then selects a plain 0.
    const rank = Object.hasOwn(ranks, column) ? ranks[column] : undefined
    const columns = {
      productName: 'productName',
      product_code: 'productCode',
      ...(rank && { [column]: 'rank' }),
    }
    const { list, total } = pageOf(db, body, {
      // What else is told of a SKU is looked up for those on the page: a sorted list reads every row whole.
      select: sql`s.skuId, ${rank ?? sql`0`} AS rank`,
      from: sql`Product p JOIN ProductSku s USING (productId)`,
      where,
      order: orderOf(body, columns, 'p.sort DESC, s.sort'),
    })
    const skuIds = list.map(row => row.skuId)
    const costs = seesCost(call) ? costsOf(call, skuIds) : undefined
    return {
      total,
      list: skuRows(call, skuIds, scope).map(row => {
        // Hidden costs stay undefined and become null below, whereas a visible SKU without a cost
        // row shows 0.
        const cost = costs && (costs.get(row.skuId) ?? { costPrice: 0, worth: 0 })
        return {
          ...withSeenPrices(call.user, row),
          costPrice: cost?.costPrice ?? null,
          costAmt: cost ? Math.round(cost.worth * row.realCount * 1e4) / 1e4 : null,
          mainPictureURL: row.relativePath,
        }
      }),
    }
  }),

  'Stock/QueryTotalByWarehouse': signedIn(call => {
    const scope = stockScope(call, 'warehouseId')
    const where = asked(call, matchingGoods(call, ofSkus)).and(scope)
    // The count and both selling values take what is available, but the cost total takes all of
    // `realCount`: with 40 there and `woutCount` at 10, the count is 30 and the cost covers 40.
    const available = raw`(realCount - woutCount) / 1e4`
    // The SKU's own price applies if `skuOpen` is set, otherwise that of the main unit. Count and
    // price are both scaled, so each is divided once.
    const worth = (price: string) => raw`total(${available} * iif(skuOpen, s.${price}, u.${price}) / 1e4)`
    // The left join keeps goods without a cost row in the other sums. An aggregate without
    // grouping returns one row even if nothing matches, which the `!` relies on.
    const totals = call.db.one(
      sql`SELECT total(${available}) AS totalCount, round(total(realCount / 1e4 * worth / 1e4), 4) AS totalAmt,
          ${worth('pfPrice')} AS totalPfAmt, ${worth('salePrice')} AS totalSaleAmt
        FROM Stock k JOIN ProductSku s USING (skuId) JOIN Product p USING (productId)
          JOIN ProductUnit u ON u.productId = p.productId AND isMain = 1 LEFT JOIN SkuCost USING (skuId)
          WHERE ${where}`,
    )!
    // The nulls must follow `totals` to overwrite its figures; spreading `false` adds nothing.
    const { user } = call
    return [
      {
        ...totals,
        ...(!seesCost(call) && { totalAmt: null }),
        ...(!user.seesPrice('pfPrice') && { totalPfAmt: null }),
        ...(!user.seesPrice('salePrice') && { totalSaleAmt: null }),
      },
    ]
  }),

  'Stock/Distributed': signedIn(call => {
    const { user } = call
    const scope = user.looksIntoEveryWarehouse ? new Where(sql`1`) : stockScope(call, 'warehouseId')
    // The scope `1` excludes nothing, so the company has to be named here.
    scope.and(sql`k.companyId = ${user.companyId}`)
    return call.db.all(
      sql`SELECT warehouseId, warehouseName, ${stockCounts} FROM Stock k JOIN Warehouse USING (warehouseId)
        WHERE ${scope} AND skuId = ${call.body.text('skuId')} AND isDel = 0 GROUP BY warehouseId
        ORDER BY warehouseCode`,
    )
  }),

  'Stock/FlowPageQuery': signedIn(call => {
    const { body, user } = call
    const where = new Where(sql`m.companyId = ${user.companyId} AND m.skuId = ${body.text('skuId')}`).search(
      body.text('busiCode'),
      'code',
    )
    // A kind with two sides is asked for as a whole: 850 for transfers, 500 for assemblies, 400 for stocktakings.
    const kind = body.whole('busiType')
    const isTwoSided = [types.stocktaking, types.assembly, types.transfer].includes(kind)
    // With 850 this takes in 850 to 852; a kind with one side has equal ends and matches itself
    // alone. A kind of 0 leaves all of them in.
    if (kind) where.and(sql`m.type BETWEEN ${kind} AND ${isTwoSided ? kind + 2 : kind}`)
    return stockMoves(
      call,
      where,
      sql`m.isWriteBack, ${movedCounts}, coalesce(customName, supplierName) AS correspondingUnitName`,
    )
  }),

  'Stock/CostPageQuery': allowed('costPrice.see', call => {
    const { body, user } = call
    // `allowed` has checked the right only; this adds the second half of `seesCost`.
    refuseIf(!user.seesCost, '无此操作权限')
    const where = new Where(
      sql`m.companyId = ${user.companyId} AND m.skuId = ${body.text('skuId')} AND m.isWriteBack = 0
        AND isWaiting = 0`,
    )
    // Splits a signed count into two columns: a stored -300000 gives an `inCount` of 0 and an
    // `outCount` of 30. In the price, sign and scale cancel out between amount and count, `1.0 *`
    // prevents whole-number division, and `iif` avoids dividing by 0.
    const side = (name: string, sign: string) => raw`max(${sign}count, 0) / 1e4 AS ${name}Count,
      iif(${sign}count > 0, 1.0 * costAmt / count, 0) AS ${name}Price, max(${sign}costAmt, 0) / 1e4 AS ${name}Amt`
    return stockMoves(
      call,
      where,
      sql`${side('in', '')}, ${side('out', '-')},
        afterCount / 1e4 AS costCount, afterPrice / 1e4 AS costPrice, afterAmt / 1e4 AS costAmt`,
    )
  }),
}
