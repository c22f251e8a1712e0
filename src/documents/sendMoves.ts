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

/** Whoever copied a bill before he makes it void has mostly written it anew. Whoever goes back sends nothing. */
async function askAfterCount(counted: Counted): Promise<AfterCount | undefined> {
  if (!counted.copy) return askWhenMoved(counted)
  let answer: AfterCount | undefined
  const isCopied = await modal({
    title: '这张单重开过吗？',
    content: `${counted.copy}是照它复制的。\n重开的单，货只进出一次。`,
    confirmText: '是重开的',
    cancelText: '是另一笔',
    otherWay: async () => (answer = counted.goods.length ? await askWhenMoved(counted) : 'moves'),
  })
  return isCopied ? 'copied' : answer
}

/** What goods do with a new document, and as one is made void. */
const words = {
  in: ['收到', '回来', '货回来了吗？'],
  out: ['拿走', '拿走', '货又拿走了吗？'],
  both: ['进出', '退回', '货退回了吗？'],
}

/** A slip of the pen that is put right moves no goods; a customer who brings some back does. */
async function askWhenMoved(counted: Counted) {
  const { code, countedAt, isDraft, isWaiting, isVoid, usual, instead, goods } = counted
  const leave = goods.some(({ stands, moves }) => moves < stands)
  const comeIn = goods.some(({ stands, moves }) => moves > stands)
  const [moved, back, isBack] = words[leave === comeIn ? 'both' : leave ? 'out' : 'in']
  const answers = isVoid
    ? { stands: '盘点后没动', moves: `盘点后${back}` }
    : { stands: `盘点前已${moved}`, moves: isWaiting ? `还没${moved}` : `盘点后才${moved}` }
  const other = usual === 'stands' ? 'moves' : 'stands'
  const examples = goods.slice(0, 2).map(sku => {
    const stock = ([usual, other] as const).map(answer => {
      const then = isWaiting && answer === 'moves' ? `${moved}后` : ''
      return `${answers[answer]}：${then}库存${count(sku[answer])}${sku.unitName}`
    })
    return [sku.place ? `${sku.place} ${sku.name}` : sku.name, ...stock].join('\n')
  })
  const kinds = new Set(goods.map(({ name }) => name)).size
  const more = goods.length > examples.length ? `\n共${kinds}种商品，如：` : ''
  const counting = `${countedAt.slice(5, 16).replace('T', ' ')} ${isDraft ? '盘点草稿' : '盘点单'}${code}${more}`
  const former = instead ? [`开${instead}（已作废）时就${moved}的，请选${answers.stands}`] : []
  let answer: AfterCount | undefined
  const isUsual = await modal({
    title: isVoid ? isBack : `货是什么时候${moved}的？`,
    content: [...former, counting, ...examples].join('\n\n'),
    confirmText: answers[usual],
    cancelText: answers[other],
    otherWay: () => (answer = other),
  })
  return isUsual ? usual : answer
}
