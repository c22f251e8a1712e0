/*
 * Works out from the state of a pre-order what is stamped on it, how its goods are shown and what
 * the user can do with it. The same functions serve both directions of trade: a PreOrderSide
 * brings the nouns, rights, addresses and pages. Two states drive them: auditStatus says whether
 * the order may still be changed and decided on, offerStatus how far it has been turned. Buttons
 * only report a decision, through the function that the caller passes in.
 */
import type { Facts } from '@/components/facts/facts'
import type { Action } from '@/common/page/action'
import { notice } from '@/common/page/notice'
import { may } from '@/common/session/permission'
import { isOn } from '@/common/session/settings'
import { getBranchInfo } from '@/common/session/scope'
import { toNumber } from '@/common/values/numbers'
import { inOwnStore, makeVoid } from '@/documents/detail/actions'
import type { DetailKind, Saved } from '@/documents/detail/kind'
import { turnedFact } from '@/documents/turning/turn'
import { navigateTo } from '@/shell/pages'
import type { PreOrderSide, SavedPreOrder, SavedPreOrderLine } from './side'

type Button = Action<Saved<SavedPreOrder>>
export type Decision = 'approve' | 'reject'
export type PreOrderDetail = DetailKind<SavedPreOrder, SavedPreOrderLine>

/**
 * The order matters: the places in the array are the values of auditStatus.
 */
const [waiting, approved, rejected] = [0, 1, 2]

/** Somebody was named who has to approve it; otherwise everyone with the right may. */
export const hasApprover = ({ approval }: PreOrderSide, { auditUserId }: SavedPreOrder) =>
  isOn(approval) && !!auditUserId

/** Who decided outside of a chain, and why he said no. */
export const decidedFacts = (side: PreOrderSide, doc: SavedPreOrder): Facts =>
  isOn(side.approval) || doc.auditUserName === null
    ? []
    : [['审核人', doc.auditUserName], doc.auditStatus === rejected && ['拒绝原因', doc.auditDesc]]

/**
 * The order of the questions counts, as a void order keeps its auditStatus and must not be stamped
 * as waiting or approved. An approved order of which something is turned gets no stamp here.
 */
export const stamp: PreOrderDetail['stamp'] = ({ isWriteBack, auditStatus, offerStatus }) => {
  if (isWriteBack === 1) return ['已作废', 'void']
  if (auditStatus === waiting) return ['待审核']
  if (auditStatus === rejected) return ['审核拒绝']
  if (offerStatus === 0) return ['已审核', 'done']
}

/** The goods, and how much of them is turned by now; before the approval nothing can be. */
export function orderedGoods({
  noun,
  kind,
  turned,
}: PreOrderSide): NonNullable<PreOrderDetail['sections']>[0] {
  // The first two characters of the noun head all the labels below, so a noun has to begin with
  // the word that suits them: 销售订单 would give 销售商品.
  const what = noun.slice(0, 2)
  return {
    title: `${what}商品`,
    totalName: `${what}合计数量`,
    tax: kind.tax,
    notes: (line, { isWriteBack, auditStatus }) =>
      isWriteBack === 1 || auditStatus !== approved
        ? []
        : [turnedFact('待转', turned(line), line.offerCount, line.unitName)],
    sheet: `${what}信息`,
    sheetFacts: line => [
      ['规格/属性', line.specification],
      [`${what}数量`, `${line.count}${line.unitName}`],
      ['已转数量', `${toNumber(turned(line))}${line.unitName}`],
      ['单价', line.price, 'amount'],
      ['商品总额', line.amt, 'amount'],
    ],
  }
}

/** What the user can do with a pre-order as it stands. Another store's can only be read. */
export function buttons(
  side: PreOrderSide,
  decide: (decision: Decision) => void,
): Pick<PreOrderDetail, 'actions' | 'next'> {
  const { noun, bill, rights, urls, pages } = side
  const own = (what: string, button: Button) => inOwnStore(noun, what, button)

  const change = own('编辑', {
    text: '编辑',
    right: rights.change,
    // The edit page is handed the whole document as loaded, while the page for turning gets just
    // its offerId.
    run: ({ doc }) => navigateTo(pages.edit, { data: doc }),
  })
  const reject = own('审核', { text: '拒绝', right: rights.approve, run: () => decide('reject') })
  const approve = own('审核', { text: '审核', right: rights.approve, run: () => decide('approve') })
  const turn = own(`转${bill}`, {
    text: `转${bill}`,
    right: rights.turn,
    async run({ doc }) {
      // A side without mayTurn lets the order pass at once. Otherwise its answer is awaited, and a
      // no leaves the user on this page.
      if (!side.mayTurn || (await side.mayTurn(doc))) await navigateTo(pages.turn, { offerId: doc.offerId })
    },
  })
  const voiding = makeVoid<SavedPreOrder>(rights.void, urls.writeBack)
  const makeItVoid = own('作废', {
    ...voiding,
    // Stands after the spread so that it replaces the run of makeVoid, which it still calls unless
    // everything is turned. In that case the user is told to void the bills made from the order
    // first.
    run: on =>
      on.doc.offerStatus === 2
        ? notice({
            title: `此单已全部转${bill}，不可作废`,
            content: `如需作废请先作废关联的${bill}单！`,
          })
        : voiding.run(on),
  })

  // Tells what the state of the order and the user's part in it allow; rights are asked about
  // separately. With an approver named, the handler alone changes the order and the approver alone
  // decides. With none named, neither is held to one person.
  const standsFor = (doc: SavedPreOrder) => {
    const { userId } = getBranchInfo()
    const isNamed = hasApprover(side, doc)
    const isOpen = doc.isWriteBack === 0 && doc.auditStatus !== approved
    const isRejected = doc.auditStatus === rejected
    // A named approver who has refused can decide again only where the side reconsiders. Without a
    // named one, a refused order stays open to approval, and just the second refusal is ruled out
    // below.
    const decides = isNamed ? doc.auditUserId === userId && (!isRejected || !!side.reconsiders) : true
    return {
      change: isOpen && (!isNamed || doc.busiUserId === userId),
      approve: isOpen && decides,
      reject: isOpen && decides && (isNamed || !isRejected),
    }
  }
  // Gives false where the right is missing, which the foot takes as no button. Every button above
  // sets its right, hence the assertion.
  const allowed = (button: Button) => may(button.right!) && button
  return {
    actions: doc => [
      doc.isWriteBack === 0 && allowed(makeItVoid),
      standsFor(doc).change && allowed(change),
      standsFor(doc).reject && allowed(reject),
    ],
    // There is one main button. Approving comes first and turning needs an approved order, so the
    // two never compete. A partly turned order can be turned further until offerStatus is 2.
    next(doc) {
      if (standsFor(doc).approve) return allowed(approve)
      return doc.isWriteBack === 0 && doc.auditStatus === approved && doc.offerStatus !== 2 && allowed(turn)
    },
  }
}
