/*
 * Loads one saved document for its page and keeps it current while buttons change it. `load` fills
 * `doc`, from which `lines` is computed under names common to all kinds; the pictures of the
 * document and of its goods may follow later. A change goes to the service, then marks the lists
 * as outdated and loads again. Kinds without a url take the document from the route instead, and
 * the page is left once it was changed.
 */
import { computed, ref, shallowRef } from 'vue'
import { useSavedPictures } from '@/common/page/pictures'
import { markChanged, useRefreshFlag } from '@/common/page/refreshFlag'
import { whyNot } from '@/common/page/refuse'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { isOn } from '@/common/session/settings'
import { product, type Numeric } from '@/common/values/numbers'
import { hideLoading, showLoading, toast } from '@/shell/feedback'
import { navigateBack, thisPage } from '@/shell/pages'
import type { SavedLine } from '../copy'
import { sendMoves } from '../sendMoves'
import type { DetailKind, ReadLine, SavedDocument } from './kind'

/** A saved document with its pictures, and what can still be done with it. */
export function useSavedDocument<Doc extends SavedDocument, Line extends SavedLine>(
  kind: DetailKind<Doc, Line>,
  id: string,
) {
  const { names, sections } = kind
  const { query } = thisPage()
  const doc = shallowRef<Doc>()
  const hasFailed = ref(false)
  /** The goods' own pictures by SKU. They come later and hold nothing up; until then nobody says that there are none. */
  const goodsPictures = shallowRef<Record<string, string | null>>()
  // `isUpToDate` is only set at the end of the setup, so this may run from later events but not
  // during the setup itself.
  const mark = () => {
    markChanged(...kind.flags)
    isUpToDate()
  }
  const pictures = useSavedPictures(kind.busiType, () => id, mark)

  // Figures are looked up by the kind's own field names. A kind without a name for the amount gets
  // price times count: 3 at 20 make 60. A picture path that is undefined is still awaited, while
  // null means that there is none.
  const lines = computed(() => {
    const saved = (doc.value?.[names.lines as keyof Doc] ?? []) as (ReadLine & Line)[]
    return saved.map(line => {
      const figure = (name?: string) =>
        name ? (line as unknown as Record<string, Numeric>)[name] : undefined
      const count = figure(names.count)
      const price = figure(names.price)
      return {
        ...line,
        count,
        price,
        amt: names.amt ? figure(names.amt) : product(price, count),
        relativePath:
          goodsPictures.value?.[line.skuId] ?? line.relativePath ?? (goodsPictures.value ? null : undefined),
      }
    })
  })

  async function load(): Promise<void> {
    hasFailed.value = false
    if (!kind.url) return handedOver()
    // Serial numbers and batches are asked for only if the page shows goods and one of the two
    // settings is on.
    const tracked = sections && (isOn('Batch') || isOn('Serial'))
    const reply = await post<Doc>(kind.url, { [names.id]: id, ...(tracked && { isQuerySerialAndExpiry: 1 }) })
    hasFailed.value = !reply.invStaus
    // Before the document was there, the page itself says so.
    if (!reply.invStaus) return doc.value && toast(kind.failed)
    doc.value = reply.returnData
    const { sysAnnexList } = reply.returnData
    // Undefined means that the reply leaves pictures out, so they are asked for; null means that
    // there are none.
    if (sysAnnexList === undefined) void pictures.load()
    else pictures.show(sysAnnexList ?? [])
    // Later loads keep the pictures already found; after a failed query the next load tries again.
    if (lines.value.length && !goodsPictures.value) void findGoodsPictures()
  }

  /** Routes carry texts. */
  function handedOver(): Promise<void> {
    // As a text, "0" would count as true and "1" would not equal 1, so the flag is made a number.
    doc.value = { ...query, isWriteBack: Number(query.isWriteBack) } as unknown as Doc
    return pictures.load()
  }

  async function findGoodsPictures(): Promise<void> {
    const skuIdStrs = lines.value.map(({ skuId }) => skuId).join(';')
    const reply = await post($appUrl.URL__Product_MainPicture, {
      skuIdStrs,
    })
    if (!reply.invStaus) return toast('查询图片失败！')
    goodsPictures.value = Object.fromEntries(
      reply.returnData.map(({ skuId, mainPictureURL }) => [skuId, mainPictureURL]),
    )
  }

  async function changed(): Promise<void> {
    mark()
    if (kind.url) await load()
    else navigateBack()
  }

  async function change(what: string, url: string, says?: object): Promise<boolean> {
    showLoading(`正在${what}！`)
    // The id goes under the plural name: `saleId` is sent as `saleIds` unless the kind names it
    // otherwise.
    const reply = await sendMoves(url, { [names.ids ?? `${names.id}s`]: id, ...says })
    if (reply.invStaus) await changed()
    // It may be done all the same, or the service said no: then the document is no longer as it stands here.
    else if (reply.isUnanswered || reply.invEdition !== undefined) {
      mark()
      await load()
    }
    hideLoading()
    toast(reply.invStaus ? `${what}成功！` : whyNot(what, reply))
    return reply.invStaus
  }

  // May be called only for a kind that has `changeRemark`, and once the document is there.
  async function changeRemark(remark: string): Promise<boolean> {
    const reply = await post(kind.changeRemark!.url, { [names.id]: id, remark })
    toast(reply.invStaus ? '修改成功' : reply.invMessage || '修改失败！')
    if (!reply.invStaus) return false
    mark()
    // A shallowRef notices only a new object, so the document is replaced rather than written
    // into; nothing is loaded again.
    doc.value = { ...doc.value!, remark }
    return true
  }

  void load()
  const { isUpToDate } = useRefreshFlag(kind.flags, load)
  return { doc, lines, hasFailed, pictures, load, change, changed, changeRemark }
}
