import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { getBranchInfo } from '@/common/session/scope'
import { toast } from '@/shell/feedback'
import type { OpenDocument } from '../document'
import type { Line } from '../line'

export interface LastPrice {
  skuId: string
  unitId: string
  lastSalePrice: number
  updateTime: string
  /** Told of goods that come back. */
  taxRate?: number
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_CustomSkuprice_List: LastPrice[]
  }
}

/** Notes on each line what the customer paid last for its goods, at wholesale or retail as they are sold now. False: it could not be had, and the user knows. */
export async function findLastPrices(lines: Line[], doc: OpenDocument): Promise<boolean> {
  const { partner, kind } = doc
  const reply = await post($appUrl.URL_CustomSkuprice_List, {
    customId: partner?.customId,
    // What comes back was paid for, whichever way it was sold.
    ...(kind.refunds ? { comesBack: 1 } : { saleType: doc.saleType }),
    skuIdUnitIdConditionList: lines.map(({ skuId, unitId }) => ({ skuId, unitId })),
  })
  // What one customer paid is nothing to the next, who was chosen meanwhile.
  if (partner !== doc.partner) return findLastPrices(lines, doc)
  if (!reply.invStaus) toast('获取上次售价失败！')
  else
    for (const line of lines) {
      const last = reply.returnData.find(row => row.skuId === line.skuId && row.unitId === line.unitId)
      line.lastPrice = last?.lastSalePrice ?? null
      line.lastPriceTime = last?.updateTime ?? null
      line.lastTaxRate = last?.taxRate
    }
  return reply.invStaus
}

/** What is given back was settled when the goods were sold: neither price nor tax is his to say. */
export const refundsLastPrices = ({ kind }: OpenDocument) => !!kind.refunds && getBranchInfo().isProhibitPrice
