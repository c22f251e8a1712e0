import { showImagePreview } from 'vant'
import { hideLoading, showLoading, toast } from './feedback'

const longestSide = 1920

/** Where pictures are being chosen. Held here, as WebKit drops a field that stands nowhere while somebody looks for his photo. */
const open = new Set<HTMLInputElement>()

/**
 * Lets the user take a photo or choose pictures, at most `count`; none when he changes his mind. `leaves` hears of more.
 * They come as JPEG files small enough to send over a phone's network.
 */
export function pickPictures(
  count = 1,
  source: 'camera' | 'any' = 'any',
  leaves = (_tooMany: number) => {},
): Promise<File[]> {
  const field = document.createElement('input')
  open.add(field)
  field.type = 'file'
  field.accept = 'image/*'
  field.multiple = count > 1 && source === 'any'
  if (source === 'camera') field.capture = 'environment'
  const chosen = new Promise<File[]>(resolve => {
    field.oncancel = () => resolve([])
    field.onchange = () => {
      const picked = [...field.files!]
      if (picked.length > count) leaves(picked.length - count)
      resolve(shrinkAll(picked.slice(0, count)))
    }
    field.click()
  })
  return chosen.finally(() => open.delete(field))
}

/** Nothing is saved meanwhile: they would be missing. */
async function shrinkAll(files: File[]): Promise<File[]> {
  showLoading('图片处理中')
  const pictures = await Promise.all(files.map(file => shrink(file).catch(() => undefined)))
  hideLoading()
  const readable = pictures.filter(picture => picture !== undefined)
  if (readable.length < files.length) toast('有图片无法读取，请换一张')
  return readable
}

async function shrink(file: File): Promise<File> {
  const picture = await createImageBitmap(file)
  const ratio = Math.min(longestSide / Math.max(picture.width, picture.height), 1)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * ratio)
  canvas.height = Math.round(picture.height * ratio)
  const pen = canvas.getContext('2d')!
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  const small = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', 0.85))
  return new File([small!], file.name.replace(/\.\w+$|$/, '.jpg'), { type: small!.type })
}

/** Shows pictures over the whole screen, the tapped one first. */
export function previewPictures(addresses: string[], first = 0): void {
  showImagePreview({ images: addresses, startPosition: first, closeOnPopstate: false })
}
