import { $appUrl } from './appUrl'
import type { Numeric } from './numbers'

interface Partner {
  classId: string
  className: string
  phone: string | null
  address: string | null
  initAmt: Numeric
  prepaidAmt: Numeric
  /** What he owes now; of a supplier, what we owe him. */
  totalAmt: Numeric
  status: number
}

/** A customer as lists and pickers get him. */
export interface Custom extends Partner {
  customId: string
  customCode: string
  customName: string
  isDefault: number
}

export interface Supplier extends Partner {
  supplierId: string
  supplierCode: string
  supplierName: string
}

/** What sets customers and suppliers apart where both are listed and searched alike. */
export interface PartnerKind {
  label: string
  id: 'customId' | 'supplierId'
  name: 'customName' | 'supplierName'
  balance: string
  url: string
  classes: 'CustomClass' | 'SupplierClass'
}

export const customKind: PartnerKind = {
  label: '客户',
  id: 'customId',
  name: 'customName',
  balance: '当前应收',
  url: $appUrl.URL_CustomQuery,
  classes: 'CustomClass',
}

export const supplierKind: PartnerKind = {
  label: '供应商',
  id: 'supplierId',
  name: 'supplierName',
  balance: '当前应付',
  url: $appUrl.URL_SupplierQuery,
  classes: 'SupplierClass',
}
