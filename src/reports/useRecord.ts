import { reactive, shallowRef } from 'vue'
import { storeBefore } from '@/components/list/filters'
import type { Conditions } from '@/components/list/kind'
import { useRefreshFlag } from '@/common/page/refreshFlag'
import type { Path } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { usePeriod } from './period'
import { marks } from './report'

/** A report that is one record of some days and one store, or all. Under other days no figure of the former ones stays. */
export function useRecord<Answer>(url: Path<Answer>, scope: (chosenBranch?: string) => object) {
  const period = usePeriod()
  const filter = reactive(storeBefore())
  const answer = shallowRef<Answer>()
  /** What the answer is about. */
  const asked = shallowRef<Conditions>({})
  const hasFailed = shallowRef(false)

  async function load() {
    const [busiDateStart, busiDateEnd] = period.days()
    const question: Conditions = { busiDateStart, busiDateEnd, ...scope(filter.panel.queryBranchId) }
    asked.value = question
    answer.value = undefined
    hasFailed.value = false
    const reply = await post(url, question)
    if (asked.value !== question) return
    hasFailed.value = !reply.invStaus
    if (reply.invStaus) answer.value = reply.returnData
  }
  void load()
  useRefreshFlag(marks, load)
  return { period, filter, answer, asked, hasFailed, load }
}
