/*
 * Derives the transfer from the stock-out by spreading it and replacing what differs. Later keys
 * win, so types has to be set to undefined to drop the inherited value, and routes is spread again
 * to change only its list page.
 */
import { kvoWarehouseTransfer } from '@/components/pickers'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import type { Check, DocumentKind } from '@/documents/kind'
import { toast } from '@/shell/feedback'
import { stockOut } from '../stockOut'

/**
 * Makes a check with its own message: one guards the picking of warehouses, the other runs before
 * saving.
 */
const warehousesDiffer =
  (text: string): Check =>
  ({ warehouseId, toWarehouseId }) => {
    // The toast only tells the user; the returned false is what fails the check.
    if (warehouseId === toWarehouseId) toast(text)
    return warehouseId !== toWarehouseId
  }

/** Goods go from one warehouse to another, at once or when they are sent off. They are picked as for a stock-out. */
export const transfer: DocumentKind = {
  ...stockOut,
  busiType: $businessType.Transfer,
  title: '调拨单',
  names: {
    id: 'transId',
    code: 'transCode',
    date: 'transDate',
    lines: 'sysTransDetailList',
    count: 'transCount',
  },
  types: undefined,
  warehouses: [
    { caption: '出库仓库', field: 'outWarehouseId', picker: kvoWarehouseTransfer },
    { caption: '入库仓库', field: 'inWarehouseId', to: true, picker: kvoWarehouseTransfer },
  ],
  mayPick: warehousesDiffer('相同仓库不允许调拨，请重新选择仓库'),
  settlement: { fee: true, explained: [] },
  saves: [
    { text: '保存', run: ({ save }) => save({ outStatus: 0 }) },
    { text: '保存并出库', run: ({ save }) => save({ outStatus: 1 }) },
  ],
  asksFirst: [warehousesDiffer('相同仓库不允许调拨')],
  save: $appUrl.URL_Trans_Save,
  routes: { ...stockOut.routes, list: '/pages/stockModule/transfer/List' },
  flags: ['isDorefreshTransfer'],
}
