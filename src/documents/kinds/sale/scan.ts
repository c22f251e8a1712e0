/*
 * Words the form for a scanned line of a sale; the scanned goods are tracked on their way into the
 * cart.
 */
import type { ScanTraits } from '@/documents/scan/traits'

export const scan: ScanTraits = {
  toCart: 'tracking',
  line: {
    title: '编辑销售商品',
    fields: {
      price: { label: '出售单价', hint: '请填写单价' },
      count: { label: '出售数量', steps: true },
      amt: { label: '商品金额' },
      taxRate: { label: '税率(%)', hint: '请填写税率' },
      realAmt: { label: '税后金额' },
      remark: { label: '备注', hint: '输入备注' },
    },
  },
}
