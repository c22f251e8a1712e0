/*
 * Builds the SQL text that reads document headers: columnsOf gives the select list and fromOf the
 * joins it leans on, both shaped by the same DocumentKind. A query has to take both for one kind,
 * since the list uses the aliases handler, place, arrival, partner and source that the joins
 * define. The document itself goes by the name Doc, which the subqueries refer to.
 */
import { moves } from '../scope.ts'
import { raw, type Sql } from '../sql.ts'
import type { DocumentKind } from './kind.ts'
import { leftAmt, openAmt, settledAmt } from './open.ts'

/**
 * Without any invoice the sum is NULL; coalesce makes it 0, so that invoiceAmt is a number.
 */
const invoicedAmt = raw`coalesce((SELECT sum(invoiceAmt) FROM InvoiceRecord WHERE docId = Doc.docId), 0)`

/** 0 nothing written off, 1 a part of what was left to pay, 2 all of it. */
export const writeOffState = raw`iif(${settledAmt} = 0, 0, iif(${leftAmt} != 0, 1, 2))`

/** The header of a document under the names of its kind, as lists and detail pages read it. */
export function columnsOf(kind: DocumentKind): Sql {
  const amounts = Object.entries(kind.amounts).map(([column, field]) => `Doc.${column} / 1e4 AS ${field}`)
  // A document without a source gets NULL from both calls, as a comparison with a NULL type is not
  // true. With one, either the offer or the order pair is filled.
  const source = (is: string, name: string) =>
    `iif(source.type ${is} ${kind.preOrder}, source.docId, NULL) AS ${name}Id,
     iif(source.type ${is} ${kind.preOrder}, source.code, NULL) AS ${name}Code`
  // What a kind lacks comes out falsy and is dropped before the join, so no empty place is left
  // between commas.
  return raw(
    [
      `Doc.docId AS ${kind.id}, Doc.code AS ${kind.code}, Doc.busiDate AS ${kind.date}, Doc.isWriteBack, Doc.remark, Doc.branchId,
     Doc.busiUserId, handler.userName AS busiUserName, Doc.isInvoice,
     EXISTS (SELECT 1 FROM Annex WHERE busiId = Doc.docId) AS isAnnexs`,
      ...amounts,
      ...kind.warehouses.map(
        (field, i) =>
          `${warehouseColumns[i]} AS ${field}, ${warehouseTables[i]}.warehouseName AS ${field.replace(/Id$/, 'Name')}`,
      ),
      kind.crossesStores && `${moves(raw`!= Doc.branchId`)} AS isBetweenStores`,
      kind.columns,
      kind.storageType && 'Doc.subType AS typeId, typeName',
      kind.stocked && `Doc.isStocked AS ${kind.stocked.field}`,
      kind.partner && `Doc.partnerId AS ${kind.partner.id}, partner.${kind.partner.name}`,
      kind.partner?.table === 'Custom' && 'partner.isWalkIn',
      kind.partner &&
        kind.owes &&
        `${settledAmt} / 1e4 AS hxAmount, ${openAmt} / 1e4 AS openAmt, ${invoicedAmt} / 1e4 AS invoiceAmt`,
      kind.preOrder && `${source('=', 'offer')}, ${source('!=', 'order')}`,
    ]
      .filter(Boolean)
      .join(', '),
  )
}

/** Where a kind's first and its second warehouse stand. */
export const warehouseColumns = ['Doc.warehouseId', 'Doc.inWarehouseId']
/**
 * Aliases in the order of warehouseColumns: the same index picks the column and the joined table.
 */
const warehouseTables = ['place', 'arrival']

/**
 * Left joins keep a document in the result when its handler, warehouse, partner, type or source
 * finds no row.
 */
export const fromOf = ({ partner, storageType, preOrder, warehouses }: DocumentKind): Sql =>
  raw`Doc LEFT JOIN User handler ON handler.userId = Doc.busiUserId
    ${warehouses.map((_, i) => `LEFT JOIN Warehouse ${warehouseTables[i]} ON ${warehouseTables[i]}.warehouseId = ${warehouseColumns[i]}`).join(' ')}
    ${partner ? `LEFT JOIN ${partner.table} partner ON partner.${partner.id} = Doc.partnerId` : ''}
    ${storageType ? 'LEFT JOIN StorageType ON typeId = Doc.subType' : ''}
    ${preOrder ? 'LEFT JOIN Doc source ON source.docId = Doc.sourceId' : ''}`
