import { watch } from 'vue'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { getBranchInfo } from '@/common/session/scope'
import { isOn } from '@/common/session/settings'
import { toNumber } from '@/common/values/numbers'
import { toast } from '@/shell/feedback'
import { firstTaxRate, keepTax, type OpenDocument } from '../document'
import type { Check } from '../kind'
import { isOrdinary, type Line } from '../line'
import { startPriceName, takePrice } from '../prices'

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
  const reply = await post($appUrl.URL_CustomSkuprice_List, {
    customId: doc.partner?.customId,
    // What comes back was paid for, whichever way it was sold.
    ...(doc.kind.refunds ? { comesBack: 1 } : { saleType: doc.saleType }),
    skuIdUnitIdConditionList: lines.map(({ skuId, unitId }) => ({ skuId, unitId })),
  })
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

const hasLastPrice = (line: Line) => toNumber(line.lastPrice) !== 0

/**
 * New lines take over what the customer paid last, unless the company wants that price only on offer. A line that the
 * user has priced while the answer was on its way keeps his price.
 */
export async function applyLastPrices(doc: OpenDocument): Promise<void> {
  const asked = doc.lines
    .filter(line => isOrdinary(line) && !line.lastPriceAsked)
    .map(line => ({ line, price: line.price }))
  if (
    !asked.length ||
    !(await findLastPrices(
      asked.map(({ line }) => line),
      doc,
    ))
  )
    return
  const takesOver = !doc.kind.cart.offersLastPrice && !isOn('KeepsListPrice')
  for (const { line, price } of asked) {
    const isNews = !line.lastPriceAsked
    line.lastPriceAsked = true
    if (takesOver && isNews && line.price === price && hasLastPrice(line))
      takePrice(line, 'lastPrice', doc.partner)
  }
}

/** What is given back was settled when the goods were sold: neither price nor tax is his to say. */
export const refundsLastPrices = ({ kind }: OpenDocument) => !!kind.refunds && getBranchInfo().isProhibitPrice

async function refund(doc: OpenDocument): Promise<boolean> {
  const { lines, partner } = doc
  if (!lines.length) return true
  if (!(await findLastPrices(lines, doc)) || partner !== doc.partner) return false
  for (const line of lines) {
    takePrice(line, line.lastPrice === null ? startPriceName(line, doc)! : 'lastPrice', partner)
    line.taxRate = line.lastTaxRate ?? firstTaxRate(doc)
    line.lastPriceAsked = true
  }
  keepTax(doc)
  return true
}

/**
 * List prices are more than many customers paid. Whoever may change prices corrects them; for everybody else, goods that
 * come back cost what the customer paid last.
 */
export function useRefunds(doc: OpenDocument): void {
  if (!refundsLastPrices(doc)) return
  watch(
    () => [doc.partner, ...doc.lines.map(({ id }) => id)],
    () => {
      for (const line of doc.lines) line.lastPriceAsked = false
      void refund(doc)
    },
  )
}

/** Nothing is given back before it is known what was paid: not by a quick thumb, nor without a network. */
export const refundsAreKnown: Check = doc =>
  !refundsLastPrices(doc) || doc.lines.every(line => line.lastPriceAsked) || refund(doc)
