/*
 * Builds the list definitions for customers and suppliers from one common base. `partnerList`
 * supplies the request, the filters and the flag; `customList` and `supplierList` spread it first
 * and then add their own card, scope and add page. The row actions of both come from
 * `dealingsWith`, fed with a `Dealings` record that names the rights, pages and messages of the
 * kind. Stopping or restarting a partner marks the same flag that the base gives to the list.
 */
import { byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import type { Action } from '@/common/page/action'
import { changing } from '@/common/page/records'
import { markChanged } from '@/common/page/refreshFlag'
import { phone } from '@/common/phone/contact'
import { $appUrl } from '@/common/request/appUrl'
import { post, type PageResult } from '@/common/request/request'
import type { Right } from '@/common/session/permission'
import { getBranchInfo } from '@/common/session/scope'
import {
  customKind,
  isOthers,
  supplierKind,
  type AnyPartner,
  type Custom,
  type PartnerKind,
  type Supplier,
} from '@/common/trade/partners'
import { checkMobile } from '@/common/values/checkMobile'
import { formatBankcard } from '@/common/values/filters'
import { toast } from '@/shell/feedback'
import { navigateTo, type Params } from '@/shell/pages'

/** Customers and suppliers are looked for alike, to be kept or to be chosen. */
export const partnerList = (kind: PartnerKind) =>
  ({
    noun: kind.label,
    url: kind.url,
    id: kind.id,
    period: false,
    menus: [
      {
        choices: [
          { text: '已停用', asks: { status: 1 } },
          { text: '默认状态', asks: { status: 0 } },
        ],
        standard: 1,
      },
    ],
    filters: [
      byStore,
      { label: `${kind.label}分类`, field: 'classId', tree: kind.classes },
      {
        label: '电话',
        field: 'phone',
        hint: '请输入手机号',
        type: 'tel',
        // Gives the message when the number fails the check and `false` when it may stand.
        refuses: text => !checkMobile(text) && '请输入正确的电话号码',
      },
      { label: '地址', field: 'address', hint: '请输入地址' },
    ],
    flag: kind.flag,
    leavesTo: 'below',
  }) satisfies Partial<ListKind<AnyPartner>>

/** Where money goes to or comes from a partner, and where his debt is explained. */
interface Dealings {
  kind: PartnerKind
  /**
   * Also the first half of the rights for changing and stopping, as in `custom.change` and
   * `custom.void`.
   */
  subject: 'custom' | 'supplier'
  /**
   * The field whose value is sent as `searchKey` when the debt is looked up.
   */
  code: 'customCode' | 'supplierCode'
  settle: { text: string; right: Right; page: string }
  /**
   * `url` is asked for the debt, `page` is opened with the row found, and `failed` is said when
   * there is none.
   */
  debt: { right: Right; url: string; page: string; failed: string }
  /** The page on which he is changed, and what is said then. */
  edit: string
  changed: string
}

/** What can be done with a partner from his row. */
function dealingsWith(
  { kind, subject, code, settle, debt, edit, changed }: Dealings,
  partner: AnyPartner,
): (false | Action<AnyPartner>)[] {
  // The names of the id and name fields differ by kind, so both are read through these keys:
  // `[id]` is `customId` for one kind and `supplierId` for the other.
  const { id, name } = kind
  // When this is false, editing and the status switch drop out of the row, while settling, debt
  // details and calling remain.
  const isOwn = !isOthers(kind, partner)
  // Status 1 means stopped. A stopped partner is therefore offered 启用 with status 0 and no
  // question, and one in use 停用 with status 1 and the texts to ask first.
  const turn = (text: string, status: number, asks?: { title: string; content: string }) =>
    changing<AnyPartner>({
      url: kind.update,
      id: ({ [id]: partnerId }) => ({ [id]: partnerId }),
      done: changed,
      // Fetches nothing itself; it only marks the flag.
      reload: () => markChanged(kind.flag),
    })(text, { to: { status }, asks, right: `${subject}.void` })

  async function openDebt() {
    // Code and id together narrow the answer to this partner, and only the first row is used, so
    // page 1 is enough.
    const reply = await post<PageResult<Params>>(debt.url, {
      page: 1,
      pageSize: 15,
      searchType: 1,
      isDel: 0,
      status: 0,
      classId: partner.classId,
      searchKey: partner[code],
      [id]: partner[id],
    })
    // A refused request and an empty list both leave this falsy and end in the toast.
    const owing = reply.invStaus && reply.returnData.list[0]
    if (owing) await navigateTo(debt.page, owing)
    else toast(debt.failed)
  }

  return [
    { text: settle.text, right: settle.right, run: () => navigateTo(settle.page, { ...partner }) },
    { text: '欠款详情', right: debt.right, run: openDebt },
    {
      text: '拨打电话',
      // Here `phone` is the partner's number and hides the imported function of that name, which
      // `run` below calls.
      refuses: ({ phone }) => !phone && '没有电话号码！',
      // The `!` counts on `refuses` having turned down a partner without a number.
      run: () => phone(partner.phone!),
    },
    isOwn && {
      text: '编辑',
      right: `${subject}.change`,
      // Only the id goes along, unlike settling, which hands over a copy of the whole partner.
      run: () => navigateTo(edit, { [id]: partner[id] }),
    },
    isOwn &&
      (partner.status === 1
        ? turn('启用', 0)
        : turn('停用', 1, { title: `停用${partner[name]}？`, content: '新单据不可再选，欠款和单据不变' })),
  ]
}

/** Whoever may not see others' documents finds his own customers and the shared ones. `setPoints` asks for a customer's opening points. */
export const customList = (setPoints: (custom: Custom) => unknown): ListKind<Custom> => ({
  ...partnerList(customKind),
  id: 'customId',
  title: '客户',
  failed: '获取客户列表失败！',
  searchHint: '客户名称/电话',
  // Read anew at each call, so the limits follow the current session. An administrator or a holder
  // of `billPermission` sends no restriction; anyone else sends his own user id.
  scope() {
    const { isAdmin, billPermission, userId } = getBranchInfo()
    return isAdmin === 1 || billPermission ? {} : { beglongUserId: userId }
  },
  // 已停用 takes precedence: a stopped default customer does not show 默认.
  card: ({ customName, phone, totalAmt, isDefault, status }) => ({
    title: customName,
    label: phone && `电话 ${formatBankcard(phone)}`,
    tags: [status === 1 ? ['已停用'] : isDefault === 1 && ['默认', 'primary']],
    amount: totalAmt,
    caption: '欠款',
    isVoid: status === 1,
  }),
  open: ({ customId }) => navigateTo('/pages/saleModule/custom/Detail', { customId }),
  // Opening points exist for customers alone, so their action is added after the shared ones,
  // under the same ownership test.
  actions: custom => [
    ...dealingsWith(
      {
        kind: customKind,
        subject: 'custom',
        code: 'customCode',
        settle: { text: '收款', right: 'receipt.add', page: '/pages/financeModule/customReceive/Add' },
        debt: {
          right: 'receivable.see',
          url: $appUrl.URL_CustomReceivable_PageQuery,
          page: '/pages/financeModule/customReceivable/Detail',
          failed: '获取应收欠款失败！',
        },
        edit: '/pages/saleModule/custom/Edit',
        changed: '修改客户成功',
      },
      custom,
    ),
    !isOthers(customKind, custom) && { text: '设期初积分', right: 'points.change', run: setPoints },
  ],
  count: total => `客户总数：${total}`,
  add: { right: 'custom.add', page: '/pages/saleModule/custom/Add' },
})

/** Suppliers belong to nobody: every user finds them all. */
export const supplierList: ListKind<Supplier> = {
  ...partnerList(supplierKind),
  id: 'supplierId',
  title: '供应商列表',
  failed: '获取供应商列表失败！',
  searchHint: '单号/名称/电话',
  scope: () => ({}),
  card: ({ supplierName, phone, totalAmt, status }) => ({
    title: supplierName,
    label: phone && `电话 ${formatBankcard(phone)}`,
    tags: [status === 1 && ['已停用']],
    amount: totalAmt,
    caption: '应付欠款',
    isVoid: status === 1,
  }),
  open: ({ supplierId }) => navigateTo('/pages/stockModule/supplier/Detail', { supplierId }),
  // The same actions as for customers, with payable pages and rights in place of receivable ones.
  actions: supplier =>
    dealingsWith(
      {
        kind: supplierKind,
        subject: 'supplier',
        code: 'supplierCode',
        settle: { text: '付款', right: 'payment.add', page: '/pages/financeModule/supplierPay/Add' },
        debt: {
          right: 'payable.see',
          url: $appUrl.URL_SupplierHandle_PageQuery,
          page: '/pages/financeModule/supplierHandle/Detail',
          failed: '获取应付欠款失败！',
        },
        edit: '/pages/stockModule/supplier/Edit',
        changed: '修改成功',
      },
      supplier,
    ),
  add: { right: 'supplier.add', page: '/pages/stockModule/supplier/Add' },
}
