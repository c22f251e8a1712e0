/*
 * Lets a customer read his account for a span of days from a shared code, by document or by goods.
 * The two halves run at different times: `recordOf` checks the caller's right, the days and the
 * customer when the code is made, while the pages later have only the stored link and the
 * database. Both pages pass through `statement`, which adds up the ledger, draws the frame and
 * calls `documentsOf` or `goodsOf` for the middle part. The ledger holds amounts times 10,000; the
 * queries divide by 1e4, so the code after them works in yuan.
 */
import { html } from 'hono/html'
import type { Database } from '../database.ts'
import { unpaidAmt } from '../documents/open.ts'
import { busiName } from '../money/flows.ts'
import { visibleCustoms } from '../partners/custom.ts'
import { balance, customKind } from '../partners/partner.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { count, minute, money } from '../figures.ts'
import { types } from '../recordTypes.ts'
import { raw, sql } from '../sql.ts'
import { yuan } from './documentLink.ts'
import type { Html, Link, LinkKind, SharedPage } from './link.ts'

const { sale, saleReturn, exchange } = types

/**
 * Tests the form alone. The days are later compared with `busiDate` as text, which needs the full
 * width: 2026-3-1 would sort after 2026-10-01, so it is refused.
 */
const isDay = (text: string) => /^\d{4}-\d\d-\d\d$/.test(text)

/** What went on between the shop and one customer in some days, as he reads it: by document, or by goods. */
export const statementLink: LinkKind = {
  recordOf(call) {
    const { db, user, body } = call
    const customId = body.text('customId')
    // Without a customer this is no statement, and undefined lets the caller try the next kind of
    // link. From here on, whatever is wrong is refused instead.
    if (!customId) return
    refuseIf(!user.may('receivable.see'), '无此操作权限')
    refuseIf(!['busiDateStart', 'busiDateEnd'].every(day => isDay(body.text(day))), '请选择账单周期')
    // The id comes from the request, so it is looked up among the customers that this caller may
    // see.
    const visible = visibleCustoms(call).and(sql`p.customId = ${customId}`)
    orRefuse(db.one(sql`SELECT 1 FROM Custom p WHERE ${visible}`), '客户不存在或已删除')
    return customId
  },
  pages: {
    'bill.html': (db, link) => statement(db, link, documentsOf),
    'bill_p.html': (db, link) => statement(db, link, goodsOf),
  },
}

/** The customer's entries of the ledger `m` in the days of the link: "T" comes before "U", so the last one is whole. */
const entriesOf = ({ recordId, companyId, dateStart, dateEnd }: Link) =>
  sql`m.partnerId = ${recordId} AND m.companyId = ${companyId} AND m.isWriteBack = 0
    AND m.busiDate >= ${dateStart} AND m.busiDate < ${dateEnd} || 'U'`

/**
 * Yuan, with the signs of the ledger: `before` is the debt when the first day begins, the others
 * are sums over the days of the link. `paid` is negative where money was given back.
 */
interface Sums {
  before: number
  arrears: number
  paid: number
  discount: number
}

/**
 * Gives undefined when there is nothing to show any more, which the reader gets as the page for a
 * dead link. `contentOf` is called with the sums already made, so that its part agrees with the
 * totals around it.
 */
function statement(
  db: Database,
  link: Link,
  contentOf: (db: Database, link: Link, sums: Sums) => Html,
): SharedPage | undefined {
  const { recordId, companyId, dateStart, dateEnd } = link
  // Read anew at each opening: a customer deleted since the code was made ends the link.
  const custom = db.one(
    sql`SELECT customName, ${balance(customKind)} / 1e4 AS owed FROM Custom p
      WHERE customId = ${recordId} AND companyId = ${companyId} AND isDel = 0`,
  )
  // It tells what is owed today. Who works here no more looks into that no longer.
  const sender = db.one(sql`SELECT 1 FROM User WHERE userId = ${link.userId} AND isLock = 0 AND isDel = 0`)
  if (!custom || !sender) return
  // A time on the first day sorts after the bare day, so `<` leaves that whole day to the period
  // and no entry counts twice.
  const before = db.value(
    sql`SELECT total(arrearsAmt - paidAmt - discountAmt) / 1e4 FROM PartnerMove
      WHERE partnerId = ${recordId} AND companyId = ${companyId} AND isWriteBack = 0 AND busiDate < ${dateStart}`,
  )
  // `total` gives 0 where `sum` would give NULL, and an aggregate without GROUP BY has exactly one
  // row even when no entry matches; hence the `!`.
  const sums = db.one<Omit<Sums, 'before'>>(
    sql`SELECT total(arrearsAmt) / 1e4 AS arrears, total(paidAmt) / 1e4 AS paid,
      total(discountAmt) / 1e4 AS discount
      FROM PartnerMove m WHERE ${entriesOf(link)}`,
  )!
  const { arrears, paid, discount } = sums
  // The closing debt follows from the lines above it: 50 before, 100.05 charged and 30 paid leave
  // 120.05. The figure at the top is today's balance instead, and differs once something was
  // booked after the last day.
  return {
    title: `对账单 ${dateStart}至${dateEnd}`,
    content: html`<section class="card">
        <p class="note">客户</p>
        <h2 class="name">${custom.customName}</h2>
        <dl class="figures">
          ${figure('累计欠款', custom.owed, true)} ${figure('本期应收', arrears)} ${figure('本期已收', paid)}
        </dl>
      </section>
      ${contentOf(db, link, { before, ...sums })}
      <dl class="card facts facts--sums">
        ${sum('期初欠款', before)} ${sum('本期应收', arrears)} ${sum('本期已收', -paid)}
        ${discount !== 0 && sum('本期优惠', -discount)} ${sum('期末欠款', before + arrears - paid - discount)}
      </dl>`,
  }
}

/**
 * Only an amount marked as open and above zero is highlighted; an advance or a settled account is
 * not.
 */
const figure = (caption: string, amount: number, isOpen = false) =>
  html`<div>
    <dt>${caption}</dt>
    <dd class="${isOpen && amount > 0 ? 'is-due' : ''}">${yuan(amount)}</dd>
  </div>`

/**
 * Shows the sign it is given, so callers negate what lowers the debt.
 */
const sum = (caption: string, amount: number) =>
  html`<dt>${caption}</dt>
    <dd>${yuan(amount)}</dd>`

interface Row {
  name: unknown
  note: string
  amount: number
  more: string
}

/**
 * Shared by both pages. The number in the title counts rows: documents on one page, goods by unit
 * on the other.
 */
const rowsOf = (title: string, rows: Row[]): Html =>
  html`<section class="card">
    <h2 class="title">${title}<span class="note">共${rows.length}项</span></h2>
    ${rows.map(
      ({ name, note, amount, more }) =>
        html`<article class="entry">
          <h3>${name}</h3>
          <b>${yuan(amount)}</b>
          <p class="note">${note}</p>
          <p class="note">${more}</p>
        </article>`,
    )}
  </section>`

/** Each document with what it added to the debt or took off it, and what of it is still to be paid. */
function documentsOf(db: Database, link: Link): Html {
  // Entries that moved no amount are left out. The newest come first, and `moveId` decides between
  // those of the same time.
  const documents = db.all(
    sql`SELECT ${busiName}, code, m.busiDate, m.type, m.arrearsAmt / 1e4 AS arrears, m.paidAmt / 1e4 AS paid,
        m.discountAmt / 1e4 AS discount, ${unpaidAmt} / 1e4 AS open
      FROM PartnerMove m JOIN Doc USING (docId) WHERE ${entriesOf(link)}
        AND (m.arrearsAmt != 0 OR m.paidAmt != 0 OR m.discountAmt != 0)
      ORDER BY m.busiDate DESC, m.moveId DESC`,
  )
  // A bill shows what it charged, and what was paid with it goes into the small line: 100.05 and
  // 已收 30. A receipt charges nothing, so 60 paid shows as -60 and isn't repeated below. Parts that
  // are zero fall out in the filter.
  return rowsOf(
    '单据',
    documents.map(({ busiName, code, busiDate, arrears, paid, discount, open }) => ({
      name: busiName,
      note: `${code} ${minute(busiDate)}`,
      amount: arrears || -paid,
      more: [
        arrears && paid && `${paid < 0 ? '已退' : '已收'} ${money(Math.abs(paid))}`,
        discount && `优惠 ${money(discount)}`,
        open && `待收 ${money(open)}`,
      ]
        .filter(Boolean)
        .join(' '),
    })),
  )
}

/**
 * All that he bought, less what he brought back; what he fetched was paid for before. What the goods do not explain are
 * fees and discounts on whole bills.
 */
function goodsOf(db: Database, link: Link, { arrears }: Sums): Html {
  // AND binds before OR: a return counts negative as a whole, an exchange only in its lines of
  // side 0.
  const back = raw`iif(m.type = ${saleReturn} OR m.type = ${exchange} AND side = 0, -1, 1)`
  // One row for each article and unit, so pieces and boxes are never added together. The LEFT
  // JOINs keep lines whose article or unit isn't found; dropping them would move their amount into
  // the remainder below.
  const goods = db.all(
    sql`SELECT l.productName, specification, unitName, sum(${back} * l.count) / 1e4 AS count,
        sum(${back} * l.realAmt) / 1e4 AS amt
      FROM PartnerMove m JOIN DocLine l USING (docId) LEFT JOIN ProductSku sku ON sku.skuId = l.skuId
        LEFT JOIN Unit ON Unit.unitId = l.unitId
      WHERE ${entriesOf(link)} AND m.type IN (${sale}, ${saleReturn}, ${exchange})
        AND docId NOT IN (SELECT saleDocId FROM PickUp)
      GROUP BY l.skuId, l.unitId ORDER BY amt DESC, l.productName`,
  )
  // Adding fractions leaves tiny errors, so both results are rounded to cents. Otherwise a
  // remainder of almost nothing would pass for a fee.
  const amt = Math.round(goods.reduce((sum, line) => sum + line.amt, 0) * 100) / 100
  // Goods of 103.50 against 100 charged leave -3.50, a discount; a positive remainder is a fee.
  const rest = Math.round((arrears - amt) * 100) / 100
  return html`${rowsOf(
    '商品',
    goods.map(line => ({
      name: line.productName,
      note: line.specification ?? '',
      amount: line.amt,
      more: `${count(line.count)}${line.unitName ?? ''}`,
    })),
  )}
  ${
    rest !== 0 &&
    html`<dl class="card facts facts--sums">
      ${sum('商品合计', amt)} ${sum('其他费用及优惠', rest)} ${sum('本期应收', arrears)}
    </dl>`
  }`
}
