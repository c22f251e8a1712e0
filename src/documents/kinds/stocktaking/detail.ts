/*
 * Lays out the detail page of a stocktaking, which is either a draft (editStatus 0) or finished.
 * That state decides the title, the stamp, whether amounts are known and which buttons appear: a
 * draft can be edited or removed, a finished one made void. The three buttons pass through own,
 * which ties them to the document's own store. Removing is written out here, while voiding uses
 * the shared action.
 */
import { markChanged } from '@/common/page/refreshFlag'
import { whyNot } from '@/common/page/refuse'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import type { Action } from '@/common/page/action'
import type { Facts } from '@/components/facts/facts'
import { inOwnStore, makeVoid } from '@/documents/detail/actions'
import type { DetailKind, Saved } from '@/documents/detail/kind'
import { modal, toast } from '@/shell/feedback'
import { closePage, navigateTo, shownPage } from '@/shell/pages'
import { stocktaking } from '.'
import type { CountedLine, SavedStocktaking } from './draft'

/**
 * A button of this page, run with the saved stocktaking.
 */
type Button = Action<Saved<SavedStocktaking>>
/**
 * Wraps a button in the store check; what is the verb for its wording.
 */
const own = (what: string, button: Button) => inOwnStore('盘点单', what, button)

const makeItVoid = own(
  '作废',
  makeVoid<SavedStocktaking>('stocktaking.void', $appUrl.URL_Invtak_WriteBack, {
    title: '你确定要作废此单据吗？',
    // Counts the lines of the document, so 12 lines are announced as 12 kinds of goods.
    tells: ({ sysInvtakDetailList }) =>
      `${sysInvtakDetailList.length}种商品的盘盈盘亏全部撤销。\n个别数量有误，重新盘点即可。`,
  }),
)

/**
 * Removes a draft for good, under the same right as voiding.
 */
const remove = own('删除', {
  text: '删除',
  right: 'stocktaking.void',
  async run({ doc }) {
    // The page is remembered before the first await. Another page may be shown by the time dialog
    // and request are done, and this one is to be closed.
    const page = shownPage.value!
    if (!(await modal({ title: '你确定要删除此单据吗？', confirmText: '删除', isDanger: true }))) return
    // The id goes out under the plural name invtakIds, though it is just one.
    const reply = await post($appUrl.URL_Invtak_Remove, { invtakIds: doc.invtakId })
    toast(reply.invStaus ? '删除成功' : whyNot('删除', reply))
    // After a refusal the page stays open and no list is marked, as nothing has changed.
    if (!reply.invStaus) return
    // Lists are marked before the page closes, so that the page beneath can find the flag when it
    // shows again.
    markChanged(...stocktaking.flags)
    closePage(page)
  },
})

const edit = own('编辑', {
  text: '编辑',
  // The whole document is handed to the edit page, not just its id.
  run: ({ doc }) => navigateTo('/pages/stockModule/inventory/Edit', { data: doc }),
})

/** What a draft will cost is known when it is finished. */
const worth = ({ editStatus }: SavedStocktaking, amount: Numeric) => (editStatus === 0 ? null : amount)

/** What was lost or found of a line. */
function findings({ surplusCount, lostCount, unitName }: CountedLine): Facts {
  // A surplus is looked at first, so a line with 2 found reads 盘盈 2 and its unit; zero counts fall
  // through to the next test.
  if (toNumber(surplusCount)) return [['盘盈', `${surplusCount}${unitName}`]]
  if (toNumber(lostCount)) return [['盘亏', `${lostCount}${unitName}`]]
  // Neither count is above or below zero: the books were right.
  return [['盈亏', '无盈亏']]
}

export const stocktakingDetail: DetailKind<SavedStocktaking, CountedLine> = {
  title: '盘点单详情',
  // Overrides the fixed title once the document is known.
  titleOf: doc => (doc.editStatus === 0 ? '盘点草稿详情' : '盘点单详情'),
  busiType: $businessType.Inventory,
  names: stocktaking.names,
  param: 'invtakId',
  url: $appUrl.URL_Invtak_Detail,
  failed: '获取盘点单详情失败！',
  flags: stocktaking.flags,

  head: doc => ['盘点仓库', doc.warehouseName],
  // Void comes before draft, so a document that is both is stamped void. A finished, valid one
  // gets no stamp.
  stamp(doc) {
    if (doc.isWriteBack === 1) return ['已作废', 'void']
    if (doc.editStatus === 0) return ['草稿']
  },
  figures: doc => [
    ['盘盈金额', worth(doc, doc.surplusAmt)],
    ['盘亏金额', worth(doc, doc.lostAmt)],
  ],
  // The status fact appears only if something was lost or found.
  facts: doc => [
    ['单号', doc.invtakCode],
    ['业务日期', time(doc.invtakDate)],
    ['经手人', doc.busiUserName],
    doc.invtakStatus === 1 && ['单据状态', '有盈亏', 'warning'],
  ],
  sections: [
    {
      title: '盘点商品',
      countName: '当前库存',
      sheet: '盘点信息',
      notes: line => [['账面库存', `${line.currentCount}${line.unitName}`], ...findings(line)],
      // Amounts are left out while the line's own editStatus is 0, for the reason given at worth.
      sheetFacts: line => [
        ['规格/属性', line.specification],
        ['账面库存', line.currentCount],
        ['当前库存', line.realCount],
        ['盘盈数量', line.surplusCount],
        ['盘亏数量', line.lostCount],
        line.editStatus !== 0 && ['盘盈金额', line.surplusAmt, 'amount'],
        line.editStatus !== 0 && ['盘亏金额', line.lostAmt, 'amount'],
      ],
    },
  ],
  // A void document gets neither button. Otherwise a draft is removed, since only a finished
  // stocktaking has something to void.
  actions: doc => [doc.isWriteBack === 0 && (doc.editStatus === 0 ? remove : makeItVoid)],
  next: doc => doc.editStatus === 0 && edit,
}
