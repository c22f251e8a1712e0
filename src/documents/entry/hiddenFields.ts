import { computed } from 'vue'
import type { Annex } from '@/common/request/upload'
import type { FormField } from '@/common/trade/saleFields'
import { toNumber } from '@/common/values/numbers'
import type { OpenDocument } from '../document'

/** Which optional fields a document has something in when its form opens. */
function brought(doc: OpenDocument, annexes?: Annex[] | null): Set<FormField> {
  const { typed, discountRate, discountAmt, otherFee, isInvoice, delivery, remark } = doc
  const values: [FormField, unknown][] = [
    ['discountRate', typed === 'discountRate' && toNumber(discountRate) !== 100],
    ['discountAmt', typed === 'discountAmt' && toNumber(discountAmt)],
    ['otherFee', toNumber(otherFee)],
    ['isInvoice', isInvoice],
    ['send', delivery.isOn],
    ['annexList', annexes?.length],
    ['remark', remark],
  ]
  return new Set(values.filter(([, value]) => value).map(([field]) => field))
}

/**
 * Fields that the form of this kind or this company does without. A hidden one keeps its value; what a copied bill brought
 * along stands there all the same, so that somebody can change it.
 */
export function useHiddenFields(doc: OpenDocument, annexes?: Annex[] | null) {
  const { kind } = doc
  const shownFields = computed(() => kind.shownFields?.())
  const known = brought(doc, annexes)
  return (field: FormField) =>
    kind.without?.includes(field) || (shownFields.value?.[field] === false && !known.has(field))
}
