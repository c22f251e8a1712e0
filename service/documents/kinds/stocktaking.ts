import { allowed, writing, type Call } from '../../action.ts'
import { scale, type Body } from '../../body.ts'
import type { Database, Row } from '../../database.ts'
import { heldStock, stockScope } from '../../goods/stockScope.ts'
import { booksAt, heldAt } from '../../ledger/counted.ts'
import { moment } from '../../ledger/moment.ts'
import { pieces } from '../../ledger/pieces.ts'
import type { Place } from '../../ledger/movement.ts'
import { types } from '../../recordTypes.ts'
import { refuseIf } from '../../refusal.ts'
import { among, sql } from '../../sql.ts'
import { isPast, now } from '../../time.ts'
import { named, voidDocument } from '../change.ts'
import { documentDetail } from '../detail.ts'
import { businessDate } from '../header.ts'
import type { DocLine, DocumentKind } from '../kind.ts'
import { saveOnce } from '../once.ts'
import { readable, refuseOtherStore } from '../reach.ts'
import { replaceDocument } from '../replace.ts'

const [gain, loss] = [types.foundGoods, types.lostGoods]

/**
 * What was found (>), or lost (<), by a document is worth so much, in yuan; one made void still tells it. Goods that only
 * lay in another batch are neither.
 */
const worth = (sign: '>' | '<', name: string) =>
  `(SELECT total(amt) / 1e4 FROM (
     SELECT abs(sum(costAmt)) AS amt FROM StockMove WHERE docId = Doc.docId GROUP BY lineId HAVING sum(count) ${sign} 0)) AS ${name}`

/** What a counted line keeps beside its figures. */
interface Found {
  lostSerialid: string[]
  surplusSerialno: string[]
}

const differs = 'EXISTS (SELECT 1 FROM DocLine WHERE docId = Doc.docId AND count != bookCount)'

/**
 * Goods are counted. What the books gain or lose is the difference to what they said when the goods were counted, so
 * that what is sold meanwhile is neither lost nor counted twice. A draft moves nothing and is written anew in its place.
 */
export const stocktaking: DocumentKind = {
  type: types.stocktaking,
  name: 'Invtak',
  id: 'invtakId',
  code: 'invtakCode',
  date: 'invtakDate',
  right: 'stocktaking',
  warehouses: ['warehouseId'],
  counts: true,
  amounts: {},
  lines: {
    list: 'sysInvtakDetailList',
    count: 'realCount',
    batches: sent => [...sent.rows('lostExpiry'), ...sent.rows('surplusExpiry')][0],
    serials: { ids: 'lostSerialid', numbers: 'surplusSerialno' },
    keeps: (sent, call, line) => ({
      ...booksOf(call, sent, line),
      found: JSON.stringify({
        lostSerialid: sent.texts('lostSerialid'),
        surplusSerialno: sent.texts('surplusSerialno'),
      }),
    }),
    moves({ count, bookCount, ratio }) {
      const difference = pieces(count, ratio) - pieces(bookCount!, ratio)
      if (!difference) return []
      const moved = (Math.abs(difference) * scale) / ratio
      return [
        difference > 0 ? { way: 'in', type: gain, count: moved } : { way: 'out', type: loss, count: moved },
      ]
    },
  },
  keeps: ({ body }) => ({ isDraft: body.flag('editStatus') ? 0 : 1 }),
  replaced(doc, { user }) {
    refuseOtherStore(user, doc)
    return !doc.isDraft && '盘点单已完成，不可修改'
  },
  columns: `1 - Doc.isDraft AS editStatus, ${differs} AS invtakStatus, ${worth('>', 'surplusAmt')}, ${worth('<', 'lostAmt')}`,
  asks: (where, body) => where.andIf(sql`1 - Doc.isDraft = ${body.number('editStatus')}`),
  actions: {
    'Invtak/BookList': allowed('stocktaking.add', books),
    'Invtak/Save': writing.allowed('stocktaking.add', call =>
      saveOnce(call, stocktaking, isAsOpened(call) ? replaceDocument : undefined),
    ),
    'Invtak/Detail': readable('stocktaking', call => {
      const doc = withFindings(call, documentDetail(call, stocktaking))
      return doc.editStatus ? doc : byPiece(call, doc)
    }),
    'Invtak/WriteBack': writing.allowed('stocktaking.void', call => {
      const doc = named(call, stocktaking)
      refuseOtherStore(call.user, doc)
      refuseIf(doc.isDraft, '盘点草稿请直接删除')
      voidDocument(call, stocktaking)
    }),
    'Invtak/Remove': writing.allowed('stocktaking.void', call => {
      const { db, user } = call
      const { docId, isDraft, ...doc } = named(call, stocktaking)
      refuseOtherStore(user, doc)
      refuseIf(!isDraft, '盘点单已完成，不可删除')
      db.run(sql`DELETE FROM Annex WHERE busiId = ${docId}`)
      db.run(sql`DELETE FROM DocLine WHERE docId = ${docId}`)
      db.run(sql`DELETE FROM Doc WHERE docId = ${docId}`)
    }),
  },
}

/**
 * Whether a draft is written anew in its place. Each change gives it another number: where a colleague has changed or
 * finished it since it was opened here, whoever counts on saves a stocktaking of his own.
 */
function isAsOpened({ db, body }: Call): boolean {
  const [docId, code] = [body.text('invtakId'), body.text('draftCode')]
  const asOpened = sql`SELECT 1 FROM Doc WHERE docId = ${docId} AND code = ${code} AND isDraft = 1`
  return !!docId && (!code || !!db.one(asOpened))
}

/** What the books say lies there of some goods at the moment when they are counted, or lay there on a past day. */
function books(call: Call): Row[] {
  const { db, user, body } = call
  const scope = stockScope(call, 'warehouseId')
  const date = businessDate(body.text('invtakDate'), false)
  const countedAt = isPast(date) ? date : moment(db)
  const held = isPast(date) ? heldAt(date, sql`skuId = s.skuId AND ${scope}`) : heldStock('realCount', scope)
  const stock = db.all(
    sql`SELECT skuId, ${held} / 1e4 AS realCount
      FROM ProductSku s WHERE companyId = ${user.companyId} AND skuId IN ${among(body.texts('skuIds'))}`,
  )
  return stock.map(row => ({ ...row, countedAt }))
}

/**
 * What the books said when the goods were counted: as they know it when the count is finished, since another phone may
 * have counted them, too, and what moved before may be entered or made void later. A draft keeps what it was told.
 */
function booksOf({ db, body }: Call, sent: Body, { skuId, ratio }: DocLine) {
  const told = sent.amount('currentCount') ?? 0
  const sentAt = sent.text('countedAt') || null
  if (!body.flag('editStatus')) return { bookCount: told, countedAt: sentAt && notLater(db, sentAt) }
  const latest = moment(db)
  if (!sentAt || sentAt >= latest) return { bookCount: told, countedAt: latest }
  const place = { skuId, warehouseId: body.text('warehouseId') }
  return { bookCount: knownBooks(db, place, ratio, sentAt), countedAt: sentAt }
}

/** Nobody has counted yet what is still to come. The books are looked through only where the clock alone can't tell. */
function notLater(db: Database, time: string): string {
  if (time < now()) return time
  const latest = moment(db)
  return time < latest ? time : latest
}

/** What the books know by now to have lain there when goods were counted, in the unit of their line. */
const knownBooks = (db: Database, place: Place, ratio: number, countedAt: string) =>
  Math.round((booksAt(db, place, countedAt) * scale) / ratio)

/**
 * Each line with what was lost or found, as numbers to be read and as the app takes a draft up again: there against what
 * the books know by now, or the serial numbers chosen for it would not fit when it is finished.
 */
function withFindings({ db }: Call, doc: Row): Row {
  const kept = new Map(
    db
      .all(
        sql`SELECT lineId, bookCount, ratio, isDecimal, found, countedAt,
          (SELECT abs(sum(costAmt)) FROM StockMove WHERE lineId = l.lineId) AS amt
          FROM DocLine l JOIN Unit USING (unitId) WHERE docId = ${doc.invtakId}`,
      )
      .map(line => [String(line.lineId), line]),
  )
  const numberOf = (serialId: string) =>
    db.value<string>(sql`SELECT serialNo FROM SerialNo WHERE serialId = ${serialId}`)
  const list = (doc.sysInvtakDetailList as Row[]).map(line => {
    const { ratio, isDecimal, found, countedAt, amt, ...told } = kept.get(line.detailId)!
    const place = { skuId: line.skuId, warehouseId: doc.warehouseId }
    const isOpen = !doc.editStatus && countedAt
    const bookCount = isOpen ? knownBooks(db, place, ratio, countedAt) : told.bookCount
    const { lostSerialid, surplusSerialno } = JSON.parse(found) as Found
    const difference = Math.round(line.realCount * scale) - bookCount
    const { expiryId, expiryNo, validDayNum, productDate } = line
    const side = (name: 'surplus' | 'lost', isIt: boolean) => ({
      [`${name}Count`]: isIt ? Math.abs(difference) / scale : 0,
      [`${name}Amt`]: isIt ? (amt ?? 0) / scale : 0,
      [`${name}ExpiryNo`]: isIt ? expiryNo : null,
      [`${name}ValidDayNum`]: isIt ? validDayNum : null,
      [`${name}ProductDate`]: isIt ? productDate : null,
      [`${name}Expiry`]:
        isIt && expiryId
          ? JSON.stringify([{ expiryId, expiryNo, count: Math.abs(difference) / scale }])
          : null,
    })
    const lost = lostSerialid?.map(numberOf).join(',') || null
    return {
      ...line,
      currentCount: bookCount / scale,
      countedAt,
      ratio: ratio / scale,
      isDecimal,
      serialNoString: lost || surplusSerialno?.join(',') || null,
      editStatus: doc.editStatus,
      ...side('surplus', difference > 0),
      ...side('lost', difference < 0),
      lostSerialNo: lostSerialid?.length ? JSON.stringify(lostSerialid) : null,
      lostSerialNoString: lost,
      surplusSerialno: surplusSerialno?.length ? JSON.stringify(surplusSerialno) : null,
      surplusSerialNoString: surplusSerialno?.join(',') || null,
    }
  })
  return { ...doc, sysInvtakDetailList: list }
}

/** A draft is counted on in pieces where a box holds another number by now. */
function byPiece({ db }: Call, doc: Row): Row {
  const repacked = db.all(
    sql`SELECT lineId, main.unitId AS productUnitId, unitName, isDecimal
      FROM DocLine l JOIN ProductUnit today USING (productId, unitId)
        JOIN ProductUnit main ON main.productId = l.productId AND main.isMain = 1
        JOIN Unit ON Unit.unitId = main.unitId
      WHERE docId = ${doc.invtakId} AND today.ratio != l.ratio`,
  )
  const list = (doc.sysInvtakDetailList as Row[]).map(line => {
    const main = repacked.find(({ lineId }) => String(lineId) === line.detailId)
    if (!main) return line
    const { lineId: _, ...unit } = main
    const counts = ['realCount', 'currentCount', 'surplusCount', 'lostCount'].map(name => [
      name,
      pieces(line[name] * scale, line.ratio * scale) / scale,
    ])
    return { ...line, ...unit, ratio: 1, ...Object.fromEntries(counts) }
  })
  return { ...doc, sysInvtakDetailList: list }
}
