import {
  countsAreSet,
  hasAccount,
  hasLines,
  hasPaid,
  stockSuffices,
  trackingIsMeant,
} from '@/documents/checks'
import { copyLine } from '@/documents/copy'
import { newDocument, type OpenDocument } from '@/documents/document'
import type { DocumentKind } from '@/documents/kind'
import { dateText } from '@/common/values/dates'
import { fixed, toNumber } from '@/common/values/numbers'
import { sale } from '.'
import type { SavedSale } from './detail'

/** A new sale that begins as a saved one: what the customer had before, out of any warehouse. */
export const saleCopy: DocumentKind = {
  ...sale,
  presetsPartner: false,
  credit: undefined,
  warehouseStaysOpen: true,
  lineNotes: ['giftFlag'],
  checks: [hasLines, stockSuffices, hasAccount, hasPaid, countsAreSet, trackingIsMeant],
}

export function copySale(saved: SavedSale): OpenDocument {
  const doc = newDocument(saleCopy)
  doc.lines = saved.sysSaleDetailList.map(line => copyLine(line, sale.names, saved.isWriteBack === 1))
  // A sale that was taxed stays so, even if the company has stopped taxing new ones.
  if (!doc.taxOn && doc.lines.some(line => toNumber(line.taxRate))) {
    doc.taxOn = true
    doc.defaultTaxRate = 0
  }
  Object.assign(doc, {
    copiedId: saved.saleId,
    saleType: saved.saleType === 1 ? 1 : 0,
    discountRate: toNumber(saved.discountRate),
    discountAmt: toNumber(saved.discountAmt),
    otherFee: toNumber(saved.otherFee) || '',
    paid: fixed(saved.receiveAmt),
    remark: saved.remark ?? '',
  })
  if (saved.sendName !== null)
    doc.delivery = {
      isOn: true,
      customId: saved.customId,
      recName: saved.sendName,
      recPhone: saved.sendLinkPhone ?? '',
      recAddress: saved.sendAddress ?? '',
      sendDate: dateText(saved.sendDate, 'yyyy-MM-dd'),
    }
  return doc
}
