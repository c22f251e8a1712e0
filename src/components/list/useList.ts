import { computed, reactive } from 'vue'
import { useRefreshFlag } from '@/common/page/refreshFlag'
import { usePagedList } from '@/common/page/usePagedList'
import { dataScope } from '@/common/session/dataScope'
import { periods } from '@/common/values/periods'
import { onPullDownRefresh, onReachBottom, thisPage } from '@/shell/pages'
import type { ListKind } from './kind'
import { useTotals } from './useTotals'

/** The records of a list as the page's search, menus and filter panel narrow them, with their sums. */
export function useList<Row extends object>(kind: ListKind<Row>) {
  const { menus = [], period, scope = dataScope } = kind
  const allDays = { busiDateStart: '', busiDateEnd: '' }
  const standard = menus.map(({ standard }) => standard)
  const [busiDateStart, busiDateEnd] = periods[(period && period.begin) || '所有时间']()

  const filter = reactive({
    searchKey: '',
    /** 1 looks for the keyword, 2 narrows by everything else. */
    searchType: 2,
    busiDateStart,
    busiDateEnd,
    /** The chosen position of each menu. */
    chosen: [...standard],
    /** What the panel asks for, and the captions of chosen records, by field. */
    panel: {} as Record<string, string>,
    names: {} as Record<string, string>,
  })
  const { statusVal, queryBranchId, branchName } = thisPage().query
  if (statusVal && menus[0]?.choices[Number(statusVal)]) filter.chosen[0] = Number(statusVal)
  // The store that the user looked at before.
  if (queryBranchId) Object.assign(filter, { panel: { queryBranchId }, names: { queryBranchId: branchName } })

  const conditions = () => {
    const { searchKey, searchType, busiDateStart, busiDateEnd, chosen, panel } = filter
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
  const list = usePagedList<Row>({ url: kind.url, failed: kind.failed, query: conditions })
  const totals = useTotals(kind.totals, conditions)
  const load = () => Promise.all([list.refresh(), totals.load()])

  void load()
  /** After something was done with a row. */
  const refreshChanged = kind.flag ? useRefreshFlag(kind.flag, load).refresh : () => {}
  onPullDownRefresh(load)
  onReachBottom(list.more)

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
  const hasOtherDays = () =>
    Boolean(filter.busiDateStart || filter.busiDateEnd) &&
    (filter.busiDateStart !== busiDateStart || filter.busiDateEnd !== busiDateEnd)

  /** A keyword looks through everything that the panel, the menus and days that nobody chose would hide. */
  function search() {
    filter.chosen = menus.map(({ standard, onSearch = standard, holdsOnSearch }, menu) => {
      if (holdsOnSearch) return filter.chosen[menu]!
      return filter.searchKey ? onSearch : standard
    })
    if (kind.forgetsPeriod || !hasOtherDays()) Object.assign(filter, allDays)
    emptyPanel()
    find(1)
  }

  function applyPanel() {
    filter.chosen = menus.map(({ standard, holdsOnFilter }, menu) =>
      holdsOnFilter ? filter.chosen[menu]! : standard,
    )
    if (kind.forgetsPeriod === 'always') Object.assign(filter, allDays)
    find(2)
  }

  function clearPanel() {
    emptyPanel()
    void load()
  }

  /** Out of a search that found nothing: all days, all menus as at first. */
  function clearAll() {
    Object.assign(filter, allDays, { chosen: [...standard] })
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
