import { build } from '@/app.config'
import type { PageResult } from '@/common/request/request'

/** A printer or scanner that works with the app. */
export interface HardwareRecord {
  hardwareId: string
  name: string
  price: number
  oriPrice: number
  saleNum: number
  desc: string
  /** Keys of its photos, joined by ",". */
  imageArray: string
  /** Keys of the pictures that explain it. */
  productImageArray: string
}

declare module '@/common/request/answers' {
  interface Answers {
    Hardware_PageQuery: PageResult<HardwareRecord>
  }
}

/** Addresses of pictures whose keys are joined by ",". */
export const picturesAt = (folder: string, keys = '') =>
  keys
    .split(',')
    .filter(Boolean)
    .map(key => folder + key)

export const hardwarePictures = (keys?: string) => picturesAt(build.hardwarePictures, keys)
