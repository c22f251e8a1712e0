/*
 * Gathers the single kinds of document into one list and finds a kind by its record type. Code
 * that holds only the number of a type gets from here the amounts, lines and rules that belong to
 * it.
 */
import type { DocumentKind } from '../kind.ts'
import { accountTransfer } from './accountTransfer.ts'
import { assembly } from './assembly.ts'
import { expense, income } from './dailyFlow.ts'
import { exchange } from './exchange.ts'
import { payment } from './payment.ts'
import { purchase } from './purchase.ts'
import { purchasePreOrder } from './purchasePreOrder.ts'
import { purchaseReturn } from './purchaseReturn.ts'
import { receipt } from './receipt.ts'
import { sale } from './sale.ts'
import { salePreOrder } from './salePreOrder.ts'
import { saleReturn } from './saleReturn.ts'
import { stockIn } from './stockIn.ts'
import { stockOut } from './stockOut.ts'
import { stocktaking } from './stocktaking.ts'
import { deposit, storedValue } from './storedValue.ts'
import { transfer } from './transfer.ts'

export const kinds: DocumentKind[] = [
  salePreOrder,
  sale,
  saleReturn,
  exchange,
  purchasePreOrder,
  purchase,
  purchaseReturn,
  stocktaking,
  assembly,
  stockOut,
  stockIn,
  transfer,
  receipt,
  payment,
  income,
  expense,
  accountTransfer,
  storedValue,
  deposit,
]

/**
 * Takes the first kind whose type matches, so no two kinds may share a type. A number that no kind
 * has gives undefined, which callers must handle.
 */
export const kindOf = (type: number): DocumentKind | undefined => kinds.find(kind => kind.type === type)
