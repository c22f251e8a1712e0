import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import type { Body } from '../body.ts'
import type { Database, Row } from '../database.ts'
import { isPictureKey } from './pictures.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

/** What pictures hang on: a document, a partner or a product; `detailId` is a part of it, such as a SKU. */
interface Holder {
  busiId: string
  detailId?: string
  busiType: number
}

/** Hangs a picture on a record, behind those that are there. The caller has made sure that the record is the company's. */
export function keepAnnex(
  { db, user }: Call,
  { busiId, detailId = busiId, busiType }: Holder,
  picture: Body,
) {
  const relativePath = picture.text('relativePath')
  refuseIf(!isPictureKey(relativePath), '图片地址不正确')
  db.insert('Annex', {
    annexId: randomUUID(),
    companyId: user.companyId,
    busiId,
    detailId,
    busiType,
    annexName: picture.text('annexName'),
    relativePath,
    isMainImg: picture.flag('isMainImg'),
    sort: db.value(sql`SELECT coalesce(max(sort) + 1, 0) FROM Annex WHERE busiId = ${busiId}`),
  })
}

/**
 * The pictures that come with a new record, in the order in which they were picked. Sent again with others, it has those:
 * what came with it `before` and does not now is gone.
 */
export function keepAnnexList(call: Call, holder: Holder): void {
  const { db, user, body } = call
  if (!body.has('annexList')) return
  const paths = (from: Body) => from.rows('annexList', 20).map(picture => picture.text('relativePath'))
  const now = paths(body)
  for (const path of paths(body.before).filter(path => !now.includes(path)))
    db.run(sql`DELETE FROM Annex WHERE busiId = ${holder.busiId} AND relativePath = ${path}`)
  const there = annexesOf(db, user.companyId, holder.busiId).map(({ relativePath }) => relativePath)
  for (const picture of body.rows('annexList', 20))
    if (!there.includes(picture.text('relativePath'))) keepAnnex(call, holder, picture)
}

export const annexesOf = (db: Database, companyId: string, busiId: string, detailId = busiId): Row[] =>
  db.all(
    sql`SELECT annexId, busiId, detailId, busiType, annexName, relativePath FROM Annex
      WHERE companyId = ${companyId} AND busiId = ${busiId} AND detailId = ${detailId} ORDER BY sort`,
  )
