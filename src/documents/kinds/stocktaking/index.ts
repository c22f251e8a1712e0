/*
 * Defines how a stocktaking is shown, checked and saved, as one DocumentKind object that shared
 * document code reads. Each line carries a count and the book stock in avalidCount; difference
 * sets one against the other and decides the note and the caption for serial numbers. The
 * booksAreRead check waits for readBooks, so the figures come from an answer of the service. Both
 * ways of saving use the same URL and differ in editStatus: 0 for a draft, 1 for a finished one.
 */
import { kvoWarehouseInventory } from '@/components/pickers'
import { offerToUnlock } from '@/components/pickers/warehouses'
import { refuse } from '@/common/page/refuse'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { goodsTitle } from '@/common/trade/specifications'
import { count } from '@/common/values/filters'
import type { CartTraits } from '@/documents/cart/traits'
import type { Check, DocumentKind } from '@/documents/kind'
import type { Line } from '@/documents/line'
import { difference, tracking } from './difference'
import { readBooks } from './useCounting'

/**
 * avalidCount is in the unit of the line, since readBooks divides main units by ratio: 24 in the
 * books at a ratio of 12 shows as 2.
 */
const bookStock = ({ avalidCount, unitName }: Line) => `账面库存：${count(avalidCount)}${unitName}`

/**
 * The sign picks the word and Math.abs drops it: 1325 counted against 1327 in the books gives -2,
 * told as a loss of 2.
 */
function differenceNote(line: Line): string {
  const found = difference(line)
  if (!found) return '无盈亏'
  return `${found > 0 ? '盘盈' : '盘亏'}:${Math.abs(found)}${line.unitName}`
}

/**
 * refuse is reached only when readBooks resolves to false.
 */
const booksAreRead: Check = async doc =>
  (await readBooks(doc)) || refuse(undefined, '获取账面库存失败，请稍后再保存')

const remark = { label: '备注', hint: '备注' }

const cart: CartTraits = {
  name: goodsTitle,
  notes: (line, _, hasLocations) => [
    bookStock(line),
    differenceNote(line),
    hasLocations && `库位：${line.locationCode ?? '无库位'}`,
  ],
  facts: line => [bookStock(line)],
  // Numbers of surplus goods are entered; for a loss, or no difference, they are chosen.
  keys: line => ({ batch: '选批次', serials: difference(line) > 0 ? '录SN' : '选SN' }),
  beside: () => '实际库存',
  fields: { count: { label: '实际库存' }, remark: { label: '商品备注', hint: '备注' } },
  total: '',
  back: '完成',
}

/** A warehouse is counted: what lies there is set against the books, and the difference is lost or found. */
export const stocktaking: DocumentKind = {
  key: 'stocktaking',
  busiType: $businessType.Inventory,
  title: '盘点单',
  titles: { goods: '选择盘点商品', matrix: '选择盘点商品', cart: '已选盘点商品' },
  picked: { edit: '查看' },
  counts: true,
  tracking,
  names: {
    id: 'invtakId',
    code: 'invtakCode',
    date: 'invtakDate',
    lines: 'sysInvtakDetailList',
    count: 'realCount',
  },
  warehouses: [{ caption: '盘点仓库', field: 'warehouseId', picker: kvoWarehouseInventory }],
  help: [
    '步骤1',
    '点击右上角小锁图标，锁定盘点的仓库；',
    '步骤2',
    '选择盘点仓库后，选择商品；',
    '注意事项',
    '盘点后，请解锁仓库，否则开单，无法选择已锁定的仓库',
    '为什么要锁定仓库？',
    '防止在盘点中，此仓库正在销售、进货等。导致库存错乱。',
  ],
  saves: [
    { text: '保存为草稿', run: ({ save }) => save({ editStatus: 0 }) },
    {
      text: '保存',
      // This has to come before save. countedOn gives null both before and after it, so clearing
      // the day does not make the books be read again.
      run({ doc, save }) {
        // A draft is dated when it is finished, unless somebody picks another day for it now.
        if (doc.pickedDate === doc.sends.draftDate) doc.pickedDate = null
        // Handed over as a function, not called here; saving a draft passes none.
        return save({ editStatus: 1 }, () => offerToUnlock(doc.warehouseId))
      },
    },
  ],
  goods: { toCart: 'look', back: '选好了' },
  cart,
  scan: {
    ticksValues: true,
    back: '确定',
    line: { title: '编辑盘点商品', fields: { count: { label: '实际库存', steps: true }, remark } },
  },
  checks: [booksAreRead],
  save: $appUrl.URL_Invtak_Save,
  routes: {
    goods: '/pages/other/inventory/InventoryProduct',
    matrix: '/pages/other/inventory/InventorySpec',
    cart: '/pages/other/inventory/InventoryCart',
    scan: '/pages/other/inventoryBarcode/Scan',
    scannedLine: '/pages/other/inventoryBarcode/Edit',
    scannedMatrix: '/pages/other/inventoryBarcode/Property',
    list: '/pages/stockModule/inventory/List',
  },
  flags: ['isDorefreshInventory'],
}
