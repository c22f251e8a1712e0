import { computed, reactive } from 'vue'
import { useRefreshFlag } from '@/common/page/refreshFlag'
import { useSelectionReturn } from '@/common/page/selection'
import { usePagedList } from '@/common/page/usePagedList'
import { dataScope } from '@/common/session/dataScope'
import { isOn } from '@/common/session/settings'
import { onPullDownRefresh, onReachBottom, usePage } from '@/shell/pages'
import type { ListKind } from './traits'
import { useTotals } from './useTotals'

/** The documents of a kind as the page's search, menus and filter panel narrow them, with their sums. */
export function useDocumentList<Row extends object>(kind: ListKind<Row>) {
  const { menus, partner } = kind
  const { query, state } = usePage<Record<string, unknown>>(partner ? { [partner.choice]: null } : {})
  const writesOff = kind.writeOff !== undefined && isOn(kind.writeOff)

  const filter = reactive({
    searchKey: '',
    /** 1 looks for the keyword, 2 narrows by everything else. */
    searchType: 2,
    busiDateStart: '',
    busiDateEnd: '',
    /** The chosen position of each menu. */
    chosen: menus.map(({ standard }) => standard),
    /** The records chosen in the panel, and their captions, by field. */
    ids: {} as Record<string, string>,
    names: {} as Record<string, string>,
    openOnly: false,
  })
  if (query.statusVal) filter.chosen[0] = Number(query.statusVal)

  const conditions = () => {
    const { searchKey, searchType, busiDateStart, busiDateEnd, chosen, ids, openOnly } = filter
    return {
      ...{ searchKey, searchType, busiDateStart, busiDateEnd, isDel: 0 },
      ...kind.asks,
      ...ids,
      ...(writesOff && { isNeedHx: openOnly ? 1 : 0 }),
      ...Object.assign({}, ...menus.map(({ choices }, menu) => choices[chosen[menu]!]!.asks)),
      ...dataScope(ids.queryBranchId),
    }
  }
  const list = usePagedList<Row>({ url: kind.url, failed: kind.failed, query: conditions })
  const totals = useTotals(kind.totals, conditions)
  const load = () => Promise.all([list.refresh(), totals.load()])

  void load()
  useRefreshFlag(kind.flag, load)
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
    if (asks.isNeedHx === 0) filter.openOnly = false
    narrow()
  }

  function startAgain(isSearch: boolean) {
    filter.chosen = menus.map(({ standard, holdsOnSearch }, menu) =>
      isSearch && holdsOnSearch ? filter.chosen[menu]! : standard,
    )
    if (kind.forgetsPeriod) Object.assign(filter, { busiDateStart: '', busiDateEnd: '' })
  }

  const clear = () => Object.assign(filter, { ids: {}, names: {}, openOnly: false })

  /** A keyword looks through everything that the panel and the menus would hide. */
  function search() {
    startAgain(true)
    clear()
    find(1)
  }

  function applyPanel() {
    startAgain(false)
    find(2)
  }

  function clearPanel() {
    clear()
    void load()
  }

  if (partner)
    useSelectionReturn<Record<string, string>>(state, partner.choice, chosen => {
      const { id, name } = partner.kind
      Object.assign(filter.ids, { [id]: chosen[id], [name]: chosen[name] })
    })

  const isFiltered = computed(() => filter.openOnly || Object.values(filter.ids).some(Boolean))
  return { list, totals, filter, writesOff, isFiltered, narrow, choose, search, applyPanel, clearPanel }
}
