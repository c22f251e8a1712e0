/*
 * Lets a sale or a pre-order be read by somebody who is not signed in. `recordOf` runs when a link
 * is made: it settles the document's type from the ids in the body and leaves the check of the
 * caller to `documentToHandOut`. `documentPage` runs when the link is opened: it builds the paper
 * anew from the database, adds pictures by `skuId` and fills the template, so the page shows the
 * document as it is by then.
 */
import { html } from 'hono/html'
import type { Database } from '../database.ts'
import { money } from '../figures.ts'
import type { Html, Link, LinkKind, SharedPage } from './link.ts'
import { documentToHandOut, paperOf, type Paper, type PaperLine } from '../documents/paper.ts'
import { types } from '../recordTypes.ts'
import { sql } from '../sql.ts'

const { salePreOrder, sale, purchasePreOrder } = types

/** A sale or a pre-order, as its customer or supplier reads it. */
export const documentLink: LinkKind = {
  recordOf(call) {
    const { db, body } = call
    const [saleId, offerId] = [body.text('saleId'), body.text('offerId')]
    // A `saleId` wins where the body names both.
    if (saleId) return documentToHandOut(call, sale, saleId)
    if (!offerId) return
    // Both sorts of pre-order come in under `offerId`, so the stored type decides. An id that is
    // no purchase pre-order, even an unknown one, goes on as a sale pre-order.
    const isBought = db.one(sql`SELECT 1 FROM Doc WHERE docId = ${offerId} AND type = ${purchasePreOrder}`)
    return documentToHandOut(call, isBought ? purchasePreOrder : salePreOrder, offerId)
  },
  pages: { 's.html': documentPage, 'sPre.html': documentPage },
}

function documentPage(db: Database, { companyId, recordId }: Link): SharedPage | undefined {
  const paper = paperOf(db, companyId, recordId)
  if (!paper) return
  // The value of the first fact completes the title, so a paper needs at least one fact.
  return {
    title: `${paper.title} ${paper.facts[0]![1]}`,
    content: contentOf(paper, picturesOf(db, recordId)),
  }
}

/**
 * Goods without a main picture get no entry; `lineOf` then receives undefined and leaves the image
 * out.
 */
const picturesOf = (db: Database, docId: string) =>
  new Map(
    db
      .all<{ skuId: string; relativePath: string }>(
        sql`SELECT skuId, relativePath
          FROM DocLine l JOIN Annex ON busiId = productId AND detailId = skuId AND isMainImg = 1
          WHERE docId = ${docId}`,
      )
      .map(({ skuId, relativePath }) => [skuId, relativePath]),
  )

/**
 * The minus goes before the currency sign, so `money` gets the bare amount: -7 reads -￥7.00.
 */
export const yuan = (amount: number) =>
  html`${amount < 0 ? '-' : ''}<i class="yen">￥</i>${money(Math.abs(amount))}`

/**
 * `html` prints nothing for false but would print a 0, hence `length > 0` before each list.
 */
const contentOf = (paper: Paper, pictures: Map<string, string>): Html => html`
  ${paper.isVoid && html`<p class="void">此单据已作废，仅供查阅</p>`}
  <section class="card">
    <p class="note">${paper.partner[0]}</p>
    <h2 class="name">${paper.partner[1]}</h2>
    ${
      paper.figures.length > 0 &&
      html`<dl class="figures">
        ${paper.figures.map(
          ([caption, amount, isOpen]) =>
            html`<div>
              <dt>${caption}</dt>
              <dd class="${isOpen && amount ? 'is-due' : ''}">${yuan(amount)}</dd>
            </div>`,
        )}
      </dl>`
    }
  </section>
  <dl class="card facts">
    ${paper.facts.map(
      ([caption, value]) =>
        html`<dt>${caption}</dt>
          <dd>${value}</dd>`,
    )}
  </dl>
  ${
    paper.lines.length > 0 &&
    html`<section class="card">
      <h2 class="title">商品<span class="note">共${paper.lines.length}项</span></h2>
      ${paper.lines.map((line, i) => lineOf(line, i + 1, pictures.get(line.skuId)))}
    </section>`
  }
  ${
    paper.sums.length > 0 &&
    html`<dl class="card facts facts--sums">
      ${paper.sums.map(
        ([caption, amount]) =>
          html`<dt>${caption}</dt>
            <dd>${yuan(amount)}</dd>`,
      )}
    </dl>`
  }
  ${
    paper.remark &&
    html`<section class="card">
      <h2 class="title">备注</h2>
      <p class="remark">${paper.remark}</p>
    </section>`
  }
`

/**
 * The position counts gifts too, though they show 赠 instead: with a gift second, the marks read 1,
 * 赠, 3. A tax of 0 is left out.
 */
const lineOf = (line: PaperLine, position: number, picture?: string) =>
  html`<article class="line">
    <div class="pic">
      ${picture && html`<img src="/files/${picture}" alt="" loading="lazy" />`}
      <span class="pic__mark ${line.isGift && 'is-gift'}">${line.isGift ? '赠' : position}</span>
    </div>
    <div>
      <h3>${line.name}</h3>
      ${line.specification && html`<p class="note">规格：${line.specification}</p>`}
      ${line.serials.length > 0 && html`<p class="note">SN：${line.serials.join('、')}</p>`}
      <p class="line__sum">
        <span class="note"
          >${money(line.price)} × ${line.count}${line.tax ? ` + 税${money(line.tax)}` : ''}</span
        >
        <b>${money(line.amt)}</b>
      </p>
    </div>
  </article>`
