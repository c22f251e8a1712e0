import { signedIn, type Actions, type Call } from '../action.ts'
import { settingOf } from '../company/settingOf.ts'
import type { Row } from '../database.ts'
import { pageOfRows } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import { now } from '../time.ts'
import { named } from './change.ts'
import type { DocumentKind } from './kind.ts'
import { documentInReach, refuseOtherStore } from './reach.ts'

export interface Approval {
  /** The place in the company's "0,1,0" flags that makes the writers of such documents name who approves them. */
  flag: number
  /** The approver may still decide on what he rejected. */
  reconsiders: boolean
}

const namesApprovers = ({ db, user }: Call, { flag }: Approval) =>
  settingOf(db, user.companyId, 'setExamine')?.paramValue[flag * 2] === '1'

/** Whom the user may name to decide next. Other stores' people could not: they don't work with his documents. */
const approversOf = ({ db, user }: Call): string[] =>
  db
    .all(
      sql`SELECT auditUserId FROM UserAudit JOIN User ON User.userId = auditUserId
        WHERE UserAudit.userId = ${user.userId} AND branchId = ${user.branchId} AND isDel = 0 AND isLock = 0`,
    )
    .map(({ auditUserId }) => auditUserId)

/** The approver that the user names, which he has to wherever he can; null where there is nobody to name. */
function chosenApprover(call: Call, field: string, missing: string): string | null {
  const approvers = approversOf(call)
  if (!approvers.length) return null
  const auditUserId = call.body.text(field)
  refuseIf(!approvers.includes(auditUserId), missing)
  return auditUserId
}

/** Newly written or changed, a document waits, for the approver that its writer names or for anyone with the right. */
export const awaitsApproval = (call: Call, approval: Approval) => ({
  auditStatus: 0,
  auditUserId: namesApprovers(call, approval)
    ? chosenApprover(call, 'auditUserId', '请选择下一级审核人')
    : null,
})

/** Whom a document waits for, as long as he can sign in; after that it waits for everyone with the right. */
const approverId = raw`(SELECT userId FROM User WHERE userId = Doc.auditUserId AND isDel = 0 AND isLock = 0)`

/** Whose alone the decision is. */
const approverOf = (call: Call, approval: Approval, { docId }: Row): string | null =>
  namesApprovers(call, approval)
    ? call.db.value<string | null>(sql`SELECT ${approverId} FROM Doc WHERE docId = ${docId}`)
    : null

/** Nobody decides on, or writes over, what somebody else has changed since he opened it; his own form may have, unanswered. */
const refuseUnread = ({ body }: Call, { sentTime, formId }: Row) => {
  const seen = body.text('sentTime')
  const isOwn = formId && formId === body.text('formId', 50)
  refuseIf(seen && seen !== sentTime && !isOwn, '单据已被他人修改，请核对')
}

/** Why the user may not change the document: what was approved stands, what waits for one person is its handler's. */
export function refusesChange(call: Call, approval: Approval, doc: Row): string | false {
  refuseOtherStore(call.user, doc)
  if (doc.auditStatus === 1) return '单据已审核'
  refuseUnread(call, doc)
  return !!approverOf(call, approval, doc) && doc.busiUserId !== call.user.userId && '请由经手人编辑'
}

const [approved, rejected] = [1, 2]

/**
 * A document is approved or rejected. An approver who has approvers himself hands it on to one of them; it is approved
 * when somebody decides who has none.
 */
export function decide(call: Call, kind: DocumentKind, approval: Approval): void {
  const { db, user, body } = call
  const doc = named(call, kind)
  refuseOtherStore(user, doc)
  const auditStatus = body.whole('auditStatus')
  refuseIf(auditStatus !== approved && auditStatus !== rejected, '请选择通过或拒绝')
  refuseIf(doc.auditStatus === approved, '单据已审核')
  refuseUnread(call, doc)
  const approver = approverOf(call, approval, doc)
  refuseIf(approver && approver !== user.userId, '请由指定的审核人审核')
  const isFinal = approver ? !approval.reconsiders : auditStatus === rejected
  refuseIf(doc.auditStatus === rejected && isFinal, '单据已拒绝')
  const next =
    approver && auditStatus === approved && chosenApprover(call, 'nextAuditUserId', '请选择下一审核人！')

  const { docId } = doc
  const decision = { auditStatus, auditDesc: body.text('auditDesc', 200), auditTime: now() }
  db.insert('AuditRecord', { docId, auditUserId: user.userId, ...decision })
  db.update('Doc', next ? { auditStatus: 0, auditUserId: next } : { auditStatus }, { docId })
  // Sent again after a decision, the same text is a new try and not the echo of a lost reply.
  if (next || auditStatus === rejected) db.update('Doc', { tryId: null }, { docId })
}

/** A decision that was made is told again, unless somebody else has changed, approved or voided the document since. */
export function refuseOvertaken(call: Call, kind: DocumentKind): void {
  const doc = named(call, kind)
  refuseUnread(call, doc)
  refuseIf(doc.auditStatus === approved && call.body.whole('auditStatus') === rejected, '单据已审核')
}

export const approvals: Actions = {
  /** Every decision on a document, the first one first. */
  'AuditRecord/PageQuery': signedIn(call => {
    const { db, body } = call
    const busiId = body.text('busiId')
    const { docId } = documentInReach(
      call,
      db.value(sql`SELECT type FROM Doc WHERE docId = ${busiId}`),
      busiId,
    )
    const decisions = db.all(
      sql`SELECT userName AS auditUserName, auditStatus, auditDesc, auditTime
        FROM AuditRecord JOIN User ON userId = auditUserId WHERE docId = ${docId} ORDER BY recordId`,
    )
    return pageOfRows(body, decisions)
  }),
}

/** How a document's approval stands: who has to decide or did so last, and what he said. */
const ofLastDecision = (column: string) =>
  `(SELECT ${column} FROM AuditRecord r JOIN User decider ON decider.userId = r.auditUserId
    WHERE r.docId = Doc.docId ORDER BY recordId DESC LIMIT 1)`
export const approvalColumns = `Doc.sentTime, Doc.auditStatus, ${approverId} AS auditUserId, ${ofLastDecision('auditDesc')} AS auditDesc,
  coalesce((SELECT userName FROM User WHERE userId = Doc.auditUserId), ${ofLastDecision('userName')}) AS auditUserName`
