/*
 * Describes the warehouse list as data: the query it sends, how a row becomes a card, and what can
 * be done to a row. Changes made in place go through `turn`, which marks the same flag that the
 * list names as its own; editing and viewing hand a copy of the row to another page.
 */
import { byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { changing } from '@/common/page/records'
import { markChanged } from '@/common/page/refreshFlag'
import { $appUrl } from '@/common/request/appUrl'
import type { Right } from '@/common/session/permission'
import { ownBranch } from '@/common/session/scope'
import type { Question } from '@/shell/feedback'
import { navigateTo } from '@/shell/pages'
import { marksOf, seesStores, type Warehouse } from './warehouse'

/**
 * Builds one action that updates a few fields of a warehouse. Without `right` it needs
 * 'warehouse.change'; deleting passes 'warehouse.void' instead.
 */
const turn = (text: string, to: Partial<Warehouse>, asks?: Question, right: Right = 'warehouse.change') =>
  changing<Warehouse>({
    url: $appUrl.URL_Warehouse_Update,
    id: 'warehouseId',
    reload: () => markChanged('isDorefreshWarehouse'),
  })(text, { to, asks, right })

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
  filters: [byStore],
  card: warehouse => ({
    title: warehouse.warehouseName,
    label: warehouse.warehouseCode,
    tags: marksOf(warehouse).map(([text, type]) => [text, type]),
    notes: [seesStores() && `归属 ${warehouse.branchName}`, warehouse.address && `地址 ${warehouse.address}`],
    isVoid: warehouse.status === 1,
  }),
  open: warehouse => navigateTo('/pages/stockModule/warehouse/Detail', { ...warehouse }),
  // Depends on the row: with `status` 1 and `isDefault` 0 the second entry is false, and 启用 stands
  // where 停用 would be. So a stopped warehouse cannot be made the default before it is in use
  // again.
  actions: ({ warehouseName, isDefault, status }) => [
    {
      text: '编辑',
      right: 'warehouse.change',
      run: warehouse => navigateTo('/pages/stockModule/warehouse/Edit', { ...warehouse }),
    },
    isDefault !== 1 && status !== 1 && turn('设为默认', { isDefault: 1 }),
    status === 1
      ? turn('启用', { status: 0 })
      : turn(
          '停用',
          { status: 1 },
          { title: `停用${warehouseName}？`, content: '新单据不可再选，其中的库存不变' },
        ),
    turn('删除', { isDel: 1 }, { title: '确定删除？', content: `删除${warehouseName}?` }, 'warehouse.void'),
  ],
  add: { right: 'warehouse.add', page: '/pages/stockModule/warehouse/Add' },
  flag: 'isDorefreshWarehouse',
  leavesTo: 'below',
})
