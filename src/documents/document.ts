import { computed, reactive } from 'vue'
import type { NewPictures } from '@/common/page/pictures'
import { getBranchInfo } from '@/common/session/scope'
import { isOn, settingValue } from '@/common/session/settings'
import { isWalkIn, type AnyPartner } from '@/common/trade/partners'
import { now } from '@/common/values/dates'
import { fixed, type Numeric } from '@/common/values/numbers'
import { getCurrentPages, navigateBack, thisPage } from '@/shell/pages'
import type { Lock } from './credit'
import type { SkuRow } from './goods/rows'
import type { DocumentKind } from './kind'
import { newForm, type BillForm } from './lastTry'
import type { Line } from './line'
import { lacking, settle } from './scan/lacking'
import type { Terms } from '../../rules/lineCost'
import { billDiscount, difference, settlement, totals, type BillDiscount } from './money'

/** Where the goods are sent. */
interface Delivery {
  isOn: boolean
  /** Whose address it is: another customer gets his own. */
  customId: string
  recName: string
  recPhone: string
  recAddress: string
  /** "yyyy-MM-dd" */
  sendDate: string
}

/**
 * A code that was read for a document and did not become a piece of it: the service is being asked, or it was `found` and
 * waits for its turn, or there is a reason `why` it was read in vain.
 */
export interface ReadCode {
  code: string
  /** What the lines of its goods are known by: the code itself, or their number where a size is still to be chosen. */
  goodsCode: string
  /** So many pieces of its goods the document had then. */
  had: number
  found?: SkuRow[]
  why?: string
}

/**
 * A document while it is written: one reactive state on its own page. Pickers, carts and scan pages work on this very
 * object, so there is nothing to hand back.
 */
export interface OpenDocument extends BillDiscount, BillForm {
  readonly kind: DocumentKind
  lines: Line[]
  /** What was scanned and was not counted by itself; `lacking` tells which of it is not among the lines. */
  uncounted: ReadCode[]
  partner: AnyPartner | null
  /** How its lines begin; what each of them costs follows from that. */
  readonly terms: Terms
  /** For whom its prices were looked up. */
  pricedFor: string
  /** A document that begins as a saved one has the prices and gifts that were agreed on with this partner. */
  agreedWith: string
  /** Gifts that wait for him while another one is chosen, each with its place. */
  heldGifts: { line: Line; at: number }[]
  /** Of an exchange, what goes out for these goods. */
  swappedFor?: OpenDocument
  /** Where goods are looked up; for some kinds no more than that. */
  warehouseId: string
  warehouseName: string
  /** Where a transfer brings them. */
  toWarehouseId: string
  toWarehouseName: string
  /** 0 wholesale, 1 retail: which price new lines begin with. */
  saleType: 0 | 1
  typeId: string
  typeName: string
  /** The rate in percent that new lines begin with; null where the company adds no tax. */
  taxRate: Numeric
  accountId: string
  accountName: string
  otherFee: string | number
  /** What is used up of a deposit. */
  depositAmt: string | number
  /** Null: what is due, whatever changes it, until somebody types another amount. */
  paid: string | number | null
  busiUserId: string
  busiUserName: string
  /** What each line cost when that was said, once another partner was chosen since. */
  paidFor: Map<Line['id'], string> | null
  /** Null: the date follows the clock. */
  pickedDate: string | null
  /** It is a copy of a valid document, which is sold or bought once more. */
  isAgain: boolean
  isInvoice: boolean
  delivery: Delivery
  remark: string
  /** Only where its form may close before it is saved; otherwise they are the form's. */
  pictures?: NewPictures
  /** Fields that travel as they are, such as the pre-order that this bill is turned from. */
  sends: Record<string, unknown>
  /** A saved document that is changed here, as it would have been sent when it was opened. */
  opened: Record<string, unknown> | null
  /** Why the customer may not be sold to now, once that is looked up. */
  lock: Promise<Lock | null> | null
}

export function newDocument(kind: DocumentKind): OpenDocument {
  const terms = computed(() => termsOf(doc))
  const doc: OpenDocument = reactive<OpenDocument>({
    get terms() {
      return terms.value
    },
    kind,
    ...newForm(),
    lines: [],
    uncounted: [],
    partner: null,
    pricedFor: '',
    agreedWith: '',
    heldGifts: [],
    warehouseId: '',
    warehouseName: '',
    toWarehouseId: '',
    toWarehouseName: '',
    saleType: kind.saleType ?? 0,
    typeId: '',
    typeName: '',
    ...taxSettings(kind),
    accountId: '',
    accountName: '',
    typed: 'discountAmt',
    discountRate: 100,
    discountAmt: 0,
    otherFee: '',
    depositAmt: '',
    paid: paidAtFirst(kind),
    paidFor: null,
    busiUserId: '',
    busiUserName: '',
    pickedDate: null,
    isAgain: false,
    isInvoice: false,
    delivery: { isOn: false, customId: '', recName: '', recPhone: '', recAddress: '', sendDate: '' },
    remark: '',
    sends: {},
    opened: null,
    lock: null,
  })
  return doc
}

/** How lines begin on this document, for its customer. */
function termsOf(doc: OpenDocument): Terms {
  const { kind, partner, swappedFor } = doc
  return {
    begins: kind.startPrice?.(doc),
    taxRate: doc.taxRate,
    customer: partner,
    takesLast: asksLastPrice(doc) && !kind.cart.offersLastPrice && !isOn('KeepsListPrice'),
    hasDiscounts: !!kind.cart.lineDiscount && isOn('LineDiscount'),
    isForAnother: isForAnother(doc),
    goesBack: !!kind.returns,
    swap: swappedFor && { back: doc.lines, out: swappedFor.lines, terms: swappedFor.terms },
  }
}

/** Only sales ask what the customer paid last, unless he is many people. */
export const asksLastPrice = ({ kind, partner }: OpenDocument) =>
  !!kind.cart.prices?.includes('lastPrice') && !isWalkIn(partner)

/**
 * Who may not change prices does not hand on to another customer what was agreed with the first one. The next walk-in
 * customer is another one, too, unless his own bill is put right.
 */
function isForAnother({ kind, partner, agreedWith, isAgain }: OpenDocument): boolean {
  if (!agreedWith || !partner || !getBranchInfo().isProhibitPrice) return false
  return partner[kind.partner!.kind.id] !== agreedWith || (isWalkIn(partner) && isAgain)
}

/**
 * Begins the next bill in the place of this one. It is written at the same counter; all else, also what this one was
 * copied from, is gone with it.
 */
export function beginNext(doc: OpenDocument, partner: AnyPartner | null): void {
  const { kind, saleType, accountId, accountName } = doc
  const { warehouseId, warehouseName, toWarehouseId, toWarehouseName } = doc
  const { terms: _, ...next } = newDocument(kind.copies ?? kind)
  Object.assign(doc, next, {
    partner,
    uncounted: lacking(doc),
    saleType,
    accountId,
    accountName,
    warehouseId,
    warehouseName,
    toWarehouseId,
    toWarehouseName,
  })
  settle(doc)
}

/** Nothing, or what is due where the company wants that. */
export const paidAtFirst = ({ settlement }: DocumentKind) =>
  settlement?.follows && isOn(settlement.follows) ? null : ''

/** The rate that the company adds to this kind; null where it adds none. */
export const taxSettings = ({ tax }: DocumentKind) => ({
  taxRate: tax && isOn(tax) ? (settingValue(tax) ?? 0) : null,
})

/** Goods that were taxed before stay so, even if the company has stopped taxing new ones. */
export const isTaxed = ({ taxRate, lines }: OpenDocument) =>
  taxRate !== null || lines.some(line => line.taxRate !== 0)

/** Who picks a past day for a count, but no time, means its evening: shops count once they have closed. */
export const closingTime = '23:59:59'

export const businessDate = (doc: OpenDocument) => doc.pickedDate ?? now()

/** All figures of the document, from its lines down to what is due. */
export function figures(doc: OpenDocument) {
  const { realAmt: goodsAmt, count } = totals(doc.lines)
  const discount = billDiscount(goodsAmt, doc)
  const { otherFee, depositAmt } = doc
  const settled = settlement({ goodsAmt, ...discount, otherFee, depositAmt })
  return { goodsAmt, count, ...discount, ...settled, paid: doc.paid ?? fixed(settled.due) }
}

/** What the customer has to pay, less what goods that he brings back for it are worth; below 0, what he gets. */
export const dueOf = (doc: OpenDocument, other?: OpenDocument) =>
  difference(figures(doc).due, other && figures(other).goodsAmt)

/**
 * The document that a picker, cart or scan page works on: the nearest one below it on the stack that is written with
 * this kind of page. A page may hold several, such as the two halves of an exchange. From here on the document's own
 * `kind` counts: a retail sale or an exchange is picked on the pages of the sale.
 */
export function documentBelow(kind: DocumentKind): OpenDocument {
  const page = thisPage()
  const stack = getCurrentPages()
  const below = stack.slice(0, stack.includes(page) ? stack.indexOf(page) : undefined)
  for (const { state } of below.reverse()) {
    const doc = (state.documents as Record<string, OpenDocument> | undefined)?.[kind.key]
    if (doc) return doc
  }
  // Opened without a document, the page still works; there is just nothing to go back to.
  return newDocument(kind)
}

/** Back to the topmost page that holds this very document, closing every picker, cart and scan page above it. */
export function backToDocument(doc: OpenDocument): void {
  const stack = getCurrentPages()
  const at = stack.findLastIndex(({ state }) => Object.values(state.documents ?? {}).includes(doc))
  navigateBack(at < 0 ? 1 : stack.length - 1 - at)
}
