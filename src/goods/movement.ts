type Side = 'in' | 'out' | 'win' | 'wout' | 'cost'
type Figure = 'Count' | 'Price' | 'Amt'

/**
 * One row of a flow: the document that moved the goods, with the figures that this flow is about: what came in or went
 * out, what will ("win", "wout"), and what the stock was worth afterwards ("cost").
 */
export interface Movement extends Partial<Record<`${Side}${Figure}`, number>> {
  busiType: number
  /** Opening stock has neither document nor date. */
  busiId: string | null
  busiName: string
  busiCode: string | null
  busiDate: string | null
  /** 1: the document was made void. */
  isWriteBack?: number
  correspondingUnitName?: string | null
  warehouseName?: string
}
