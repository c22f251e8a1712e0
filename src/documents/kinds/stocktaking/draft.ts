import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import type { Annex } from '@/common/request/upload'
import { time } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import type { SavedLine } from '@/documents/copy'
import type { SavedDocument } from '@/documents/detail/kind'
import { closingTime, newDocument, type OpenDocument } from '@/documents/document'
import type { DocumentKind } from '@/documents/kind'
import { newLine, type Batch, type Line } from '@/documents/line'
import { toast } from '@/shell/feedback'
import { stocktaking } from '.'

export interface CountedLine extends SavedLine {
  /** What the books said, and what was found. */
  currentCount: Numeric
  realCount: Numeric
  /** When it was set against the books. */
  countedAt: string | null
  ratio: number
  isDecimal: number
  isExpiry: number
  isSerial: number
  locationId: string | null
  surplusCount: Numeric
  surplusAmt: Numeric
  lostCount: Numeric
  lostAmt: Numeric
  /** 0: of a draft, which has no amounts yet. */
  editStatus: number
  /** Lists as JSON; null without any. */
  lostExpiry: string | null
  surplusExpiry: string | null
  lostSerialNo: string | null
  surplusSerialno: string | null
}

export interface SavedStocktaking extends SavedDocument {
  invtakId: string
  invtakCode: string
  invtakDate: string
  warehouseId: string
  warehouseName: string
  branchId: string
  busiUserId: string
  /** 0: a draft. */
  editStatus: number
  /** 1: something was lost or found. */
  invtakStatus: number
  surplusAmt: Numeric
  lostAmt: Numeric
  sysAnnexList?: (Annex & { annexId: string })[] | null
  sysInvtakDetailList: CountedLine[]
}

/** A draft is counted on: in its own warehouse, and saved in its place. */
const draft: DocumentKind = {
  ...stocktaking,
  title: '编辑盘点单',
  help: undefined,
  picked: undefined,
  warehouses: stocktaking.warehouses.map(field => ({ ...field, isFixed: true })),
}

export function documentOf(saved: SavedStocktaking): OpenDocument {
  const { invtakId, invtakCode, invtakDate, warehouseId, warehouseName, remark, sysInvtakDetailList } = saved
  const { busiUserId, busiUserName } = saved
  // The clock dated it, unless somebody has picked its day.
  const date = time(invtakDate)
  return Object.assign(newDocument(draft), {
    warehouseId,
    warehouseName,
    busiUserId,
    busiUserName,
    remark: remark ?? '',
    pickedDate: date,
    lines: sysInvtakDetailList.map(lineOf),
    sends: { invtakId, draftCode: invtakCode, draftDate: date.endsWith(closingTime) ? undefined : date },
  })
}

/** Pictures of the goods come later, and only where the cart is short. */
export async function findPictures({ lines }: OpenDocument): Promise<void> {
  if (lines.length > 100) return
  const skuIdStrs = lines.map(({ skuId }) => skuId).join(';')
  const reply = await post($appUrl.URL__Product_MainPicture, { skuIdStrs })
  if (!reply.invStaus) return toast('查询图片失败！')
  const pictures = new Map(reply.returnData.map(({ skuId, mainPictureURL }) => [skuId, mainPictureURL]))
  for (const line of lines) line.relativePath = pictures.get(line.skuId) ?? null
}

const listed = <T>(json: string | null) => (json ? (JSON.parse(json) as T[]) : null)

/** The books stay as they were when the goods were counted. */
function lineOf(saved: CountedLine): Line {
  const { productId, productName, productCode, skuId, specification, unitName, ratio, isDecimal } = saved
  const { isExpiry, isSerial, locationId, locationCode, countedAt } = saved
  return newLine({
    productId,
    productName,
    productCode,
    skuId,
    specification,
    unitName,
    ratio,
    isDecimal,
    isExpiry,
    isSerial,
    locationId,
    locationCode,
    unitId: saved.productUnitId,
    count: toNumber(saved.realCount),
    avalidCount: toNumber(saved.currentCount),
    batch: (listed<Batch>(saved.lostExpiry) ?? listed<Batch>(saved.surplusExpiry))?.[0] ?? null,
    serials: listed(saved.lostSerialNo) ?? listed(saved.surplusSerialno),
    remark: saved.remark ?? '',
    sends: { countedAt },
  })
}
