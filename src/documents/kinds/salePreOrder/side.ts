import { $appUrl } from '@/common/request/appUrl'
import { getCustomPeriodInitAmt } from '@/common/request/publicRequest'
import { isOn } from '@/common/session/settings'
import { modal } from '@/shell/feedback'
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
  turned: line => line.turnSaleCount,
  async mayTurn({ customId }) {
    if (!isOn('CustomCredit') || !(await getCustomPeriodInitAmt(customId!))) return true
    await modal({
      title: '此客户欠款已被锁定，禁止开单！',
      content: '还款后，自动解锁！可继续开单',
      confirmText: '知道了',
      cancelText: '',
    })
    return false
  },
}
