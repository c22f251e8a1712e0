import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import type { Body } from '../body.ts'
import type { Database, Row } from '../database.ts'
import { isPictureKey } from './pictures.ts'
import { refuseIf } from '../refusal.ts'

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
    sort: db.value('SELECT coalesce(max(sort) + 1, 0) FROM Annex WHERE busiId = ?', busiId),
  })
}

/** The pictures that come with a new record, in the order in which they were picked. */
export function keepAnnexList(call: Call, holder: Holder): void {
  for (const picture of call.body.rows('annexList', 20)) keepAnnex(call, holder, picture)
}

export const annexesOf = (db: Database, companyId: string, busiId: string, detailId = busiId): Row[] =>
  db.all(
    `SELECT annexId, busiId, detailId, busiType, annexName, relativePath FROM Annex
     WHERE companyId = ? AND busiId = ? AND detailId = ? ORDER BY sort`,
    companyId,
    busiId,
    detailId,
  )
