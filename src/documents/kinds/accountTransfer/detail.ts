/*
 * Lays out one saved transfer between two accounts and, while it still stands, lets it be made
 * void. It names no url to load from: what it shows are the fields of the list's row type, so a
 * field needed here must be in that row.
 */
import { $appUrl } from '@/common/request/appUrl'
import { isOfOtherStore } from '@/common/session/scope'
import { $businessType } from '@/common/trade/businessType'
import { year } from '@/common/values/filters'
import { sum, toNumber } from '@/common/values/numbers'
import { accountChange, makeVoid } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { accountTransfer } from '.'
import type { AccountTransferRow } from './list'

/** The list hands the whole transfer over. */
export const accountTransferDetail: DetailKind<SavedDocument & AccountTransferRow> = {
  title: '转账详情',
  busiType: $businessType.TransCode,
  names: { id: 'transId' },
  param: 'transId',
  failed: '获取转账历史失败！',
  flags: accountTransfer.flags,

  head: doc => ['转入账户', doc.destAccountName],
  stamp: doc => (doc.isWriteBack ? ['已作废', 'void'] : undefined),
  figures: doc => [
    ['转出金额', doc.transAmt],
    ['手续费', doc.feeAmt],
  ],
  facts: doc => [
    ['单号', doc.transCode],
    ['日期', year(doc.transDate)],
    ['转出账户', doc.sourceAccountName],
  ],
  // A transfer that is void already, or belongs to another store, leaves false here in place of
  // the action.
  actions: doc => [
    doc.isWriteBack === 0 &&
      !isOfOtherStore(doc) &&
      makeVoid<AccountTransferRow & SavedDocument>('account.void', $appUrl.URL_AccountTrans_WriteBack, {
        // Voiding runs the transfer backwards: for 100 moved at a fee of 2, the source account is
        // given 102 and the destination -100, as the source alone bore the fee.
        tells: ({ sourceAccountName, destAccountName, transAmt, feeAmt }) =>
          [
            accountChange(sourceAccountName, sum([transAmt, feeAmt])),
            accountChange(destAccountName, -toNumber(transAmt)),
          ].join('\n'),
      }),
  ],
}
