import { post } from '@/common/request/request'
import type { Annex } from '@/common/request/upload'
import type { AnyPartner } from '@/common/trade/partners'
import { dateText } from '@/common/values/dates'
import { fixed, toNumber, type Numeric } from '@/common/values/numbers'
import { toast } from '@/shell/feedback'
import { newDocument, type OpenDocument } from './document'
import type { DocumentKind } from './kind'
import { newLine, type Line } from './line'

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
  /** What the line's own discount took off each unit. */
  discountAmt?: Numeric
  taxRate: Numeric
  remark: string | null
  locationCode: string | null
  isExpiry: number
  isSerial: number
  expiryId: string | null
  expiryNo: string | null
  /** Ids, joined by commas. */
  serialIdString: string | null
  serialNoString: string | null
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
 * What was agreed on comes along: goods, count, price, tax. Serial numbers and chosen batches do so out of a void document
 * alone: its goods are those of the copy, and a valid one's are not. A batch that is written down may be another one.
 */
function copyLine(saved: SavedLine, doc: OpenDocument, isVoid: boolean): Line {
  const { names, tracking } = doc.kind
  const { productId, productName, productCode, skuId, specification, unitName, giftFlag, taxRate } = saved
  const { ratio, locationCode, isExpiry, isSerial, expiryId, expiryNo, serialIdString, serialNoString } =
    saved
  const amounts = saved as unknown as Record<string, Numeric>
  const price = names.price ? toNumber(amounts[names.price]) : 0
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
    isExpiry,
    isSerial,
    unitId: saved.productUnitId,
    count: toNumber(amounts[names.count]),
    decided: { agreed: price, takenOff: saved.discountAmt },
    remark: saved.remark ?? '',
    sends: saved.comboId ? { comboId: saved.comboId } : undefined,
  })
  if (isVoid && tracking) {
    if (expiryId && tracking.batch === 'chosen') line.batch = { expiryId, expiryNo: expiryNo ?? '' }
    const ids = serialIdString?.split(',')
    const numbers = tracking.serials(line) === 'entered' ? serialNoString?.split(',') : ids
    // A code that was scanned may hold a comma itself: such numbers are entered anew.
    if (numbers && numbers.length === ids?.length) line.serials = numbers
  }
  return line
}
