/** A customer as lists and pickers get him; `totalAmt` is what he owes now. */
export interface Custom {
  customId: string
  customCode: string
  customName: string
  classId: string
  className: string
  phone: string | null
  address: string | null
  initAmt: number | string
  prepaidAmt: number | string
  totalAmt: number | string
  isDefault: number
  status: number
}
