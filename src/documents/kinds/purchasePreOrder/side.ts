/*
 * Gives the shared pre-order code what is particular to suppliers: wording, rights, service
 * addresses and pages. Turning needs the right to add purchases, not one of the pre-order's own.
 */
import { $appUrl } from '@/common/request/appUrl'
import type { PreOrderSide } from '../preOrder/side'
import { purchasePreOrder } from '.'

export const atSuppliers: PreOrderSide = {
  kind: purchasePreOrder,
  noun: '预购单',
  bill: '进货',
  approval: 'BuyApproval',
  reconsiders: true,
  rights: {
    change: 'buyOffer.change',
    approve: 'buyOffer.approve',
    turn: 'buy.add',
    void: 'buyOffer.void',
  },
  urls: {
    detail: $appUrl.URL_BuyOffer_Detail,
    update: $appUrl.URL_BuyOffer_Update,
    audit: $appUrl.URL_BuyOffer_Audit,
    writeBack: $appUrl.URL_BuyOffer_WriteBack,
  },
  pages: { edit: '/pages/stockModule/preOrder/Edit', turn: '/pages/stockModule/preOrder/TurnList' },
  // A line may carry turnSaleCount too; on this side only turnBuyCount tells how much is turned.
  turned: line => line.turnBuyCount,
}
