import type { Fact } from '@/components/facts/facts'
import type { AnyPartner } from '@/common/trade/partners'
import { post } from '@/common/request/request'
import { money } from '@/common/values/filters'
import { left, toNumber, type Numeric } from '@/common/values/numbers'
import { documentFrom, type SavedBill, type SavedLine } from '../copy'
import { paidAtFirst, type OpenDocument } from '../document'
import type { DocumentKind, WireNames } from '../kind'
import type { Line } from '../line'

export type SavedOrderLine = SavedLine & { detailId: string }

/** What was ordered before is turned into bills, at once or in parts. Where the orders come from sets these apart: */
export interface Source<
  Order extends SavedBill = SavedBill,
  OrderLine extends SavedOrderLine = SavedOrderLine,
> {
  noun: string
  url: string
  names: Pick<WireNames, 'id' | 'lines' | 'count' | 'price'>
  /** What a line of the bill calls the line that it is turned from. */
  lineId: 'offerDetailId' | 'orderDetailId'
  /** How much of a line is turned so far. */
  turned: (line: OrderLine) => Numeric
  /** The order as a bill begins with it, where that is not the order itself. */
  asBill?: (order: Order) => SavedBill
  /** Each amount on the whole of it, as far as the bill takes it over: as if somebody had typed it. */
  amounts?: ((doc: OpenDocument) => Partial<OpenDocument>)[]
}

/** A bill that is turned from this order. */
export interface TurnedKind<Order = unknown> extends DocumentKind {
  order: Order
  /** How many of its lines were not turned as a whole. */
  openLines: number
}

/** Nothing of the order stays open after this bill. */
export const isLast = ({ kind, lines }: OpenDocument) =>
  lines.filter(({ most, count }) => most !== undefined && toNumber(count) >= most).length >=
  (kind as TurnedKind).openLines

/** What a bill can still take over of an order: all lines that are not turned yet, and the rest of its amounts. */
export function turn<Order extends SavedBill, OrderLine extends SavedOrderLine>(
  source: Source<Order, OrderLine>,
  bill: DocumentKind,
  order: Order,
): OpenDocument {
  const { names: ordered, lineId } = source
  const figure = (line: OrderLine, name?: string) => (line as unknown as Record<string, Numeric>)[name!]
  const linesOf = (order: Order) =>
    (order as unknown as Record<string, OrderLine[]>)[ordered.lines]!.map(line => ({
      line,
      most: left(figure(line, ordered.count), source.turned(line)),
    }))
  const isOpen = ({ most }: { most: number }) => most > 0
  const open = linesOf(order).filter(isOpen)

  const told = new Map<Line['id'], Told>()
  const kind: TurnedKind<Order> = {
    ...bill,
    order,
    openLines: open.length,
    cart: tellsOrdered(bill, line => told.get(line.id)!),
    // A colleague may have turned a part of it meanwhile.
    async readAnew(doc) {
      const reply = await post<Order>(source.url, { [ordered.id]: doc.sends[ordered.id] })
      if (!reply.invStaus) return
      const lines = linesOf(reply.returnData)
      Object.assign(doc.kind, { order: reply.returnData, openLines: lines.filter(isOpen).length })
      for (const line of doc.lines) {
        const now = lines.find(({ line: { detailId } }) => detailId === told.get(line.id)?.detailId)
        if (!now) continue
        told.get(line.id)!.turned = source.turned(now.line)
        Object.assign(line, { most: now.most, count: Math.min(toNumber(line.count), now.most) })
      }
    },
  }
  const { names, partner } = kind
  const begun = source.asBill?.(order) ?? order
  const doc = documentFrom(
    kind,
    {
      ...begun,
      [names.lines]: open.map(({ line, most }) => ({
        ...line,
        [names.count]: most,
        [names.price!]: figure(line, ordered.price),
      })),
    },
    { [ordered.id]: (order as unknown as Record<string, string>)[ordered.id] },
  )
  doc.lines.forEach((line, i) => {
    const { most, line: from } = open[i]!
    Object.assign(line, { most, sends: { [lineId]: from.detailId } })
    told.set(line.id, {
      detailId: from.detailId,
      price: figure(from, ordered.price),
      turned: source.turned(from),
    })
  })
  const { id, name } = partner!.kind
  const { [id]: partnerId, [name]: partnerName, isWalkIn } = begun as unknown as AnyPartner
  const known = { [id]: partnerId, [name]: partnerName, isWalkIn }
  doc.partner = partnerId ? (known as unknown as AnyPartner) : null
  return Object.assign(doc, { typed: 'discountAmt', paid: paidAtFirst(kind) })
}

/** How much of an ordered line is turned by now; `open` is what is said while nothing is. */
export function turnedFact(open: string, turned: Numeric, ordered: Numeric, unitName: string): Fact {
  const [done, all] = [toNumber(turned), toNumber(ordered)]
  if (!done) return [open, `${all}${unitName}`]
  return done < all ? ['部分转', `${done}/${all}${unitName}`] : ['已转', `${done}${unitName}`]
}

interface Told {
  detailId: string
  price: Numeric
  turned: Numeric
}

/** A line tells what was agreed on, and how much of it is turned by now. */
function tellsOrdered({ cart }: DocumentKind, toldOf: (line: Line) => Told): DocumentKind['cart'] {
  const progress = (line: Line) => {
    const done = toNumber(toldOf(line).turned)
    return [done !== 0 && `已转 ${done}`, `未转 ${line.most}`].filter(Boolean).join('　')
  }
  return {
    ...cart,
    notes: (line, ...more) => [progress(line), ...cart.notes(line, ...more)],
    facts: line => [
      `原单报价 ￥${money(toldOf(line).price)}/${line.unitName}`,
      progress(line),
      ...cart.facts(line),
    ],
  }
}
