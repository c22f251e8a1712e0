import { notice } from '@/common/page/notice'
import { markChanged } from '@/common/page/refreshFlag'
import { $appUrl } from '@/common/request/appUrl'
import { post, type PageResult } from '@/common/request/request'
import { getBranchInfo, isMultiStore, otherStore, ownBranch } from '@/common/session/scope'
import { modal, toast } from '@/shell/feedback'
import type { Obstacle, PickerKind } from './kind'

export interface Warehouse {
  warehouseId: string
  warehouseName: string
  /** 1 = new documents begin with it. */
  isDefault: number
  /** 1 = locked while it is being counted. */
  isLock: number
  branchId: string
  branchName: string
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_Warehouse_PageQuery: PageResult<Warehouse>
  }
}

const isMain = () => getBranchInfo().isAdmin === 1

/** The main account and a store's manager use every warehouse; others those they were given, in their own order. */
export function permitted(warehouses: Warehouse[]): Warehouse[] {
  const { branchAdmin, warehousePerm } = getBranchInfo()
  if (isMain() || (isMultiStore() && branchAdmin === 1)) return warehouses
  return (warehousePerm ?? []).flatMap(id => warehouses.filter(({ warehouseId }) => warehouseId === id))
}

const usable = {
  title: '选择仓库',
  id: 'warehouseId',
  name: 'warehouseName',
  note: otherStore,
  url: $appUrl.URL_Warehouse_PageQuery,
  visible: permitted,
  empty: '无可选的仓库\n未创建仓库？无仓库权限？',
} satisfies Partial<PickerKind<Warehouse>>

const defaultOf = (warehouses: Warehouse[]) => warehouses.findLast(({ isDefault }) => isDefault === 1)
const free = ({ isLock }: Warehouse) => isLock !== 1
const locked = ({ isLock }: Warehouse) => isLock === 1

/** The warehouse of a document or of a filter. One that is being counted is unlocked before a document takes it. */
export const kvoWarehouse: PickerKind<Warehouse> = {
  ...usable,
  query: addReceipt => ({ status: 0, ...ownBranch(addReceipt) }),
  all: () => (isMain() ? '全部' : undefined),
  preset: warehouses => defaultOf(warehouses.filter(free)) ?? warehouses.find(free),
  presetWarning(warehouses) {
    const first = defaultOf(warehouses) ?? warehouses[0]
    return first && locked(first) ? `默认仓库已锁定盘点中：${first.warehouseName}` : undefined
  },
  obstacle: warehouse =>
    locked(warehouse)
      ? {
          note: '已锁定盘点中',
          action: '点击解锁',
          remove: turnLock(warehouse, 0, {
            title: `【${warehouse.warehouseName}】已锁定...`,
            content: `${warehouse.warehouseName}此仓盘点锁定中，解锁后才能选择该仓库！`,
            confirmText: '解锁并选中',
            done: '解锁成功！',
          }),
        }
      : undefined,
}

/** Both warehouses of a transfer: the main account moves goods between stores, and neither side is preset. */
export const kvoWarehouseTransfer: PickerKind<Warehouse> = {
  ...kvoWarehouse,
  query: () => ({ status: 0, ...ownBranch() }),
  preset: undefined,
}

/** The warehouse to be counted: it is locked as long as the count goes on. */
export const kvoWarehouseInventory: PickerKind<Warehouse> = {
  ...usable,
  query: kvoWarehouse.query,
  preset: warehouses => defaultOf(warehouses.filter(locked)) ?? warehouses.find(locked),
  obstacle: warehouse =>
    free(warehouse)
      ? {
          note: '未锁定',
          action: '锁定仓库',
          remove: turnLock(warehouse, 1, {
            title: `【${warehouse.warehouseName}】未锁定...`,
            content: `${warehouse.warehouseName}未锁定，锁定后才能选择该仓库！`,
            confirmText: '锁定并选中',
            done: '锁定成功！',
          }),
        }
      : undefined,
}

const ofStore = ({ branchId }: Warehouse) => branchId === getBranchInfo().branchId

/** The warehouse whose stock a page shows: it begins with all of them, or with one of the user's own store. */
export const kvoWarehousePart: PickerKind<Warehouse> = {
  ...usable,
  query: () => ({ status: 0 }),
  all: () => (isMain() ? '全部仓库' : undefined),
  preset: (warehouses, all) =>
    all ?? defaultOf(warehouses.filter(ofStore).filter(free)) ?? warehouses.find(ofStore) ?? warehouses[0],
  eager: true,
}

/** After a count its warehouse is mostly still locked, and would hold up the next sale. */
export const offerToUnlock = (warehouseId: string) =>
  unlock(warehouseId, '仍锁定中', '盘点已保存。解锁后，此仓库才能开单。', '暂不解锁')

/** A warehouse was locked while a bill was written: true when it is free again. */
export const unlockToGoOn = (warehouseId: string) =>
  unlock(warehouseId, '已锁定盘点中', '解锁后，才能继续。', '取消')

/** Offered to who may use the warehouse. */
async function unlock(warehouseId: string, state: string, content: string, cancelText: string) {
  const asked = { page: 1, pageSize: 200, isLock: 1, isDel: 0 }
  const reply = await post($appUrl.URL_Warehouse_PageQuery, asked)
  const locked = reply.invStaus ? permitted(reply.returnData.list) : []
  const warehouse = locked.find(other => other.warehouseId === warehouseId)
  if (!warehouse) return false
  const title = `【${warehouse.warehouseName}】${state}`
  return turnLock(warehouse, 0, { title, content, confirmText: '解锁', cancelText, done: '解锁成功！' })()
}

function turnLock(
  warehouse: Warehouse,
  isLock: 0 | 1,
  {
    done,
    ...question
  }: { title: string; content: string; confirmText: string; cancelText?: string; done: string },
): Obstacle['remove'] {
  return async () => {
    if (!(await modal(question))) return false
    const reply = await post($appUrl.URL_Warehouse_Update, { warehouseId: warehouse.warehouseId, isLock })
    // A short note would be covered by that of the saved count.
    if (!reply.invStaus) await notice({ title: '修改失败！', content: reply.invMessage })
    else {
      toast(done)
      markChanged('isDorefreshWarehouse')
    }
    return reply.invStaus
  }
}
