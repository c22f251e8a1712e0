import { customOf, isPaid, unbound, type ShopOrder } from './order'

const [waiting, cancelled, accepted, delivered, done] = [0, 1, 2, 3, 4] as const

/** The state into which a step takes an order; the others lead to a page. */
export const leadsTo = { 接单: accepted, 取消: cancelled, 完成: done }

export type Step = keyof typeof leadsTo | '发货' | '补货' | '详情'

/**
 * What can be done with an order as it stands. To give one up, or to call one done that was not delivered as a whole, is
 * for the main account.
 */
export function stepsOf(
  { orderStatus, turnSaleStatus }: Pick<ShopOrder, 'orderStatus' | 'turnSaleStatus'>,
  isMain: boolean,
): Step[] {
  const steps: Record<number, (Step | false)[]> = {
    [waiting]: ['接单', isMain && '取消'],
    [accepted]: ['发货', isMain && '完成'],
    [delivered]: turnSaleStatus === 1 ? ['补货', isMain && '完成'] : ['完成'],
  }
  return [...(steps[orderStatus] ?? []), '详情' as const].filter(step => step !== false)
}

/** Why nothing can be done with an order yet. */
export function obstacleOf(order: ShopOrder): { title: string; content: string } | undefined {
  if (!customOf(order))
    return {
      title: `${unbound}！`,
      content: '散客或零售？创建客户为[散客或零售]绑定此订单微信用户后，再操作！',
    }
  if (isPaid(order) === false)
    return { title: '待支付订单！无法操作', content: '此单用户未支付，取消或等待用户支付后操作' }
}

type Tag = [text: string, type: 'warning' | 'success' | 'danger']

/** How far an order is turned into sales, and whether it is paid where that is done by phone. */
export function tagsOf(order: ShopOrder): Tag[] {
  const { orderStatus, turnSaleStatus } = order
  const paid = isPaid(order)
  const tags: (Tag | false)[] = [
    turnSaleStatus === 0 && orderStatus === accepted && ['未转', 'warning'],
    turnSaleStatus === 1 && ['部分转', 'warning'],
    turnSaleStatus === 2 && ['全转', 'success'],
    paid === true && ['已支付', 'success'],
    paid === false && ['待支付', 'danger'],
  ]
  return tags.filter(tag => tag !== false)
}
