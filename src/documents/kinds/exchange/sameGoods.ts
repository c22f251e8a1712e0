import { watch } from 'vue'
import { firstTaxRate, keepTax, type OpenDocument } from '@/documents/document'
import { isOrdinary, ordinaryLine, type Line } from '@/documents/line'
import { takenOff } from '@/documents/money'
import { linesBegun } from '@/documents/newLines'
import { reprice } from '@/documents/prices'

/**
 * Goods that come back and are given out again, a kettle that leaks for one that does not, cost the same on both sides,
 * with the tax of the day on which they were sold. A price that somebody typed or chose for them stays.
 */
export function useSameGoods(issued: OpenDocument, returned: OpenDocument): void {
  const replaced = new Set<Line['id']>()
  const pairs = () =>
    issued.lines.map(line => {
      const back = isOrdinary(line) ? ordinaryLine(returned.lines, line) : undefined
      const areKnown = (line.isPriced || !line.follows) && back?.isPriced
      return { line, back: back && { price: back.price, taxRate: back.taxRate }, areKnown }
    })
  watch(pairs, now => {
    for (const { line, back, areKnown } of now) {
      if (back && areKnown) {
        replaced.add(line.id)
        line.taxRate = back.taxRate
        if (line.follows === 'start' && !takenOff(line)) reprice(line, back.price)
      } else if (!back && replaced.delete(line.id)) {
        Object.assign(line, { taxRate: firstTaxRate(issued), isPriced: false })
        void linesBegun(issued)
      }
    }
    keepTax(issued)
  })
}
