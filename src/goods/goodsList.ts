import { reactive } from 'vue'
import { usePagedList, type Options as ListOptions } from '@/common/page/usePagedList'

/** One entry of the menu that narrows a list to goods in some state: its caption, and what it asks the service for. */
interface GoodsState {
  text: string
  asks: object
}

/** A `url` that changes asks anew by `narrow`. */
interface Options<Row> extends Pick<ListOptions<Row>, 'url' | 'prepare' | 'id'> {
  failed: string
  states: GoodsState[]
  /** The entry that holds until another one is chosen. */
  usual: number
  /** Begins with the stock of the usual warehouse, which `WarehouseFilter` finds out before the first load. */
  ofOneWarehouse?: boolean
  /** What this list asks for besides its filters. */
  query?: (filter: { searchKey: string; warehouseId: string }) => object
}

/** A list of goods with its keyword, state, class and warehouse; `GoodsFilter` draws them. It loads by itself. */
export function useGoodsList<Row extends object>(given: Options<Row>) {
  const { states, usual, query, ofOneWarehouse = false, ...options } = given
  const filter = reactive({ searchKey: '', state: usual, classId: '', className: '', warehouseId: '' })

  const list = usePagedList<Row>({
    ...options,
    query: () => {
      const { searchKey, classId, warehouseId, state } = filter
      return { searchKey, classId, warehouseId, ...states[state]!.asks, ...query?.(filter) }
    },
  })
  if (!ofOneWarehouse) void list.refresh()

  /** A keyword looks through all usual goods: state and class step back. */
  function search() {
    Object.assign(filter, { state: usual, classId: '', className: '' })
    return list.refresh()
  }

  /** What is chosen in a menu shows as a whole: the keyword steps back. */
  function narrow() {
    filter.searchKey = ''
    return list.refresh()
  }

  /** New goods are the first of all: when the list is read anew, it begins there, and nothing hides them. */
  function showNew() {
    Object.assign(filter, { searchKey: '', state: usual, classId: '', className: '' })
    list.answered = ''
  }

  return Object.assign(list, { filter, states, usual, ofOneWarehouse, search, narrow, showNew })
}

export type GoodsList<Row extends object = object> = ReturnType<typeof useGoodsList<Row>>
