/*
 * Shows one saved assembly, whose two sides come back in a single list of lines. The detail type
 * of a line tells the sides apart, and the counts, the worth and the two sections all split the
 * list by it. Names and refresh flags are taken from the result side, which, unlike the source
 * side, has a name for the price.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { isKnown, time, yuan } from '@/common/values/filters'
import { product, sum, type Numeric } from '@/common/values/numbers'
import type { SavedLine } from '@/documents/copy'
import { makeVoid } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { result } from '.'

interface SavedPart extends SavedLine {
  /** 0 left, 1 was made. */
  detailType: number
  price: Numeric
  productCount: Numeric
}

interface SavedAssembly extends SavedDocument {
  assemblyCode: string
  assemblyDate: string
  oriWarehouseName: string
  newWarehouseName: string
  sysAssemblyDetailList: SavedPart[]
}

/**
 * Adds up the pieces of one side, 0 or 1: lines of 2 and 3 pieces with type 0 give 5 for side 0,
 * whatever side 1 holds.
 */
const counted = ({ sysAssemblyDetailList }: SavedAssembly, side: number) =>
  sum(sysAssemblyDetailList.filter(({ detailType }) => detailType === side).map(part => part.productCount))

/** What was made came in for; not told to those who may not see what goods cost. */
function worth({ sysAssemblyDetailList }: SavedAssembly): string {
  const made = sysAssemblyDetailList.filter(({ detailType }) => detailType === 1)
  // One unknown price is enough to drop the whole sum, since a total of the remaining lines would
  // pass for the full worth.
  if (!made.every(({ price }) => isKnown(price))) return ''
  // Two pieces at 30 and one at 40 make 100. The leading space parts it from the count it is
  // appended to.
  return ` ${yuan(sum(made.map(({ productCount, price }) => product(productCount, price))))}`
}

export const assemblyDetail: DetailKind<SavedAssembly, SavedPart> = {
  title: '组装拆卸详情',
  busiType: $businessType.Assembly,
  names: result.names,
  param: 'assemblyId',
  url: $appUrl.URL_Assembly_Detail,
  failed: '获取组装拆卸单详情失败！',
  flags: result.flags,

  head: doc => ['单号', doc.assemblyCode],
  stamp: doc => (doc.isWriteBack === 1 ? ['已作废', 'void'] : undefined),
  facts: doc => [
    ['业务日期', time(doc.assemblyDate)],
    ['经手人', doc.busiUserName],
    ['出仓', `${doc.oriWarehouseName}　计${counted(doc, 0)}件`],
    ['入仓', `${doc.newWarehouseName}　计${counted(doc, 1)}件${worth(doc)}`],
  ],
  sections: [
    { title: '原商品清单', holds: ({ detailType }) => detailType === 0, countsOnly: true, countName: '出库' },
    { title: '新商品清单', holds: ({ detailType }) => detailType === 1 },
  ],
  // Only an assembly that is not void yet gets the action; otherwise the entry is false.
  actions: doc => [
    doc.isWriteBack === 0 &&
      makeVoid('assembly.void', $appUrl.URL_Assembly_WriteBack, { title: '你确定要作废该单据？' }),
  ],
}
