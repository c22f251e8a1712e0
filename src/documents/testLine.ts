import { newLine, type Line } from './line'

/** For tests: a line of goods with what matters to the case. */
export const testLine = (given: Partial<Line> = {}) =>
  newLine({ productId: 'p', productName: '矿泉水', skuId: 's', unitId: 'u', unitName: '个', ...given })
