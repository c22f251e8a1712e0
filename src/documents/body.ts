import type { Annex } from '@/common/request/upload'
import { getBranchInfo, isMultiStore } from '@/common/session/scope'
import { isOn } from '@/common/session/settings'
import { addDays } from '@/common/values/dates'
import { round, toNumber } from '@/common/values/numbers'
import { businessDate, figures, type OpenDocument } from './document'
import type { DocumentKind } from './kind'
import { isTaken, type Line } from './line'
import { lineAmounts } from './money'
import { hasBatch } from './tracking'

/** Fields under the names of their kind; those it has no name for are left out. */
const called = (fields: [name: string | undefined, value: unknown][]) =>
  Object.fromEntries(fields.filter(([name]) => name))

/**
 * What is sent to save a document. What the pressed button says belongs to it, and not to the document. The `other` side
 * of an exchange or an assembly brings its warehouse and its lines; all else is written on the first one.
 */
export function saveBody(doc: OpenDocument, says: object, annexList: Annex[], other?: OpenDocument) {
  const { names, partner, saleType, sends } = doc.kind
  const { goodsAmt } = figures(doc)
  const sides = other ? [other, doc] : [doc]
  return {
    ctype: 1,
    formId: doc.formId,
    [names.code]: doc.code,
    [names.date]: businessDate(doc),
    // The goods move now, whatever the phone's clock says.
    isDateOpen: doc.pickedDate ? 0 : 1,
    busiUserId: doc.busiUserId,
    remark: doc.remark || null,
    annexList,
    ...(isMultiStore() && { belongBranchId: getBranchInfo().branchId }),
    ...called([[names.goodsAmt, round(goodsAmt)]]),
    ...(partner && { [partner.kind.id]: doc.partner?.[partner.kind.id] }),
    ...(saleType !== undefined && { saleType: doc.saleType }),
    ...(doc.typeId && { typeId: doc.typeId }),
    ...settled(doc),
    ...delivery(doc),
    ...Object.assign({}, ...sides.map(warehouses)),
    ...lists(sides),
    ...sends?.(doc, other),
    ...doc.sends,
    ...says,
  }
}

type Sent = Record<string, unknown>

/** What is sent otherwise than before; what is no longer sent is emptied. */
const differing = (before: Sent, now: Sent): Sent =>
  Object.fromEntries(
    Object.keys({ ...before, ...now })
      .filter(name => JSON.stringify(now[name]) !== JSON.stringify(before[name]))
      .map(name => [name, now[name] ?? '']),
  )

/**
 * Of a saved document, what was changed since it was opened, and nothing else: amounts that its reader may not see stay
 * as they were agreed on. Its lines go by their ids. Once a try got no answer, nobody knows what it is like by now: it
 * is to be as it stands here.
 */
export function changedBody({ kind, formId, sends, pickedDate, ...doc }: OpenDocument, now: Sent): Sent {
  const { lines, date } = kind.names
  const opened: Sent = doc.mayBeThere ? { [lines]: [] } : doc.opened!
  const before = new Map((opened[lines] as Sent[]).map(line => [line.detailId, line]))
  return {
    ...differing(opened, now),
    ...sends,
    formId,
    [date]: pickedDate ?? undefined,
    [lines]: (now[lines] as Sent[]).map(line => ({
      ...differing(before.get(line.detailId) ?? {}, line),
      detailId: line.detailId,
    })),
  }
}

function settled(doc: OpenDocument) {
  const { names, settlement } = doc.kind
  if (!settlement) return {}
  const { discountRate, discountAmt, due, paid } = figures(doc)
  return {
    accountId: doc.accountId,
    otherFee: toNumber(doc.otherFee),
    ...(settlement.discount && {
      discountRate: toNumber(discountRate),
      discountAmt: toNumber(discountAmt),
      isRateAgreed: doc.typed === 'discountRate' ? 1 : 0,
    }),
    ...(settlement.invoice && { isInvoice: doc.isInvoice ? 1 : 0 }),
    ...called([
      [names.due, due],
      [names.deposit, toNumber(doc.depositAmt)],
      [names.paid, toNumber(paid)],
    ]),
  }
}

const warehouses = ({ kind, warehouseId, toWarehouseId }: OpenDocument) =>
  Object.fromEntries(kind.warehouses.map(({ field, to }) => [field, to ? toWarehouseId : warehouseId]))

function delivery({ delivery: { isOn, recName, recAddress, recPhone, sendDate } }: OpenDocument) {
  if (!isOn) return {}
  return {
    sendName: recName,
    sendAddress: recAddress,
    sendLinkPhone: recPhone,
    sendStatus: 1,
    sendDate: sendDate && `${sendDate} 00:00:00`,
  }
}

/** The lines, and beside them the batches of those that have one. */
function lists(sides: OpenDocument[]) {
  const lists: Record<string, object[]> = {}
  const add = (name: string, rows: object[]) => (lists[name] = [...(lists[name] ?? []), ...rows])
  for (const { kind, ...side } of sides) {
    const taken = side.lines.filter(isTaken)
    const lines = [...taken.filter(({ combo }) => !combo), ...taken.filter(({ combo }) => combo)]
    add(
      kind.names.lines,
      lines.map(line => lineBody(line, kind)),
    )
    if (kind.tracking?.sends) continue
    add(
      kind.names.batches ?? 'sysExpiryDetailList',
      lines.filter(line => sendsBatch(line, kind)).map(line => batchBody(line, kind)),
    )
  }
  return lists
}

const isTracked = ({ tracking }: DocumentKind) =>
  !!tracking && !tracking.sends && (isOn('Batch') || isOn('Serial'))

const sendsBatch = (line: Line, kind: DocumentKind) =>
  isTracked(kind) && line.isExpiry === 1 && hasBatch(line)

function lineBody(line: Line, kind: DocumentKind) {
  const { names, tracking, tax, lineSends } = kind
  const { amt, taxRate, taxAmt, realAmt } = lineAmounts(line)
  const serials = isTracked(kind) && line.isSerial === 1 && line.serials
  return {
    productId: line.productId,
    productName: line.productName,
    skuId: line.skuId,
    productUnitId: line.unitId,
    ratio: line.ratio,
    ...called([
      [names.price, toNumber(line.price)],
      [names.count, toNumber(line.count)],
      [names.amt, amt],
    ]),
    ...(tax && { taxRate, taxAmt, realAmt }),
    remark: line.remark || null,
    locationId: line.locationId,
    ...(line.combo && { comboId: line.combo.comboId }),
    ...(serials && {
      [tracking!.serials(line) === 'entered' ? 'serialNoArray' : 'serialIdArray']: serials,
    }),
    ...(sendsBatch(line, kind) && { detailId: line.id }),
    ...tracking?.sends?.(line),
    ...lineSends?.(line),
    ...line.sends,
  }
}

function batchBody({ id, count, batch }: Line, { names, tracking }: DocumentKind) {
  const { expiryId, expiryNo, productDate, validDayNum } = batch!
  const shared = { detailId: id, expiryNo, [names.batchCount ?? names.count]: toNumber(count) }
  if (tracking!.batch === 'chosen') return { ...shared, expiryId }
  return {
    ...shared,
    productDate,
    validDayNum: toNumber(validDayNum),
    overdueDate: addDays(productDate, toNumber(validDayNum)),
  }
}
