import { computed, reactive, shallowRef } from 'vue'
import { useRefreshFlag, writtenDay } from '@/common/page/refreshFlag'
import { usePagedList } from '@/common/page/usePagedList'
import { dataScope } from '@/common/session/dataScope'
import { daysOf, type ChosenPeriod, type Days } from '@/common/values/periods'
import { onPullDownRefresh, thisPage } from '@/shell/pages'
import { storeBefore } from './filters'
import type { ListKind } from './kind'
import { useTotals } from './useTotals'

const isWithin = (day: string, [start, end]: Days) => (!start || day >= start) && (!end || day <= end)

/** The records of a list as the page's search, menus and filter panel narrow them, with their sums. */
export function useList<Row extends object>(kind: ListKind<Row>) {
  const { menus = [], period, scope = dataScope } = kind
  const standard = menus.map(({ standard }) => standard)
  const begin = (period && period.begin) || '所有时间'

  const filter = reactive({
    searchKey: '',
    /** 1 looks for the keyword, 2 narrows by everything else. */
    searchType: 2,
    period: begin as ChosenPeriod,
    /** The chosen position of each menu. */
    chosen: [...standard],
    ...storeBefore(),
  })
  const { statusVal } = thisPage().query
  if (statusVal && menus[0]?.choices[Number(statusVal)]) filter.chosen[0] = Number(statusVal)

  /** The days that the list shows: worked out when it loads, so that today is today. */
  const days = shallowRef<Days>(['', ''])

  const conditions = () => {
    const { searchKey, searchType, chosen, panel } = filter
    const [busiDateStart, busiDateEnd] = days.value
    return {
      [kind.searchAs ?? 'searchKey']: searchKey,
      searchType,
      isDel: 0,
      ...(period !== false && { busiDateStart, busiDateEnd }),
      ...kind.asks,
      ...panel,
      ...Object.assign({}, ...menus.map(({ choices }, menu) => choices[chosen[menu]!]!.asks)),
      ...scope(panel.queryBranchId),
    }
  }
  const list = usePagedList<Row>({
    url: kind.url,
    failed: kind.failed,
    query: conditions,
    id: row => row[kind.id],
  })
  const totals = useTotals(kind.totals, conditions)

  async function load() {
    const written = kind.flag && writtenDay(kind.flag)
    days.value = daysOf(filter.period)
    if (written && !isWithin(written, days.value)) days.value = daysOf((filter.period = '所有时间'))
    await Promise.all([list.findList('refresh'), totals.load()])
  }
  list.refresh = load

  void load()
  /** After something was done with a row. */
  const refreshChanged = kind.flag ? useRefreshFlag(kind.flag, load).refresh : () => {}
  onPullDownRefresh(load)

  function find(searchType: 1 | 2) {
    filter.searchType = searchType
    if (searchType === 2) filter.searchKey = ''
    void load()
  }

  /** After a choice of days or in a menu: a keyword that was looked for before is given up. */
  const narrow = () => find(2)

  function choose(menu: number) {
    // A choice among which nothing waits for money, such as retail sales, takes "未结清" back.
    const { asks } = menus[menu]!.choices[filter.chosen[menu]!]!
    for (const field in asks) delete filter.panel[field]
    narrow()
  }

  const emptyPanel = () => Object.assign(filter, { panel: {}, names: {} })

  /** The days that the page begins with are nothing that somebody chose. */
  const hasOtherDays = () => filter.period !== '所有时间' && filter.period !== begin

  /** A keyword looks through everything that the panel, the menus and days that nobody chose would hide. */
  function search() {
    filter.chosen = menus.map(({ standard, onSearch = standard, holdsOnSearch }, menu) => {
      if (holdsOnSearch) return filter.chosen[menu]!
      return filter.searchKey ? onSearch : standard
    })
    if (kind.forgetsPeriod || !hasOtherDays()) filter.period = '所有时间'
    emptyPanel()
    find(1)
  }

  function applyPanel() {
    filter.chosen = menus.map(({ standard, holdsOnFilter }, menu) =>
      holdsOnFilter ? filter.chosen[menu]! : standard,
    )
    if (kind.forgetsPeriod === 'always') filter.period = '所有时间'
    find(2)
  }

  function clearPanel() {
    emptyPanel()
    void load()
  }

  /** Out of a search that found nothing: all days, all menus as at first. */
  function clearAll() {
    Object.assign(filter, { period: '所有时间', chosen: [...standard] })
    emptyPanel()
    find(2)
  }

  const isFiltered = computed(() => Object.values(filter.panel).some(Boolean))
  const isNarrowed = computed(
    () =>
      isFiltered.value ||
      Boolean(filter.searchKey) ||
      hasOtherDays() ||
      filter.chosen.some((choice, menu) => choice !== standard[menu]),
  )
  return {
    list,
    totals,
    filter,
    days,
    isFiltered,
    isNarrowed,
    load,
    refreshChanged,
    narrow,
    choose,
    search,
    applyPanel,
    clearPanel,
    clearAll,
  }
}
