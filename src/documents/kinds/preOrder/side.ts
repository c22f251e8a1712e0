import type { Right } from '@/common/session/permission'
import type { Numeric } from '@/common/values/numbers'
import type { SavedBill, SavedLine } from '@/documents/copy'
import type { SavedDocument } from '@/documents/detail/kind'
import type { DocumentKind } from '@/documents/kind'

/** Goods are ordered ahead by a customer, or at a supplier. What sets the two apart beside their forms: */
export interface PreOrderSide {
  kind: DocumentKind
  noun: '预售单' | '预购单'
  /** What it is turned into. */
  bill: '销售' | '进货'
  /** The setting under which its writer names who approves it. */
  approval: 'SaleApproval' | 'BuyApproval'
  /** The named approver may still decide on what he rejected. */
  reconsiders?: true
  /** It keeps its number and its partner when it is changed. */
  keepsHead?: true
  rights: { change: Right; approve: Right; turn: Right; void: Right }
  urls: { detail: string; update: string; audit: string; writeBack: string }
  pages: { edit: string; turn: string }
  /** What else must be right before it is turned; the user has been told what is not. */
  mayTurn?: (order: SavedPreOrder) => Promise<boolean>
  /** How much of a line is turned so far. */
  turned: (line: SavedPreOrderLine) => Numeric
}

export interface SavedPreOrder extends SavedDocument, Omit<SavedBill, 'sysAnnexList'> {
  offerId: string
  offerCode: string
  offerDate: string
  branchId: string
  busiUserId: string
  accountId: string
  accountName: string
  otherFee: Numeric
  handleAmt: Numeric
  depositAmt: Numeric
  /** What valid bills have taken over of its amounts. */
  usedDepositAmt: Numeric
  usedDiscountAmt: Numeric
  usedOtherFee: Numeric
  /** When it was last written: an answer to it names what it is about. */
  sentTime: string
  /** 0 waits for approval, 1 approved, 2 rejected. */
  auditStatus: number
  /** Who has to decide, where somebody was named. */
  auditUserId: string | null
  auditUserName: string | null
  auditDesc: string | null
  /** 0 nothing turned, 1 a part, 2 all of it. */
  offerStatus: number
}

export interface SavedPreOrderLine extends SavedLine {
  detailId: string
  offerPrice: Numeric
  offerCount: Numeric
  turnSaleCount?: Numeric
  turnBuyCount?: Numeric
}
