import { reactive, shallowRef } from 'vue'
import { post } from '@/common/request/request'
import type { Totals } from './kind'

type Sums = Record<string, number>

/**
 * The sums that go with the rows of a list. Null means that they are not known: the answer to a new question takes
 * long, or failed. Undefined: nobody asks for them.
 */
export function useTotals(totals: Pick<Totals, 'url' | 'betweenDays'> | undefined, query: () => object) {
  const sums = shallowRef<Sums | null>()
  let latest = 0

  async function load(): Promise<void> {
    if (!totals) return
    const mine = ++latest
    const show = (found: Sums | null | undefined) => {
      if (mine === latest) sums.value = found
    }
    const question = query()
    if (totals.betweenDays && !('busiDateStart' in question && question.busiDateStart)) return show(undefined)
    const late = setTimeout(() => show(null), 150)
    const reply = await post<Sums | number | [Sums]>(totals.url, question)
    clearTimeout(late)
    if (!reply.invStaus) return show(null)
    const [found] = [reply.returnData].flat()
    show(typeof found === 'number' ? { sum: found } : found)
  }

  return reactive({ sums, load })
}
