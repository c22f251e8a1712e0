import type { Address } from '@/components/pickers/pages'
import { choicePage } from '@/common/page/choice'
import { UUID } from '@/common/values/uuid'

/** A delivery address that is being written; it has an id of the service's once that answers, and its own before. */
export type NewAddress = Omit<Address, 'addressId'> & { addressId?: string; formId?: string }

export const blankAddress = (): NewAddress => ({
  formId: UUID(),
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
>('/pages/saleModule/custom/Addresse')
