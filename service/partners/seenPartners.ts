import type { Call } from '../action.ts'
import { readableDocuments } from '../scope.ts'
import { raw, sql, type Sql } from '../sql.ts'
import { visibleCustoms } from './custom.ts'
import { customKind, supplierKind, type Kind } from './partner.ts'

/**
 * For flows of goods and money: joins the customer or the supplier of `Doc` for whoever may see him, or the document that
 * names him. All others read what moved, without a name.
 */
export function seenPartners(call: Call): Sql {
  const { user } = call
  const [custom, readable] = [visibleCustoms(call), readableDocuments(user)]
  // Compared with nothing, rather than left out: SQLite goes on knowing that there is one at most, and counts without him.
  const named = ({ work }: Kind) => raw`iif(${Number(user.worksWith(work))}, Doc.partnerId, NULL)`
  return sql`LEFT JOIN Custom p ON p.customId = ${named(customKind)} AND (${custom} OR ${readable})
    LEFT JOIN Supplier s ON s.supplierId = ${named(supplierKind)}`
}
