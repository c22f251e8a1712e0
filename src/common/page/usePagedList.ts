import { reactive, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { post, type PageResult } from '@/common/request/request'
import { toast } from '@/shell/feedback'

type Status = 'loadmore' | 'loading' | 'nomore' | 'failed'

export interface Options<Row> {
  /** The path of a paged query. */
  url: MaybeRefOrGetter<string>
  /** The page's search and filter, read anew at every load. */
  query: () => object
  /** Told when the service refuses without a text of its own. */
  failed?: string
  pageSize?: number
  /** Makes rows ready to show; `former` is the same one, where it is read anew while further rows load. */
  prepare?: (row: Row, former?: Row) => Row
  /** What tells a row from all others. In a list that amounts put in order, rows change places while somebody scrolls. */
  id?: (row: Row) => unknown
}

/** How long rows may stay that answer a former question: a quick reply replaces them without a flicker. */
const grace = 150

/**
 * A list that loads page by page. Replies that a newer load has overtaken are dropped, a failed page is asked for
 * again by the next push, and rows of other conditions do not stay on the screen.
 */
export function usePagedList<Row extends object>(options: Options<Row>) {
  const { query, failed = '获取数据失败！', pageSize = 15, prepare = row => row, id } = options
  const listData = shallowRef<Row[]>([])
  const list = reactive({
    listData,
    status: 'loadmore' as Status,
    total: 0,
    /** Why the last load failed. */
    refusal: '',
    /** The question that the rows on the screen answer. */
    answered: '',
    findList,
    refresh,
    more,
  })
  /** How many are on the screen: none once the rows of a former question are gone. */
  const pages = () => Math.ceil(listData.value.length / pageSize)
  let latest = 0
  /** What the last refresh asked for; further pages belong to it, whatever stands in the filter by now. */
  let question = { url: '', conditions: {} }

  async function findList(mode: 'refresh' | 'push'): Promise<void> {
    const load = ++latest
    if (mode === 'refresh') question = { url: toValue(options.url), conditions: { ...query() } }
    const { url, conditions } = question
    const asked = JSON.stringify(question)
    const wanted = mode === 'refresh' ? 1 : pages() + 1
    // Read anew after a change, a list is as long as before: whoever was far down stays there.
    const size = mode === 'refresh' && asked === list.answered ? Math.max(pages(), 1) * pageSize : pageSize
    const clear = () => {
      if (load === latest && asked !== list.answered) listData.value = []
    }
    setTimeout(clear, grace)
    list.status = 'loading'
    const reply = await post<PageResult<Row>>(url, { page: wanted, pageSize: size, ...conditions })
    if (load !== latest) return
    if (!reply.invStaus) {
      clear()
      list.status = 'failed'
      list.refusal = reply.invMessage || failed
      // Without rows it stands in their place.
      return listData.value.length ? toast(list.refusal) : undefined
    }
    const { total } = reply.returnData
    let found = reply.returnData.list
    let isWhole = mode === 'refresh' || !total
    const known = new Map(id && mode === 'push' ? listData.value.map(row => [id(row), row]) : [])
    if (!isWhole && (total !== list.total || found.some(row => known.has(id?.(row))))) {
      // Somebody wrote a record or removed one meanwhile, or a customer paid, and the others moved: they are read anew, so
      // that each is listed once.
      const all = await post<PageResult<Row>>(url, { page: 1, pageSize: wanted * pageSize, ...conditions })
      if (load !== latest) return
      isWhole = all.invStaus
      if (all.invStaus) found = all.returnData.list
    }
    const rows = total ? found.map(row => prepare(row, known.get(id?.(row)))) : []
    list.answered = asked
    list.total = total
    listData.value = isWhole ? rows : [...listData.value, ...rows]
    list.status = rows.length % pageSize || !rows.length ? 'nomore' : 'loadmore'
  }

  /** Also what 重新加载 does: where sums go with the rows, the page puts a load of both in its place. */
  function refresh(): Promise<void> {
    return findList('refresh')
  }

  /** For the bottom of the page: nothing is asked for while a load is out or after the last row. */
  async function more(): Promise<void> {
    if (pages() && (list.status === 'loadmore' || list.status === 'failed')) await findList('push')
  }

  return list
}

export type PagedList<Row extends object = object> = ReturnType<typeof usePagedList<Row>>
