import { computed, reactive, ref } from 'vue'
import { addMonths, today } from '@/common/values/dates'
import { periods, type Days } from '@/common/values/periods'
import { thisPage } from '@/shell/pages'

/** The stretches of days that every report offers, counted from today whenever it loads. */
const offered = {
  今日: periods.今日,
  昨日: periods.昨日,
  近7天: periods.近一周,
  近30天: () => [addMonths(null, -1), today()],
} as Record<string, () => Days>

export const other = '其他'
export const tabs = [...Object.keys(offered), other]

/**
 * The days that a report is about: today's, or those of the figure that opened it. Other ones are taken from a calendar;
 * closed without them it leaves the former.
 */
export function usePeriod() {
  const { period } = thisPage().query
  const tab = ref(period && period in offered ? period : '今日')
  const chosen = ref<Days>()
  return reactive({
    tab,
    chosen,
    days: (): Days => offered[tab.value]?.() ?? chosen.value!,
    isOneDay: computed(() => tab.value === '今日' || tab.value === '昨日'),
    take(days: Days) {
      chosen.value = days
      tab.value = other
    },
  })
}

export type ReportPeriod = ReturnType<typeof usePeriod>
