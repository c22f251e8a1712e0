import { computed, ref, shallowRef } from 'vue'
import { useSavedPictures } from '@/common/page/pictures'
import { markChanged } from '@/common/page/refreshFlag'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { mayDo } from '@/common/session/permission'
import { isOn } from '@/common/session/settings'
import type { Numeric } from '@/common/values/numbers'
import { hideLoading, modal, showLoading, toast } from '@/shell/feedback'
import type { DetailKind, ReadLine, SavedDocument } from './traits'

/** A saved document with its pictures, and what can still be done with it. */
export function useSavedDocument<Doc extends SavedDocument>(kind: DetailKind<Doc>, id: string) {
  const { names } = kind
  const doc = shallowRef<Doc>()
  const hasFailed = ref(false)
  /** The goods' own pictures by SKU. They come later and hold nothing up. */
  const goodsPictures = shallowRef<Record<string, string>>()
  const changed = () => markChanged(...kind.flags)
  const pictures = useSavedPictures(kind.busiType, () => id, changed)

  const lines = computed(() => {
    const saved = (doc.value?.[names.lines as keyof Doc] ?? []) as (ReadLine & Record<string, Numeric>)[]
    return saved.map<ReadLine>(line => ({
      ...line,
      count: line[names.count],
      price: names.price && line[names.price],
      amt: names.amt && line[names.amt],
      relativePath: goodsPictures.value?.[line.skuId] ?? line.relativePath,
    }))
  })

  async function load(): Promise<void> {
    hasFailed.value = false
    const tracked = isOn('Batch') || isOn('Serial')
    const reply = await post<Doc>(kind.url, { [names.id]: id, ...(tracked && { isQuerySerialAndExpiry: 1 }) })
    hasFailed.value = !reply.invStaus
    if (!reply.invStaus) return toast(kind.failed)
    doc.value = reply.returnData
    pictures.show(reply.returnData.sysAnnexList ?? [])
    if (!goodsPictures.value) void findGoodsPictures()
  }

  async function findGoodsPictures(): Promise<void> {
    const skuIdStrs = lines.value.map(({ skuId }) => skuId).join(';')
    const reply = await post<{ skuId: string; mainPictureURL: string }[]>($appUrl.URL__Product_MainPicture, {
      skuIdStrs,
    })
    if (!reply.invStaus) return toast('查询图片失败！')
    goodsPictures.value = Object.fromEntries(
      reply.returnData.map(({ skuId, mainPictureURL }) => [skuId, mainPictureURL]),
    )
  }

  /** Changes the document on the service and shows it as it is then; `what` is done with it. */
  async function change(what: string, url: string): Promise<void> {
    showLoading(`正在${what}！`)
    const reply = await post(url, { [`${names.id}s`]: id })
    if (reply.invStaus) {
      changed()
      await load()
    }
    hideLoading()
    toast(reply.invStaus ? `${what}成功！` : `${what}失败！${reply.invMessage ?? ''}`)
  }

  const stock = () => change(kind.stockLater!.action, kind.stockLater!.url)

  async function makeVoid() {
    const { right, url } = kind.void
    if (!mayDo(right)) return
    const question = { title: '你确定要作废该单据么', confirmText: '作废', isDanger: true }
    if (await modal(question)) await change('作废', url)
  }

  async function changeRemark(remark: string): Promise<boolean> {
    const { url, kept } = kind.changeRemark!
    const reply = await post(url, { [names.id]: id, remark, ...kept(doc.value!) })
    toast(reply.invStaus ? '修改成功' : reply.invMessage || '修改失败！')
    if (!reply.invStaus) return false
    changed()
    doc.value = { ...doc.value!, remark }
    return true
  }

  void load()
  return { doc, lines, hasFailed, pictures, load, stock, makeVoid, changeRemark }
}
