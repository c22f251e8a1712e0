import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { goodsTitle } from '@/common/trade/specifications'
import { decimal } from '@/common/values/numbers'
import { chooseAction, modal, toast } from '@/shell/feedback'
import type { OpenDocument, ReadCode } from '../document'
import { lineOfSku, lineOfUnit } from '../goods/goods'
import type { SkuRow } from '../goods/rows'
import type { Line } from '../line'

/** What the service said of the codes read so far: another piece of the same goods is counted without asking. */
const known = new WeakMap<OpenDocument, Map<string, SkuRow>>()

/** Reads a code for a document; it ends once the service has said what it stands for. */
export function readCode(code: string, doc: OpenDocument, isUnseen: boolean): Promise<ReadCode> {
  const read = noteRead({ code, isUnseen }, doc)
  read.answer = find(read, doc)
  return read.answer
}

/** Who was told of a piece that was read in vain scans that one again. */
export function noteRead(read: ReadCode, doc: OpenDocument): ReadCode {
  const before = doc.uncounted.find(({ code, isTold }) => isTold && code === read.code)
  if (before) forget([before], doc)
  doc.uncounted.push(read)
  return doc.uncounted.at(-1)!
}

async function find(read: ReadCode, doc: OpenDocument): Promise<ReadCode> {
  const { code } = read
  const again = known.get(doc)?.get(code)
  if (again && lineOf(again, doc)) {
    read.found = [again]
    return read
  }
  const reply = await post($appUrl.URL_Product_SmartMatchSku, {
    stockQueryWarehouseId: doc.warehouseId,
    maxQuerySize: 20,
    searchKey: code,
    offSale: doc.kind.onSale === 'skus' ? 0 : 1,
  })
  // Nobody waited for it any longer.
  if (!isAsked(read) || !doc.uncounted.includes(read)) return read
  const found = reply.invStaus ? reply.returnData : []
  if (found.length) read.found = found
  else giveUp(read, doc, reply.invStaus ? '没有此商品' : reply.invMessage || '查询商品失败！')
  if (found.length === 1) known.set(doc, (known.get(doc) ?? new Map()).set(code, found[0]!))
  return read
}

const isAsked = ({ found, why }: ReadCode) => !found && !why

/** It was read in vain. */
export function giveUp(read: ReadCode, doc: OpenDocument, why: string): void {
  read.found = undefined
  read.why = why
  if (!read.isUnseen) forget([read], doc)
}

export function forget(codes: ReadCode[], doc: OpenDocument): void {
  doc.uncounted = doc.uncounted.filter(read => !codes.includes(read))
}

const asksForSku = ({ skuSwitch, skuCode }: SkuRow) => skuSwitch === 1 && !skuCode

/** Counts one more piece for each code that stands for one thing alone; answers with the last one's line. */
export function countFound(doc: OpenDocument): Line | undefined {
  let line: Line | undefined
  for (const read of doc.uncounted) {
    const [goods, other] = read.found ?? []
    if (!goods || other || asksForSku(goods)) continue
    line = countPiece(goods, doc)
    settle(read, doc)
  }
  return line
}

/**
 * Its piece is counted. That it is the one that was read in vain before, or the next of the same goods, its user alone
 * can tell.
 */
export function settle(read: ReadCode, doc: OpenDocument): void {
  forget([read], doc)
  for (const other of doc.uncounted)
    if (other.why && other.code === read.code) other.why = '后来又扫到同样的商品，请核对件数'
}

const unitOf = ({ sysProductUnitList: units, unitId }: SkuRow) => units.find(unit => unit.unitId === unitId)!
/** The same goods may have come in by another of their codes. */
const lineOf = (goods: SkuRow, doc: OpenDocument) => lineOfUnit(doc, goods.skuId, unitOf(goods))

function countPiece(goods: SkuRow, doc: OpenDocument): Line {
  const unit = unitOf(goods)
  const line = lineOf(goods, doc)
  if (line) {
    line.count = decimal(line.count)
      .plus(unit.ratio / line.ratio)
      .toNumber()
    return line
  }
  doc.lines.push(lineOfSku(goods, unit, doc))
  toast('添加商品成功')
  return doc.lines.at(-1)!
}

/** The next code that leaves something to choose, once the others are counted. */
export const nextChoice = (doc: OpenDocument) => doc.uncounted.find(({ found }) => found)

/** Labels outlive the list of goods, so that a number may stand on those of others, too. */
export async function chooseGoods(read: ReadCode, doc: OpenDocument): Promise<void> {
  const found = read.found!
  const texts = found.map(goods => `${goodsTitle(goods)} ${goods.productCode}`)
  const chosen = await chooseAction(texts, `${read.code}是哪个商品？`)
  if (chosen) read.found = [found[texts.indexOf(chosen)]!]
  else giveUp(read, doc, '没有选择商品')
}

/** The pieces of a product whose specifications are still to be chosen. */
export const piecesOf = (productId: string, doc: OpenDocument) =>
  doc.uncounted.filter(({ found }) => found?.length === 1 && found[0]!.productId === productId)

/** Whoever leaves waits so long for the last codes. */
const patience = 3000

/** Whoever goes on to the bill is asked about what was read in vain, once. */
export async function isEveryCodeTaken(doc: OpenDocument): Promise<boolean> {
  const asked = doc.uncounted.filter(isAsked)
  for (const read of asked) read.isUnseen = true
  if (asked.length)
    await Promise.race([
      Promise.all(asked.map(({ answer }) => answer)),
      new Promise(resolve => setTimeout(resolve, patience)),
    ])
  for (const read of asked.filter(isAsked)) giveUp(read, doc, '没有等到结果')
  countFound(doc)
  if (nextChoice(doc)) return false

  const open = doc.uncounted.filter(({ why, isLeftOut }) => why && !isLeftOut)
  if (open.length) {
    const goesOn = await modal({
      title: `${open.length}件扫了没有录入`,
      content: open.map(({ code, why }) => `${code} ${why}`).join('\n'),
      confirmText: '继续',
      cancelText: '返回',
    })
    for (const read of open) Object.assign(read, { isTold: true, isLeftOut: goesOn })
    if (!goesOn) return false
  }
  // Something may have been scanned meanwhile.
  return !doc.uncounted.some(isAsked) || isEveryCodeTaken(doc)
}
