import type { Action } from '@/common/page/action'
import type { Right } from '@/common/session/permission'
import { modal, toast } from '@/shell/feedback'
import type { Saved } from './kind'

type Button = Action<Saved<unknown>>

/** Buttons that documents of many kinds have. */
export const makeVoid = (right: Right, url: string, title = '你确定要作废该单据么'): Button => ({
  text: '作废',
  right,
  async run({ change }) {
    if (await modal({ title, confirmText: '作废', isDanger: true })) await change('作废', url)
  },
})

/** Goods of a document that was saved without moving them leave or enter stock. */
export const moveGoods = (text: '出库' | '入库', url: string): Button => ({
  text,
  run: ({ change }) => change(text, url),
})

export const print: Button = { text: '打印', run: () => toast('打印即将开放') }
export const share: Button = { text: '分享', run: () => toast('分享即将开放') }
