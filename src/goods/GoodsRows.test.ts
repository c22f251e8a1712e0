// @vitest-environment happy-dom
import { h } from 'vue'
import { expect, test, vi } from 'vitest'
import { $appUrl } from '@/common/request/appUrl'
import { files } from '@/shell/routes'
import { openPage } from '@/testing'
import { useGoodsList } from './goodsList'
import GoodsRows from './GoodsRows.vue'

test('a keyword draws the rows anew once they are found, not while it is typed', async () => {
  const draws = vi.fn()
  let list!: ReturnType<typeof useGoodsList<{ productId: string }>>
  // The page exists for this test alone: it is put under the path that `openPage` is given below,
  // so that the list is made within a component's setup and handed out through `list`.
  files['/src/pages/goods.vue'] = {
    default: {
      setup() {
        const states = [{ text: '默认', asks: {} }]
        list = useGoodsList({ url: $appUrl.URL_Product_PageQuery, failed: '', states, usual: 0 })
        return () => h(GoodsRows, { list }, () => draws(list.listData.length))
      },
    },
  }
  const service = {
    'Product/PageQuery': ({ searchKey }: { searchKey: string }) =>
      searchKey ? { list: [{}], total: 1 } : { list: Array(15).fill({}), total: 99 },
  }
  await openPage('/pages/goods', {}, { service })
  // The first load has to end before the keyword is set; 15 of 99 rows are there, so more can be
  // loaded.
  await vi.waitFor(() => expect(list.status).toBe('loadmore'))
  list.filter.searchKey = '茶'
  await list.search()
  await vi.waitFor(() => expect(draws).toHaveBeenLastCalledWith(1))
  // Exactly two draws: 15 rows, then 1. A draw caused by setting the keyword would stand between
  // them.
  expect(draws.mock.calls).toEqual([[15], [1]])
})
