/*
 * Sets up the list of assemblies, each with the warehouse its goods left and the one they entered.
 * Tapping a row opens the saved document, and adding leads to the form on which both sides are
 * written.
 */
import { byHandler, byMaker, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument } from '@/common/trade/businessType'
import { states } from '@/documents/list'

interface AssemblyRow {
  assemblyId: string
  assemblyCode: string
  assemblyDate: string
  oriWarehouseName: string
  newWarehouseName: string
  isWriteBack: number
}

export const assemblyList: ListKind<AssemblyRow> = {
  title: '组装拆卸',
  noun: '组装拆卸单',
  url: $appUrl.URL_Assembly_PageQuery,
  failed: '获取数据失败！请检查网络',
  id: 'assemblyId',
  date: 'assemblyDate',
  searchHint: '单号',
  forgetsPeriod: 'always',
  menus: [states()],
  filters: [
    byStore,
    { ...byWarehouse, label: '出库仓库', field: 'oriWarehouseId' },
    { ...byWarehouse, label: '入库仓库', field: 'newWarehouseId' },
    byHandler,
    byMaker,
  ],
  // Being void is told twice, by the tag and by isVoid, and both rest on isWriteBack being 1.
  card: doc => ({
    title: doc.assemblyCode,
    tags: [doc.isWriteBack === 1 && ['已作废', 'danger']],
    notes: [`出库仓库：${doc.oriWarehouseName}`, `入库仓库：${doc.newWarehouseName}`],
    isVoid: doc.isWriteBack === 1,
  }),
  // The id is enough here, as the detail page loads the document from its own url.
  open: doc => openDocument($businessType.Assembly, doc.assemblyId),
  add: { right: 'assembly.add', page: '/pages/stockModule/assembly/Add' },
  flag: 'isDorefreshAssembly',
}
