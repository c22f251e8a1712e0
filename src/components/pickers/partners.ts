import { choicePage, type ChoicePage } from '@/common/page/choice'
import {
  customKind,
  supplierKind,
  type AnyPartner,
  type Custom,
  type PartnerKind,
  type Supplier,
} from '@/common/trade/partners'

export const selectCustom = choicePage<Custom>('/pages/other/SelectCustom', 'customValue')
export const selectSupplier = choicePage<Supplier>('/pages/other/SelectSupplier', 'supplierValue')

/** Whom a document is written for, and whom documents are found by: looked up on a page of his kind. */
export interface PartnerChoice {
  kind: PartnerKind
  page: ChoicePage<Custom> | ChoicePage<Supplier>
}
export const byCustom: PartnerChoice = { kind: customKind, page: selectCustom }
export const bySupplier: PartnerChoice = { kind: supplierKind, page: selectSupplier }

/** A customer (`contactVal` 0) or a supplier (1), where either may stand. */
export type Contact = AnyPartner & { contactVal: number }
export const selectContact = choicePage<Contact>('/pages/other/SelectContact', 'contactValue')
