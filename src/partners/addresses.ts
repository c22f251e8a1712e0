import type { Address } from '@/components/pickers/pages'
import { choicePage } from '@/common/page/choice'

/** A delivery address that is being written; it has an id once it is saved. */
export type NewAddress = Omit<Address, 'addressId'> & { addressId?: string }

export const blankAddress = (): NewAddress => ({
  recName: '',
  recPhone: '',
  recAddress: '',
  remark: '',
  isDefault: 0,
})

/** Writes the delivery addresses of a customer (`type` 1), or of one who is not saved yet (0): those come back as a list. */
export const editAddresses = choicePage<
  NewAddress[],
  { type: 1; customId: string } | { type: 0; addresses: NewAddress[] }
>('/pages/saleModule/custom/Addresse', 'addresseList')
