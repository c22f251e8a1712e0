/*
 * Tells the shared pre-order code what is particular to customers: wording, rights, request
 * addresses, pages, and when an order may be turned into a sale. Approving and turning ask for the
 * same right.
 */
import { notice } from '@/common/page/notice'
import { $appUrl } from '@/common/request/appUrl'
import { isOn } from '@/common/session/settings'
import { orderLock } from '@/documents/credit'
import type { PreOrderSide } from '../preOrder/side'
import { salePreOrder } from '.'

export const ofCustomers: PreOrderSide = {
  kind: salePreOrder,
  noun: '预售单',
  bill: '销售',
  approval: 'SaleApproval',
  keepsHead: true,
  rights: {
    change: 'saleOffer.change',
    approve: 'saleOffer.approve',
    turn: 'saleOffer.approve',
    void: 'saleOffer.void',
  },
  urls: {
    detail: $appUrl.URL_SaleOffer_Detail,
    update: $appUrl.URL_SaleOffer_Update,
    audit: $appUrl.URL_SaleOffer_Audit,
    writeBack: $appUrl.URL_SaleOffer_WriteBack,
  },
  pages: { edit: '/pages/saleModule/salePre/Edit', turn: '/pages/saleModule/salePre/TurnList' },
  // The order line itself carries how much of it has been sold.
  turned: line => line.turnSaleCount,
  // The lock is looked up only while CustomCredit is on. A lock is shown and waited for before the
  // answer is false; without one the answer is true.
  async mayTurn({ customId }) {
    const lock = isOn('CustomCredit') && (await orderLock(customId!))
    if (lock) await notice(lock)
    return !lock
  },
}
