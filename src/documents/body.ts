import type { Annex } from '@/common/request/upload'
import { getBranchInfo, isMultiStore } from '@/common/session/scope'
import { isOn } from '@/common/session/settings'
import { addDays } from '@/common/values/dates'
import { decimal, round, toNumber } from '@/common/values/numbers'
import { businessDate, figures, type OpenDocument } from './document'
import type { Line } from './line'
import { lineAmounts } from './money'
import { hasBatch } from './tracking'

/** Fields under the names of their kind; those it has no name for are left out. */
const called = (fields: [name: string | undefined, value: unknown][]) =>
  Object.fromEntries(fields.filter(([name]) => name))

/** What is sent to save a document. What the pressed button says belongs to it, and not to the document. */
export function saveBody(doc: OpenDocument, button: object, annexList: Annex[]) {
  const { names, settlement, way, partner, saleType } = doc.kind
  const { goodsAmt, discountRate, discountAmt, due } = figures(doc)
  const tracked = isOn('Batch') || isOn('Serial')
  return {
    ctype: 1,
    [names.code]: doc.code,
    [names.date]: businessDate(doc),
    busiUserId: doc.busiUserId,
    remark: doc.remark || null,
    annexList,
    ...(isMultiStore() && { belongBranchId: getBranchInfo().branchId }),
    warehouseId: doc.warehouseId,
    ...called([[names.goodsAmt, round(goodsAmt)]]),
    ...(partner && { [partner.kind.id]: doc.partner?.[partner.kind.id] }),
    ...(saleType !== undefined && { saleType: doc.saleType }),
    ...button,
    ...(doc.typeId && { typeId: doc.typeId }),
    ...(doc.copiedId && { copiedId: doc.copiedId }),
    ...(settlement && {
      accountId: doc.accountId,
      otherFee: toNumber(doc.otherFee),
      discountRate: toNumber(discountRate),
      discountAmt: toNumber(discountAmt),
      isInvoice: doc.isInvoice ? 1 : 0,
      ...called([
        [names.due, due],
        [names.paid, toNumber(doc.paid)],
      ]),
    }),
    ...delivery(doc),
    [names.lines]: doc.lines.map(line => lineBody(doc, line, tracked)),
    sysExpiryDetailList: tracked
      ? doc.lines
          .filter(line => line.isExpiry === 1 && hasBatch(line))
          .map(line => batchBody(line, way, names.count))
      : [],
  }
}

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

function lineBody(doc: OpenDocument, line: Line, tracked: boolean) {
  const { names, way, tax, lineNotes = [] } = doc.kind
  const { amt, taxRate, taxAmt, realAmt } = lineAmounts(line, doc.taxOn)
  const serials = tracked && line.isSerial === 1 && line.serials
  const notes = { giftFlag: line.giftFlag, discountAmt: lineCut(line) }
  return {
    productId: line.productId,
    productName: line.productName,
    skuId: line.skuId,
    productUnitId: line.unitId,
    ...called([
      [names.price, toNumber(line.price)],
      [names.count, toNumber(line.count)],
      [names.amt, amt],
    ]),
    ...(tax && { taxRate, taxAmt, realAmt }),
    remark: line.remark || null,
    locationId: line.locationId,
    ...Object.fromEntries(lineNotes.map(name => [name, notes[name]])),
    ...(serials && { [way === 'out' ? 'serialIdArray' : 'serialNoArray']: serials }),
    ...(tracked && line.isExpiry === 1 && hasBatch(line) && { detailId: line.id }),
  }
}

/** What a line discount takes off each unit. */
const lineCut = ({ discount, price }: Line) =>
  discount ? round(decimal(discount.base).minus(decimal(price))) : null

function batchBody({ id, count, batch }: Line, way: 'out' | 'in', countName: string) {
  const { expiryId, expiryNo, productDate, validDayNum } = batch!
  const shared = { detailId: id, expiryNo, [countName]: toNumber(count) }
  if (way === 'out') return { ...shared, expiryId }
  return {
    ...shared,
    productDate,
    validDayNum: toNumber(validDayNum),
    overdueDate: addDays(productDate, toNumber(validDayNum)),
  }
}
