import { watch, type WatchSource } from 'vue'
import { notice } from '@/common/page/notice'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { goodsTitle } from '@/common/trade/specifications'
import { count } from '@/common/values/filters'
import { chooseAction, modal, toast } from '@/shell/feedback'
import { navigateTo, shownPage } from '@/shell/pages'
import type { OpenDocument, ReadCode } from '../document'
import { mayPickGoods } from '../entry/pickGoods'
import { addPieces, lineOfSku, lineOfUnit } from '../goods/goods'
import type { SkuRow } from '../goods/rows'
import type { Line } from '../line'
import { apart, lacking, note, settle } from './lacking'

/** So long whoever goes on waits for the last pieces, and a lost answer is asked for again. */
const patience = 3000
const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))
const changes = (source: WatchSource) => new Promise(resolve => watch(source, resolve, { once: true }))

let lastTurn: Promise<unknown> = Promise.resolve()
/** Pieces are counted one after another: while the user is asked about one, the others wait. */
const inTurn = <T>(act: () => Promise<T>) => (lastTurn = lastTurn.then(act, act))

/**
 * Reads a code for a document: one more piece, as soon as customer and warehouses are chosen and the service has said
 * what it is. Answers with its line, or with the reason why there is none; then the code is listed, unless the user
 * `sees` the answer where he reads it.
 */
export async function readCode(code: string, doc: OpenDocument, sees = false) {
  const read = note(code, doc)
  while (!(await mayPickGoods(doc))) await changes(() => [doc.partner, doc.warehouseId, doc.toWarehouseId])
  await Promise.race([find(read, doc), changes(() => read.found)])
  const line = await inTurn(() => take(read, doc))
  const { why } = read
  if (why && sees) forget([read], doc)
  return { line, why }
}

/** … where the lines are out of sight, a short note tells what became of it. */
export async function scan(code: string, doc: OpenDocument): Promise<void> {
  const { line, why } = await readCode(code, doc)
  if (line) toast(`${goodsTitle(line)} ${count(line.count)}${line.unitName}`)
  if (why) toast(why)
}

const noGoods = '没有此商品'

/** Whether this code was read on the document, and belongs to no goods. */
export const isUnknown = (read: string, doc: OpenDocument) =>
  lacking(doc).some(({ code, why }) => code === read && why === noGoods)

/** What the service said of the codes read so far: another piece of the same goods is counted without asking. */
const known = new WeakMap<OpenDocument, Map<string, SkuRow>>()

/**
 * Asks what a code stands for until there is an answer, or nobody waits for it any longer. A beep that seemed to do nothing
 * is soon repeated: the first answer counts for both, before somebody types over them how many there are.
 */
async function find(read: ReadCode, doc: OpenDocument): Promise<void> {
  const { code } = read
  const again = known.get(doc)?.get(code)
  if (again && lineOf(again, doc)) read.found = [again]
  while (isAsked(read) && doc.uncounted.includes(read)) {
    const asked = {
      stockQueryWarehouseId: doc.warehouseId,
      maxQuerySize: 20,
      searchKey: code,
      offSale: doc.kind.onSale === 'skus' ? 0 : 1,
    }
    const reply = await post($appUrl.URL_Product_SmartMatchSku, asked, {}, 3 * patience)
    if (!isAsked(read)) return
    if (!reply.invStaus && reply.isUnanswered) {
      toast('网络不好，扫过的商品会自动录入')
      await pause(patience)
    } else if (!reply.invStaus) read.why = reply.invMessage || '查询商品失败！'
    else if (!reply.returnData.length) read.why = noGoods
    else
      for (const beep of doc.uncounted.filter(isAsked)) if (beep.code === code) beep.found = reply.returnData
  }
  if (read.found?.length !== 1) return
  const [goods] = read.found as [SkuRow]
  known.set(doc, (known.get(doc) ?? new Map()).set(code, goods))
  if (lacksSize(goods))
    apart(doc, () => {
      for (const beep of doc.uncounted) if (beep.code === code) beep.goodsCode = goods.productCode
    })
}

const lacksSize = ({ skuSwitch, skuCode }: SkuRow) => skuSwitch === 1 && !skuCode

export const isAsked = ({ found, why }: ReadCode) => !found && !why

export function forget(codes: ReadCode[], doc: OpenDocument): void {
  doc.uncounted = doc.uncounted.filter(read => !codes.includes(read))
}

/** Counts what was found, once its user has said what is left to choose. */
async function take(read: ReadCode, doc: OpenDocument): Promise<Line | undefined> {
  // He went on without it, or has chosen it together with others.
  if (!doc.uncounted.includes(read)) return
  if (read.found && read.found.length > 1) await chooseGoods(read)
  const [goods] = read.found ?? []
  if (!goods) return
  if (lacksSize(goods)) return void (await chooseSkus(goods, doc))
  tickOff(read, doc)
  return apart(doc, () => addPieces(lineOfSku(goods, unitOf(goods), doc), doc))
}

/** Labels outlive the list of goods, so that a number may stand on those of others, too. */
async function chooseGoods(read: ReadCode): Promise<void> {
  const texts = read.found!.map(goods => `${goodsTitle(goods)} ${goods.productCode}`)
  const chosen = await chooseAction(texts, `${read.code}是哪个商品？`)
  read.found = chosen ? [read.found![texts.indexOf(chosen)]!] : undefined
  if (!chosen) read.why = '没有选择商品'
}

/** The pieces of a product whose specifications are still to be chosen. */
export const piecesOf = (productId: string, doc: OpenDocument) =>
  doc.uncounted.filter(({ found }) => found?.length === 1 && found[0]!.productId === productId)

/** All pieces of a product are chosen on one page: a new one, unless its user has just opened its SKUs himself. */
async function chooseSkus(goods: SkuRow, doc: OpenDocument): Promise<void> {
  const { matrix, scannedMatrix } = doc.kind.routes
  const isShown = (route?: string) => `/${shownPage.value?.route}` === route
  const isOpen = isShown(matrix) && JSON.parse(shownPage.value!.query.data!).productId === goods.productId
  if (!isOpen) await navigateTo(scannedMatrix, { data: goods })
  if (isOpen || isShown(scannedMatrix)) await changes(shownPage)
  for (const read of piecesOf(goods.productId, doc))
    Object.assign(read, { found: undefined, why: '没有选择规格' })
}

/** It is counted, and so is one that was read in vain before: somebody has scanned it again. */
export function tickOff(read: ReadCode, doc: OpenDocument): void {
  const before = doc.uncounted.find(({ code, why }) => why && code === read.code)
  doc.uncounted = doc.uncounted.filter(other => other !== read && other !== before)
}

const unitOf = ({ sysProductUnitList: units, unitId }: SkuRow) => units.find(unit => unit.unitId === unitId)!
/** The same goods may have come in by another of their codes. */
const lineOf = (goods: SkuRow, doc: OpenDocument) => lineOfUnit(doc, goods.skuId, unitOf(goods))

const whatLacks = (codes: ReadCode[]) => ({
  title: `${codes.length}件扫了没有录入`,
  content: codes.map(({ code, why = '没有等到结果' }) => `${code} ${why}`).join('\n'),
})

/**
 * Whoever goes on waits a moment for the last pieces; then he says whether he goes on without what lacks. What is found
 * while he thinks it over lacks no longer.
 */
export async function isEveryCodeTaken(doc: OpenDocument): Promise<boolean> {
  const asked = doc.uncounted.filter(isAsked)
  for (let waited = 0; waited < patience && asked.some(isAsked); waited += 50) await pause(50)
  // Something is left to choose.
  if (doc.uncounted.some(({ found }) => found)) return false
  // What the camera has read in vain meanwhile is not listed, but nobody has seen it.
  const open = [...new Set([...lacking(doc), ...asked.filter(({ found }) => !found)])]
  if (open.length) {
    const goesOn = await inTurn(() => modal({ ...whatLacks(open), confirmText: '继续', cancelText: '返回' }))
    if (!goesOn) return false
    const left = open.filter(({ found }) => !found)
    forget(left, doc)
    if (left.length < open.length) {
      await pause(50)
      return isEveryCodeTaken(doc)
    }
  }
  settle(doc)
  return true
}

/** What was scanned while a bill was being saved is not on it. */
export function tellUncounted(doc: OpenDocument): void {
  const open = lacking(doc)
  if (open.length) void notice(whatLacks(open))
}
