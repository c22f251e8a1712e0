import type { Action } from '@/common/page/action'
import { notice } from '@/common/page/notice'
import type { Right } from '@/common/session/permission'
import { getBranchInfo } from '@/common/session/scope'
import { isKnown, yuan } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import { printDocument } from '@/print/printDocument'
import type { SlipKind } from '@/print/slip/kind'
import { modal } from '@/shell/feedback'
import { getCurrentPages, navigateBack } from '@/shell/pages'
import type { Saved, SavedDocument } from './kind'

type Button = Action<Saved<unknown>>

interface Asks<Doc> {
  title?: string
  /** What else it brings about. */
  tells?: (doc: Doc) => string | false
}

/** "【现金】余额将减少￥60.00" */
export function accountChange(name: string, amt: Numeric): string {
  const gain = toNumber(amt)
  const change = isKnown(amt) ? `${gain < 0 ? '减少' : '增加'}${yuan(Math.abs(gain))}` : '变动–'
  return `【${name}】余额将${change}`
}

/** Buttons that documents of many kinds have. */
export const makeVoid = <Doc extends SavedDocument>(
  right: Right,
  url: string,
  { title = '你确定要作废该单据么', tells }: Asks<Doc> = {},
): Action<Saved<Doc>> => ({
  text: '作废',
  right,
  async run({ doc, change }) {
    const { accountChanges = [], cameBack } = doc
    const follows = [
      ...accountChanges.map(({ accountName, changeAmt }) => accountChange(accountName, changeAmt)),
      cameBack && `${cameBack}已退货，作废会再退一次商品和货款`,
      tells?.(doc),
    ]
    const content = follows.filter(Boolean).join('\n')
    if (await modal({ title, content, confirmText: '作废', isDanger: true })) await change('作废', url)
  },
})

/** Another store's document can only be read; `noun` is what it is called. */
export const inOwnStore = <Doc extends { branchId: string; branchName: string }>(
  noun: string,
  what: string,
  button: Action<Saved<Doc>>,
): Action<Saved<Doc>> => ({
  ...button,
  run(on) {
    const { branchId, branchName } = on.doc
    if (branchId === getBranchInfo().branchId) return button.run(on)
    return notice({
      title: `此单据为【${branchName}】${noun}`,
      content: `${noun}不支持跨店${what}操作`,
    })
  },
})

/** Goods of a document that was saved without moving them leave or enter stock. */
export const moveGoods = (text: '出库' | '入库', url: string): Button => ({
  text,
  run: ({ change }) => change(text, url),
})

/** Once it is on paper, the page has done its work. */
export const print = <Doc extends object>(slip: SlipKind<Doc>): Action<Saved<Doc>> => ({
  text: '打印',
  async run({ doc }) {
    const page = getCurrentPages().at(-1)
    if ((await printDocument(slip, doc)) && page === getCurrentPages().at(-1)) navigateBack()
  },
})
