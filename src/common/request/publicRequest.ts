import { toast } from '@/shell/feedback'
import { $appUrl } from './appUrl'
import { addMonths, today } from '@/common/values/dates'
import { decimal, type Numeric } from '@/common/values/numbers'
import { post } from './request'
import { isOn } from '@/common/session/settings'

/** Questions that documents of several kinds ask. None rejects: whatever fails gives the empty answer. */

interface Sku {
  skuId: string
}

/** One of the places where a SKU lies in a warehouse. */
export interface SkuLocation extends Sku {
  locationId: string
  locationCode: string
}

/** Where SKUs lie in a warehouse; nothing is asked while the company keeps no storage locations. */
export async function getProductSkuLocation(skus: Sku[], warehouseId: string): Promise<SkuLocation[]> {
  if (!isOn('Locations') || !skus.length || !warehouseId) return []
  const skuIdArray = skus.map(({ skuId }) => ({ skuId }))
  const reply = await post($appUrl.URL_ProductSkuLocation_List, { warehouseId, skuIdArray })
  return reply.invStaus ? reply.returnData : []
}

export interface SkuStock extends Sku {
  /** What can be had, in the main unit. */
  avalidCount: Numeric
  status: number
}

/**
 * What a warehouse has of a document's SKUs; those without stock are missing in the answer. No document asks today: goods are
 * picked with their stock.
 */
export async function getStock(lines: Sku[], warehouseId: string): Promise<SkuStock[]> {
  const reply = await post($appUrl.URL_Stock_PageQuery, {
    page: 1,
    pageSize: Math.max(lines.length, 200),
    warehouseId,
    skuIdArrayStr: lines.map(({ skuId }) => skuId),
    queryZero: 1,
    status: 0,
    upStatus: 1,
  })
  return reply.invStaus ? reply.returnData.list : []
}

export interface MonthOfDebt {
  month: string
  saleAmt: Numeric
  receviveArrearsAmt: Numeric
  saleHxAmount: Numeric
  payArrearsAmt: Numeric
  saleReturnHxAmount: Numeric
}

/**
 * Whether a customer who pays by the month is locked: one of the four months before the last one is not settled,
 * its sales less what was paid on them and less the open returns.
 */
export async function getCustomPeriodInitAmt(customId: string): Promise<boolean> {
  const month = (back: number) => addMonths(today(), -back).slice(0, 7)
  const reply = await post($appUrl.URL_CustomReceivable_Reconciliation, {
    correspondingUnitId: customId,
    startMonth: month(5),
    endMonth: month(2),
  })
  const months = (reply.invStaus && reply.returnData.arrearsMonthList) || []
  return months.some(({ receviveArrearsAmt, saleHxAmount, payArrearsAmt, saleReturnHxAmount }) => {
    const returns = decimal(payArrearsAmt).abs().minus(decimal(saleReturnHxAmount))
    return decimal(receviveArrearsAmt).minus(decimal(saleHxAmount)).gt(returns)
  })
}

/** A combo on offer for a product. */
export interface Combo {
  comboId: string
  name: string
  imageUrl: string | null
  remark: string | null
}

export async function getCombo(productId: string, customId: string): Promise<Combo[]> {
  const reply = await post($appUrl.URL_ProductCombo_ComboPageQueryByProduct, {
    page: 1,
    pageSize: 5,
    productId,
    giftStatus: 1,
    channelTypeArray: '0,2',
    customId,
    isQueryUnBindData: 1,
  })
  if (reply.invStaus) return reply.returnData.list
  toast('获取套餐失败！')
  return []
}

/** A combo with its goods (`productList`), gift tiers (`giftList`) and their gifts (`giftProductList`). */
export async function getComboDetail<Detail>(comboId: string): Promise<Detail | undefined> {
  const reply = await post<Detail>($appUrl.URL_ProductCombo_ComboDetail, { comboId })
  if (reply.invStaus) return reply.returnData
  toast('获取套餐失败！')
}
