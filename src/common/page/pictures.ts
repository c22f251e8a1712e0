import { onScopeDispose, reactive, shallowRef } from 'vue'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { pictureUrl, uploadPictures, type Annex, type Picked } from '@/common/request/upload'
import { hideLoading, modal, showLoading, toast } from '@/shell/feedback'

export interface Picture extends Picked {
  /** What the page shows it from. */
  url: string
}

/** What `KvoPictures` shows and changes. */
export interface PictureList {
  items: readonly Picture[]
  /** More than these are shown, but none is added. */
  most: number
  add(files: File[]): unknown
  remove(index: number): unknown
}

/**
 * Pictures of a record that is being written. `upload` is awaited before the record is saved and gives its
 * `annexList`; what has been sent once is not sent again when the service refuses the record.
 */
export function useNewPictures(most = 8, folder?: 'phoneImg' | 'visit') {
  const items = shallowRef<Picture[]>([])
  const forget = ({ url }: Picture) => URL.revokeObjectURL(url)
  onScopeDispose(() => items.value.forEach(forget))

  return reactive({
    items,
    most,
    /** Begins again, with the pictures that the record has already. */
    begin(annexes: Annex[] = []) {
      items.value.forEach(forget)
      items.value = annexes.map(annex => ({ annex, url: pictureUrl(annex.relativePath) }))
    },
    add(files: File[]) {
      items.value = [...items.value, ...files.map(file => ({ file, url: URL.createObjectURL(file) }))]
    },
    remove(index: number) {
      forget(items.value[index]!)
      items.value = items.value.filter((_, place) => place !== index)
    },
    upload: () => uploadPictures(items.value, folder),
  })
}

export type NewPictures = ReturnType<typeof useNewPictures>

/** The one picture of a record, such as a logo, where the record itself keeps its key. */
export function useOnePicture() {
  const pictures = useNewPictures(1)
  const shown = () => pictures.items[0]?.url
  let begun = shown()
  return Object.assign(pictures, {
    show(key?: string | null) {
      pictures.begin(key ? [{ annexName: '', relativePath: key }] : [])
      begun = shown()
    },
    hasChanged: () => shown() !== begun,
  })
}

/**
 * The keys of a record's own pictures, sent first: "" where one was removed, and nothing where the record keeps the one it
 * has. No keys at all: the user goes back, and the record is not saved.
 */
export async function changedPictures<Name extends string>(
  pictures: Record<Name, ReturnType<typeof useOnePicture>>,
): Promise<{ [name in Name]?: string } | undefined> {
  const keys: { [name in Name]?: string } = {}
  for (const name in pictures) {
    const picture = pictures[name]
    if (!picture.hasChanged()) continue
    const stored = await picture.upload()
    if (!stored) return
    if (stored.length || !picture.items.length) keys[name] = stored[0]?.relativePath ?? ''
  }
  return keys
}

export type StoredAnnex = Annex & { annexId: string }
type StoredPicture = Picture & { annex: StoredAnnex }

declare module '@/common/request/answers' {
  interface Answers {
    URL_Annex_List: StoredAnnex[]
  }
}

/**
 * Pictures of a saved record: each change is kept at once, and `changed` is told. The page calls `load` when it knows
 * the record, or `show` when the record brought them along.
 */
export function useSavedPictures(busiType: number, busiId: () => string, changed = () => {}, most = 5) {
  const items = shallowRef<StoredPicture[]>([])
  const record = () => ({ busiId: busiId(), detailId: busiId() })

  function show(annexes: StoredAnnex[]) {
    items.value = annexes.map(annex => ({ annex, url: pictureUrl(annex.relativePath) }))
  }

  async function load(): Promise<void> {
    const reply = await post($appUrl.URL_Annex_List, record())
    if (!reply.invStaus) return toast('查询附件失败！')
    show(reply.returnData)
  }

  async function add(files: File[]): Promise<void> {
    showLoading('正在上传！')
    const stored = await uploadPictures(files.map(file => ({ file })))
    let refusal: string | undefined
    for (const annex of stored ?? []) {
      const reply = await post($appUrl.URL_Annex_Append, { ...record(), busiType, ...annex })
      if (!reply.invStaus) refusal = reply.invMessage ?? ''
    }
    hideLoading()
    if (!stored?.length) return
    toast(refusal === undefined ? '追加附件成功！' : `追加附件失败！${refusal}`)
    changed()
    await load()
  }

  async function remove(index: number): Promise<void> {
    const { annexId } = items.value[index]!.annex
    if (!(await modal({ title: '删除图片', content: '删除后无法恢复，确定删除？', isDanger: true }))) return
    const reply = await post($appUrl.URL_Annex_Remove, { annexId })
    if (!reply.invStaus) return toast(reply.invMessage || '删除失败！')
    changed()
    await load()
  }

  return reactive({ items, most, show, load, add, remove })
}
