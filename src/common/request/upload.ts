import { build, networkTimeout } from '@/app.config'
import { modal } from '@/shell/feedback'
import { timeLimit } from '@/shell/network'
import { storage } from '@/shell/storage'
import { dateText } from '@/common/values/dates'
import { UUID } from '@/common/values/uuid'

/** A stored picture, as records keep it. */
export interface Annex {
  annexName: string
  /** Its key at the picture host. */
  relativePath: string
}

/** Where a stored picture is shown from; with a side, the host may send it fitted into a square of that size. */
export function pictureUrl(key: string, side?: 120 | 150 | 300): string {
  const size = side ? `?x-oss-process=image/resize,m_lfit,w_${side},h_${side}` : ''
  return `${build.pictureHost}/${key}${size}`
}

/** A picture of a record: picked on the phone, and stored once it has an annex. */
export interface Picked {
  file?: File
  annex?: Annex
}

/**
 * Sends all pictures that are not stored yet, side by side, and gives the record's `annexList` in their order. Those
 * that fail are named, and the user tries them again or goes on without them. Where he goes back there is no list, and the
 * record is not saved.
 */
export async function uploadPictures(
  pictures: Picked[],
  folder: 'phoneImg' | 'visit' = 'phoneImg',
): Promise<Annex[] | undefined> {
  for (;;) {
    await Promise.all(
      pictures.map(async (picture, i) => (picture.annex ??= await upload(picture.file!, i, folder))),
    )
    const failed = pictures.flatMap(({ annex }, i) => (annex ? [] : i + 1))
    const stored = pictures.flatMap(({ annex }) => annex ?? [])
    if (!failed.length) return stored
    let others: Annex[] | undefined
    const again = await modal({
      title: `第${failed.join('、')}张图片上传失败！`,
      content: '可以重新上传，或不带失败的图片继续。',
      confirmText: '重新上传',
      cancelText: '不带图片继续',
      otherWay: () => (others = stored),
    })
    if (!again) return others
  }
}

async function upload(file: File, index: number, folder: string): Promise<Annex | undefined> {
  const second = Math.floor(Date.now() / 1000) * 1000
  const annexName = `${second}${index}.jpg`
  // Two phones may send their first picture in the same second.
  const name = `${second}${index}-${UUID().slice(0, 8)}.jpg`
  const relativePath = `karvo/${folder}/${dateText(second, 'yyyy/MM/dd')}/${name}`
  const form = new FormData()
  form.set('name', annexName)
  form.set('key', relativePath)
  form.set('accessKeyId', build.pictureAccessKey || (storage.get<string>('token') ?? ''))
  form.set('success_action_status', '200')
  form.set('secure', 'true')
  form.set('file', file)
  try {
    const signal = timeLimit(networkTimeout)
    const { status } = await fetch(build.pictureHost, { method: 'POST', body: form, signal })
    return status === 200 ? { annexName, relativePath } : undefined
  } catch {
    return undefined
  }
}
