/** Who signed in to the online shop with his messenger. */
export interface Shopper {
  userId: string
  userNickName: string | null
  /** Null until he has let the shop know it: before that he can be bound to nobody. */
  userPhone: string | null
  userHeadImage: string | null
  /** When he first signed in. */
  createTime: string
  /** The customers that he buys for; null where there is none. */
  customList: { customId: string; customName: string }[] | null
}
