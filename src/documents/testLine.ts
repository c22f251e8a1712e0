import { newLine, type Line } from './line'

/** For tests: a line of goods with what matters to the case; a price is one that somebody typed. */
export const testLine = ({ price, taxRate = null, ...given }: Partial<Line> = {}) =>
  newLine({
    productId: 'p',
    productName: '矿泉水',
    skuId: 's',
    unitId: 'u',
    unitName: '个',
    decided: price === undefined ? null : { typed: price },
    decidedTax: taxRate,
    isPriced: price !== undefined,
    ...given,
  })
