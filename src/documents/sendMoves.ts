import { unlockToGoOn } from '@/components/pickers/warehouses'
import type { Path } from '@/common/request/appUrl'
import { post, type AfterCount, type Asks, type ReplyEnvelope } from '@/common/request/request'
import { count } from '@/common/values/filters'
import { modal } from '@/shell/feedback'

/** What was answered about calls that then got no reply: the very same is sent again without asking again. */
const answered = new Map<string, AfterCount>()

/**
 * Sends what moves goods: a document that is saved, stocked or made void. What its user alone can decide is asked here,
 * whichever kind it is, and the same is sent again with his answer.
 */
export async function sendMoves<T>(url: Path<T>, body: { tryId?: string }): Promise<ReplyEnvelope<T>> {
  const call = body.tryId ?? JSON.stringify([url, body])
  for (;;) {
    const reply = await post(url, body, { afterCount: answered.get(call) ?? 'ask' })
    const { locked, counted } = (!reply.invStaus && reply.invAsks) || {}
    if (counted) {
      const answer = await askAfterCount(counted)
      if (!answer) return reply
      answered.set(call, answer)
    } else if (!locked || !(await unlockToGoOn(locked))) {
      if (reply.invStaus || !reply.isUnanswered) answered.delete(call)
      return reply
    }
  }
}

type Counted = NonNullable<Asks['counted']>

const stands = '库存以盘点为准'

/** Whoever copied a bill before he makes it void has mostly written it anew. Whoever goes back sends nothing. */
async function askAfterCount(counted: Counted): Promise<AfterCount | undefined> {
  if (!counted.copy) return askWhichStock(counted)
  let answer: AfterCount | undefined
  const isCopied = await modal({
    title: '这张单已经复制过',
    content: `${counted.copy}是用来代替它的吗？\n是的话，商品只进出一次。`,
    confirmText: '是，代替它',
    cancelText: '不是',
    otherWay: async () => (answer = counted.goods.length ? await askWhichStock(counted) : 'moves'),
  })
  return isCopied ? 'copied' : answer
}

/** A slip of the pen that is put right moves no goods; a customer who brings some back does. */
async function askWhichStock({ code, countedAt, isDraft, isWaiting, usual, instead, goods }: Counted) {
  const results = { stands, moves: isWaiting ? '商品以后才进出' : '商品现在才进出' }
  const other = usual === 'stands' ? 'moves' : 'stands'
  const examples = goods.slice(0, 3).map(sku => {
    const stock = ([usual, other] as const).map(
      answer => `${results[answer]}：${count(sku[answer])}${sku.unitName}`,
    )
    return [sku.place ? `${sku.place} ${sku.name}` : sku.name, ...stock].join('\n')
  })
  const kinds = new Set(goods.map(({ name }) => name)).size
  const more = goods.length > examples.length ? `\n共${kinds}种商品，如：` : ''
  const counting = `${countedAt.slice(5, 16).replace('T', ' ')} ${isDraft ? '盘点草稿' : '盘点单'}${code}${more}`
  const former = instead ? [`若是重开已作废的${instead}，请选${stands}`] : []
  let answer: AfterCount | undefined
  const isUsual = await modal({
    title: '商品已盘点过，库存怎么算？',
    content: [...former, counting, ...examples].join('\n\n'),
    confirmText: results[usual],
    cancelText: results[other],
    otherWay: () => (answer = other),
  })
  return isUsual ? usual : answer
}
