import { reactive, shallowRef } from 'vue'
import { post } from '@/common/request/request'
import type { Totals } from './traits'

/** The sums that go with the rows of a list. They vanish when the answer to a new question takes long, or fails. */
export function useTotals(totals: Totals | undefined, query: () => { busiDateStart: string }) {
  const sums = shallowRef<Record<string, number>>()
  let latest = 0

  async function load(): Promise<void> {
    if (!totals) return
    const mine = ++latest
    const show = (reply?: Record<string, number>) => {
      if (mine === latest) sums.value = reply
    }
    const question = query()
    if (totals.betweenDays && !question.busiDateStart) return show()
    const late = setTimeout(show, 150)
    const reply = await post<Record<string, number>>(totals.url, question)
    clearTimeout(late)
    show(reply.invStaus ? reply.returnData : undefined)
  }

  return reactive({ sums, load })
}
