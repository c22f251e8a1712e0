/*
 * Ties a period, a store filter and a request together for reports that show a single record. It
 * loads at once and hands `record.load` to the refresh flags in `marks`.
 */
import { reactive, shallowRef } from 'vue'
import { storeBefore } from '@/components/list/filters'
import type { Conditions } from '@/components/list/kind'
import { useRefreshFlag } from '@/common/page/refreshFlag'
import { useAnswer } from '@/common/page/useAnswer'
import type { Path } from '@/common/request/appUrl'
import { usePeriod } from './period'
import { marks } from './report'

/** A report that is one record of some days and one store, or all. */
export function useRecord<Answer>(
  url: Path<Answer>,
  scope: (chosenBranch?: string) => object,
  refusal: string,
) {
  const period = usePeriod()
  const filter = reactive(storeBefore())
  /** What the record is about. */
  const asked = shallowRef<Conditions>({})
  const record = useAnswer(
    url,
    () => {
      const [busiDateStart, busiDateEnd] = period.days()
      // Keeping the very object that is sent lets `asked` tell what was last requested, even after
      // the period or store has been changed.
      return (asked.value = { busiDateStart, busiDateEnd, ...scope(filter.panel.queryBranchId) })
    },
    { refusal },
  )
  void record.load()
  useRefreshFlag(marks, record.load)
  return { period, filter, asked, record }
}
