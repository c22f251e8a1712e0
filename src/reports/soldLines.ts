/*
 * Builds the list of single sale lines behind the goods of a report. The page's query decides
 * which goods, days and filters are asked for, and a line opens the document it belongs to.
 */
import type { ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument, type BusinessType } from '@/common/trade/businessType'
import { count } from '@/common/values/filters'
import type { Query } from '@/shell/pages'
import { marks } from './report'

interface SoldLine {
  lineId: number
  saleId: string
  busiType: BusinessType
  saleCode: string
  saleDate: string
  customName: string
  saleAmt: number
  saleCount: number
  unitName: string
  isAnnexs: number
  outStatus: number
}

/**
 * Other types of business have no entry, and their lines get no such tag.
 */
const came: Partial<Record<BusinessType, string>> = {
  [$businessType.SaleReturn]: '退货',
  [$businessType.saleExcha]: '换货',
}

/** Every line in which these goods were sold or came back, in the days and with the filters of the report. */
export function soldLines(query: Query): ListKind<SoldLine> {
  // Only these fields of the query reach the service. A filter newly added to the report has to be
  // named here as well, or the lines would ignore it.
  const fields = [
    'skuId',
    'busiDateStart',
    'busiDateEnd',
    'warehouseId',
    'createUserId',
    'busiUserId',
    'queryBranchId',
    'customId',
    'customClassId',
  ]
  return {
    title: '商品明细流水',
    noun: '流水',
    url: $appUrl.URL_Sale_DetailPageQuery,
    failed: '获取销售单失败！',
    id: 'lineId',
    date: 'saleDate',
    period: false,
    asks: Object.fromEntries(fields.map(field => [field, query[field]])),
    scope: () => ({}),
    // `outStatus` 0 reads 待入库 for a return, whose goods come in, and 待出库 for the others.
    card: line => ({
      title: line.customName,
      label: line.saleCode,
      tags: [
        !!came[line.busiType] && [came[line.busiType]!],
        line.isAnnexs === 1 && ['附件'],
        line.outStatus === 0 && [line.busiType === $businessType.SaleReturn ? '待入库' : '待出库', 'warning'],
      ],
      amount: line.saleAmt,
      notes: [`出售数量 ${count(line.saleCount)}${line.unitName}`],
    }),
    open: ({ busiType, saleId }) => openDocument(busiType, saleId),
    flag: marks,
    leavesTo: 'below',
  }
}
