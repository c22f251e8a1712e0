import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { toast } from '@/shell/feedback'
import type { OpenDocument } from '../document'
import type { Line } from '../line'

interface LastPrice {
  skuId: string
  unitId: string
  /** Null: nobody knows, and all that is told is the tax. */
  lastSalePrice: number | null
  /** What the line's own discount had taken off; not told of goods that go back. */
  discountAmt?: number
  updateTime: string
  /** Told of goods that go back. */
  taxRate?: number
  /** … and whether more go back than there are left. */
  isBeyond?: boolean
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_CustomSkuprice_List: LastPrice[]
    URL_SupplierSkuprice_List: LastPrice[]
  }
}

/**
 * Notes on each line what the customer paid last for its goods, at wholesale or retail as they are sold now; of goods that
 * go back, what was paid when they came, whichever way that was. False: it could not be had, and the user knows.
 */
export async function findLastPrices(lines: Line[], doc: OpenDocument): Promise<boolean> {
  const { returns, refunds, partner } = doc.kind
  const { id } = partner!.kind
  const question = () => ({
    [id]: doc.partner?.[id],
    ...(returns ? { comesBack: 1 } : { saleType: doc.saleType }),
    // Of 5 bought and 1 given, 6 come back for the price of 5.
    skuIdUnitIdConditionList: lines.map(({ skuId, unitId, count }) => ({
      skuId,
      unitId,
      ...(returns && { count }),
    })),
  })
  const asked = question()
  const reply = await post(returns ?? $appUrl.URL_CustomSkuprice_List, asked)
  // What one customer paid is nothing to the next, who was chosen meanwhile.
  if (JSON.stringify(question()) !== JSON.stringify(asked)) return findLastPrices(lines, doc)
  if (!reply.invStaus) toast(returns && !refunds ? '获取进货税率失败！' : '获取上次售价失败！')
  else
    for (const line of lines) {
      const last = reply.returnData.find(row => row.skuId === line.skuId && row.unitId === line.unitId)
      line.lastPrice = last?.lastSalePrice ?? null
      line.lastDiscount = last?.discountAmt
      line.lastPriceTime = last?.updateTime ?? null
      line.lastTaxRate = last?.taxRate
      line.isBeyond = last?.isBeyond
    }
  return reply.invStaus
}
