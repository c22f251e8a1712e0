import { byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { ownBranch } from '@/common/session/scope'
import { modal } from '@/shell/feedback'
import { navigateTo } from '@/shell/pages'
import { changeWarehouse, marksOf, seesStores, type Warehouse } from './warehouse'

/** Asks first: documents are written with it every day. */
async function stop(warehouse: Warehouse) {
  const content = `停用后，新单据不可再选${warehouse.warehouseName}；其中的库存不变`
  if (await modal({ title: '停用仓库？', content, confirmText: '停用' }))
    await changeWarehouse(warehouse, { status: 1 }, '停用成功')
}

async function remove(warehouse: Warehouse) {
  const content = `删除${warehouse.warehouseName}?`
  if (await modal({ title: '确定删除？', content, confirmText: '删除', isDanger: true }))
    await changeWarehouse(warehouse, { isDel: 1 }, '删除成功')
}

/** The company's warehouses; with several stores everybody but the main account finds those of his own. */
export const warehouseList = (): ListKind<Warehouse> => ({
  title: '仓库管理',
  noun: '仓库',
  url: $appUrl.URL_Warehouse_PageQuery,
  failed: '获取仓库失败！',
  id: 'warehouseId',
  asks: { status: '', isLock: '' },
  scope: () => ownBranch(),
  period: false,
  filters: seesStores() ? [byStore] : [],
  card: warehouse => ({
    title: warehouse.warehouseName,
    label: warehouse.warehouseCode,
    tags: marksOf(warehouse).map(([text, type]) => [text, type]),
    notes: [seesStores() && `归属 ${warehouse.branchName}`, `地址 ${warehouse.address || '--'}`],
    isVoid: warehouse.status === 1,
  }),
  open: warehouse => navigateTo('/pages/stockModule/warehouse/Detail', { ...warehouse }),
  actions: ({ isDefault, status }) => [
    {
      text: '编辑',
      right: 'warehouse.change',
      run: warehouse => navigateTo('/pages/stockModule/warehouse/Edit', { ...warehouse }),
    },
    isDefault !== 1 &&
      status !== 1 && {
        text: '设为默认',
        right: 'warehouse.change',
        run: warehouse => changeWarehouse(warehouse, { isDefault: 1 }),
      },
    status === 1
      ? {
          text: '启用',
          right: 'warehouse.change',
          run: warehouse => changeWarehouse(warehouse, { status: 0 }, '启用成功'),
        }
      : { text: '停用', right: 'warehouse.change', run: stop },
    { text: '删除', right: 'warehouse.void', run: remove },
  ],
  add: { right: 'warehouse.add', page: '/pages/stockModule/warehouse/Add' },
  flag: 'isDorefreshWarehouse',
  leavesTo: 'below',
})
