import { post } from '@/common/request/request'
import type { Right } from '@/common/session/permission'
import { modal, toast, type Question } from '@/shell/feedback'
import type { Action } from './action'

interface Sending<Row> {
  url: string
  /** What the service knows a record by. */
  id: (keyof Row & string) | ((record: Row) => object)
  /** Said when it is done: "删除成功" unless told. */
  done?: string
}

interface Change<Row> extends Partial<Sending<Row>> {
  /** The fields of the record that are different then; nothing else is sent: a colleague may have changed the rest. */
  to?: Partial<Row>
  right?: Right
  /** Asked before it is sent: whatever takes a record out of use asks. */
  asks?: string | Question
}

/**
 * What can be done with a master record at one tap, such as stopping or deleting it: asked about, sent, told, and the
 * list read anew. All of it stands behind "⋯" on the record's row, `KvoRecord`.
 *
 *   const change = changing<Account>({ url: $appUrl.URL_Account_Update, id: 'accountId', reload: accounts.refresh })
 *   const actions = (account: Account) => [
 *     { text: '编辑', run: edit },
 *     change('停用', { to: { status: 1 }, asks: '确定要停用该账号吗？' }),
 *     change('删除', { to: { isDel: 1 }, asks: '确定要删除该账号吗？' }),
 *   ]
 */
export const changing =
  <Row extends object>({ reload, ...usual }: Sending<Row> & { reload: () => unknown }) =>
  (text: string, { to, right, asks, ...special }: Change<Row>): Action<Row> => ({
    text,
    right,
    async run(record) {
      const { url, id, done = `${text}成功` } = { ...usual, ...special }
      const question = typeof asks === 'string' ? { title: asks } : asks
      if (question && !(await modal({ confirmText: text, isDanger: text === '删除', ...question }))) return
      const named = typeof id === 'string' ? { [id]: record[id] } : id(record)
      const reply = await post(url, { ...named, ...to })
      toast(reply.invStaus ? done : reply.invMessage || `${text}失败！`)
      // Without an answer it may be done all the same.
      if (reply.invStaus || reply.isUnanswered) await reload()
    },
  })
