import { $appUrl } from '@/common/request/appUrl'
import { getProductSkuLocation } from '@/common/request/publicRequest'
import { post } from '@/common/request/request'
import type { Annex } from '@/common/request/upload'
import type { AnyPartner } from '@/common/trade/partners'
import { dateText } from '@/common/values/dates'
import { goodsTitle } from '@/common/trade/specifications'
import { decimal, fixed, toNumber, type Numeric } from '@/common/values/numbers'
import { hideLoading, modal, showLoading, toast } from '@/shell/feedback'
import { newDocument, type OpenDocument } from './document'
import { lineOfSku, shareStock } from './goods/goods'
import type { GoodsUnit, SkuRow } from './goods/rows'
import type { DocumentKind } from './kind'
import { newLine, type Line } from './line'
import { placeLine } from './locations'

/** A line as a saved document has it; its price and count go by the names of the kind. */
export interface SavedLine {
  productId: string
  productName: string
  productCode: string
  skuId: string
  specification: string | null
  productUnitId: string
  unitName: string
  /** Main units in one such unit when it was written. */
  ratio: number
  giftFlag: 0 | 1
  taxRate: Numeric
  remark: string | null
  locationCode: string | null
  expiryId: string | null
  expiryNo: string | null
  /** Ids, joined by commas. */
  serialIdString: string | null
  /** The combo that it was sold in. */
  comboId?: string | null
}

/** What a new document takes over from a saved one, beside its lines and amounts, which each kind calls otherwise. */
export interface SavedBill {
  isWriteBack: number
  /** 0 wholesale, 1 retail; other sales took what was paid for before, and of old orders nobody knows. */
  saleType?: number | null
  discountRate?: Numeric
  discountAmt?: Numeric
  /** 1: the rate was typed, and the amount followed. */
  isRateAgreed?: number
  otherFee?: Numeric
  remark: string | null
  customId?: string
  supplierId?: string
  warehouseId?: string
  accountId?: string | null
  sysAnnexList?: Annex[] | null
  sendName?: string | null
  sendLinkPhone?: string | null
  sendAddress?: string | null
  sendDate?: string | null
}

/**
 * A new document that begins as a saved one: a copy, one that is edited, or a bill turned from a pre-order. `sends` says
 * which, as in `{ offerId }`.
 */
export function documentFrom(
  kind: DocumentKind,
  saved: SavedBill,
  sends: OpenDocument['sends'] = {},
): OpenDocument {
  const { names } = kind
  const fields = saved as unknown as Record<string, Numeric>
  const lines = (saved as unknown as Record<string, SavedLine[] | undefined>)[names.lines] ?? []
  const doc = newDocument(kind)
  doc.lines = lines.map(line => copyLine(line, doc, saved.isWriteBack === 1))
  Object.assign(doc, {
    typed: saved.isRateAgreed ? 'discountRate' : 'discountAmt',
    discountRate: toNumber(saved.discountRate ?? 100),
    discountAmt: toNumber(saved.discountAmt),
    // As its field has it, so that nobody seems to have typed it.
    otherFee: String(toNumber(saved.otherFee) || ''),
    paid: paidAs(fields, doc),
    remark: saved.remark ?? '',
    saleType: saved.saleType === 1 ? 1 : 0,
    // Where its goods lie and its money goes; their pickers know whether that still holds.
    warehouseId: saved.warehouseId ?? '',
    accountId: saved.accountId ?? '',
    agreedWith: (kind.partner && saved[kind.partner.kind.id]) ?? '',
    isAgain: !!sends.copiedId && saved.isWriteBack !== 1,
    sends,
  })
  if (kind.delivers && saved.sendName)
    doc.delivery = {
      isOn: true,
      customId: saved.customId ?? '',
      recName: saved.sendName,
      recPhone: saved.sendLinkPhone ?? '',
      recAddress: saved.sendAddress ?? '',
      sendDate: dateText(saved.sendDate, 'yyyy-MM-dd'),
    }
  return doc
}

/** What was paid in full stays so when the goods change; any other amount was that of the day. */
function paidAs(
  saved: Record<string, Numeric>,
  { kind: { names, settlement }, paid: atFirst }: OpenDocument,
) {
  if (!names.paid || atFirst === null) return atFirst
  const [due, paid] = [names.due, names.paid].map(name => toNumber(saved[name!]))
  return settlement?.follows && due && paid === due ? null : fixed(paid)
}

/** The partner of a saved document as he is today: his prices, his address, what he owes. */
export async function findPartner(
  doc: OpenDocument,
  saved: Pick<SavedBill, 'customId' | 'supplierId'>,
): Promise<void> {
  const kind = doc.kind.partner?.kind
  const partnerId = kind && saved[kind.id]
  if (!partnerId) return
  const { url, failed } = kind.detail
  const reply = await post<AnyPartner>(url, { [kind.id]: partnerId, searchType: 2 })
  if (!reply.invStaus) return toast(failed)
  // Another one may have been chosen meanwhile.
  if (!doc.partner || doc.partner[kind.id] === partnerId) doc.partner = reply.returnData
}

/**
 * What was agreed on comes along: goods, count, price, tax. Batch and serial numbers do so only where they are chosen,
 * and out of a void document, whose goods are back; those of a valid one have left.
 */
function copyLine(saved: SavedLine, doc: OpenDocument, isVoid: boolean): Line {
  const { names, tracking } = doc.kind
  const { productId, productName, productCode, skuId, specification, unitName, giftFlag, taxRate } = saved
  const { ratio, locationCode, expiryId, expiryNo, serialIdString } = saved
  const amounts = saved as unknown as Record<string, Numeric>
  const line = newLine({
    doc,
    productId,
    productName,
    productCode,
    skuId,
    specification,
    unitName,
    ratio,
    giftFlag,
    decidedTax: taxRate ?? null,
    locationCode,
    unitId: saved.productUnitId,
    count: toNumber(amounts[names.count]),
    decided: { agreed: names.price ? toNumber(amounts[names.price]) : 0 },
    remark: saved.remark ?? '',
    sends: saved.comboId ? { comboId: saved.comboId } : undefined,
  })
  if (isVoid && tracking) {
    if (expiryId && tracking.batch === 'chosen') line.batch = { expiryId, expiryNo: expiryNo ?? '' }
    if (serialIdString && tracking.serials(line) === 'stocked') line.serials = serialIdString.split(',')
  }
  return line
}

/** What a line has from its goods, whatever was agreed on. */
const ofGoods = [
  ...(['unitId', 'unitName', 'ratio', 'isDecimal', 'relativePath', 'skuCode', 'barCode'] as const),
  ...(['isExpiry', 'validDayNum', 'isSerial', 'avalidCount', 'countedAt', 'mayHaveLeft'] as const),
  ...(['salePrice', 'pfPrice', 'lowerPrice', 'buyPrice'] as const),
]

/**
 * The unit of a line as its goods have it today. Where it holds another number by now, 2 boxes of 12 go on as 24 bottles
 * at a twelfth of the price; but what was ordered stays, and is delivered, by the box that was agreed on.
 */
function unitToday(
  line: Line,
  { sysProductUnitList: units }: SkuRow,
  { opened }: OpenDocument,
): GoodsUnit | undefined {
  const { ratio, most } = line
  const unit = units.length > 1 ? units.find(({ unitName }) => unitName === line.unitName) : units[0]
  if (!unit || unit.ratio === ratio) return unit
  if (opened || most !== undefined) return { ...unit, ratio }
  const inPieces = (count: Numeric) => decimal(count).times(ratio).round(4).toNumber()
  line.count = inPieces(line.count)
  if (line.batch?.avalidCount) line.batch.avalidCount = inPieces(line.batch.avalidCount)
  if (line.decided && !('name' in line.decided))
    line.decided = { agreed: decimal(line.fullPrice).div(ratio).round(4).toNumber() }
  return units.find(({ isMain }) => isMain)
}

/**
 * Brings a line up to date with its goods: stock in the document's warehouse, list prices, and the unit. False: they are
 * no longer offered, or not in that unit.
 */
function refreshLine(line: Line, sku: SkuRow | undefined, doc: OpenDocument): boolean {
  const unit = sku && unitToday(line, sku, doc)
  if (!unit) return false
  const fresh = lineOfSku(sku, unit, doc)
  Object.assign(line, Object.fromEntries(ofGoods.map(name => [name, fresh[name]])))
  return true
}

/** What the shop no longer offers is not sold again by copying an old bill; the user is told what is missing. */
function leaveOut(gone: Line[], doc: OpenDocument): void {
  doc.lines = doc.lines.filter(line => !gone.includes(line))
  void modal({
    title: '部分商品未复制',
    content: `已停售、删除或更换单位：\n${gone.map(goodsTitle).join('\n')}`,
    confirmText: '知道了',
    cancelText: '',
  })
}

/** A copied sale has what the shop still sells; what was bought, ordered or chosen before comes all the same. */
const offered = ({ sends, kind }: OpenDocument) =>
  sends.copiedId && kind.onSale === 'skus' ? { upStatus: 1 } : {}

/**
 * The lines of a copy follow its warehouse; batches and serial numbers lie in the one where they were chosen. False:
 * the user was told why they are not what he expects.
 */
export async function refreshLines(doc: OpenDocument, formerWarehouse: string): Promise<boolean> {
  const { lines, warehouseId } = doc
  const { tracking } = doc.kind
  const skuIds = [...new Set(lines.map(({ skuId }) => skuId))]
  if (!skuIds.length) return true
  showLoading('加载商品中...')
  const reply = await post($appUrl.URL_Product_PageQuerySKU, {
    page: 1,
    pageSize: skuIds.length,
    stockQueryWarehouseId: warehouseId,
    querySkuIdStrs: skuIds.join(),
    ...offered(doc),
    isDel: 0,
  })
  const places = reply.invStaus ? await getProductSkuLocation(lines, warehouseId) : []
  hideLoading()
  if (warehouseId !== doc.warehouseId) return true
  if (!reply.invStaus) {
    toast('获取商品列表失败！')
    return false
  }
  const gone: Line[] = []
  for (const line of lines) {
    const sku = reply.returnData.list.find(({ skuId }) => skuId === line.skuId)
    if (!refreshLine(line, sku, doc)) gone.push(line)
    placeLine(line, places)
    if (formerWarehouse === warehouseId) continue
    // What was chosen out of the former one's stock is not here.
    if (tracking?.batch === 'chosen') line.batch = null
    if (tracking?.serials(line) === 'stocked') line.serials = null
  }
  if (doc.kind.guardsStock)
    for (const { skuId, avalidCount } of reply.returnData.list) {
      const own = doc.lines.filter(line => line.skuId === skuId)
      if (own.length > 1) shareStock(own, avalidCount)
    }
  if (!doc.sends.copiedId || !gone.length) return true
  leaveOut(gone, doc)
  return false
}
