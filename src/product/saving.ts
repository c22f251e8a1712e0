import { markChanged } from '@/common/page/refreshFlag'
import { refuse } from '@/common/page/refuse'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { uploadPictures } from '@/common/request/upload'
import { hideLoading, modal, showLoading, toast } from '@/shell/feedback'
import { getCurrentPages, navigateBack, redirectTo } from '@/shell/pages'
import { changedProductBody, newProductBody } from './body'
import { productProblem } from './checks'
import { changedOpening, countStands } from './openingStock'
import type { Product } from './product'

/** Sends the goods; whatever keeps them from being saved is told, and the form stays as it is. */
export async function saveProduct(product: Product, opened: Product, unanswered: Product[]): Promise<void> {
  const isNew = !product.productId
  const problem = productProblem(product, isNew ? undefined : opened)
  if (problem) return void refuse(...problem)
  showLoading(isNew ? '正在保存！' : '保存中')
  if (!(await uploadPictures(product.skus.flatMap(sku => sku.pictures)))) return hideLoading()
  const sent = JSON.parse(JSON.stringify(product)) as Product
  const reply = isNew
    ? await post($appUrl.URL_Product_Save, {
        ...newProductBody(product),
        ...changedSince(product, unanswered),
      })
    : await post($appUrl.URL_Product_Update, changedProductBody(product, opened, unanswered))
  hideLoading()
  if (!reply.invStaus) {
    if (reply.isUnanswered) {
      unanswered.push(sent)
      markChanged('isDorefreshProduct')
    }
    return void refuse(reply.invField, reply.invMessage || '保存失败！')
  }
  const there = isNew ? [] : (reply.returnData as string[])
  if (there.length) toast(`修改成功。${there.join('、')}已由他人添加，价格以已有的为准`, 4000)
  else if (countStands(product, changedOpening(product, [opened, ...unanswered])))
    toast('修改成功。库存已盘点过，仍以盘点为准', 4000)
  else toast(isNew ? '保存成功！' : '修改成功')
  showInLists(isNew ? product.productCode : '')
}

/** New goods that were sent without an answer may be there: then this is what was changed of them. */
function changedSince(product: Product, [first, ...others]: Product[]) {
  if (!first) return
  const { productId: _, ...changed } = changedProductBody(product, first, others)
  return { changed }
}

export async function removeProduct({ productId, productName }: Product): Promise<void> {
  if (!(await modal({ title: `确定删除商品：${productName}`, confirmText: '删除', isDanger: true }))) return
  showLoading('正在删除！')
  const reply = await post($appUrl.URL_Product_Remove, { productId })
  hideLoading()
  if (!reply.invStaus) return toast(reply.invMessage || '删除失败！')
  toast('成功删除此商品')
  showInLists()
}

/** Whoever came from a list of goods is back there, and sees what he has entered; else the catalogue opens. */
function showInLists(entered = ''): void {
  markChanged('isDorefreshProduct')
  const pages = [...getCurrentPages()].reverse()
  const above = pages.findIndex(({ state }) => state.showNew)
  if (above < 0) return void redirectTo('/pages/productModule/product/List')
  if (entered) pages[above]!.state.showNew(entered)
  navigateBack(above)
}
