import type { Fact } from '@/components/facts/facts'
import { isKnown, time } from '@/common/values/filters'
import { writeGoods } from './goods'
import { amountText, figure, type Choices, type SlipKind } from './kind'
import { paper, type Printed } from './paper'
import type { PaperSize } from './sheets'

/** What every document tells. */
interface Head {
  isWriteBack: number
  busiUserName: string
  warehouseName?: string | null
  remark: string | null
}

/** Captions that are too long for the narrow paper; what is empty is left out there. */
const shorter: Record<string, string> = {
  商品总额: '',
  其他费用: '其他',
  整单折扣: '折扣',
  整单优惠: '优惠',
}

/** The receipt of a document as it comes out of the printer. Bytes, picture and text are all made of this. */
export function slipOf<Doc>(kind: SlipKind<Doc>, doc: Doc, choices: Choices, size: PaperSize): Printed[] {
  const { header, footer, codes, shows } = choices
  const sheet = kind.sheets[size]
  const { rules, blank, headStyle } = sheet
  const colon = (sheet.beside && kind.colon) || ':'
  const head = doc as Head
  const on = paper(sheet.width)

  if (header) on.write(header, sheet.header)
  on.feed(blank.header ?? 0)
  const title = `${kind.title ?? ''}${head.isWriteBack ? '（已作废）' : ''}`
  if (title) on.write(title, sheet.title)
  on.write(rules.heads, headStyle)

  const heads = {
    partner: kind.partner(doc).join(':'),
    handler: `${sheet.handler}${colon}${head.busiUserName}`,
    date: `日期${colon}${time(figure(head, kind.names.date))}`,
    code: `单号:${figure(head, kind.names.code)}`,
    warehouse: kind.warehouse && shows.warehouse ? `${kind.warehouse}:${head.warehouseName ?? ''}` : '',
  }
  for (const shared of sheet.heads)
    on.beside(shared.map(name => heads[name]).filter(Boolean), sheet.second, headStyle)
  on.write(rules.goods, headStyle)

  if (kind.names.lines) writeGoods(on, kind, doc, sheet, shows)
  for (const values of kind.money(doc, shows, size)) writeMoney(values)
  if (shows.remark && head.remark) on.write(`备注${colon}${head.remark}`)
  if (rules.footer) on.write(rules.footer)

  on.feed(blank.footer)
  if (footer) on.write(footer, sheet.footer)
  if (codes.length) on.feed(blank.codes ?? 0)
  for (const text of codes) on.code(text, sheet.module)
  on.feed(blank.end)
  return on.printed

  function writeMoney(values: (Fact | false)[]) {
    // An amount that nobody may see is "--"; the account of a bill on credit is not there at all.
    const shown = values
      .filter(value => value !== false)
      .filter(([, value, look]) => look === 'amount' || isKnown(value))
    const told = ([caption, value, look]: Fact, name = caption, sign = '') =>
      `${name && `${name}${colon}`}${look === 'amount' ? amountText(value, sign) : (value ?? '')}`
    if (sheet.beside) {
      if (shown.length)
        on.beside(
          shown.map(value => told(value)),
          sheet.beside,
        )
      else if (values.length > 1) on.feed(1)
      return
    }
    for (const value of shown) {
      const name = shorter[value[0]] ?? value[0]
      if (name) on.write(told(value, name, '￥'))
    }
  }
}
