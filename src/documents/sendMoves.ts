import { unlockToGoOn } from '@/components/pickers/warehouses'
import type { Path } from '@/common/request/appUrl'
import { post, type AfterCount, type Asks, type ReplyEnvelope } from '@/common/request/request'
import { count } from '@/common/values/filters'
import { modal } from '@/shell/feedback'

/**
 * Sends what moves goods: a document that is saved, stocked or made void. What its user alone can decide is asked here,
 * whichever kind it is, and the same is sent again with his answer.
 */
export async function sendMoves<T>(url: Path<T>, body: object): Promise<ReplyEnvelope<T>> {
  let afterCount: AfterCount | 'ask' = 'ask'
  for (;;) {
    const reply = await post(url, body, { afterCount })
    const { locked, counted } = (!reply.invStaus && reply.invAsks) || {}
    if (counted) {
      const answer = await askAfterCount(counted)
      if (!answer) return reply
      afterCount = answer
    } else if (!locked || !(await unlockToGoOn(locked))) return reply
  }
}

const results = { stands: '库存以盘点为准', moves: '商品现在才进出' }

/** A slip of the pen that is put right moves no goods; a customer who brings some back does. Whoever goes back sends nothing. */
async function askAfterCount({ code, countedAt, usual, goods }: NonNullable<Asks['counted']>) {
  const other = usual === 'stands' ? 'moves' : 'stands'
  const examples = goods.slice(0, 3).map(sku => {
    const stock = ([usual, other] as const).map(
      answer => `${results[answer]}：${count(sku[answer])}${sku.unitName}`,
    )
    return [sku.place ? `${sku.place} ${sku.name}` : sku.name, ...stock].join('\n')
  })
  const kinds = new Set(goods.map(({ name }) => name)).size
  const more = goods.length > examples.length ? `\n共${kinds}种商品，如：` : ''
  let answer: AfterCount | undefined
  const isUsual = await modal({
    title: '商品已盘点过，库存怎么算？',
    content: [`${countedAt.slice(5, 16).replace('T', ' ')} 盘点单${code}${more}`, ...examples].join('\n\n'),
    confirmText: results[usual],
    cancelText: results[other],
    otherWay: () => (answer = other),
  })
  return isUsual ? usual : answer
}
