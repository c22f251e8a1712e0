/**
 * Pairs the reports of the service with queries that add up the same year. sums builds the text
 * for reports on lines, grouped by whatever key the report is told by; bills is the start for
 * those that count whole documents. The table at the end is written without bodies, and the map
 * adds the same period and page size to all of them. Reports by day get 10,000 rows, as their
 * queries have no LIMIT and a year has more than 15 days; the others get 15.
 */
const day = (back: number) => new Date(Date.now() - back * 86_400_000).toISOString().slice(0, 10)
/**
 * Worked out once on loading, so the queries and the bodies speak of the same days. busiDate is
 * text that begins with the day, so comparing it with a bare day as text keeps that whole day.
 */
const [year, today] = [day(365), day(0)]

/** What every report has to add up: goods and their cost, line by line, by what the report is told by. */
const sums = (types: string, key: string, order: string) =>
  `SELECT ${key} AS key, sum(amt) AS amt, sum(taxAmt), sum(DocLine.count * ratio), sum(StockMove.costAmt)
   FROM Doc JOIN DocLine USING (docId) JOIN StockMove USING (docId, lineId)
   WHERE Doc.companyId = ?1 AND Doc.type IN (${types}) AND Doc.isWriteBack = 0 AND Doc.busiDate >= '${year}'
   GROUP BY key ORDER BY ${order}`
/**
 * The last argument is both order and limit: left out, it gives the 15 largest amounts, while 'key
 * DESC' gives all days. The key '1' is the same for all rows, so it adds everything up into a
 * single one. A key that two of the joined tables have needs its table's name, as in
 * DocLine.skuId.
 */
const sales = (key: string, order = 'amt DESC LIMIT 15') => [sums('201, 202, 250', key, order)]
const purchases = (key: string, order = 'amt DESC LIMIT 15') => [sums('301, 302', key, order)]
/**
 * Stops after IN, so whoever uses it has to go on with the types in brackets; more conditions can
 * follow those.
 */
const bills = `FROM Doc WHERE companyId = ?1 AND isWriteBack = 0 AND busiDate >= '${year}' AND type IN`

/** Reports over a year beside the least SQL that adds up the same: what, action, body, queries. */
export const reports: [what: string, path: string, body: object, bare: string[]][] = (
  [
    ['按日期-销售', 'ReportForSale/PageQueryForBusiDate', sales('substr(Doc.busiDate, 1, 10)', 'key DESC')],
    ['按客户-销售', 'ReportForSale/PageQueryForCustom', sales('partnerId')],
    ['按商品-销售', 'ReportForSale/PageQueryForProduct', sales('DocLine.skuId')],
    ['按商品-销售，合计', 'ReportForSale/PageQueryForProductTotal', sales('1')],
    ['业绩报表', 'ReportForPerformance/PageQueryForEmployee', sales('busiUserId')],
    [
      '按日期-进货',
      'ReportForBuy/PageQueryForBusiDate',
      purchases('substr(Doc.busiDate, 1, 10)', 'key DESC'),
    ],
    ['按供应商-进货', 'ReportForBuy/PageQueryForSupplier', purchases('partnerId')],
    ['按商品-进货', 'ReportForBuy/PageQueryForProduct', purchases('DocLine.skuId')],
    [
      '进销存汇总',
      'ReportForBuyAndSale/PageQueryForProduct',
      [
        sums('201, 202, 250, 301, 302', 'DocLine.skuId', 'amt DESC LIMIT 15'),
        'SELECT skuId, sum(realCount) FROM Stock WHERE companyId = ?1 GROUP BY 1',
      ],
    ],
    ['利润报表', 'ReportForProfit/List', sales('1')],
    [
      '经营日报',
      'ReportBIForManage/BusiData',
      [
        `SELECT type, count(*), sum(dueAmt), sum(max(dueAmt - paidAmt - coalesce(
           (SELECT sum(amt) FROM WriteOff WHERE billDocId = Doc.docId), 0), 0))
         ${bills} (103, 104, 200, 201, 202, 250, 300, 301, 302) GROUP BY type`,
      ],
    ],
    [
      '销售额的单据',
      'ReportForSale/PageQueryForBill',
      [
        `SELECT *, (SELECT customName FROM Custom WHERE customId = partnerId) ${bills} (201, 202, 250) AND lineAmt != 0
         ORDER BY busiDate DESC, docId LIMIT 15`,
        `SELECT count(*) ${bills} (201, 202, 250) AND lineAmt != 0`,
      ],
    ],
  ] as [string, string, string[]][]
).map(([what, path, bare]) => [
  `${what}，一年`,
  path,
  {
    busiDateStart: year,
    busiDateEnd: today,
    pageSize: what.includes('日期') ? 10_000 : 15,
    figure: 'saleAmt',
  },
  bare,
])
