/*
 * Drives a test shop through 2500 pseudo-random steps, once with each value of a stock setting,
 * and keeps a second, much simpler set of books beside it. A step saves a document, moves the
 * goods of a waiting one, counts a warehouse or makes something void. A request must be accepted
 * before `books` and `notes` record it, so a refused one leaves no trace in them. Stock is
 * compared after every step, the service's own checks and its costs every 500 steps, debts and the
 * account balance at the end.
 */
import { expect, test } from 'vitest'
import type { AfterCount } from './action.ts'
import { shop } from './documents/testShop.ts'
import { Refusal } from './refusal.ts'
import { checkBooks } from './books.ts'
import { replayCost } from './ledger/cost.ts'
import { sql } from './sql.ts'

/** The same steps at every run. */
function numbers(seed: number): (below: number) => number {
  // The seed lives in the closure and moves on with every call, so a draw added anywhere changes
  // all that follow. It must not start at 0, where it would stay. The product remains below 2^53
  // and is therefore exact. From seed 1, a call with below 10 makes the seed 48271 and returns 1.
  return below => (seed = (seed * 48271) % 2147483647) % below
}

const often = ['Buy', 'Sale']
/** Their goods move when they are saved. */
const atOnce = ['Instorage', 'Outstorage', 'Assembly']

/** What a document did, in books of our own: pieces by warehouse, what the partner owes, what the account gained. */
interface Entry {
  id: string
  kind: string
  day: string
  stock: Record<string, number>
  /**
   * By partner: above zero, a customer owes the shop or the shop owes a supplier.
   */
  owed: Record<string, number>
  earned: number
  /**
   * True until a later action has moved the goods; till then the document has no note.
   */
  waits: boolean
}

/** A warehouse as somebody keeps it on paper, by the time when things happened: so many came or went, or lay there. */
interface Note {
  id: string
  at: string
  place: string
  moved?: number
  counted?: number
}
/**
 * A count replaces everything before it, and only what comes later adds to it: 30, -12, counted
 * 20, then 5 gives 25. `??` lets a count of 0 stand. Sorting by time leaves callers free to append
 * notes in any order.
 */
const liesThere = (notes: Note[]) =>
  notes
    .toSorted((one, other) => (one.at < other.at ? -1 : 1))
    .reduce((stock, { moved = 0, counted }) => counted ?? stock + moved, 0)

test.each([
  ['goods may be sold before they came in', 0],
  ['nothing is sold that is not there', 1],
])('after thousands of steps the books agree with those of somebody else: %s', (_, paramStatus) => {
  const { db, ask, productId, piece, box, warehouseId } = shop()
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus })
  ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '二号仓' })
  const second = db.value<string>(sql`SELECT warehouseId FROM Warehouse WHERE warehouseCode = '02'`)
  const [customId, supplierId] = ['Custom', 'Supplier'].map(kind => {
    const { classId } = ask(`${kind}Class/RootQuery`)
    return ask<string>(`${kind}/Save`, { customName: '面馆', supplierName: '厂家', classId })
  }) as [string, string]
  const accountId = db.value<string>(sql`SELECT accountId FROM Account`)
  const [typeId, outTypeId] = [1, 2].map(
    storageType => ask('StorageType/PageQuery', { storageType }).list[0].typeId,
  )

  const next = numbers(20261223 + paramStatus)
  const pick = <T>(list: readonly T[]) => list[next(list.length)]!
  // Keeps floating-point noise out of the amounts: 0.1 + 0.2 becomes 0.3.
  const cents = (yuan: number) => Math.round(yuan * 100) / 100
  const books: Entry[] = []
  // These 30 pieces must be what the test shop starts with, or the first comparison fails.
  let notes: Note[] = [{ id: '', at: '', place: warehouseId, moved: 30 }]
  /** Later than every day, and than the moment before. */
  let moments = 0
  // Compared as text with ISO days: a letter sorts after a digit, so a moment is later than any
  // day. The padding keeps the order among moments, since 'now 10' would sort before 'now 9'.
  const now = () => `now ${String(++moments).padStart(6, '0')}`
  // The answer matters where a warehouse was counted after the goods' own time: 'stands' keeps the
  // counted number, 'moves' changes it now. Without an answer a new or void document is taken as
  // 'stands', but goods that waited move now.
  const choose = () => pick([undefined, 'stands', 'moves'] as const)
  const countedSince = (at: string, stock: Record<string, number>) =>
    notes.some(note => note.counted !== undefined && note.place in stock && note.at > at)
  const note = (id: string, at: string, stock: Record<string, number>) =>
    notes.push(...Object.entries(stock).map(([place, moved]) => ({ id, at, place, moved })))

  /** One document of one or two lines, on some day of the last months. */
  function write(kind: string): Entry {
    const places = next(2) ? [warehouseId, second] : [second, warehouseId]
    const [here, there] = places as [string, string]
    const waits = next(3) === 0
    // books.length comes back to the same number once a document is made void; the random part
    // keeps codes and tryIds apart.
    const code = `N${books.length}-${next(1e9)}`
    const day = new Date(Date.now() - (1 + next(90)) * 86_400_000 - next(3600) * 1000)
      .toISOString()
      .slice(0, 19)
    // A box holds 12 pieces: 2 boxes at 24.5 are count 2, amt 49 and 24 pieces. The requests carry
    // count and unit, the expected stock takes pieces.
    const goods = Array.from({ length: 1 + next(2) }, () => {
      const isBox = next(4) === 0
      const count = 1 + next(isBox ? 3 : 20)
      const price = cents((isBox ? 24 : 2) + next(200) / 100)
      const amt = cents(count * price)
      return { count, price, amt, pieces: isBox ? 12 * count : count, unit: isBox ? box : piece }
    })
    const total = cents(goods.reduce((sum, { amt }) => sum + amt, 0))
    const pieces = goods.reduce((sum, line) => sum + line.pieces, 0)
    const paid = pick([0, total, cents(total / 2)])
    const lines = (count: string, price: string, amt: string) =>
      goods.map(line => ({
        productId,
        productName: '矿泉水',
        skuId: 'water',
        productUnitId: line.unit,
        [count]: line.count,
        [price]: line.price,
        [amt]: line.amt,
      }))
    const money = { accountId, remark: '' }
    const entry = (stock: Record<string, number>, owed: Record<string, number> = {}, earned = 0) => ({
      kind,
      stock,
      owed,
      earned,
    })
    // Each kind gives its request and, beside it, what that must do to stock, debt and account. As
    // these are functions, only the chosen one runs. `+!waits` is 1 for goods that move at once
    // and 0 for those that wait.
    const bodies: Record<string, () => [body: object, ReturnType<typeof entry>]> = {
      Sale: () => [
        {
          saleCode: code,
          saleDate: day,
          customId,
          warehouseId: here,
          saleType: 0,
          outStatus: +!waits,
          handleAmt: total,
          receiveAmt: paid,
          sysSaleDetailList: lines('saleCount', 'salePrice', 'saleAmt'),
        },
        entry({ [here]: -pieces }, { [customId]: total - paid }, paid),
      ],
      SaleReturn: () => [
        {
          returnCode: code,
          returnDate: day,
          customId,
          warehouseId: here,
          inStatus: +!waits,
          retireAmt: total,
          realReturnAmt: paid,
          sysSaleReturnDetailList: lines('returnCount', 'returnPrice', 'returnAmt'),
        },
        entry({ [here]: pieces }, { [customId]: paid - total }, -paid),
      ],
      Buy: () => [
        {
          buyCode: code,
          buyDate: day,
          supplierId,
          warehouseId: here,
          inStatus: +!waits,
          handleAmt: total,
          payAmt: paid,
          sysBuyDetailList: lines('buyCount', 'buyPrice', 'buyAmt'),
        },
        entry({ [here]: pieces }, { [supplierId]: total - paid }, -paid),
      ],
      BuyReturn: () => [
        {
          returnCode: code,
          returnDate: day,
          supplierId,
          warehouseId: here,
          outStatus: +!waits,
          retireAmt: total,
          realReturnAmt: paid,
          sysBuyReturnDetailList: lines('returnCount', 'returnPrice', 'returnAmt'),
        },
        entry({ [here]: -pieces }, { [supplierId]: paid - total }, paid),
      ],
      Instorage: () => [
        {
          instorageCode: code,
          instorageDate: day,
          typeId,
          warehouseId: here,
          sysInstorageDetailList: lines('inCount', 'inPrice', 'inAmt'),
        },
        entry({ [here]: pieces }),
      ],
      Outstorage: () => [
        {
          outstorageCode: code,
          outstorageDate: day,
          typeId: outTypeId,
          warehouseId: here,
          sysOutstorageDetailList: lines('outCount', 'price', 'amt'),
        },
        entry({ [here]: -pieces }),
      ],
      // The fee of 5 counts as paid from the save on, even while the goods wait. The pieces of the
      // two warehouses cancel out.
      Trans: () => [
        {
          transCode: code,
          transDate: day,
          outWarehouseId: here,
          inWarehouseId: there,
          outStatus: +!waits,
          otherFee: 5,
          sysTransDetailList: lines('transCount', 'price', 'amt'),
        },
        entry({ [here]: -pieces, [there]: pieces }, {}, -5),
      ],
      // One good comes back for the other; the pieces of both sides are the same goods.
      Excha: () => {
        // With a single line both sides are the same one and due is 0. With two, back 30 and
        // issued 24.5 give due -5.5: payAmt is 5.5 and the customer owes 5.5 less.
        const [back, issued] = [goods[0]!, goods.at(-1)!]
        const due = cents(issued.amt - back.amt)
        const side = (exchaType: number, { unit, count, price }: typeof back) => ({
          productId,
          productName: '矿泉水',
          skuId: 'water',
          productUnitId: unit,
          exchaType,
          exchaCount: count,
          price,
        })
        const owed = due > 0 ? { receiveAmt: due } : { payAmt: -due }
        return [
          {
            exchaCode: code,
            exchaDate: day,
            customId,
            outWarehouseId: here,
            inWarehouseId: there,
            status: +!waits,
            ...owed,
            sysExchaDetailList: [side(0, back), side(1, issued)],
          },
          entry({ [here]: -issued.pieces, [there]: back.pieces }, { [customId]: due }),
        ]
      },
      Assembly: () => {
        const [line] = lines('productCount', 'price', 'amt')
        // Only the first line is assembled, so the expected stock takes its pieces and not the sum
        // over both lines.
        const [part] = goods
        return [
          {
            assemblyCode: code,
            assemblyDate: day,
            oriWarehouseId: here,
            newWarehouseId: there,
            sysAssemblyDetailList: [
              { ...line, detailType: 0, price: null },
              { ...line, detailType: 1 },
            ],
          },
          entry({ [here]: -part!.pieces, [there]: part!.pieces }),
        ]
      },
    }
    const [body, told] = bodies[kind]!()
    const isOpen = waits && !atOnce.includes(kind)
    const chosen = choose()
    // What waits is new: it takes the place of no void document, whose goods had moved.
    const answer = isOpen && chosen === 'stands' ? 'moves' : chosen
    // The repeat carries the same tryId, so it must give back the first id and book nothing; a
    // second booking would show in the stock comparison after the step.
    const send = (answer?: AfterCount) =>
      ask<string>(`${kind}/Save`, { ...money, ...body, tryId: code }, answer)
    const id = send(answer)
    // Every tenth reply is lost, and the user presses again.
    if (next(10) === 0) expect(send('ask')).toBe(id)
    // Say the warehouse was counted at 'now 000004' and this document is dated last week. With
    // 'moves' its pieces are noted at 'now 000005' and change the counted number; otherwise they
    // are noted at its day, where liesThere lets the count cover them.
    const moves = answer === 'moves' && countedSince(day, told.stock)
    if (!isOpen) note(id, moves ? now() : day, told.stock)
    return { id, day, ...told, waits: isOpen }
  }

  /** A warehouse is counted, and something else is entered or made void on another phone before the count is saved. */
  function count(): Entry {
    const place = pick([warehouseId, second])
    const [{ countedAt, realCount }] = ask('Invtak/BookList', { warehouseId: place, skuIds: ['water'] })
    // Taken before the other phone's entry: whatever that notes with now() comes after the count
    // and adds to it, while a document noted at its own past day is covered by it.
    const at = now()
    if (next(2)) books.push(write(pick(['Buy', 'Sale', 'Instorage'])))
    else if (books.length) makeVoid(pick(books))
    // Up to 10 pieces off the books either way, but not below 0: books at 4 and a draw of 0 give
    // -6, hence 0.
    const counted = Math.max(0, realCount + next(21) - 10)
    const line = { productId, productName: '矿泉水', skuId: 'water', productUnitId: piece }
    const id = ask<string>('Invtak/Save', {
      invtakCode: `N${at}`,
      warehouseId: place,
      editStatus: 1,
      sysInvtakDetailList: [{ ...line, currentCount: realCount, countedAt, realCount: counted }],
    })
    notes.push({ id, at, place, counted })
    return { id, kind: 'Invtak', day: at, stock: {}, owed: {}, earned: 0, waits: false }
  }

  /** Made void, a document never was; or its goods come back only now. */
  function makeVoid(entry: Entry): void {
    const answer = choose()
    // A count's note has no `moved` and a waiting document has no note, so for both `own` is empty
    // and nothing comes back.
    const own = notes.filter(({ id, moved }) => id === entry.id && moved !== undefined)
    const comesBack = answer === 'moves' && own.some(({ at, place }) => countedSince(at, { [place]: 0 }))
    // May throw a refusal, so it has to come before books and notes change.
    change(entry, 'WriteBack', answer)
    books.splice(books.indexOf(entry), 1)
    // The old notes remain, as the count covers them, and opposite ones are added now. A sale of 5
    // followed by a count of 20 gives 25 with 'moves' and 20 with 'stands'. In a warehouse without
    // a later count, old and new cancel out.
    if (comesBack) note('', now(), Object.fromEntries(own.map(({ place, moved }) => [place, -moved!])))
    else notes = notes.filter(({ id }) => id !== entry.id)
  }

  const later: Record<string, string> = { Buy: 'BatchInStorage', SaleReturn: 'BatchInStorage' }
  // Builds the name of the id field from the kind: transIds for Trans, but returnIds for both
  // kinds of return.
  const change = ({ kind, id }: Entry, action: string, answer?: AfterCount) =>
    ask(
      `${kind}/${action}`,
      { [kind.endsWith('Return') ? 'returnIds' : `${kind.toLowerCase()}Ids`]: id },
      answer,
    )

  const stockOf = (place: string) =>
    db.value(sql`SELECT total(realCount) / 1e4 FROM Stock WHERE warehouseId = ${place}`)
  let refused = 0
  for (let step = 0; step < 2500; step++) {
    try {
      // While there are books, one step in four takes up an old document. If it waits, its goods
      // move two times in three; otherwise it is made void.
      const old = books.length && next(4) === 0 ? pick(books) : undefined
      if (!old) {
        const kind = pick([
          ...often,
          ...often,
          ...atOnce,
          'Invtak',
          'SaleReturn',
          'BuyReturn',
          'Trans',
          'Excha',
        ])
        books.push(kind === 'Invtak' ? count() : write(kind))
      } else if (old.waits && next(3)) {
        const answer = choose()
        const stands = answer === 'stands' && countedSince(old.day, old.stock)
        change(old, later[old.kind] ?? 'BatchOutStorage', answer)
        note(old.id, stands ? old.day : now(), old.stock)
        old.waits = false
      } else makeVoid(old)
    } catch (cause) {
      // Anything but a refusal, a failed expect included, ends the test.
      if (!(cause instanceof Refusal)) throw cause
      refused++
    }
    for (const place of [warehouseId, second])
      expect(stockOf(place), `after step ${step}`).toBe(liesThere(notes.filter(note => note.place === place)))
    // Goes on at steps 499, 999 and so on to 2499, so the finished books are examined too.
    if (step % 500 !== 499) continue
    expect(checkBooks(db), `after step ${step}`).toEqual([])
    // Costs that were brought up to date step by step are those of the whole history.
    const costs = () => db.all(sql`SELECT moveId, costAmt, afterAmt, afterPrice FROM StockMove`)
    const kept = costs()
    replayCost(db, 'water', '')
    expect(costs(), `after step ${step}`).toEqual(kept)
  }
  expect(refused).toBeLessThan(paramStatus ? 500 : 10)

  const sum = (amounts: (number | undefined)[]) =>
    cents(amounts.reduce<number>((all, one) => all + (one ?? 0), 0))
  const owes = (id: string) =>
    cents(
      db.value(
        sql`SELECT total(arrearsAmt - paidAmt - discountAmt) / 1e4 FROM PartnerMove
          WHERE partnerId = ${id} AND isWriteBack = 0`,
      ),
    )
  // Void documents have left `books`, so a plain sum is what must still be open.
  for (const partner of [customId, supplierId])
    expect(owes(partner)).toBe(sum(books.map(({ owed }) => owed[partner])))
  expect(ask('Account/PageQuery').list[0].currentAmt).toBeCloseTo(sum(books.map(({ earned }) => earned)), 4)
})
