import { computed, onScopeDispose, reactive } from 'vue'
import type { Picture, PictureList } from '@/common/page/pictures'
import { pictureUrl } from '@/common/request/upload'
import type { Product, Sku } from './product'

/** The pictures of a SKU, as `KvoPictures` shows and changes them; they are sent when the goods are saved. */
export function usePictures(sku: () => Sku, most: number): PictureList {
  return reactive({
    items: computed(() => sku().pictures),
    most,
    add: (files: File[]) => addPictures(sku(), files),
    remove: (index: number) => sku().pictures.splice(index, 1),
  })
}

export function addPictures(sku: Sku, files: File[]): void {
  sku.pictures.push(...files.map(file => ({ file, url: URL.createObjectURL(file) })))
}

/** Lets go of the pictures that were picked for the goods, when their page closes. */
export function releasePictures(product: Product): void {
  onScopeDispose(() => {
    for (const { file, url } of product.skus.flatMap(sku => sku.pictures)) if (file) URL.revokeObjectURL(url)
  })
}

export const storedPicture = (relativePath: string, annexName: string): Picture => ({
  annex: { relativePath, annexName },
  url: pictureUrl(relativePath),
})
