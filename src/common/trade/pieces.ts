import { notice } from '@/common/page/notice'

/** No shop counts further in one field: what has eight digits is the barcode that a hand scanner typed into it. */
export const mostPieces = 9_999_999
/** Nor does one thing cost more. */
export const highestPrice = mostPieces

/**
 * Tells that a count was not taken as it was typed: it is more than `most`, or a fraction of what is not divided. Whoever
 * goes on scanning would miss a short note.
 */
export const refuseCount = (typed: string, now: number, goods = '', most?: number) =>
  notice({
    title: `${goods && `${goods}：`}数量${typed}不对`,
    content: `${most === undefined ? '此单位不允许小数' : `最多${most}`}，现在是${now}`,
  })
